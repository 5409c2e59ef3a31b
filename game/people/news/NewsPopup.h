#pragma once
#include "game/screens/AbstractPopup.h"

/// News of the game: a picture, a text and perhaps a link. One kind pays gems for a look at our other game.
class NewsPopup : public AbstractPopup {
public:
    static constexpr int GEMS = 10;
    static inline std::string OTHER_GAME_URL;              // a setting: its page in this platform's store
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/news_popup_prototype.xml"; }
    void show_protected() override;

private:
    bool isOtherGame() const { return _data["news_button"].toText() == "tessaly"; }
    void showLink();
    void onLink();
    void onButtonTessaly();
    void showRewards();
};

/// Announces an event to those players who will get other rewards in it.
class NewsSegmentedEventPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/news_segmented_event_popup_prototype.xml"; }
    void show_protected() override;
};
