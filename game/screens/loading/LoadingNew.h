#pragma once
#include "engine/tween/RunningTween.h"
#include "game/screens/loading/LoadingAbstract.h"
#include <string>
#include <vector>

class GNode;
class MurroSprite;
class MurroText;

/// The screen that the player sees from the first moment until the game stands. It needs only files that come with the
/// game. The bar's first tenth belongs to the login, the rest to the loading.
class LoadingNew : public LoadingAbstract {
public:
    static const std::vector<std::string> HINTS; // keys of their texts

    static void createAtlas(); // its pictures, which the error view needs too
    void init(Core* core, const Callback<>& callback) override;
    void show(const Dynamic& callback = {}, const Dynamic& callbackParams = {}) override;
    void hide(const Callback<>& callback = {}) override;
    bool isVisible() const override;
    void setVisible(bool value) override;
    void showContent() override;
    void hideContent() override;
    void showLogo();
    void hideLogo();

    void setProgress(double value) override;
    void setProgressWithText(double value, const std::string& stepId); // support reads the step from its short code
    void startPreloginProgress() override;
    void stopPreloginProgress() override;
    void setPidText(const std::string& text); // the player's id beside the version
    /// Megabytes that the player agreed to download: a counter shows them. 0: none.
    void setDownloadSize(double megabytes) { _downloadSize = megabytes; }
    /// Fades over to the plain background on which the free skin is chosen.
    void showSkinSelectBg();

    double prelogin_progress_value = 0; // what the creeping moves

protected:
    void dispose_protected() override;

private:
    struct Sizes;
    static const Sizes& sizes();
    double getBackgroundScale(double width, double height) const;
    void fitScreen();
    void createContent();
    void createProgressBar();
    MurroSprite* createSprite(const std::string& texture, double x, double y, GNode* parent);
    MurroText* createText(const std::string& text, double x, double y, double width, double height, double fontScale);
    void setProgressBar(double percent);
    void updateDownloadNumber(double percent);
    void clearSkinSelectTween1();

    Ref<GNode> _node;
    WeakRef<GNode> _contentContainer, _progressBarContainer;
    WeakRef<MurroSprite> _background, _logo, _progressBarLeft, _progressBarCenter, _progressBarRight;
    WeakRef<MurroText> _progressText, _progressInfoText, _pidText, _hintText, _downloadProgressText;
    RunningTween _preloginTween, _skinSelectTween;
    double w = 0, h = 0, _scale = 1, _prelogin_offset = 0, _downloadSize = 0;
    bool _isSelectingSkin = false;
};
