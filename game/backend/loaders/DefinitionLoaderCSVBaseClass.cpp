#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "base/Lists.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/IGameFacts.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "client/storage/PersistentStorageService.h"
#include "engine/GDebug.h"
#include "engine/tween/GTween.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/backend/tracking/TimeTracking.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

static const Register<DefinitionLoaderCSVBaseClass> registered("DefinitionLoaderCSVBaseClass");

namespace {

constexpr const char* PREVIOUSLY_DELETED = "previously_deleted_files";
constexpr double RETRY_DELAY = 1.5; // seconds; twice and three times as long after that
using Cell = TableData::Cell;

const char* flag(bool value) { return value ? "true" : "false"; }

/// What is wrong with a table is worth the error view only to those who can mend it; for players the game goes on.
void report(const std::string& name, const std::string& message) {
    if (IGameFacts::get().isTester()) MurroError::error(name, message);
    else MurroError::warning(name, message);
}

/// Whether the cache may hold an old copy of the table: true once for each version of the delivery network's files. A
/// copy that came after that is the newest, whatever it lacks.
bool isPerhapsOld(const std::string& resourceId) {
    PersistentStorageService& settings = PersistentStorageService::instance();
    std::string version = LocalStorageService::cdnVersion();
    std::vector<std::string> known = split(settings.getString(PREVIOUSLY_DELETED), ","); // the version, then the files
    if (known.front() != version) known = {version};
    if (std::find(known.begin() + 1, known.end(), resourceId) != known.end()) return false;
    known.push_back(resourceId);
    settings.setString(PREVIOUSLY_DELETED, join(known, ","));
    return true;
}

} // namespace

void DefinitionLoaderCSVBaseClass::setUrl(const std::string& id, const std::string& file) {
    _loadingData.push_back({id, file, ""});
    _name = id;
}

void DefinitionLoaderCSVBaseClass::addSubmoduleFile(DefinitionLoaderCSVBaseClass* loader, const std::string& name) {
    if (!contains(_submodulesToLoad, Ref(loader))) _submodulesToLoad.push_back(loader);
    loader->setUrl(name + ".quarn", "quarn/" + name + ".quarn");
}

// Fetching

void DefinitionLoaderCSVBaseClass::load(const Callback<>& callback, const std::string& url, bool preferEmbedded) {
    _preferEmbedded = preferEmbedded;
    if (!url.empty()) _loadingData.push_back({url, url, ""});
    if (callback) _onComplete.addOnce(callback);
    _was_process = false;
    loadFirst();
}

void DefinitionLoaderCSVBaseClass::loadFirst() {
    if (_loadingData.empty()) return onCSVLoaded();
    LocalStorageService::assets()->load(
        _loadingData.front().resourceId, bind(this, &DefinitionLoaderCSVBaseClass::_onCSVLoaded),
        bind(this, &DefinitionLoaderCSVBaseClass::_onCSVFailed), {.preferEmbedded = _preferEmbedded});
}

void DefinitionLoaderCSVBaseClass::_onCSVLoaded(const Resource& resource) {
    if (_loadingData.empty()) return;
    LoadingDataCSV& file = _loadingData.front();
    file.text = resource.getAsString();
    if (!_preferEmbedded) TimeTracking::bytesDownloaded += int(file.text.size());
    _deletedLoadingData = false;
    if (_retryActuator) _retryActuator->abort();
    bool isCut = !file.text.ends_with('\n'),
         isWanting = isCut || (lacksColumns(file.text) && isPerhapsOld(file.resourceId));
    auto loaded = bind(this, &DefinitionLoaderCSVBaseClass::_onCSVLoaded);
    auto failed = bind(this, &DefinitionLoaderCSVBaseClass::_onCSVFailed);
    if (!isWanting || !LocalStorageService::assets()->refetch(file.resourceId, loaded, failed)) onCSVLoaded();
}

bool DefinitionLoaderCSVBaseClass::lacksColumns(const std::string& text) const {
    std::vector<std::string> columns =
        TableData::readHeader(text.substr(0, text.find('\n') + 1), !_addFakeIncrementColumn).columns;
    return std::ranges::any_of(
        _wanted, [&](const Column* wanted) { return std::ranges::find(columns, wanted->_name) == columns.end(); });
}

void DefinitionLoaderCSVBaseClass::_onCSVFailed(const LoadError& error) {
    if (_retryActuator) _retryActuator->abort();
    bool hasOlder = !_loadingData.empty() && !_loadingData.front().text.empty();
    if (hasOlder) return onCSVLoaded(); // better than none
    if (error.isBroken || _retryCount++ >= RETRY_MAX_COUNT) {
        MurroError::warning("DefinitionLoaderCSVBaseClass._onCSVFailed", _name);
        onCSVLoaded(); // the game goes on without it
        return;
    }
    _retryActuator = GTween::delay(_retryCount * RETRY_DELAY, bind(this, &DefinitionLoaderCSVBaseClass::retryLoad));
}

void DefinitionLoaderCSVBaseClass::retryLoad() {
    _retryActuator = nullptr;
    MurroError::info("DefinitionLoaderCSVBaseClass.retryLoad - " + _name +
                     " _preferEmbedded: " + flag(_preferEmbedded) + " retries " + formatNumber(_retryCount));
    if (!std::exchange(_deletedLoadingData, true))
        for (const LoadingDataCSV& file : _loadingData) LocalStorageService::assets()->deleteFile(file.resourceId);
    load({});
}

void DefinitionLoaderCSVBaseClass::onCSVLoaded() {
    if (!_loadingData.empty()) {
        _loadingData_loaded.push_back(std::move(_loadingData.front()));
        _loadingData.erase(_loadingData.begin());
    }
    if (!_loadingData.empty()) loadFirst();
    else loadSubmodule();
}

void DefinitionLoaderCSVBaseClass::loadSubmodule() {
    if (_submodulesToLoad.empty()) return complete();
    Ref<DefinitionLoaderCSVBaseClass> next = _submodulesToLoad.front();
    next->load(bind(this, &DefinitionLoaderCSVBaseClass::onSubmoduleComplete), "", _preferEmbedded);
}

void DefinitionLoaderCSVBaseClass::onSubmoduleComplete() {
    if (_submodulesToLoad.empty()) return;
    _submodulesLoaded.push_back(_submodulesToLoad.front());
    _submodulesToLoad.erase(_submodulesToLoad.begin());
    loadSubmodule();
}

void DefinitionLoaderCSVBaseClass::complete() {
    _loaded = true;
    _preferEmbedded = false;
    _onComplete.dispatch();
}

// Reading files

void DefinitionLoaderCSVBaseClass::process() {
    if (std::exchange(_was_process, true)) return;
    for (LoadingDataCSV& file : _loadingData_loaded) setData(file);
    for (const auto& submodule : _submodulesLoaded) submodule->process();
    dataLoaded();
}

void DefinitionLoaderCSVBaseClass::read(const std::string& text) {
    LoadingDataCSV file{_name, _name, text};
    setData(file);
    _loaded = _was_process = true;
    dataLoaded();
}

void DefinitionLoaderCSVBaseClass::setData(LoadingDataCSV& file) {
    if (file.text.empty()) {
        report("LoadingDataCSV._parseCSV", "both _resource and _data are null! " + file.resourceId);
        return;
    }
    TableData::File table = TableData::readHeader(std::exchange(file.text, ""), !_addFakeIncrementColumn);
    if (table.rowsBegin == table.text.size()) GDebug::warning("empty quarn file:" + file.resourceId);
    if (_columns.empty()) {
        _columns = table.columns;
        setupColumns();
    } else {
        auto missing = [](const std::vector<std::string>& some, const std::vector<std::string>& all) {
            return std::find_if(some.begin(), some.end(), [&](const auto& column) { return !contains(all, column); });
        };
        auto lacking = missing(_columns, table.columns), unknown = missing(table.columns, _columns);
        if (lacking != _columns.end() || unknown != table.columns.end()) {
            report("CSVLoader.setData",
                   "undefined '" + (lacking != _columns.end() ? *lacking : *unknown) + "' in " + file.id);
            return;
        }
    }
    _data.add(std::move(table), _addFakeIncrementColumn ? &_fakeIncrement : nullptr);
}

void DefinitionLoaderCSVBaseClass::setupColumns() {
    for (Column* column : _wanted) {
        auto found = std::find(_columns.rbegin(), _columns.rend(), column->_name); // the later of two
        column->_index = found != _columns.rend() ? int(_columns.rend() - found) - 1 : -1;
        if (column->_index >= 0) continue;
        MurroError::warning("DefinitionLoaderCSVBaseClass.setupColumns",
                            "Property '" + std::string(column->_name) + "' not set in " + _name);
    }
}

std::vector<std::pair<std::string, std::string>> DefinitionLoaderCSVBaseClass::describeFiles() const {
    std::vector<std::string> columns;
    if (!_addFakeIncrementColumn) columns.push_back("id");
    for (const Column* column : _wanted) columns.push_back(column->_name);
    std::vector<std::pair<std::string, std::string>> files;
    for (const LoadingDataCSV& file : _loadingData) files.emplace_back(file.resourceId, join(columns, "|") + "\n");
    for (const auto& submodule : _submodulesToLoad)
        for (const auto& file : submodule->describeFiles()) files.push_back(file);
    return files;
}

std::string DefinitionLoaderCSVBaseClass::getColumnName(int index) const {
    return index >= 0 && size_t(index) < _columns.size() ? _columns[size_t(index)] : "";
}

// Answers

Cell* DefinitionLoaderCSVBaseClass::read(const char* getter, int id, int column, bool handleUndefined, bool* isBad) {
    if (isDisposed()) return nullptr;
    std::string name = std::string("CSVLoader.") + getter;
    if (column < 0 || id == 0) {
        report(name, _name + (column < 0 ? ": p_key < 0" : ": p_id == 0"));
        if (isBad) *isBad = true;
        return nullptr;
    }
    Cell* cell = _data.getCell(id, column);
    if (!cell && !_data.has(id)) {
        MurroError::warning(name, _name + ": p_id " + formatNumber(id) + " is undefined");
        if (handleUndefined) handleUndefinedRecord();
    }
    return cell;
}

int DefinitionLoaderCSVBaseClass::getValueInt(int id, int column, bool handleUndefinedRecord) {
    Cell* cell = read("getValueInt", id, column, handleUndefinedRecord);
    if (!cell) return 0;
    if (cell->kind == Cell::TEXT) {
        cell->integer = ReflectUtil::stringToIntDef(_data.getText(*cell), 0);
        cell->kind = Cell::INTEGER;
    }
    return cell->kind == Cell::INTEGER ? cell->integer : cell->kind == Cell::NUMBER ? truncToInt(cell->number) : 0;
}

std::string DefinitionLoaderCSVBaseClass::getValueString(int id, int column, bool handleUndefinedRecord) {
    Cell* cell = read("getValueString", id, column, handleUndefinedRecord);
    if (!cell) return "";
    switch (cell->kind) {
    case Cell::TEXT:
        if (cell->length) return std::string(_data.getText(*cell));
        cell->kind = Cell::NOTHING;
        return "";
    case Cell::INTEGER: return formatNumber(cell->integer);
    case Cell::NUMBER: return formatNumber(cell->number);
    default: return "";
    }
}

double DefinitionLoaderCSVBaseClass::getValueNumber(int id, int column) {
    bool isBad = false;
    Cell* cell = read("getValueNumber", id, column, true, &isBad);
    if (!cell) return isBad ? std::nan("") : 0;
    if (cell->kind == Cell::TEXT) {
        cell->number = ReflectUtil::stringToFloat(_data.getText(*cell));
        cell->kind = Cell::NUMBER;
    }
    return cell->kind == Cell::NUMBER ? cell->number : cell->kind == Cell::INTEGER ? cell->integer : std::nan("");
}

const std::vector<int>& DefinitionLoaderCSVBaseClass::getValueVectorInt(int id, int column, bool removeZero,
                                                                        const std::string& separator) {
    static const std::vector<int> none;
    Cell* cell = read("getValueVectorInt", id, column, true);
    if (!cell) return none;
    if (cell->kind == Cell::TEXT) {
        std::vector<int> list;
        if (cell->length)
            for (const std::string& item : split(_data.getText(*cell), separator))
                if (int number = ReflectUtil::stringToIntDef(item, 0); !removeZero || number > 0)
                    list.push_back(number);
        _data.integers.push_back(std::move(list));
        cell->list = uint32_t(_data.integers.size() - 1);
        cell->kind = Cell::INTEGERS;
    }
    return cell->kind == Cell::INTEGERS ? _data.integers[cell->list] : none;
}

const std::vector<std::string>& DefinitionLoaderCSVBaseClass::getValueVectorString(int id, int column,
                                                                                   const std::string& separator) {
    static const std::vector<std::string> none;
    Cell* cell = read("getValueVectorString", id, column, true);
    if (!cell) return none;
    if (cell->kind == Cell::TEXT) {
        std::vector<std::string> list = split(_data.getText(*cell), separator);
        std::erase(list, "");
        _data.texts.push_back(std::move(list));
        cell->list = uint32_t(_data.texts.size() - 1);
        cell->kind = Cell::TEXTS;
    }
    return cell->kind == Cell::TEXTS ? _data.texts[cell->list] : none;
}

int DefinitionLoaderCSVBaseClass::getEarlyRebalanceAbTestGroupId(IGroupLoader* groupLoader, int,
                                                                 const std::vector<int>& abTestIds) const {
    for (int id : abTestIds)
        if (groupLoader->getGroup(id) == earlyRebalanceGroup) return id;
    return 0;
}

// A table that lacks what it should hold is probably an old copy: the next start fetches it anew.

void DefinitionLoaderCSVBaseClass::handleUndefinedRecord() {
    if (_strict < 1) return;
    for (const LoadingDataCSV& file : _loadingData_loaded)
        if (isPerhapsOld(file.resourceId) && LocalStorageService::assets()->deleteFile(file.resourceId))
            MurroError::info("DefinitionLoaderCSVBaseClass.handleUndefinedRecord - Deleted " + file.resourceId);
    if (_strict == 2) throw std::runtime_error("CSVLoader " + _name + " undefined def_id");
}

void DefinitionLoaderCSVBaseClass::dispose_protected() {
    _submodulesToLoad.clear();
    for (const auto& submodule : std::exchange(_submodulesLoaded, {})) submodule->dispose();
    _loadingData.clear();
    if (_retryActuator) _retryActuator->abort();
    _data = {};
    _columns.clear();
    AbstractGameObject::dispose_protected();
}
