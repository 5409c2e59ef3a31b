/*
 * Builds and drives the loading screen: background, logo, texts and a bar of three sprites under
 * one node. init makes the textures and lays everything out for the size that the view has then;
 * later changes of shape go through fitScreen, which moves the node, rescales the background and
 * puts two texts back into the corners. Progress enters setProgress as 0 to 100, is mapped onto
 * the part of the bar behind the login's share and drawn by setProgressBar. For the choice of a
 * skin, two tweens in a row fade the background out and its replacement in.
 */
#include "game/screens/loading/LoadingNew.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/Config.h"
#include "client/Screen.h"
#include "client/SystemUtil.h"
#include "engine/node/GNode.h"
#include "engine/textures/GTextureManager.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/media/assets/QVTextureHelper.h"
#include "game/screens/Curtain.h"
#include "game/screens/ScreenShape.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/components/MurroSprite.h"
#include "gui/components/MurroText.h"
#include <algorithm>
#include <numbers>

// The login tween finds the value by this string, so the name here and the one in
// startPreloginProgress have to stay the same.
static const Register<LoadingNew> registered("LoadingNew", [](auto& c) {
    c.property("prelogin_progress_value", &LoadingNew::prelogin_progress_value);
});

const std::vector<std::string> LoadingNew::HINTS = {"LT001", "LT002", "LT003", "LT004", "LT005",
                                                    "LT006", "LT007", "LT009", "LT010"};

/// The bar in its own pixels; weak devices have pictures of half the size.
struct LoadingNew::Sizes {
    // The two sets in sizes are filled by position, so a new or moved field has to change both of
    // them as well.
    double bgWholeWidth, bgCornerWidth, bgCenterWidth, wholeWidth, cornerWidth, centerWidth, cornerProgresses, logoY,
        bgOverlap;
    const char *atlas, *skins;
};

namespace {

constexpr int UI_CAMERA_GROUP = 4;
constexpr double FADE_DELAY = 0.3, FADE = 0.3; // those of the popup in which the skin is chosen
constexpr double LOGIN_SHARE = 10, LOGIN_SECONDS = 10;

} // namespace

const LoadingNew::Sizes& LoadingNew::sizes() {
    static const Sizes normal{
        400, 40, 40, 390, 40, 40, 6, 199, 9, "assets/loading_new/loading_new", "assets/skins_loading.xml"};
    static const Sizes weak{
        200, 20, 20, 195, 20, 20, 3, 150, 9, "assets/loading_new_small/loading_new", "assets/skins_loading_small.xml"};
    return SystemUtil::instance().isWeakDevice() ? weak : normal;
}

void LoadingNew::init(Core* core, const Callback<>& callback) {
    _core = core;
    _node = make<GNode>("loading");
    _node->setCameraGroup(UI_CAMERA_GROUP);
    core->getCoreNode()->addChild(_node);
    if (IMurroCameraController* camera = core->getUiCamera()) {
        const GViewport& view = camera->getViewport();
        // From here on w and h stay as they are: all positions in the content count from this
        // first size, and fitScreen evens out the difference.
        w = roundHalfUp(view.getVisibleWidth());
        h = view.getVisibleHeight();
    }
    // The sprites below name their textures, so the atlas has to be cut up first.
    createAtlas();
    _background = createSprite("preloader_BG", w / 2, h / 2, _node);
    // Logo and bar take this scale too, and they keep it when the background is rescaled later.
    _scale = getBackgroundScale(w, h);
    createContent();
    core->getScreenShape()->onNotchChanged.add(bind(this, &LoadingNew::fitScreen));
    // Comes after createContent, because the two corner texts have to exist to be placed.
    fitScreen();
    callback();
}

/// The pictures live as long as the process: a restarted game finds them here.
void LoadingNew::createAtlas() {
    std::string path = sizes().atlas;
    if (!EmbeddedData::instance()->hasResource(path + ".png")) return;
    // One texture stands for the whole atlas: if it is known, the others were cut out with it and
    // the picture isn't read again.
    if (!GTextureManager::getTexture("preloader_BG"))
        if (GTexture* texture = QVTextureHelper::getTexture(path + ".png"))
            GTextureManager::createSubTextures(*texture, EmbeddedData::instance()->getAsString(path + ".xml"), false);
    QVTextureHelper::createPrototypes(EmbeddedData::instance()->getAsString(sizes().skins), sizes().skins);
}

MurroSprite* LoadingNew::createSprite(const std::string& texture, double x, double y, GNode* parent) {
    return GNode::createWithComponent<MurroSprite>()->setTexture(texture)->setPosition(x, y)->setParent(parent);
}

double LoadingNew::getBackgroundScale(double width, double height) const {
    const GTexture* texture = _background->getTexture();
    if (!texture) return 1;
    // The cast keeps the fraction: 2400 by 1080 gives 2.22 and fits the width, 1920 by 1080 gives
    // 1.78 and fits the height. A screen height of 0 counts as not wide.
    bool isWide = Screen::screenHeight && double(Screen::screenWidth) / Screen::screenHeight > 2;
    return isWide ? width / (texture->getScaleFactor() * texture->getNativeWidth())
                  : height / (texture->getScaleFactor() * texture->getNativeHeight());
}

/// A window may change its shape: all stays in the middle, and the background fills it.
void LoadingNew::fitScreen() {
    IMurroCameraController* camera = _core && _node ? _core->getUiCamera() : nullptr;
    if (!camera || !_background) return;
    const GViewport& view = camera->getViewport();
    double width = view.getVisibleWidth(), height = view.getVisibleHeight();
    // If the view grows from 1000 to 1200, the node moves 100 to the right, and its middle at 500
    // lies at 600, the new middle.
    _node->setPosition(view.screenLeft + (width - w) / 2, view.screenTop + (height - h) / 2);
    // The skin background is stretched on each axis by itself. Its x scale is the width as such,
    // which suits a picture one pixel wide.
    if (!_isSelectingSkin) _background->setScale(getBackgroundScale(width, height));
    else _background->setScaleX(width)->setScaleY(height / _background->getTexture()->getHeight());
    if (!_pidText || !_progressInfoText) return;
    // Undoes the shift of the node: with 1000 grown to 1200, left is -100, which is the view's
    // edge once the node has moved by 100.
    double left = (w - width) / 2, bottom = (h + height) / 2 - 100; // these two keep to the corners
    _pidText->setPosition(left + 50, bottom);
    _progressInfoText->setWidth(width)->setPosition(left - 100, bottom);
}

void LoadingNew::createContent() {
    Ref<GNode> content = make<GNode>("content");
    content->setPosition(0, -40);
    _node->addChild(content);
    _contentContainer = content;
    // The logo is a child of the node and not of the content, so it can stay while the content is
    // hidden, as during the choice of a skin.
    _logo = createSprite("preloader_logo", w / 2, sizes().logoY, _node)->setScale(_scale);
    createProgressBar();

    double width = 2048 / Screen::getRatioConverstion();
    _progressText = createText("", 0, h / 2 + 450, width, 100, 1.2);
    _progressInfoText = createText("c3RhcnRfaW5pdA", -100, h - 100, width, 100, 0.8);
    _progressInfoText->setVAlign(GVAlignType::BOTTOM)->setHAlign(GHAlignType::RIGHT);
    _pidText = createText(Config::VERSION_NUMBER, 50, h - 100, width, 100, 0.8);
    _pidText->setVAlign(GVAlignType::BOTTOM)->setHAlign(GHAlignType::LEFT);
    _hintText = createText(LocalizationManager::trans(HINTS[Random::below(int(HINTS.size()))]), w / 2 - 850,
                           h / 2 + 590, 1700, 200, 0.9)
                    ->setWordWrap(true);
    _downloadProgressText =
        createText("", w / 2 - 250, h / 2 + 720, 500, 100, 0.5)->setWordWrap(true)->setVisible(false);
    _downloadProgressText->getShadow()->setVisible(false);
}

MurroText* LoadingNew::createText(const std::string& text, double x, double y, double width, double height,
                                  double fontScale) {
    MurroText* made = GNode::createWithComponent<MurroText>();
    made->setTextureFont("oswald_bold")->setFontScale(fontScale)->setWidth(width)->setHeight(height);
    made->setVAlign(GVAlignType::MIDDLE)->setHAlign(GHAlignType::CENTER)->setText(text)->setColor(0xFFFFFF);
    return made->setParent(_contentContainer)->setPosition(x, y)->addShadow();
}

void LoadingNew::createProgressBar() {
    const Sizes& s = sizes();
    Ref<GNode> bar = make<GNode>("bar");
    bar->setScale(_scale, _scale);
    bar->setPosition(w / 2, roundHalfUp(h / 2) + 580);
    _contentContainer->addChild(bar);
    _progressBarContainer = bar;
    // Centres of the end pieces. For the normal bar 200 - 20 = 180 and 195 - 20 = 175, so that
    // pieces 40 wide end exactly at 200 and 195.
    double bgEnd = s.bgWholeWidth / 2 - s.bgCornerWidth / 2, end = roundHalfUp(s.wholeWidth / 2) - s.cornerWidth / 2;
    // The middle piece reaches a little under both ends so that no gap shows: (400 + 9 - 80) / 40
    // = 8.225 makes it 329 wide for a space of 320.
    createSprite("preloader_bar_bg_c", 0, 0, bar)
        ->setScaleX((s.bgWholeWidth + s.bgOverlap - 2 * s.bgCornerWidth) / s.bgCenterWidth);
    createSprite("preloader_bar_bg_l", -bgEnd, 0, bar);
    // The right end is the left picture turned by half a circle.
    createSprite("preloader_bar_bg_l", bgEnd, 0, bar)->setRotation(std::numbers::pi);
    _progressBarCenter = createSprite("preloader_bar_c", 0, 0, bar)->setVisible(false);
    _progressBarLeft = createSprite("preloader_bar_l", -end, 0, bar)->setVisible(false);
    _progressBarRight = createSprite("preloader_bar_r", end, 0, bar)->setVisible(false);
}

// Showing and hiding

void LoadingNew::show(const Dynamic& callback, const Dynamic& callbackParams) {
    // Has to be read before the base class sets the flag. A second show only gets its callback and
    // leaves the bar where it is.
    bool wasActive = isActive();
    LoadingAbstract::show(callback, callbackParams);
    if (wasActive || !_node) return;
    if (_downloadProgressText) {
        _downloadProgressText->setVisible(false);
        _downloadProgressText->getShadow()->setVisible(false);
    }
    _node->setVisible(true);
    setProgressBar(0);
}

void LoadingNew::hide(const Callback<>& callback) {
    LoadingAbstract::hide(callback);
    // The screen goes at once; only the callback waits for the delay of the base class.
    setVisible(false);
}

bool LoadingNew::isVisible() const { return _node && _node->isVisible(); }

void LoadingNew::setVisible(bool value) {
    if (_node) _node->setVisible(value);
}

void LoadingNew::showContent() {
    if (_contentContainer) _contentContainer->setVisible(true);
    showLogo();
}

void LoadingNew::hideContent() {
    if (_contentContainer) _contentContainer->setVisible(false);
    hideLogo();
}

void LoadingNew::showLogo() {
    if (_logo) _logo->setVisible(true);
}

void LoadingNew::hideLogo() {
    if (_logo) _logo->setVisible(false);
}

void LoadingNew::setPidText(const std::string& text) {
    if (_pidText) _pidText->setText(Config::VERSION_NUMBER + "    " + text);
}

// Progress

void LoadingNew::setProgress(double value) {
    // With an offset of 10, a value of 50 gives 10 + 90 * 0.5 = 55. During the login the offset is
    // 0 and the value passes through, cut to a whole number.
    setProgressBar(truncToInt(_prelogin_offset + (100 - _prelogin_offset) * value / 100));
}

void LoadingNew::setProgressWithText(double value, const std::string& stepId) {
    setProgress(value);
    std::string code = base64Encode(stepId);
    // Cuts off the padding of the code. Without padding find returns npos, and substr then keeps
    // the whole text.
    if (_progressInfoText) _progressInfoText->setText(code.substr(0, code.find('=')));
}

void LoadingNew::setProgressBar(double percent) {
    if (!_core || _core->getCurtain()->wasError() || !_progressText) return; // after an error it stands still
    const Sizes& s = sizes();
    _progressText->setText(LanguageFormat::percent(roundHalfUp(percent)));

    // The left end grows over the first 6 percent. At 3 it has half its width, and the shift of
    // -10 below puts its centre at -185, so its outer edge stays at -195.
    double half = roundHalfUp(s.wholeWidth / 2), left = std::min(1.0, percent / s.cornerProgresses);
    _progressBarLeft->setVisible(percent > 0)->setScaleX(left);
    _progressBarLeft->setPosition(s.cornerWidth / 2 - half + (left - 1) * s.cornerWidth * 0.5, 0);

    // At 50 percent of the normal bar the length is 44 percent of 390, rounded to 172, and the
    // centre is (195 - 390) / 2 = -97.5, the middle of the filled half.
    double length = roundHalfUp(std::max(0.0, percent - s.cornerProgresses) / 100 * s.wholeWidth);
    _progressBarCenter->setVisible(percent > s.cornerProgresses)->setScaleX(length / s.centerWidth);
    _progressBarCenter->setPosition((roundHalfUp(percent / 100 * s.wholeWidth) - s.wholeWidth) * 0.5, 0);

    // The right end grows over the last 6 percent: at 97 the factor is 0.5 and the inner edge
    // stays at 155. Below 94 the factor isn't positive, but the sprite is hidden then.
    double rest = 100 - s.cornerProgresses, right = std::min(1.0, (percent - rest) / s.cornerProgresses);
    _progressBarRight->setVisible(percent > rest)->setScaleX(right);
    _progressBarRight->setPosition(half - s.cornerWidth / 2 + (right - 1) * s.cornerWidth * 0.5, 0);

    if (_downloadSize > 0) updateDownloadNumber(percent);
}

void LoadingNew::updateDownloadNumber(double percent) {
    // About one call in ten gets through, but 100 percent always does, so that the full size is
    // shown at the end.
    if (percent < 100 && Random::next() <= 0.9) return; // a number that changes all the time can't be read
    double done = roundHalfUp(percent * 100) / 100.0 / 100 * _downloadSize;
    auto megabytes = [](double value) { return LanguageFormat::number(value, 2) + "MB"; };
    _downloadProgressText->setVisible(true)->setText(megabytes(done) + " / " + megabytes(_downloadSize));
    _downloadProgressText->getShadow()->setVisible(true);
}

void LoadingNew::startPreloginProgress() {
    // The offset has to be 0 here, or setProgress would squeeze the tween's 0 to 10 into the part
    // behind the login.
    prelogin_progress_value = _prelogin_offset = 0;
    setProgress(0);
    _preloginTween = GTween::create(this, LOGIN_SECONDS)
                         ->to("prelogin_progress_value", LOGIN_SHARE, GSine::easeOut)
                         ->onUpdate(bind(this, [this] { setProgress(prelogin_progress_value); }));
}

void LoadingNew::stopPreloginProgress() {
    // Set even if the login was quicker than the tween: a bar stopped at 4 goes on from 10 with
    // the next progress.
    _prelogin_offset = LOGIN_SHARE;
    _preloginTween.stop();
}

// The free skin

void LoadingNew::showSkinSelectBg() {
    if (!_background) return;
    GNode* node = _background->getNode();
    // The first step only waits; the fade is the second one, so the exchange comes after 0.6
    // seconds.
    _skinSelectTween = GTween::create(node, FADE_DELAY)
                           ->next(FADE)
                           ->to("alpha", 0)
                           ->onComplete(bind(this, &LoadingNew::clearSkinSelectTween1));
}

void LoadingNew::clearSkinSelectTween1() {
    // Runs while the background has alpha 0, so the change of picture isn't seen. hideContent
    // takes the logo away too, which is why showLogo follows.
    hideContent();
    showLogo();
    _isSelectingSkin = true;
    _background->setTexture("preloader_skinSelect_BG");
    // Needs the flag and the new texture set before it, since it chooses the stretching by the one
    // and divides by the height of the other.
    fitScreen();
    _skinSelectTween = GTween::create(_background->getNode(), FADE_DELAY)->next(FADE)->to("alpha", 1);
}

void LoadingNew::dispose_protected() {
    // The tweens go first, as they write to this object and to the background below the node.
    _preloginTween.stop();
    _skinSelectTween.stop();
    if (_node) _node->dispose();
    _node = nullptr;
    LoadingAbstract::dispose_protected();
}
