#include "game/backend/loaders/LoadersManager.h"
#include "base/Class.h"
#include "base/Numbers.h"
#include "client/log/MurroError.h"
#include "engine/tween/GTween.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"
#include "game/backend/loaders/FloorsManager.h"
#include "game/backend/loaders/ZIPLoader.h"
#include "game/backend/localization/LocalizationsLoaderCSV.h"
#include "game/backend/localization/LocalizationsLoaderXML.h"
#include "game/backend/storage/LocalStorageService.h"

namespace {

constexpr double ZIP_TIMEOUT = 30; // seconds; then the tables are fetched one by one
constexpr int LOCATION_FILES = 9;

constexpr struct {
    const char *file, *loader;
} TABLES[] = {
#define TABLE(file, Loader, Interface, getter) {file, #Loader},
#include "game/backend/loaders/Tables.inc"
#undef TABLE
};

} // namespace

void LoadersManager::init(int disableStrict) {
    if (isDisposed() || _stopped) return;
    for (const auto& [file, className] : TABLES) {
        const Class* known = Class::find(className);
        std::vector<Dynamic> arguments;
        if (_tables.size() == size_t(Number::PlayboardLoaderCSV))
            for (Number needed : {Number::BuildingsLoaderCSV, Number::UsablesLoaderCSV})
                arguments.push_back(_tables[size_t(needed)].object);
        Ref<Object> made = known ? known->create(arguments) : Ref<Object>(make<DefinitionLoaderCSVBaseClass>());
        auto* loader = dynamic_cast<DefinitionLoaderCSVBaseClass*>(made.get());
        std::string name = file;
        if (name == "locations/locations_0")
            for (int i = 0; i < LOCATION_FILES; ++i)
                loader->setUrl("locations/locations_" + formatNumber(i) + CSV_EXTENSION,
                               CSV_ROOT + "locations/locations_" + formatNumber(i) + CSV_EXTENSION);
        else loader->setUrl(name + CSV_EXTENSION, CSV_ROOT + name + CSV_EXTENSION);
        if (disableStrict == 0) loader->setStrict(name == "tiles" || name == "addons" ? 2 : 1);
        _tables.push_back({made, known ? dynamic_cast<void*>(made.get()) : nullptr});
        _queue.push_back(loader);
    }
}

void LoadersManager::load(const Callback<>& callback) {
    if (isDisposed()) return;
    _onAllLoadersParsed.addOnce(callback);
    if (Session::loadDefinitionsFromZipEnabled) loadZip();
    else loadZip_complete(nullptr);
}

void LoadersManager::loadNext() {
    if (isDisposed() || _stopped) return;
    if (_currentLoading) onLoaderFinished(std::exchange(_currentLoading, nullptr));
    if (_queue.empty()) {
        _onAllLoadersLoaded.dispatch();
        _onAllLoadersLoaded.removeAll();
        process();
        return;
    }
    _currentLoading = _queue.front();
    _queue.erase(_queue.begin());
    Ref<IBaseLoader> next = _currentLoading;
    next->load(bind(this, &LoadersManager::loadNext), "", Session::loadDefinitionsFromZipEnabled);
}

void LoadersManager::onLoaderFinished(IBaseLoader* loader) {
    _loaders.push_back(loader);
    _onLoaderLoaded.dispatch(loader);
}

void LoadersManager::process() {
    if (isDisposed()) return;
    for (size_t i = 0; i < _loaders.size(); ++i) _loaders[i]->process();
    disposeZipLoader();
    _onAllLoadersParsed.dispatch();
}

std::vector<ILocalizationsLoader*> LoadersManager::getLocalizationLoaders() {
    Ref<IBaseLoader>& loader = Session::useCrowdin ? _localizationsLoaderCSV : _localizationsLoader;
    if (!loader) {
        if (Session::useCrowdin) loader = make<LocalizationsLoaderCSV>().get();
        else loader = make<LocalizationsLoaderXML>().get();
        _loaders.push_back(loader);
    }
    return {dynamic_cast<ILocalizationsLoader*>(loader.get())};
}

std::vector<std::pair<std::string, std::string>> LoadersManager::describeFiles() const {
    std::vector<std::pair<std::string, std::string>> files;
    for (const Table& table : _tables)
        for (const auto& file : static_cast<DefinitionLoaderCSVBaseClass*>(table.object.get())->describeFiles())
            files.push_back(file);
    return files;
}

FloorsManager* LoadersManager::getFloorsManager() {
    if (!_floorsManager) _floorsManager = make<FloorsManager>();
    return _floorsManager;
}

void LoadersManager::stopLoading() {
    _stopped = true;
    for (const Ref<IBaseLoader>& loader : std::exchange(_queue, {})) ObjectAccess::objectOf(loader.get())->dispose();
    _currentLoading = nullptr;
    _onAllLoadersLoaded.removeAll();
    _onAllLoadersParsed.removeAll();
    _onLoaderLoaded.removeAll();
    disposeDelayTween();
    disposeZipLoader();
}

void LoadersManager::dispose_protected() {
    stopLoading();
    for (const Ref<IBaseLoader>& loader : std::exchange(_loaders, {})) ObjectAccess::objectOf(loader.get())->dispose();
    for (const Table& table : _tables) table.object->dispose();
    _tables.clear();
    if (_floorsManager) _floorsManager->dispose();
    AbstractGameObject::dispose_protected();
}

// All tables in one archive

void LoadersManager::loadZip() {
    bool isHere = LocalStorageService::assets()->hasOnLocal(ZIPLoader::QUARN_ZIP);
    MurroError::info(std::string("[ZIP] loading quarn.zip has on local: ") + (isHere ? "true" : "false"));
    if (isHere) return loadZip_complete(nullptr); // its files lie in the cache
    _zipLoader = make<ZIPLoader>();
    _zipLoader->onLoaded.add(bind(this, &LoadersManager::loadZip_complete));
    _zipLoader->onFailed.add(bind(this, &LoadersManager::loadZip_failed));
    _zipLoadTimeoutTween = GTween::delay(ZIP_TIMEOUT, bind(this, &LoadersManager::zipLoadTimeout));
    Ref<ZIPLoader> loader = _zipLoader;
    loader->loadUrl(ZIPLoader::QUARN_ZIP);
}

void LoadersManager::loadZip_complete(ZIPLoader*) {
    disposeDelayTween();
    onZipLoaded.dispatch();
    loadNext();
}

void LoadersManager::zipLoadTimeout() {
    MurroError::warning("loadZip", "zipLoadTimeout occurred");
    _zipLoadTimeoutTween = nullptr;
    loadZip_failed(_zipLoader);
}

void LoadersManager::loadZip_failed(ZIPLoader* loader) {
    std::string id = loader ? loader->getId() : "p_loader=null";
    disposeDelayTween();
    disposeZipLoader();
    MurroError::warning("loadZip", "LoadersManager.loadZip_failed Failed loader: " + id);
    onZipLoaded.dispatch();
    loadNext();
}

void LoadersManager::disposeDelayTween() {
    if (_zipLoadTimeoutTween) _zipLoadTimeoutTween->abort();
    _zipLoadTimeoutTween = nullptr;
}

void LoadersManager::disposeZipLoader() {
    if (_zipLoader) _zipLoader->dispose();
    _zipLoader = nullptr;
}
