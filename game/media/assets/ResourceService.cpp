/*
 * Reads the files of a package and turns them into textures that all askers share. getPackage
 * answers from loaded textures, joins a load under way or starts a new PackageLoader; when its
 * last file has answered, finish makes the textures and calls everyone in waiting. Both maps are
 * keyed by the descriptor's address, so a descriptor must stay in place while it is in use.
 */
#include "game/media/assets/ResourceService.h"
#include "client/log/MurroError.h"
#include "client/timers/TimeUtils.h"
#include "game/media/assets/QVTextureHelper.h"

namespace {

/// One package on its way: its files are read side by side, the first one missing fails it.
struct PackageLoader {
    const PackageDescriptor* descriptor;
    bool prefixParentId;
    double scaleFactor;
    std::map<std::string, Resource> files;
    int left = 0;
    std::string error;
    std::vector<ResourceService::OnPackage> waiting;
};

struct State {
    std::unordered_map<const PackageDescriptor*, std::shared_ptr<PackageLoader>> loaders;
    // Weak, so this map doesn't keep textures alive: once the last user lets go, lock gives null
    // and the package is loaded again.
    std::unordered_map<const PackageDescriptor*, std::weak_ptr<PackageTextures>> loaded;
};

State& state() {
    static auto* made = new State;
    return *made;
}

std::shared_ptr<PackageTextures> makeTextures(PackageLoader& loader) {
    const PackageDescriptor& d = *loader.descriptor;
    auto made = std::make_shared<PackageTextures>();
    if (d.isAtlas()) {
        GTexture* atlas = QVTextureHelper::createAtlas(d.textureId, loader.files[d.textureId].bitmap,
                                                       loader.files[d.atlasId].getAsString(), loader.prefixParentId,
                                                       loader.scaleFactor);
        // An atlas without its picture fails the package, while a single texture without one is
        // left out and the others are still delivered.
        if (!atlas) return nullptr;
        made->textures.emplace_back(atlas);
        made->ids.push_back(d.textureId);
        return made;
    }
    for (const PackageDescriptor::Texture& t : d.textures)
        if (GTexture* texture = QVTextureHelper::createTexture(t.id, loader.files[t.url].bitmap)) {
            made->textures.emplace_back(texture);
            made->ids.push_back(t.id);
        }
    return made;
}

void finish(const std::shared_ptr<PackageLoader>& loader) {
    std::shared_ptr<PackageTextures> textures;
    if (loader->error.empty()) textures = makeTextures(*loader);
    else MurroError::warning("ResourceService.onPackageLoaded", "error: " + loader->error, false);
    // Removed before the callbacks run, so that one asking for the same package again doesn't join
    // a load that is over. The local textures holds the package through the loop; afterwards it
    // lives on only if somebody kept a share.
    state().loaders.erase(loader->descriptor);
    if (textures) state().loaded[loader->descriptor] = textures;
    for (const ResourceService::OnPackage& callback : std::exchange(loader->waiting, {})) callback(textures);
}

} // namespace

void ResourceService::getPackage(const PackageDescriptor* descriptor, const OnPackage& onComplete, bool prefixParentId,
                                 double scaleFactor) {
    if (!descriptor) {
        MurroError::error("ResourceService.getPackage", "PackageDescriptor is null.");
        TimeUtils::setTimeout(bind([onComplete] { onComplete(nullptr); }), 0);
        return;
    }
    if (std::shared_ptr<PackageTextures> loaded = state().loaded[descriptor].lock()) {
        TimeUtils::setTimeout(bind([onComplete, loaded] { onComplete(loaded); }), 0);
        return;
    }
    std::shared_ptr<PackageLoader>& running = state().loaders[descriptor];
    if (running) {
        // The prefix and scale of the first request hold for everyone who joins.
        running->waiting.push_back(onComplete);
        return;
    }
    auto loader = std::make_shared<PackageLoader>(
        PackageLoader{descriptor, prefixParentId, scaleFactor, {}, 0, "", {onComplete}});
    running = loader;
    std::vector<std::string> paths;
    if (descriptor->isAtlas()) paths = {descriptor->atlasId, descriptor->textureId};
    for (const PackageDescriptor::Texture& t : descriptor->textures) paths.push_back(t.url);
    loader->left = int(paths.size());
    if (paths.empty()) TimeUtils::setTimeout(bind([loader] { finish(loader); }), 0);
    for (const std::string& path : paths)
        make<FFileLoader>(path, FFileLoader::typeOf(path))->load(bind([loader](FFileLoader* file) {
            // A failure doesn't end the wait: with two files left goes 2, 1, 0, and finish runs
            // once, with the first error.
            if (file->success) loader->files[file->getResourceId()] = file->getResult();
            else if (loader->error.empty()) loader->error = file->getResourceId() + ": " + file->error;
            if (--loader->left == 0) finish(loader);
        }));
}
