#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "engine/GCallback.h"
#include "game/backend/loaders/IBaseLoader.h"
#include <string>
#include <vector>

class FloorsManager;
class GTweenStep;
class ILocalizationsLoader;
class IObjectLoader;
class ZIPLoader;

// The loader of each table, and the shorter name by which features know it
#define TABLE(file, Loader, Interface, getter)                                                                         \
    class Loader;                                                                                                      \
    using Interface = Loader;
#include "game/backend/loaders/Tables.inc"
#undef TABLE

/// The static data of the game: fetches all tables, one after the other, reads them, and hands each to those who ask.
/// A table whose loader is not part of this build is fetched all the same; its getter gives null.
class LoadersManager : public AbstractGameObject {
public:
    static inline const std::string CSV_ROOT = "quarn/", CSV_EXTENSION = ".quarn";
    static inline const std::string EXP_ASSET_ID = "loot_exp_webgl", ENERGY_ASSET_ID = "loot_energy_new";

    void init(int disableStrict);
    /// Calls back once every table has been read.
    void load(const Callback<>& callback);
    void stopLoading(); // for good
    /// All files with the first line that each must have, before they are loaded.
    std::vector<std::pair<std::string, std::string>> describeFiles() const;
    int getLoadersLoadedCnt() const { return int(_loaders.size()); }
    GCallback0& onAllLoadersLoaded() { return _onAllLoadersLoaded; } // fetched, not yet read
    GCallback1<IBaseLoader*>& onLoaderLoaded() { return _onLoaderLoaded; }
    Signal0 onZipLoaded; // the archive is here, or is not needed

    FloorsManager* getFloorsManager(); // the plans of the mines; made on first use

    /// The loader of the texts, in a list of one.
    std::vector<ILocalizationsLoader*> getLocalizationLoaders();

    // Things that can be owned or given, by id and kind (ItemType)
    std::string getObjectNameLoc(int id, const std::string& type, const std::string& msg = "");
    std::string getObjectNameLoc2(int id, const std::string& type); // of the whole kind, where it has one
    std::string getObjectMobileAsset(int id, const std::string& type, const std::string& msg = "", int amount = 0);
    std::string getObjectMobileAssetSmall(int id, const std::string& type);
    std::string getObjectValue(int id, const std::string& type);
    std::string getObjectStringAmount(int id, const std::string& type, int amount);
    int getObjectBadgeMark(int id, const std::string& type, const std::string& msg = "");
    IObjectLoader* getObjectLoader(const std::string& type) const; // null for kinds without a table

    // One table each; null before init
#define TABLE(file, Loader, Interface, getter)                                                                         \
    Loader* getter() const { return static_cast<Loader*>(table(Number::Loader)); }
#include "game/backend/loaders/Tables.inc"
#undef TABLE

protected:
    void dispose_protected() override;

private:
    enum class Number : size_t {
#define TABLE(file, Loader, Interface, getter) Loader,
#include "game/backend/loaders/Tables.inc"
#undef TABLE
    };
    struct Table {
        Ref<Object> object;
        void* loader = nullptr; // as the class that its getter names
    };
    void* table(Number number) const {
        return size_t(number) < _tables.size() ? _tables[size_t(number)].loader : nullptr;
    }
    void loadNext();
    void onLoaderFinished(IBaseLoader* loader);
    void process();
    void loadZip();
    void zipLoadTimeout();
    void loadZip_complete(ZIPLoader* loader);
    void loadZip_failed(ZIPLoader* loader);
    void disposeDelayTween();
    void disposeZipLoader();

    std::vector<Table> _tables;
    std::vector<Ref<IBaseLoader>> _queue, _loaders;
    Ref<IBaseLoader> _currentLoading;
    bool _stopped = false;
    GCallback0 _onAllLoadersParsed, _onAllLoadersLoaded;
    GCallback1<IBaseLoader*> _onLoaderLoaded;
    Ref<FloorsManager> _floorsManager;
    Ref<ZIPLoader> _zipLoader;
    WeakRef<GTweenStep> _zipLoadTimeoutTween;
    Ref<IBaseLoader> _localizationsLoader, _localizationsLoaderCSV;
};
