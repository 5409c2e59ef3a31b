#include "host/video/VideoFile.h"
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

/// One stream of a file and what decodes it.
struct VideoFile::Decoder {
    AVFormatContext* format = nullptr;
    AVCodecContext* codec = nullptr;
    SwsContext* scale = nullptr;
    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    int stream = -1;
    bool drained = false;

    std::string open(const std::string& path, AVMediaType type) {
        if (avformat_open_input(&format, path.c_str(), nullptr, nullptr) < 0) return "the file can't be read";
        if (avformat_find_stream_info(format, nullptr) < 0) return "this is no film";
        const AVCodec* known = nullptr;
        stream = av_find_best_stream(format, type, -1, -1, &known, 0);
        if (stream < 0 || !known)
            return type == AVMEDIA_TYPE_VIDEO ? "there are no pictures in it" : "there is no sound in it";
        codec = avcodec_alloc_context3(known);
        if (avcodec_parameters_to_context(codec, format->streams[stream]->codecpar) < 0 ||
            avcodec_open2(codec, known, nullptr) < 0)
            return "its kind is not supported";
        return "";
    }
    /// The next picture or piece of sound, in `frame`; false at the end.
    bool next() {
        while (true) {
            int got = avcodec_receive_frame(codec, frame);
            if (got >= 0) return true;
            if (got != AVERROR(EAGAIN) || drained) return false;
            bool ours = false;
            while (!ours && av_read_frame(format, packet) >= 0) {
                ours = packet->stream_index == stream;
                if (ours) avcodec_send_packet(codec, packet); // a damaged one is passed over
                av_packet_unref(packet);
            }
            if (!ours) {
                drained = true;
                avcodec_send_packet(codec, nullptr);
            }
        }
    }
    double secondsOf(int64_t stamp) const { return double(stamp) * av_q2d(format->streams[stream]->time_base); }
    ~Decoder() {
        sws_freeContext(scale);
        av_frame_free(&frame);
        av_packet_free(&packet);
        avcodec_free_context(&codec);
        avformat_close_input(&format);
    }
};

VideoFile::VideoFile(const std::string& path) : _decoder(std::make_unique<Decoder>()) {
    _error = _decoder->open(path, AVMEDIA_TYPE_VIDEO);
    if (!_error.empty()) return;
    _width = _decoder->codec->width;
    _height = _decoder->codec->height;
    _length = double(_decoder->format->duration) / AV_TIME_BASE;
    if (_width <= 0 || _height <= 0) _error = "its pictures have no size";
}

VideoFile::~VideoFile() = default;

void VideoFile::seek(double second) {
    if (!_error.empty() || second <= 0) return;
    av_seek_frame(_decoder->format, -1, int64_t(second * AV_TIME_BASE), AVSEEK_FLAG_BACKWARD);
    avcodec_flush_buffers(_decoder->codec);
    _decoder->drained = false;
    _from = second; // what lies between the key picture and there is passed over
}

std::vector<VideoFile::Frame> VideoFile::read(int count) {
    std::vector<Frame> frames;
    while (_error.empty() && int(frames.size()) < count && _decoder->next()) {
        AVFrame* raw = _decoder->frame;
        Frame frame;
        frame.time = _decoder->secondsOf(raw->best_effort_timestamp);
        if (frame.time < _from) continue;
        _decoder->scale =
            sws_getCachedContext(_decoder->scale, raw->width, raw->height, AVPixelFormat(raw->format), _width, _height,
                                 AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
        frame.picture.width = _width;
        frame.picture.height = _height;
        frame.picture.bytes.resize(size_t(_width) * size_t(_height) * 4);
        uint8_t* rows[] = {frame.picture.bytes.data()};
        int lengths[] = {_width * 4};
        if (_decoder->scale) sws_scale(_decoder->scale, raw->data, raw->linesize, 0, raw->height, rows, lengths);
        frames.push_back(std::move(frame));
    }
    return frames;
}

AudioClip::Data VideoFile::readSound(const std::string& path) {
    AudioClip::Data sound;
    Decoder decoder;
    sound.error = decoder.open(path, AVMEDIA_TYPE_AUDIO);
    if (!sound.error.empty()) return sound;
    sound.channels = 2;
    sound.rate = decoder.codec->sample_rate;
    AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
    SwrContext* convert = nullptr;
    if (swr_alloc_set_opts2(&convert, &stereo, AV_SAMPLE_FMT_S16, sound.rate, &decoder.codec->ch_layout,
                            decoder.codec->sample_fmt, sound.rate, 0, nullptr) < 0 ||
        swr_init(convert) < 0) {
        swr_free(&convert);
        sound.error = "its sound is of a kind that is not supported";
        return sound;
    }
    while (decoder.next()) {
        size_t before = sound.samples.size();
        sound.samples.resize(before + size_t(decoder.frame->nb_samples) * 2);
        auto* to = reinterpret_cast<uint8_t*>(sound.samples.data() + before);
        int got = swr_convert(convert, &to, decoder.frame->nb_samples,
                              const_cast<const uint8_t**>(decoder.frame->extended_data), decoder.frame->nb_samples);
        sound.samples.resize(before + size_t(std::max(got, 0)) * 2);
    }
    swr_free(&convert);
    sound.length = double(sound.samples.size() / 2) / sound.rate;
    return sound;
}
