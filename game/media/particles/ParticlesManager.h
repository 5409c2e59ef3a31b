#pragma once
#include "game/managers/GameManagerInstance.h"
#include "game/media/particles/ParticlesInstance.h"
#include <map>
#include <string>

/// Loads each effect once, however many ask for it.
class ParticlesManager : public GameManagerInstance {
public:
    /// Calls back when it is there: at once if it is already.
    ParticlesInstance* load(const std::string& path, const std::string& id,
                            const Callback<ParticlesInstance*>& callback = {});
    void disposeParticles(ParticlesInstance* instance);

protected:
    void dispose_protected() override;

private:
    std::map<std::string, Ref<ParticlesInstance>> _particlesInstances;
};
