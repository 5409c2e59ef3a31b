/*
 * Lays a picture over the starting game with a camera of its own, then takes it away by a chain of
 * timers: 2 seconds whole, 0.8 fading and 0.5 hidden, so it is disposed about 3.3 seconds after
 * show(). `running` marks the one splash and keeps it alive for that time.
 */
#include "host/boot/BrindleSplashScreen.h"
#include "engine/Engine.h"
#include "engine/components/GCameraController.h"
#include "engine/components/GSprite.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"

namespace {

constexpr int CAMERA_GROUP = 1 << 19;
constexpr double SHOWN = 2, FADE = 0.8, REST = 0.5; // seconds
constexpr double HEIGHT = 1080;
Ref<BrindleSplashScreen> running;

} // namespace

void BrindleSplashScreen::show() {
    Ref<GFileInput> file = make<GFileInput>(GFileSystem::applicationDirectory + "/" + PICTURE);
    // Without the shipped file, or while a splash runs already, the start goes on without a new
    // one.
    if (running || !GFileSystem::exists(GFileSystem::applicationDirectory + "/" + PICTURE) || !file->open()) return;
    if (!GTextureManager::createTexture(PICTURE, file->getBytes())) return;
    running = make<BrindleSplashScreen>();
    running->build();
}

// False as soon as the fade is over, though `running` stays set for another half second.
bool BrindleSplashScreen::isShown() { return running && running->_picture->isVisible(); }

void BrindleSplashScreen::build() {
    _node = make<GNode>("splash");
    _node->setCameraGroup(CAMERA_GROUP);
    Engine::instance().root()->addChild(_node);
    auto* camera = GNode::createWithComponent<GCameraController>("splashCamera");
    // The same bit as the group of `_node`: it ties this camera to the splash.
    camera->getContextCamera().mask = CAMERA_GROUP;
    camera->isInFront = true; // the game makes its own below it
    _node->addChild(camera->getNode());
    camera->setViewport(HEIGHT, HEIGHT);
    auto* background = GNode::createWithComponent<GSprite>("splashBackground");
    background->setTextureId("g2d_white");
    background->getNode()->setScale(HEIGHT * 8, HEIGHT * 8);
    background->getNode()->setColor(0x1a1020);
    background->getNode()->setMouseEnabled(true);
    auto* picture = GNode::createWithComponent<GSprite>("splashPicture");
    picture->setTextureId(PICTURE);
    _picture = make<GNode>("splashGroup"); // fades as one
    // The middle of the 1080 by 1080 viewport: 540, 540.
    _picture->setPosition(HEIGHT / 2, HEIGHT / 2);
    _picture->addChild(background->getNode());
    _picture->addChild(picture->getNode());
    _node->addChild(_picture);
    GTween::delay(SHOWN, bind(this, &BrindleSplashScreen::decreaseAlpha));
}

void BrindleSplashScreen::decreaseAlpha() {
    GTween::create(_picture, FADE)->to("alpha", 0)->onComplete(bind(this, [this] {
        _picture->setVisible(false);
        GTween::delay(REST, bind(this, &BrindleSplashScreen::destroy));
    }));
}

void BrindleSplashScreen::destroy() {
    _node->dispose();
    GTextureManager::disposeTexture(PICTURE);
    // Last, since this may free the object itself; no member can be touched after it.
    running = nullptr;
}
