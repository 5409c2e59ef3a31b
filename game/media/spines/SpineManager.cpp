/*
 * Holds the skeleton loaders by id and creates spine objects on top of them. batchAddSpine
 * registers and queues a loader, batchLoad starts what is queued, and each result takes its loader
 * off the queue and starts another pass. Failed loaders are handed to _missing, which can bring
 * them back through askAgain. getSpineInstance works only for ids registered before, by
 * batchAddSpine or loadEmbeddedNpcs.
 */
#include "game/media/spines/SpineManager.h"
#include "base/Lists.h"
#include "client/log/MurroError.h"
#include "engine/textures/GBitmap.h"
#include "engine/textures/GTextureManager.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/TutorialResourceId.h"
#include "game/media/assets/MissingAssets.h"
#include "game/media/assets/QVTextureHelper.h"
#include <vector>

// Takes 0 or 1. It returns a reference so that makeShared can fill the place, and a later manager
// finds there what an earlier one made.
Ref<BaseSpine>& SpineManager::shared(int which) {
    static auto* spines = new Ref<BaseSpine>[2]; // never destroyed: they live as long as the process
    return spines[which];
}

SpineManager::SpineManager() : _missing(make<MissingAssets>()) {
    makeShared(shared(0), "loading_spine", "assets/loading/loading");
    makeShared(shared(1), "undefined", "assets/loading/undefined");
}

void SpineManager::makeShared(Ref<BaseSpine>& spine, const std::string& id, const std::string& file) {
    // A spine is reused only if its clip still has a texture; otherwise it is made anew from the
    // shipped files.
    if (GClip* clip = spine ? spine->getClip() : nullptr; clip && clip->getTexture()) {
        spine->stop();
        spine->start(); // the engine may have forgotten all listeners since the last session
        return;
    }
    EmbeddedData* shipped = EmbeddedData::instance();
    Ref<GBitmap> image = QVTextureHelper::getPicture(file + ".png");
    if (!image) {
        MurroError::warning("SpineManager.new", "No picture " + file + ".png");
        return;
    }
    spine = make<BaseSpine>();
    spine->setupEmbedded(id, shipped->getAsString(file + ".atlas"), *image, shipped->getAsString(file + ".json"));
    spine->setLoop(true);
}

void SpineManager::loadEmbeddedNpcs() {
    EmbeddedData* shipped = EmbeddedData::instance();
    for (const std::string& id : TutorialResourceId::EMBEDDED_SPINES()) {
        // The id serves as label and as url, since setupFromData brings the contents and nothing
        // is fetched.
        SPINELoader* loader = SPINELoader::getInstance(id, id);
        GTexture* texture = GTextureManager::getTexture(id);
        if (texture) MurroError::info("SpineManager.loadEmbeddedNpcs() texture already exists: " + id);
        else if (Ref<GBitmap> image = QVTextureHelper::getPicture(id + ".png"))
            texture = GTextureManager::createTexture(id, *image);
        shipped->forget(id + ".png"); // the next session reads it off the frame
        loader->setupFromData(shipped->getAsString(id + ".atlas"), texture, shipped->getAsString(id + ".json"));
        // These loaders count as loaded, so batchAddSpine for the same id returns them without
        // queueing anything.
        _spines[id] = loader;
    }
}

SPINELoader* SpineManager::batchAddSpine(const std::string& id, const std::string& mobileAsset) {
    Ref<SPINELoader>& loader = _spines[id];
    if (!loader) {
        loader = SPINELoader::getInstance(id, "mobile/graphics/" + mobileAsset);
        // Added only with a new entry, so asking for the same id again doesn't make the handlers
        // run twice.
        loader->onLoaded().add(bind(this, &SpineManager::spineLoaded_handler));
        loader->onFailed().add(bind(this, &SpineManager::spineFailed_handler));
    }
    // One under way is only hurried. One that has failed is neither loading nor loaded, so it is
    // queued for another try, which starts with batchLoad.
    if (loader->isLoading()) loader->hurry();
    else if (!loader->isLoaded()) addUnique(_spineQueue, loader);
    return loader;
}

void SpineManager::batchLoad() {
    // Files in memory answer inside `load`, and each end starts another pass: this one walks over what stands here now.
    std::vector<Ref<SPINELoader>> queue(_spineQueue.begin(), _spineQueue.end());
    for (const Ref<SPINELoader>& loader : queue) {
        if (loader->isDisposed() || loader->isLoaded()) {
            std::erase(_spineQueue, loader);
        } else if (contains(_spineQueue, loader)) {
            // It is still queued at this point. A load earlier in this pass may have started a
            // nested pass that ended this loader too, and then it must not start again.
            loader->load(); // unless it is under way
        }
    }
}

void SpineManager::spineLoaded_handler(SPINELoader* loader) {
    std::erase(_spineQueue, loader);
    _missing->forget(loader->getLabel());
    batchLoad();
}

void SpineManager::spineFailed_handler(SPINELoader* loader) {
    // It leaves the queue before batchLoad, which would otherwise load it again at once, over and
    // over if it fails inside load.
    std::erase(_spineQueue, loader);
    // The weak reference lets a loader go while it is waited for, and the callback then does
    // nothing.
    _missing->wait(loader->getLabel(), bind(this, [this, loader = WeakRef<SPINELoader>(loader)] {
                       if (loader) askAgain(loader);
                   }));
    batchLoad();
}

void SpineManager::askAgain(SPINELoader* loader) {
    // batchAddSpine adds one listener, and each BaseSpine made on the loader adds another. With
    // one spine the count is 2 and the files are asked for again; with 1 the wait is dropped.
    bool isAwaited = loader->onLoaded().getListenerCount() > 1; // by others than this manager
    if (!isAwaited) return _missing->forget(loader->getLabel());
    if (loader->isLoading() || loader->isLoaded()) return;
    addUnique(_spineQueue, loader);
    batchLoad();
}

// An unknown id is neither loaded nor failed, so false from both queries doesn't mean that it is
// loading.
bool SpineManager::isSpineLoaded(const std::string& id) const {
    auto known = _spines.find(id);
    return known != _spines.end() && known->second->isLoaded();
}

bool SpineManager::isSpineFailed(const std::string& id) const {
    auto known = _spines.find(id);
    return known != _spines.end() && known->second->isFailed();
}

void SpineManager::disposeSpine(const std::string& id) {
    auto known = _spines.find(id);
    if (known == _spines.end()) return;
    Ref<SPINELoader> loader = known->second;
    // The entry goes first, because disposing a loader during its load runs the failure listeners,
    // which should no longer find it here. The local Ref keeps it alive meanwhile.
    _spines.erase(known);
    loader->dispose();
}

SPINELoader* SpineManager::getSpineLoader(const std::string& id) const {
    auto known = _spines.find(id);
    if (known != _spines.end()) return known->second;
    MurroError::warning("getSpineInstance", "Invalid spine id " + id);
    return nullptr;
}

Ref<BaseSpine> SpineManager::getSpineInstance(const std::string& id, const Class& type, const Dynamic& properties) {
    SPINELoader* loader = getSpineLoader(id);
    if (!loader) return nullptr;
    // The class must have a registered constructor that takes a loader. One that isn't a BaseSpine
    // gives null here and is logged.
    Ref<BaseSpine> spine(dynamic_cast<BaseSpine*>(type.create({loader}).get()));
    if (!spine) {
        MurroError::warning("getSpineInstance", type.getName() + " is no spine class");
        return nullptr;
    }
    // Properties are set by their registered names, such as "index" and "id" of AutoCreationSpine.
    for (const std::string& name : properties.keys()) setProperty(*spine, name, properties[name]);
    return spine;
}

void SpineManager::dispose_protected() {
    // The map is emptied before the loop, so listeners that run during a disposal can't change
    // what is being walked over.
    for (auto& [id, loader] : std::exchange(_spines, {})) loader->dispose();
    _spineQueue.clear();
    // Cleared after the disposals, since a loader cut off during its load is added here by
    // spineFailed_handler.
    _missing->clear();
    AbstractGameObject::dispose_protected();
}
