#include "host/sound/AudioDevice.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/files/BackgroundWork.h"
#include "host/device/HostDevice.h"
#include "host/sound/AudioSource.h"
#include <AL/alc.h>
#include <memory>

namespace {
Ref<IAudioDevice>& installed() {
    static auto* device = new Ref<IAudioDevice>;
    return *device;
}
} // namespace

void IAudioDevice::init(Ref<IAudioDevice> device) { installed() = device; }
IAudioDevice* IAudioDevice::instance() { return installed(); }

AudioDevice::AudioDevice(bool silent) {
    if (!silent) {
        ALCdevice* device = alcOpenDevice(nullptr);
        ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;
        if (context && alcMakeContextCurrent(context)) {
            _device = device;
            _context = context;
        } else {
            GDebug::warning("This machine has no sound");
            if (context) alcDestroyContext(context);
            if (device) alcCloseDevice(device);
        }
    }
    Engine::instance().onUpdate.add(bind(this, &AudioDevice::update));
    HostDevice::onFocusChanged().add(bind(this, &AudioDevice::onFocusChanged));
}

void AudioDevice::onDispose() {
    for (const WeakRef<AudioSource>& source : _streamed)
        if (source) source->dispose();
    if (_context) {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(static_cast<ALCcontext*>(_context));
        alcCloseDevice(static_cast<ALCdevice*>(_device));
    }
    _context = _device = nullptr;
    IAudioDevice::onDispose();
}

void AudioDevice::load(const std::string& path, const Loaded& loaded) {
    auto data = std::make_shared<AudioClip::Data>();
    data->error = "no memory";
    BackgroundWork::run([data, path] { *data = AudioClip::Data::read(path); }, ::bind([data, loaded] {
                            std::string error = data->error;
                            if (!error.empty()) return loaded(nullptr, error);
                            Ref<AudioClip> clip = make<AudioClip>(std::move(*data));
                            loaded(clip, "");
                        }));
}

Ref<IAudioSource> AudioDevice::createSource(IAudioClip* clip) {
    auto* own = dynamic_cast<AudioClip*>(clip);
    if (!own) return nullptr;
    Ref<AudioSource> source = make<AudioSource>(own, isHeard());
    if (source->isStreamed()) _streamed.push_back(source);
    return source;
}

void AudioDevice::update() {
    std::erase_if(_streamed, [](const WeakRef<AudioSource>& source) { return !source; });
    for (const WeakRef<AudioSource>& source : _streamed) source->refill();
}

void AudioDevice::onFocusChanged(bool hasFocus) {
    AudioSource::setAway(!hasFocus);
    if (!_device || !alcIsExtensionPresent(static_cast<ALCdevice*>(_device), "ALC_SOFT_pause_device")) return;
    using Switch = void (*)(ALCdevice*);
    const char* name = hasFocus ? "alcDeviceResumeSOFT" : "alcDevicePauseSOFT";
    if (auto change = reinterpret_cast<Switch>(alcGetProcAddress(static_cast<ALCdevice*>(_device), name)))
        change(static_cast<ALCdevice*>(_device));
}
