#pragma once
#include "client/AbstractGameObject.h"
#include "client/signals/BaseSignal.h"
#include "engine/gui/GPrototype.h"
#include "engine/textures/GTextureShare.h"
#include <string>

struct LoadError;
struct Resource;

/// An effect that a prototype describes, with the texture it names. Everybody who shows the effect shares it and makes
/// a node of his own from the prototype.
class ParticlesInstance : public AbstractGameObject {
public:
    ParticlesInstance() { addCallback(onLoaded); }
    void load(const std::string& path, const std::string& id);

    std::string id, path;
    bool loading = false, loaded = false;
    Ref<GPrototype> particle_prototype;
    std::string texture; // its id; empty for none
    Signal1<ParticlesInstance*> onLoaded;

protected:
    void dispose_protected() override;

private:
    void onXMLComplete(const Resource& resource);
    void onImgComplete(const Resource& resource);
    void onParticlePngLoaded(GTexture* made);
    void onFileFailed(const LoadError& error);
    bool refetch(const std::string& file, void (ParticlesInstance::*loaded)(const Resource&));
    void fail(const std::string& reason); // the next load tries again
    std::string getTextureName() const;
    GTextureShare _share;
};
