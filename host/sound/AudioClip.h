#pragma once
#include "host/services/IAudioDevice.h"
#include <cstdint>
#include <memory>
#include <vector>

/// Reads the samples of an Ogg Vorbis file piece by piece. Every source of a streamed clip has a reader of its own.
class VorbisReader {
public:
    explicit VorbisReader(std::shared_ptr<const std::string> bytes);
    ~VorbisReader();
    VorbisReader(const VorbisReader&) = delete;

    const std::string& getError() const { return _error; } // "" when the file is sound
    int getChannels() const { return _channels; } // 1 or 2
    int getRate() const { return _rate; }
    double getLength() const { return _length; } // seconds
    void seek(double second);
    std::vector<int16_t> read(size_t frames); // fewer at the end

private:
    struct File;
    std::unique_ptr<File> _file;
    std::string _error;
    int _channels = 0, _rate = 0;
    double _length = 0;
};

/// A short sound as samples, a long one as its file.
class AudioClip : public IAudioClip {
public:
    static constexpr double LONGEST_WHOLE = 12; // seconds that are kept as samples
    struct Data {
        std::shared_ptr<const std::string> file; // of a streamed clip, else null
        std::vector<int16_t> samples;
        int channels = 1, rate = 44100;
        double length = 0;
        std::string error;
        static Data read(const std::string& path); // on any thread
    };
    explicit AudioClip(Data&& data) : _data(std::move(data)) {}
    double getLength() const override { return _data.length; }
    const Data& getData() const { return _data; }
    uint32_t buffer = 0; // the device's copy of the samples

protected:
    void onDispose() override;

private:
    Data _data;
};
