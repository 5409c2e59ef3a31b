#pragma once
#include "game/screens/AbstractPopup.h"

class SpinePicture;

/// News of the game: a picture, a text and perhaps a link. One kind pays gems for a look at our other game.
class NewsPopup : public AbstractPopup {
public:
    static constexpr int GEMS = 10;
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/news_popup_prototype.xml"; }
    void show_protected() override;

private:
    void showSpine(const std::string& id);
    bool isOtherGame() const { return _data["news_button"].toText() == "tessaly"; }
    void showLink();
    void onLink();
    void onButtonTessaly();
    void showRewards();

    Ref<SpinePicture> _figure;
};

/// Announces an event to those players who will get other rewards in it.
class NewsSegmentedEventPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/news_segmented_event_popup_prototype.xml"; }
    void show_protected() override;
};
