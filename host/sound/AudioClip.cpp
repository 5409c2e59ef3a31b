#include "host/sound/AudioClip.h"
#include <AL/al.h>
#include <algorithm>
#include <cstring>
#include <fstream>
#include <sstream>
#include <vorbis/vorbisfile.h>

struct VorbisReader::File {
    std::shared_ptr<const std::string> bytes;
    size_t position = 0;
    OggVorbis_File vorbis{};
    bool open = false;

    static size_t read(void* to, size_t size, size_t count, void* from) {
        auto* file = static_cast<File*>(from);
        size_t length = std::min(size * count, file->bytes->size() - file->position);
        std::memcpy(to, file->bytes->data() + file->position, length);
        file->position += length;
        return size ? length / size : 0;
    }
    static int seek(void* from, ogg_int64_t offset, int whence) {
        auto* file = static_cast<File*>(from);
        ogg_int64_t start = whence == SEEK_CUR   ? ogg_int64_t(file->position)
                            : whence == SEEK_END ? ogg_int64_t(file->bytes->size())
                                                 : 0;
        if (start + offset < 0 || start + offset > ogg_int64_t(file->bytes->size())) return -1;
        file->position = size_t(start + offset);
        return 0;
    }
    static long tell(void* from) { return long(static_cast<File*>(from)->position); }
};

VorbisReader::VorbisReader(std::shared_ptr<const std::string> bytes) : _file(std::make_unique<File>()) {
    _file->bytes = std::move(bytes);
    ov_callbacks access{&File::read, &File::seek, nullptr, &File::tell};
    if (ov_open_callbacks(_file.get(), &_file->vorbis, nullptr, 0, access)) {
        _error = "this is no Ogg Vorbis sound";
        return;
    }
    _file->open = true;
    vorbis_info* info = ov_info(&_file->vorbis, -1);
    _channels = info->channels;
    _rate = int(info->rate);
    _length = std::max(0.0, ov_time_total(&_file->vorbis, -1));
    if (_channels != 1 && _channels != 2) _error = "only one or two channels can be played";
}

VorbisReader::~VorbisReader() {
    if (_file->open) ov_clear(&_file->vorbis);
}

void VorbisReader::seek(double second) {
    if (_file->open) ov_time_seek(&_file->vorbis, std::clamp(second, 0.0, _length));
}

std::vector<int16_t> VorbisReader::read(size_t frames) {
    std::vector<int16_t> samples(frames * size_t(std::max(_channels, 1)));
    size_t done = 0, wanted = samples.size() * sizeof(int16_t);
    int section = 0;
    while (_error.empty() && done < wanted) {
        long got = ov_read(&_file->vorbis, reinterpret_cast<char*>(samples.data()) + done,
                           int(std::min<size_t>(wanted - done, 1 << 16)), 0, 2, 1, &section);
        if (got == OV_HOLE) continue; // a damaged place: go on behind it
        if (got <= 0) break;
        done += size_t(got);
    }
    samples.resize(done / sizeof(int16_t));
    return samples;
}

AudioClip::Data AudioClip::Data::read(const std::string& path) {
    Data data;
    std::ifstream file(path, std::ios::binary);
    std::ostringstream content;
    if (file) content << file.rdbuf();
    auto bytes = std::make_shared<const std::string>(std::move(content).str());
    if (bytes->empty()) {
        data.error = "the file can't be read";
        return data;
    }
    VorbisReader reader(bytes);
    data.error = reader.getError();
    data.channels = reader.getChannels();
    data.rate = reader.getRate();
    data.length = reader.getLength();
    if (!data.error.empty()) return data;
    if (data.length > LONGEST_WHOLE) data.file = bytes;
    else data.samples = reader.read(size_t(data.length * data.rate) + 1);
    return data;
}

void AudioClip::onDispose() {
    if (buffer) alDeleteBuffers(1, &buffer);
    buffer = 0;
    IAudioClip::onDispose();
}
