#pragma once
#include "base/Callback.h"
#include <string>

/// A sound that is ready to be played.
class IAudioClip : public Object {
public:
    virtual double getLength() const = 0; // seconds
};

/// One playing of a clip. Disposing it ends the sound.
class IAudioSource : public Object {
public:
    virtual IAudioClip* getClip() const = 0;
    virtual void play(double fromSecond = 0) = 0;
    virtual void pause() = 0;
    virtual void unpause() = 0;
    virtual bool isPlaying() const = 0;
    virtual double getPosition() const = 0; // seconds
    virtual double getVolume() const = 0; // 1: as recorded
    virtual void setVolume(double value) = 0;
    virtual double getPan() const = 0; // -1 left, 1 right
};

/// The loudspeaker. It falls silent while the game is away.
class IAudioDevice : public Object {
public:
    using Loaded = Callback<IAudioClip*, const std::string&>; // null and the reason when the file is broken
    /// Reads an Ogg Vorbis file in the background. Long ones are decoded while they play.
    virtual void load(const std::string& path, const Loaded& loaded) = 0;
    virtual Ref<IAudioSource> createSource(IAudioClip* clip) = 0;

    static void init(Ref<IAudioDevice> device);
    static IAudioDevice* instance(); // null before the host has begun
};
