#include "desk/art/Film.h"
#include "desk/art/Picture.h"
#include "desk/art/Sound.h"
#include "engine/files/GFileSystem.h"
#include "engine/textures/GBitmap.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <stdexcept>
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswscale/swscale.h>
}

namespace {

constexpr int WIDTH = 1280, HEIGHT = 720, RATE = 24;
constexpr double INTRO = 7, ADVERT = 6;                     // seconds

double ease(double t) {
    t = std::clamp(t, 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

std::string dark(double opacity) {
    return opacity <= 0 ? ""
                        : "<rect width=\"1280\" height=\"720\" fill=\"#000\" fill-opacity=\"" +
                              std::to_string(std::min(1.0, opacity)) + "\"/>";
}

/// Night over the hills, a miner's lamp comes up, then the title.
Picture drawIntro(double time, const Picture& sky, const Picture& hills, const Picture& title) {
    Picture frame(WIDTH, HEIGHT);
    frame.picture(sky, 0, 0, WIDTH, HEIGHT);
    double rise = ease(time / 3);
    frame.emoji("🌙", 1040 - time * 6, 150 - time * 3, 110);
    frame.picture(hills, 0, (1 - rise) * 260, WIDTH, HEIGHT);
    frame.emoji("⛏️", 640, 560 - rise * 40 + std::sin(time * 5) * 8, 120 * rise + 1);
    double shown = ease((time - 2.6) / 0.8),
           size = shown * (1 + 0.12 * std::sin(std::min(1.0, (time - 2.6) / 1.1) * M_PI));
    if (size > 0.01) frame.picture(title, 640 - 500 * size, 250 - 110 * size, 1000 * size, 220 * size);
    frame.svg(dark(std::max(1 - time / 0.8, (time - INTRO + 0.8) / 0.8)));
    return frame;
}

/// What a player watches for a reward here: lemons drop into a glass, and it is filled. A ring counts the seconds.
Picture drawAdvert(double time, const Picture& kitchen, const Picture& slogan) {
    Picture frame(WIDTH, HEIGHT);
    frame.picture(kitchen, 0, 0, WIDTH, HEIGHT);
    double full = ease((time - 0.8) / 3), top = 560 - 250 * full;
    frame.svg("<path d=\"M" + std::to_string(556 - 16 * full) + " " + std::to_string(top) + " L" +
              std::to_string(724 + 16 * full) + " " + std::to_string(top) +
              " L720 560 L560 560 z\" fill=\"#ffe25a\"/>"
              "<path d=\"M530 280 L560 566 H720 L750 280\" fill=\"none\" stroke=\"#fff\" stroke-width=\"12\" "
              "stroke-linejoin=\"round\" stroke-opacity=\".9\"/>");
    for (int i = 0; i < 4; ++i) {
        double fall = (time - 0.4 - i * 0.75) / 0.7;
        if (fall > 0 && fall < 1) frame.emoji("🍋", 610 + i % 2 * 60, -60 + (top + 60) * fall * fall, 96);
    }
    if (time > 3.4) frame.emoji("🧊", 610 + std::sin(time * 3) * 6, top + 26, 70);
    double shown = ease((time - 3.6) / 0.6),
           size = shown * (1 + 0.12 * std::sin(std::clamp((time - 3.6) / 1.0, 0.0, 1.0) * M_PI));
    if (size > 0.01) frame.picture(slogan, 640 - 500 * size, 130 - 90 * size, 1000 * size, 180 * size);
    double left = std::max(0.0, 1 - time / ADVERT), angle = left * 2 * M_PI;
    frame.svg("<circle cx=\"90\" cy=\"90\" r=\"44\" fill=\"#000\" fill-opacity=\".45\"/><path d=\"M90 52 A38 38 0 " +
              std::string(left > 0.5 ? "1" : "0") + " 1 " + std::to_string(90 + 38 * std::sin(std::min(angle, 6.27))) +
              " " + std::to_string(90 - 38 * std::cos(std::min(angle, 6.27))) +
              "\" fill=\"none\" stroke=\"#fff\" stroke-width=\"8\"/>");
    frame.text(std::to_string(int(std::ceil(ADVERT - time))), 90, 90, 44, "#ffffff", "#000000", 0);
    frame.svg(dark(1 - time / 0.3));
    return frame;
}

[[noreturn]] void fail(const std::string& what) { throw std::runtime_error("A film can't be written: " + what); }

/// The film's second stream: a tune, encoded before the pictures.
struct FilmSound {
    AVStream* stream = nullptr;
    AVCodecContext* encoder = nullptr;

    void open(AVFormatContext* file) {
        const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_AAC);
        if (!codec) fail("there is no encoder for its sound");
        stream = avformat_new_stream(file, nullptr);
        encoder = avcodec_alloc_context3(codec);
        encoder->sample_fmt = AV_SAMPLE_FMT_FLTP;
        encoder->sample_rate = Sound::RATE;
        encoder->ch_layout = AV_CHANNEL_LAYOUT_MONO;
        encoder->bit_rate = 96000;
        encoder->time_base = {1, Sound::RATE};
        encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
        if (avcodec_open2(encoder, codec, nullptr) < 0 ||
            avcodec_parameters_from_context(stream->codecpar, encoder) < 0)
            fail("the format of its sound is refused");
    }

    void write(AVFormatContext* file, const std::vector<float>& samples) {
        AVFrame* frame = av_frame_alloc();
        frame->format = encoder->sample_fmt;
        frame->ch_layout = encoder->ch_layout;
        frame->sample_rate = encoder->sample_rate;
        frame->nb_samples = encoder->frame_size;
        av_frame_get_buffer(frame, 0);
        AVPacket* packet = av_packet_alloc();
        auto encode = [&](AVFrame* next) {
            if (avcodec_send_frame(encoder, next) < 0) fail("its sound is refused");
            while (avcodec_receive_packet(encoder, packet) >= 0) {
                av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
                packet->stream_index = stream->index;
                av_interleaved_write_frame(file, packet);
            }
        };
        size_t size = size_t(encoder->frame_size);
        for (size_t at = 0; at < samples.size(); at += size) {
            av_frame_make_writable(frame);
            auto* to = reinterpret_cast<float*>(frame->data[0]);
            for (size_t i = 0; i < size; ++i) to[i] = at + i < samples.size() ? samples[at + i] : 0;
            frame->pts = int64_t(at);
            encode(frame);
        }
        encode(nullptr);
        av_packet_free(&packet);
        av_frame_free(&frame);
        avcodec_free_context(&encoder);
    }
};

/// Writes it as the game plays it.
void saveFilm(const std::string& path, double seconds, const Sound& tune, const std::function<Picture(double)>& draw) {
    GFileSystem::createDirectory(GFileSystem::getParent(path));
    AVFormatContext* file = nullptr;
    avformat_alloc_output_context2(&file, nullptr, "mp4", path.c_str());
    const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_MPEG4);
    if (!file || !codec) fail("there is no encoder");
    AVStream* stream = avformat_new_stream(file, nullptr);
    AVCodecContext* encoder = avcodec_alloc_context3(codec);
    encoder->width = WIDTH;
    encoder->height = HEIGHT;
    encoder->time_base = {1, RATE};
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->flags |= AV_CODEC_FLAG_QSCALE | AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
    encoder->global_quality = 5 * FF_QP2LAMBDA;
    file->flags |= AVFMT_FLAG_BITEXACT;
    if (avcodec_open2(encoder, codec, nullptr) < 0 || avcodec_parameters_from_context(stream->codecpar, encoder) < 0)
        fail("its format is refused");
    FilmSound sound;
    sound.open(file);
    if (avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE) < 0 || avformat_write_header(file, nullptr) < 0) fail(path);

    sound.write(file, tune.getSamples());

    SwsContext* convert = sws_getContext(WIDTH, HEIGHT, AV_PIX_FMT_RGBA, WIDTH, HEIGHT, AV_PIX_FMT_YUV420P,
                                         SWS_BILINEAR, nullptr, nullptr, nullptr);
    AVFrame* frame = av_frame_alloc();
    frame->format = AV_PIX_FMT_YUV420P;
    frame->width = WIDTH;
    frame->height = HEIGHT;
    av_frame_get_buffer(frame, 0);
    AVPacket* packet = av_packet_alloc();
    auto encode = [&](AVFrame* next) {
        if (avcodec_send_frame(encoder, next) < 0) fail("a frame is refused");
        while (avcodec_receive_packet(encoder, packet) >= 0) {
            av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
            av_interleaved_write_frame(file, packet);
        }
    };
    for (int i = 0; i < int(seconds * RATE); ++i) {
        Ref<GBitmap> picture = draw(double(i) / RATE).toBitmap();
        const uint8_t* rows[] = {picture->data()};
        int lengths[] = {WIDTH * 4};
        av_frame_make_writable(frame);
        sws_scale(convert, rows, lengths, 0, HEIGHT, frame->data, frame->linesize);
        frame->pts = i;
        encode(frame);
        Object::sweep();
    }
    encode(nullptr);
    av_write_trailer(file);
    sws_freeContext(convert);
    av_packet_free(&packet);
    av_frame_free(&frame);
    avcodec_free_context(&encoder);
    avio_closep(&file->pb);
    avformat_free_context(file);
}

} // namespace

void saveIntro(const std::string& path) {
    Picture sky(WIDTH, HEIGHT), hills(WIDTH, HEIGHT), title(1000, 220);
    std::string stars;
    for (int i = 0; i < 70; ++i)
        stars += "<circle cx=\"" + std::to_string(i * 197 % 1280) + "\" cy=\"" + std::to_string(i * 89 % 420) +
                 "\" r=\"" + std::to_string(1 + i % 3) + "\" fill=\"#fff6d8\" fill-opacity=\".8\"/>";
    sky.svg("<defs><linearGradient id=\"night\" x2=\"0\" y2=\"1\"><stop stop-color=\"#171233\"/><stop offset=\"1\" "
            "stop-color=\"#6a3f63\"/></linearGradient></defs>"
            "<rect width=\"1280\" height=\"720\" fill=\"url(#night)\"/>" +
            stars);
    hills.svg("<path d=\"M0 470 Q220 330 470 450 T900 420 T1280 460 V1000 H0 z\" fill=\"#3f2a3d\"/><path d=\"M0 560 "
              "Q300 450 640 560 T1280 540 V1000 H0 z\" fill=\"#5d4439\"/>"
              "<path d=\"M520 720 v-70 a120 130 0 0 1 240 0 v70 z\" fill=\"#1f1418\" stroke=\"#7a4524\" "
              "stroke-width=\"22\"/>");
    title.text("MURRO", 500, 110, 200, "#ffe27a", "#7a4524", 12);
    Sound tune(INTRO);                                     // the lamp comes up, then the name
    tune.notes(0.6, 0.42, {-21, -14, -9, -5, -2}, 0.3, Sound::PLUCK, 2)
        .notes(2.7, 0.16, {3, 7, 10, 15}, 0.35, Sound::BELL, 5)
        .tone(2.7, 3.6, 110, 110, 0.2, Sound::TRIANGLE)
        .notes(4, 0.32, {19, 15, 22}, 0.25, Sound::BELL, 4)
        .echo(0.24, 0.25);
    saveFilm(path, INTRO, tune, [&](double time) { return drawIntro(time, sky, hills, title); });
}

void saveAdvert(const std::string& path) {
    Picture kitchen(WIDTH, HEIGHT), slogan(1000, 180);
    std::string rays;
    for (int i = 0; i < 18; ++i) {
        double from = i * M_PI / 9, to = from + M_PI / 18;
        rays += "<path d=\"M640 420 L" + std::to_string(640 + 1000 * std::cos(from)) + " " +
                std::to_string(420 + 1000 * std::sin(from)) + " L" + std::to_string(640 + 1000 * std::cos(to)) + " " +
                std::to_string(420 + 1000 * std::sin(to)) + " z\" fill=\"#fff\" fill-opacity=\".12\"/>";
    }
    kitchen.svg("<rect width=\"1280\" height=\"720\" fill=\"#35a7b8\"/>" + rays +
                "<rect y=\"566\" width=\"1280\" height=\"154\" fill=\"#c98746\"/><rect y=\"566\" width=\"1280\" "
                "height=\"14\" fill=\"#e9ad6a\"/>");
    slogan.text("Granny's lemonade!", 500, 90, 110, "#fff7c2", "#1d5f6b", 12);
    Sound tune(ADVERT);
    tune.notes(0.3, 0.25, {3, 7, 10, 7, 3, 7, 10, 15, 12, 10, 7, 10, 3, 7, 10, 15, 19, 22}, 0.3, Sound::PLUCK, 3);
    saveFilm(path, ADVERT, tune, [&](double time) { return drawAdvert(time, kitchen, slogan); });
}
