#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "game/backend/loaders/IBaseLoader.h"
#include "game/backend/loaders/TableData.h"
#include "game/backend/storage/Resource.h"
#include <string>
#include <vector>

class GTweenStep;
struct LoadError;

/// Base of all table loaders. It fetches the table's files, reads them, and answers by record id and column. A loader
/// names its columns as members that are called like functions, as in `tokens->getNameLoc(5)`:
///
///     class TokensLoaderCSV : public DefinitionLoaderCSVBaseClass {
///     public:
///         TextColumn getNameLoc{this, "name_loc"};
///     };
///     static const Register<TokensLoaderCSV, DefinitionLoaderCSVBaseClass> registered("TokensLoaderCSV");   // in its .cpp
///
/// Registered by its name, it is found by the loaders manager.
class DefinitionLoaderCSVBaseClass : public AbstractGameObject, public IBaseLoader {
public:
    static constexpr int RETRY_MAX_COUNT = 3;
    /// The player's group in the test of early balancing; its tables replace single values for that group.
    static inline std::string earlyRebalanceGroup;

    // Before loading
    void setUrl(const std::string& id, const std::string& file);
    /// A table that belongs to this one: fetched after it and read with it. Call again for each further file.
    template<class T> T* addSubmodule(T* loader, const std::string& name) {
        addSubmoduleFile(loader, name);
        return loader;
    }
    // what an unknown id does: 1 fetch the table anew, 2 throw too
    void setStrict(int level) override { _strict = level; }

    void load(const Callback<>& callback, const std::string& url = "", bool preferEmbedded = false) override;
    bool isLoaded() const override { return _loaded; }
    void process() override;
    void read(const std::string& text); // a table that is at hand, without fetching; for tests
    std::string name() const override { return _name; }
    std::string getCurrentFile() const { return _name; }

    // Reading. An empty cell is 0, "", not a number, or an empty list; an unknown id is that too, and a warning.
    int getValueInt(int id, int column, bool handleUndefinedRecord = true);
    std::string getValueString(int id, int column, bool handleUndefinedRecord = true);
    double getValueNumber(int id, int column);
    const std::vector<int>& getValueVectorInt(int id, int column, bool removeZero = true,
                                              const std::string& separator = ",");
    const std::vector<std::string>& getValueVectorString(int id, int column, const std::string& separator = ",");
    std::vector<int> getKeys() const { return _data.getKeys(); }
    bool exists(int id) const override { return _data.has(id); }
    std::string getColumnName(int index) const;
    const TableData& getData() const { return _data; }
    /// The files that it reads, each with the first line that it expects. For whoever writes tables.
    std::vector<std::pair<std::string, std::string>> describeFiles() const;

    void handleUndefinedRecord() override;
    /// The first of these variants that is for the player's group; 0: none.
    int getEarlyRebalanceAbTestGroupId(IGroupLoader* groupLoader, int defId, const std::vector<int>& abTestIds) const;

protected:
    /// A column of the table by its name. It reads as its index, -1 while the table lacks it.
    class Column {
    public:
        Column(DefinitionLoaderCSVBaseClass* loader, const char* name) : _loader(loader), _name(name) {
            loader->_wanted.push_back(this);
        }
        Column(const Column&) = delete;
        operator int() const { return _index; }

    protected:
        DefinitionLoaderCSVBaseClass* const _loader;

    private:
        friend class DefinitionLoaderCSVBaseClass;
        const char* _name;
        int _index = -1;
    };

    // Columns that answer by themselves, by the record's id
    struct IntColumn : Column {
        using Column::Column;
        int operator()(int id) const { return _loader->getValueInt(id, *this); }
    };
    struct FlagColumn : Column { // "1": yes
        using Column::Column;
        bool operator()(int id) const { return _loader->getValueInt(id, *this) == 1; }
    };
    struct NumberColumn : Column {
        using Column::Column;
        double operator()(int id) const { return _loader->getValueNumber(id, *this); }
    };
    struct TextColumn : Column {
        using Column::Column;
        std::string operator()(int id) const { return _loader->getValueString(id, *this); }
    };
    struct IntsColumn : Column {
        using Column::Column;
        const std::vector<int>& operator()(int id) const { return _loader->getValueVectorInt(id, *this); }
    };
    struct TextsColumn : Column {
        using Column::Column;
        const std::vector<std::string>& operator()(int id) const { return _loader->getValueVectorString(id, *this); }
    };

    bool _addFakeIncrementColumn = false; // the table has no ids: its lines are counted
    virtual void dataLoaded() {} // the table has been read
    void dispose_protected() override;

private:
    struct LoadingDataCSV {
        std::string id, resourceId, text;
    };
    void addSubmoduleFile(DefinitionLoaderCSVBaseClass* loader, const std::string& name);
    void loadFirst();
    void onCSVLoaded(); // done with this file, on to the next one
    void loadSubmodule();
    void _onCSVLoaded(const Resource& resource); // the file has come: is it whole?
    void _onCSVFailed(const LoadError& error);
    bool lacksColumns(const std::string& text) const;
    void retryLoad();
    void onSubmoduleComplete();
    void complete();
    void setData(LoadingDataCSV& file);
    void setupColumns();
    TableData::Cell* read(const char* getter, int id, int column, bool handleUndefined, bool* isBad = nullptr);

    std::vector<LoadingDataCSV> _loadingData, _loadingData_loaded;
    std::vector<Ref<DefinitionLoaderCSVBaseClass>> _submodulesToLoad, _submodulesLoaded;
    TableData _data;
    std::vector<std::string> _columns;
    std::vector<Column*> _wanted;
    std::string _name;
    int _fakeIncrement = 1, _strict = 1, _retryCount = 0;
    bool _was_process = false, _loaded = false, _preferEmbedded = false, _deletedLoadingData = false;
    Signal0 _onComplete;
    WeakRef<GTweenStep> _retryActuator;
};
