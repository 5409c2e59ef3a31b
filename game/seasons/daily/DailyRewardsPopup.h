#pragma once
#include "game/screens/AbstractPopup.h"
#include <vector>

class DailyRewardsManager;
class GTweenStep;

/// The calendar of daily presents. While one waits, it is taken before the popup closes. Its data: "reward_id", the one
/// that waits, or 0; "last_confirmed_id", the last that was taken.
class DailyRewardsPopup : public AbstractPopup {
public:
    static void open(Core& core); // the calendar that the player is in
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    bool canClose() const override;

protected:
    std::string getViewResourceId() const override { return "assets/popups/daily_reward_popup_prototype.xml"; }
    void show_protected() override;
    void onDispose() override;
    virtual std::string getTitle() const;
    virtual int getColumns() const { return 5; }
    virtual bool canCloseUnclaimed() const { return false; }
    virtual std::string getDayText(int day) const { return std::to_string(day); }
    virtual std::string getTilePrototype() const { return "assets/popups/daily_reward_item_prototype.xml"; }
    virtual void decorate(GUIElement& /*tile*/, bool /*isLatest*/, bool /*isLast*/) {} // taken last; of the row
    bool isToday(const GUIElement& tile) const { return _today.get() == &tile; }
    virtual double playClaimedAnimation(GUIElement* today); // seconds until it is his

private:
    void refresh();
    void buttonOkUp_handler();
    void claim();
    DailyRewardsManager& rewards() const;
    int _reward_id = 0, _last_confirmed_id = 0;
    WeakRef<GUIElement> _today;
    WeakRef<GTweenStep> _tween; // a present is being opened
};

/// The row of presents for new players. It can be closed at any time. A red frame goes from day to day.
class BeginnerRewardsPopup : public DailyRewardsPopup {
protected:
    std::string getViewResourceId() const override { return "assets/popups/beginner_reward_popup_prototype.xml"; }
    std::string getTilePrototype() const override { return "assets/popups/beginner_reward_item_prototype.xml"; }
    void show_protected() override;
    std::string getTitle() const override;
    int getColumns() const override { return 7; }
    bool canCloseUnclaimed() const override { return true; }
    std::string getDayText(int day) const override;
    void decorate(GUIElement& tile, bool isLatest, bool isLast) override;
    double playClaimedAnimation(GUIElement* today) override;

private:
    WeakRef<GUIElement> _latest; // the day that was taken last
};
