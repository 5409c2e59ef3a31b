/*
 * Loads an effect in two steps: the XML prototype at path + id, then the picture it names, from
 * the same path. Content that arrives but can't be used is fetched anew through refetch, and if
 * that is refused the load ends in fail. Only success dispatches onLoaded, so listeners of a
 * failed load stay registered and hear the next one that works.
 */
#include "game/media/particles/ParticlesInstance.h"
#include "base/Text.h"
#include "engine/GDebug.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/textures/GTextureManager.h"
#include "game/backend/storage/LocalStorageService.h"

void ParticlesInstance::load(const std::string& newPath, const std::string& newId) {
    id = newId;
    path = newPath;
    // Has to be set before the request: a refused request runs into fail, which clears it, and
    // ParticlesManager starts no new load while it is true.
    loading = true;
    if (!LocalStorageService::assets()->load(path + id, bind(this, &ParticlesInstance::onXMLComplete),
                                             bind(this, &ParticlesInstance::onFileFailed)))
        fail("the prototype can't be had");
}

std::string ParticlesInstance::getTextureName() const {
    // The prototype writes a texture as "@flake"; the file and the texture id are both "flake".
    return particle_prototype ? replaceAll(particle_prototype->get("texture"), "@", "") : "";
}

void ParticlesInstance::onXMLComplete(const Resource& resource) {
    try {
        particle_prototype = GXmlPrototypeParser::fromXml(resource.getAsString(), path + id);
    } catch (const std::exception& error) {
        // True means that another fetch is under way and this method will run again with its
        // result, so loading stays true.
        if (!refetch(id, &ParticlesInstance::onXMLComplete)) fail(error.what());
        return;
    }
    std::string name = getTextureName();
    if (name.empty()) { // a page of the web can be read like one
        if (!refetch(id, &ParticlesInstance::onXMLComplete)) fail("the prototype names no texture");
        return;
    }
    if (!LocalStorageService::assets()->load(path + name, bind(this, &ParticlesInstance::onImgComplete),
                                             bind(this, &ParticlesInstance::onFileFailed)))
        fail("the texture " + name + " can't be had");
}

void ParticlesInstance::onImgComplete(const Resource& resource) {
    std::string name = getTextureName();
    // A texture that already has this name is used in place of the fetched picture. The share from
    // found leaves it alive when this instance is disposed, while a texture made below goes with
    // its share.
    if (GTexture* known = GTextureManager::getTexture(name)) {
        _share = GTextureShare::found(known);
        onParticlePngLoaded(known);
    } else if (resource.bitmap) {
        _share = GTextureShare(GTextureManager::createTexture(name, *resource.bitmap));
        onParticlePngLoaded(_share.get());
    } else {
        // Here the picture is still undecoded, and the texture comes later or, if the bytes are no
        // picture, as null, which leads to a refetch.
        GTextureManager::createTextureLater(name, resource.getAsString(), 1, bind(this, [this](GTexture* made) {
                                                if (made) _share = GTextureShare(made);
                                                onParticlePngLoaded(made);
                                            }));
    }
}

void ParticlesInstance::onParticlePngLoaded(GTexture* made) {
    if (!made) {
        if (!refetch(getTextureName(), &ParticlesInstance::onImgComplete)) fail("its texture can't be read");
        return;
    }
    texture = made->getId();
    loading = false;
    // Both flags change before the dispatch, so a listener that asks the manager for this effect
    // again is answered at once.
    loaded = true;
    onLoaded.dispatch(this);
}

bool ParticlesInstance::refetch(const std::string& file, void (ParticlesInstance::*loaded)(const Resource&)) {
    return LocalStorageService::assets()->refetch(path + file, bind(this, loaded),
                                                  bind(this, &ParticlesInstance::onFileFailed));
}

void ParticlesInstance::onFileFailed(const LoadError& error) { fail(error.message); }

void ParticlesInstance::fail(const std::string& reason) {
    // Enough to let the manager start over on the same instance; listeners are kept.
    loading = false;
    GDebug::error("Particles " + path + id + ": " + reason);
}

void ParticlesInstance::dispose_protected() {
    loading = loaded = false;
    texture.clear();
    // Lets go of the texture, which removes it if this instance made it.
    _share = {};
    particle_prototype = nullptr;
    AbstractGameObject::dispose_protected();
}
