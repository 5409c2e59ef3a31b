/*
 * Keeps one ParticlesInstance for each id, so a later request joins the load under way or is
 * answered at once. The id alone is the key; the path counts only when a load starts.
 */
#include "game/media/particles/ParticlesManager.h"

ParticlesInstance* ParticlesManager::load(const std::string& path, const std::string& id,
                                          const Callback<ParticlesInstance*>& callback) {
    Ref<ParticlesInstance>& place = _particlesInstances[id];
    if (!place || place->isDisposed()) place = make<ParticlesInstance>();
    // The callback may dispose the effect and empty its place in the map; this reference keeps it
    // alive meanwhile.
    Ref<ParticlesInstance> instance = place;
    if (instance->loaded) {
        callback(instance);
        return instance;
    }
    if (callback) instance->onLoaded.addOnce(callback);
    if (!instance->loading) instance->load(path, id);
    return instance;
}

void ParticlesManager::disposeParticles(ParticlesInstance* instance) {
    if (!instance) return;
    Ref<ParticlesInstance> held(instance);
    auto place = _particlesInstances.find(instance->id);
    // A newer instance may have taken the place under the same id, and it must stay.
    if (place != _particlesInstances.end() && place->second == held) place->second = nullptr;
    held->dispose();
}

void ParticlesManager::dispose_protected() {
    // The map is emptied first, so nothing that disposal sets off can change it during the loop.
    for (auto& [id, instance] : std::exchange(_particlesInstances, {}))
        if (instance) instance->dispose();
    GameManagerInstance::dispose_protected();
}
