/*
 * Renders two short films frame by frame and encodes them, each with its tune, as MP4 through
 * FFmpeg. saveIntro and saveAdvert draw the unchanging pictures once, then hand saveFilm a tune
 * and a function from a time in seconds to a Picture. That function depends on nothing but the
 * time and those ready pictures, so each frame can be drawn alone. saveFilm opens both streams,
 * writes the header, then the whole tune, the frames and the trailer, and the muxer needs this
 * order of header, packets and trailer.
 */
#include "desk/art/Film.h"
#include "desk/art/Ground.h"
#include "desk/art/Picture.h"
#include "desk/art/Sound.h"
#include "desk/art/puppets/Miner.h"
#include "desk/art/puppets/Shapes.h"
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

constexpr int HEIGHT = 720, RATE = 24;
constexpr int WIDE = 1600; // 20:9; a tablet shows the middle 960 of it
constexpr int WIDTH = 1280; // of an advertisement
constexpr double INTRO = 8, ADVERT = 6; // seconds

// Slow at both ends, and clamped, so callers may pass times before the start or after the end. A
// quarter of the way gives 0.0625 * 2.5 = 0.156.
double ease(double t) {
    t = std::clamp(t, 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

// Zero or less draws nothing, which lets callers pass fades that haven't begun or are long over.
// The rectangle is as wide as the intro and so covers the narrower advertisement too.
std::string dark(double opacity) {
    return opacity <= 0 ? ""
                        : "<rect width=\"1600\" height=\"720\" fill=\"#000\" fill-opacity=\"" +
                              std::to_string(std::min(1.0, opacity)) + "\"/>";
}

/// A figure of the story, with the face that it makes.
Picture drawActor(MinerLook look, const std::string& face, int pixels) {
    using namespace shapes;
    PartSheet sheet;
    drawMiner(sheet, "", look);
    std::string head = circle(0, 0, 17, look.skin), white = "#ffffff", dark = "#2b2030";
    if (!look.beard.empty())
        head += path("M-16 3q2 6 9 5q7 -2 14 0q7 1 9 -5q2 14 -16 16q-18 -2 -16 -16z", look.beard, 2.5);
    if (face == "asleep") head += stroke("M-9 4q3 2 6 0M4 4q3 2 6 0M-2 11h4", dark, 2);
    else {
        // Any face but `asleep` and `grin` gets open eyes and a round mouth; that is how
        // `listening` looks.
        bool grins = face == "grin";
        for (double x : {-6.0, 7.0})
            head += circle(x, grins ? 2 : -1, 3, dark, 0) + circle(x + 1, grins ? 1 : -2.2, 1, white, 0);
        head += grins ? path("M-8 7Q0 10 9 7Q7 15.5 0 15.5Q-6 15.5 -8 7z", white, 1.8)
                      : circle(0.5, 9, 2.6, "#7a2f2a", 1.5);
    }
    sheet.picture("now_head_front", 40, 40, head);
    return minerBody().drawPortrait(sheet, 0, 42, 45, pixels, "now_");
}

/// Light around a point; everything else lies in the dark.
std::string light(double x, double y, double radius, double darkness) {
    return "<defs><radialGradient id=\"lamp\" gradientUnits=\"userSpaceOnUse\" cx=\"" + std::to_string(x) + "\" cy=\"" +
           std::to_string(y) + "\" r=\"" + std::to_string(radius) +
           "\"><stop stop-color=\"#ffcf6a\" stop-opacity=\".25\"/><stop offset=\".45\" stop-color=\"#3a1d14\" "
           "stop-opacity=\".2\"/><stop offset=\"1\" stop-color=\"#0c0710\" stop-opacity=\"" +
           std::to_string(darkness) +
           "\"/></radialGradient></defs><rect width=\"1600\" height=\"720\" fill=\"url(#lamp)\"/>";
}

// Pictures drawn once in saveIntro and shared by all frames. They are filled in by position there,
// so the order of the members has to match that list.
struct Stage {
    Picture cave, hills, title, professor, startled, asleep, listening, grinning;
};
// Seconds from the start, which have to stay in ascending order and below INTRO. The tune in
// saveIntro uses FALL, OUT, WAKES and TITLE as well, so sound and picture move together.
constexpr double FALL = 1.7, OUT = 2.8, ABOVE = 4, WAKES = 4.7, GRINS = 5.3, TITLE = 5.9;

/// The professor walks through a gallery. It falls in behind him, and his lamp goes out.
void drawBelow(Picture& frame, double time, const Stage& stage) {
    double shake = time > FALL && time < FALL + 0.7 ? std::sin(time * 70) * 9 : 0, x = 640 + 130 * ease(time / FALL);
    frame.picture(stage.cave, shake, shake / 2, WIDE, HEIGHT);
    for (int i = 0; i < 6; ++i) {
        // Two columns of three blocks, each starting 0.08 s after the one before; the square of
        // `fall` speeds it up on its way. Block 3 starts at 1.94 s and lands at 2.29 s in the
        // second column, at y -140 + 600 - 130 = 330. The last lands at 2.45 s, before OUT.
        double fall = std::clamp((time - FALL - i * 0.08) / 0.35, 0.0, 1.0);
        if (fall > 0)
            frame.svg(Ground::getBlock(i % 2 ? "stone" : "clay", unsigned(i)), 1.1, 400 + i % 2 * 124 + shake,
                      -140 + (600 - i / 2 * 130) * fall * fall);
    }
    double step = time < FALL ? std::abs(std::sin(time * 9)) * 12 : 0;
    frame.picture(time < FALL ? stage.professor : stage.startled, x - 170, 258 - step + shake / 2, 340, 340);
    frame.emoji("🏮", x + 130, 470 - step, 100);
    double flicker = time > FALL + 0.4 && std::sin(time * 47) > 0.2 ? 0.55 : 1;
    if (time < OUT) return void(frame.svg(light(x + 130, 470, 760 * flicker, 0.92)));
    // Two eyes are all that is left to see. They look for somebody.
    double look = std::sin((time - OUT) * 5) * 5;
    std::string eyes = dark(0.96);
    // A blink: for 0.06 s on either side of 3.4 s the eyes are left out, which at 24 frames a
    // second takes frames 81 to 83.
    if (std::abs(time - OUT - 0.6) > 0.06)
        for (double eye : {-23.0, 23.0})
            eyes += "<circle cx=\"" + std::to_string(x + eye) + "\" cy=\"457\" r=\"17\" fill=\"#fff\"/><circle cx=\"" +
                    std::to_string(x + eye + look) + "\" cy=\"457\" r=\"8\" fill=\"#2b2030\"/>";
    frame.svg(eyes);
}

/// A miner dozes in the moonlight. He hears something, looks up and grins; then the title.
void drawAbove(Picture& frame, double time, const Stage& stage) {
    frame.picture(stage.hills, 0, 0, WIDE, HEIGHT);
    double jump = std::sin(std::clamp((time - WAKES) / 0.3, 0.0, 1.0) * M_PI) * 26,
           aside = 250 * ease((time - TITLE) / 0.5);
    const Picture& miner = time < WAKES ? stage.asleep : time < GRINS ? stage.listening : stage.grinning;
    // The picture shrinks from 520 to 395 pixels while its top sinks from 190 to 315, so its lower
    // edge stays at 710 and the title gets room above.
    double size = 520 - aside * 0.5, x = 800, top = 190 - jump + aside * 0.5;
    if (time >= GRINS) {
        double up = ease((time - GRINS) / 0.3);
        frame.emoji("⛏️", x + size * 0.4, top + size * (0.95 - 0.4 * up), size * 0.42);
    }
    frame.picture(miner, x - size / 2, top, size, size);
    if (time < WAKES) frame.emoji("💤", x + 190, 250 - (time - ABOVE) * 50, 100);
    else if (time < GRINS) frame.emoji("❗", x + 190, 250, 110);
    // The title overshoots: half a second in, `shown` is 1 and the sine adds about 0.11; by 0.8 s
    // it has settled at 1.
    double shown = ease((time - TITLE) / 0.5),
           grown = shown * (1 + 0.12 * std::sin(std::clamp((time - TITLE) / 0.8, 0.0, 1.0) * M_PI));
    if (grown > 0.01) frame.picture(stage.title, x - 420 * grown, 165 - 92 * grown, 840 * grown, 184 * grown);
}

Picture drawIntro(double time, const Stage& stage) {
    Picture frame(WIDE, HEIGHT);
    if (time < ABOVE) drawBelow(frame, time, stage);
    else drawAbove(frame, time, stage);
    // Black hides the change of scene: it grows over the 0.2 s before ABOVE and fades over the 0.4
    // s after it. Elsewhere `cut` is negative and counts for nothing. The darkest of the three
    // fades wins; the last frame, at 191 / 24 = 7.96 s, is 0.92 black.
    double cut = time < ABOVE ? (time - ABOVE + 0.2) / 0.2 : 1 - (time - ABOVE) / 0.4;
    frame.svg(dark(std::max({1 - time / 0.5, cut, (time - INTRO + 0.5) / 0.5})));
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
        // Each fall takes 0.7 s and starts 0.75 s after the last, so no two lemons are in the air
        // together. They aim at the surface as it stands now, and the fourth is gone at 3.35 s,
        // just before the ice appears.
        double fall = (time - 0.4 - i * 0.75) / 0.7;
        if (fall > 0 && fall < 1) frame.emoji("🍋", 610 + i % 2 * 60, -60 + (top + 60) * fall * fall, 96);
    }
    if (time > 3.4) frame.emoji("🧊", 610 + std::sin(time * 3) * 6, top + 26, 70);
    double shown = ease((time - 3.6) / 0.6),
           size = shown * (1 + 0.12 * std::sin(std::clamp((time - 3.6) / 1.0, 0.0, 1.0) * M_PI));
    if (size > 0.01) frame.picture(slogan, 640 - 500 * size, 130 - 90 * size, 1000 * size, 180 * size);
    // The arc runs clockwise from the top: after 1.5 s `left` is 0.75, and it ends at 52, 90 with
    // the large-arc flag set. The angle stops at 6.27, a little short of a full turn, as SVG draws
    // no arc whose two ends coincide.
    double left = std::max(0.0, 1 - time / ADVERT), angle = left * 2 * M_PI;
    frame.svg("<circle cx=\"90\" cy=\"90\" r=\"44\" fill=\"#000\" fill-opacity=\".45\"/><path d=\"M90 52 A38 38 0 " +
              std::string(left > 0.5 ? "1" : "0") + " 1 " + std::to_string(90 + 38 * std::sin(std::min(angle, 6.27))) +
              " " + std::to_string(90 - 38 * std::cos(std::min(angle, 6.27))) +
              "\" fill=\"none\" stroke=\"#fff\" stroke-width=\"8\"/>");
    // Rounding up shows 6 at the start and still 1 in the last frame, never 0.
    frame.text(std::to_string(int(std::ceil(ADVERT - time))), 90, 90, 44, "#ffffff", "#000000", 0);
    frame.svg(dark(1 - time / 0.3));
    return frame;
}

[[noreturn]] void fail(const std::string& what) { throw std::runtime_error("A film can't be written: " + what); }

/// The film's second stream: a tune, encoded before the pictures.
struct FilmSound {
    AVStream* stream = nullptr;
    AVCodecContext* encoder = nullptr;

    // Has to run before the file's header is written, as the header lists the streams. `write`
    // comes after the header, and once only, since it frees the encoder.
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
        // MP4 keeps the codec's setup in its header rather than in the packets, hence the global
        // header. The parameters are copied after the encoder is opened, because opening it
        // creates that setup.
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
        // Sends one frame, or null to drain the encoder, and takes out the packets that are ready;
        // a frame may yield none or several. Their times are converted because the muxer may
        // choose another time base for the stream.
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
            // The encoder takes frames of a fixed size, so the last is filled up with silence.
            // Mono has a single plane, data[0].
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
void saveFilm(const std::string& path, int width, double seconds, const Sound& tune,
              const std::function<Picture(double)>& draw) {
    GFileSystem::createDirectory(GFileSystem::getParent(path));
    av_log_set_level(AV_LOG_WARNING); // whoever builds the game isn't told how well the tune was packed
    AVFormatContext* file = nullptr;
    avformat_alloc_output_context2(&file, nullptr, "mp4", path.c_str());
    const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_MPEG4);
    if (!file || !codec) fail("there is no encoder");
    // This stream has to be made before the sound's: it gets index 0, which packets carry by
    // default, and `encode` below doesn't set another.
    AVStream* stream = avformat_new_stream(file, nullptr);
    AVCodecContext* encoder = avcodec_alloc_context3(codec);
    encoder->width = width;
    encoder->height = HEIGHT;
    encoder->time_base = {1, RATE};
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->flags |= AV_CODEC_FLAG_QSCALE | AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
    // With QSCALE on, this holds the quantiser at 5 instead of aiming at a bit rate; a lower
    // number means better pictures and a larger file.
    encoder->global_quality = 5 * FF_QP2LAMBDA;
    file->flags |= AVFMT_FLAG_BITEXACT;
    if (avcodec_open2(encoder, codec, nullptr) < 0 || avcodec_parameters_from_context(stream->codecpar, encoder) < 0)
        fail("its format is refused");
    FilmSound sound;
    sound.open(file);
    if (avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE) < 0 || avformat_write_header(file, nullptr) < 0) fail(path);

    // The muxer holds these packets back and sorts them by time among the pictures that follow.
    sound.write(file, tune.getSamples());

    SwsContext* convert = sws_getContext(width, HEIGHT, AV_PIX_FMT_RGBA, width, HEIGHT, AV_PIX_FMT_YUV420P,
                                         SWS_BILINEAR, nullptr, nullptr, nullptr);
    AVFrame* frame = av_frame_alloc();
    frame->format = AV_PIX_FMT_YUV420P;
    frame->width = width;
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
        // `draw` has to return a picture of exactly `width` by HEIGHT: the row length below is
        // worked out from `width`, not asked of the bitmap.
        Ref<GBitmap> picture = draw(double(i) / RATE).toBitmap();
        const uint8_t* rows[] = {picture->data()};
        int lengths[] = {width * 4};
        av_frame_make_writable(frame);
        sws_scale(convert, rows, lengths, 0, HEIGHT, frame->data, frame->linesize);
        frame->pts = i;
        encode(frame);
        Object::sweep();
    }
    // Draining comes before the trailer, or the frames still inside the encoder would be lost; the
    // trailer in turn needs the file still open.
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
    const MinerLook professor{"#f6c79c", "#b5542a", "#e8c88a",          "#8a6a3a",
                              "#e0b85a", false,     Headgear::EXPLORER, "#b5542a"};
    Stage stage{{WIDE, HEIGHT},
                {WIDE, HEIGHT},
                {1000, 220},
                drawActor(professor, "grin", 340),
                drawActor(professor, "listening", 340),
                drawActor({}, "asleep", 520),
                drawActor({}, "listening", 520),
                drawActor({}, "grin", 520)};
    for (int y = 0; y < 6; ++y) // a gallery, three blocks high
        for (int x = 0; x < 14; ++x) {
            // Tiles are 120 apart and start at -40, so the 14 columns reach past the right edge at
            // 1600. Rows 1 to 4 show floor, rows 0 and 5 clay.
            bool open = y > 0 && y < 5;
            stage.cave.svg(open ? Ground::getFloor(unsigned(x + y * 5)) : Ground::getBlock("clay", unsigned(x + y)), 1,
                           x * 120 - 40, y * 120);
        }
    std::string stars;
    // Remainders scatter the stars without chance, so they stand the same each time: star 10 is at
    // 1970 % 1600 = 370 and 890 % 420 = 50.
    for (int i = 0; i < 90; ++i)
        stars += "<circle cx=\"" + std::to_string(i * 197 % WIDE) + "\" cy=\"" + std::to_string(i * 89 % 420) +
                 "\" r=\"" + std::to_string(1 + i % 3) + "\" fill=\"#fff6d8\" fill-opacity=\".8\"/>";
    stage.hills
        .svg(
            "<defs><linearGradient id=\"night\" x2=\"0\" y2=\"1\"><stop stop-color=\"#171233\"/><stop offset=\"1\" "
            "stop-color=\"#6a3f63\"/></linearGradient></defs><rect width=\"1600\" height=\"720\" "
            "fill=\"url(#night)\"/>" +
            stars +
            "<path d=\"M0 470 Q270 330 590 450 T1130 420 T1600 460 V720 H0 z\" fill=\"#3f2a3d\"/><path d=\"M0 600 Q380 "
            "500 800 590 T1600 570 V720 H0 z\" fill=\"#5d4439\"/>")
        .emoji("🌙", 1370, 130, 110);
    stage.title.text("MURRO", 500, 110, 200, "#ffe27a", "#7a4524", 12);
    Sound tune(INTRO);
    tune.notes(0.2, 0.28, {-9, -5, -2, 3, -2}, 0.45, Sound::PLUCK, 2) // he whistles as he walks
        .tone(FALL, 1, 900, 90, 0.7, Sound::NOISE)
        .tone(FALL, 0.8, 90, 45, 0.6, Sound::TRIANGLE)
        .tone(OUT, 0.5, 700, 160, 0.2)
        .notes(WAKES, 0.12, {15, 19}, 0.35, Sound::BELL, 4)
        .notes(TITLE, 0.16, {3, 7, 10, 15}, 0.35, Sound::BELL, 5)
        .tone(TITLE, 2, 110, 110, 0.2, Sound::TRIANGLE)
        .echo(0.24, 0.25)
        .level(0.2);
    saveFilm(path, WIDE, INTRO, tune, [&](double time) { return drawIntro(time, stage); });
}

void saveAdvert(const std::string& path) {
    Picture kitchen(WIDTH, HEIGHT), slogan(1000, 180);
    std::string rays;
    for (int i = 0; i < 18; ++i) {
        // A ray every 20 degrees, 10 degrees wide, leaves gaps as wide as the rays. Their length
        // of 1000 reaches past the farthest corner, about 766 away.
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
    tune.notes(0.3, 0.25, {3, 7, 10, 7, 3, 7, 10, 15, 12, 10, 7, 10, 3, 7, 10, 15, 19, 22}, 0.3, Sound::PLUCK, 3)
        .level(0.14);
    saveFilm(path, WIDTH, ADVERT, tune, [&](double time) { return drawAdvert(time, kitchen, slogan); });
}
