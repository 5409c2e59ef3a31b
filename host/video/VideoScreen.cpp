#include "host/video/VideoScreen.h"
#include "engine/Engine.h"
#include "engine/GDebug.h"
#include "engine/components/GCameraController.h"
#include "engine/components/GSprite.h"
#include "engine/files/BackgroundWork.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUITextureSkin.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "host/device/HostDevice.h"
#include "host/services/IAudioDevice.h"
#include <algorithm>
#include <cmath>

namespace {

constexpr int CAMERA_GROUP = 1 << 20; // no layer of the game's
constexpr int BUTTON = 96, MARGIN = 48; // of 1080 units in height
const std::string PICTURE = "video_picture", CLOSE = "video_close";

/// A dark disc with a cross.
Ref<GBitmap> drawCloseButton() {
    Ref<GBitmap> picture = make<GBitmap>(BUTTON, BUTTON);
    for (int y = 0; y < BUTTON; ++y)
        for (int x = 0; x < BUTTON; ++x) {
            double dx = x + 0.5 - BUTTON / 2.0, dy = y + 0.5 - BUTTON / 2.0, radius = std::hypot(dx, dy);
            double cross = std::min(std::abs(dx - dy), std::abs(dx + dy)) / M_SQRT2;
            double white = std::clamp(5.5 - cross, 0.0, 1.0) * std::clamp(27 - radius, 0.0, 1.0);
            double disc = std::clamp(BUTTON / 2.0 - radius, 0.0, 1.0);
            uint32_t gray = uint32_t(white * 255), alpha = uint32_t(disc * (150 + 105 * white));
            picture->setPixel(x, y, alpha << 24 | gray << 16 | gray << 8 | gray);
        }
    return picture;
}

} // namespace

struct VideoScreen::Reading {
    std::string path;
    double from = 0;
    bool mute = false;
    std::unique_ptr<VideoFile> file;
    AudioClip::Data sound;
    std::vector<VideoFile::Frame> frames;
};

void VideoScreen::play(const std::string& path, bool mute, double fromSecond, const Callback<>& callback) {
    stop(false);
    _callback = callback;
    _playing = true;
    _seen = false;
    _mute = mute;
    _time = _from = fromSecond;
    _reading = std::make_shared<Reading>();
    _reading->path = path;
    _reading->from = fromSecond;
    _reading->mute = mute;
    _busy = true;
    BackgroundWork::run(
        [reading = _reading] {
            reading->file = std::make_unique<VideoFile>(reading->path);
            reading->file->seek(reading->from);
            reading->frames = reading->file->read(FRAMES_AHEAD);
            if (!reading->mute && !reading->frames.empty()) reading->sound = VideoFile::readSound(reading->path);
        },
        bind(this, [this, reading = _reading] {
            if (reading == _reading) opened();
        }));
}

void VideoScreen::opened() {
    _busy = false;
    std::string error = _reading->file ? _reading->file->getError() : "no memory";
    if (!error.empty() || _reading->frames.empty()) {
        GDebug::error("The film " + _reading->path + " can't be shown: " + error);
        return stop(true);
    }
    build();
    arrived();
    if (!_mute && _reading->sound.error.empty() && IAudioDevice::instance()) {
        Ref<AudioClip> clip = make<AudioClip>(std::move(_reading->sound));
        _sound = IAudioDevice::instance()->createSource(clip);
        if (_sound) _sound->play(_from);
    }
    Engine::instance().onUpdate.add(bind(this, &VideoScreen::update));
    update(0);
}

void VideoScreen::build() {
    double width = _reading->file->getWidth(), height = _reading->file->getHeight();
    _node = make<GNode>("video");
    _node->setCameraGroup(CAMERA_GROUP);
    Engine::instance().root()->addChild(_node);
    // The newest camera draws last and is asked first.
    _camera = GNode::createWithComponent<GCameraController>("videoCamera");
    _camera->getContextCamera().mask = CAMERA_GROUP;
    _node->addChild(_camera->getNode());

    auto* dark = GNode::createWithComponent<GSprite>("videoBackground");
    dark->setTextureId("g2d_white");
    dark->getNode()->setPosition(width / 2, height / 2);
    dark->getNode()->setScale(width * 8, height * 8);
    dark->getNode()->setColor(0);
    dark->getNode()->setMouseEnabled(true); // nothing below is touched
    _node->addChild(dark->getNode());

    GTextureManager::createTexture(PICTURE, *make<GBitmap>(int(width), int(height)));
    auto* picture = GNode::createWithComponent<GSprite>("videoPicture");
    picture->setTextureId(PICTURE);
    picture->getNode()->setPosition(width / 2, height / 2);
    _node->addChild(picture->getNode());

    if (!GTextureManager::getTexture(CLOSE)) GTextureManager::createTexture(CLOSE, *drawCloseButton());
    _controls = GNode::createWithComponent<GUI>("videoControls");
    _controls->getNode()->setMouseEnabled(true);
    Ref<GUIElement> button = make<GUIElement>(make<GUITextureSkin>("", GTextureManager::getTexture(CLOSE), false));
    button->setName("video_close");
    button->setAnchorRight(1);
    button->setAnchorBottom(1);
    button->onMouseClick().add(bind(this, &VideoScreen::close_handler));
    _controls->getRoot()->addChild(button);
    _node->addChild(_controls->getNode());
    _fitted = {};
    fit();
}

/// The film fills the screen as far as its shape allows, and the button keeps off a notch, however the phone is held.
void VideoScreen::fit() {
    const GRectangle &stage = Engine::instance().getStageViewRect(), &safe = HostDevice::screen.safeArea;
    std::array<double, 4> now{stage.width, stage.height, safe.right(), safe.bottom()};
    if (std::exchange(_fitted, now) == now) return;
    const GTexture& picture = *GTextureManager::getTexture(PICTURE);
    double width = picture.getWidth(), height = picture.getHeight();
    bool upright = stage.height >= stage.width;
    _camera->setViewport(upright ? width : 1, upright ? 1 : height);
    _camera->getNode()->setPosition(width / 2, height / 2);
    GPoint corner =
        _camera->screenToWorld(std::min(stage.width, safe.right()), std::max(0.0, stage.height - safe.bottom()));
    double unit = (upright ? width : height) / 1080;
    _controls->setBounds({corner.x - (BUTTON + MARGIN) * unit, corner.y + MARGIN * unit, BUTTON * unit, BUTTON * unit});
}

void VideoScreen::arrived() {
    for (VideoFile::Frame& frame : _reading->frames) _frames.push_back(std::move(frame));
    _reading->frames.clear();
}

void VideoScreen::readOn() {
    if (_busy || !_reading->file || int(_frames.size()) > FRAMES_AHEAD / 2) return;
    _busy = true;
    BackgroundWork::run([reading = _reading] { reading->frames = reading->file->read(FRAMES_AHEAD / 2); },
                        bind(this, [this, reading = _reading] {
                            if (reading != _reading) return;
                            _busy = false;
                            if (reading->frames.empty()) reading->file = nullptr; // that was all
                            arrived();
                        }));
}

/// The sound leads: the ear hears a break, the eye misses no picture.
double VideoScreen::getTime() const { return _sound && _sound->isPlaying() ? _sound->getPosition() : _time; }

void VideoScreen::update(double milliseconds) {
    fit();
    _time = std::max(getTime(), _time + (_sound && _sound->isPlaying() ? 0 : milliseconds / 1000));
    VideoFile::Frame due;
    while (!_frames.empty() && _frames.front().time <= _time) {
        due = std::move(_frames.front());
        _frames.pop_front();
    }
    GTexture* texture = GTextureManager::getTexture(PICTURE);
    if (due.picture.width && texture) texture->getPage()->update(make<GBitmap>(std::move(due.picture)));
    readOn();
    if (!_frames.empty() || _busy || _reading->file) return;
    _seen = true;
    stop(true);
}

void VideoScreen::close_handler(const GMouseInput&) { stop(true); }

void VideoScreen::stop(bool callback) {
    Callback<> ended = std::exchange(_callback, {});
    _playing = _busy = false;
    _reading = nullptr;
    _frames.clear();
    Engine::instance().onUpdate.remove(bind(this, &VideoScreen::update));
    if (Ref<IAudioSource> sound = std::exchange(_sound, nullptr)) sound->dispose();
    if (Ref<GNode> node = std::exchange(_node, nullptr)) node->dispose();
    GTextureManager::disposeTexture(PICTURE);
    if (callback) ended();
}

void VideoScreen::onDispose() {
    stop(false);
    Object::onDispose();
}
