#pragma once
#include "base/Callback.h"
#include "engine/tween/RunningTween.h"
#include "game/backend/records/RandomRewardItemDef.h"
#include "game/money/ads/LuckyCardsController.h"
#include <optional>

class Core;
class GMouseInput;
class GUIElement;
class ScreenAssetWrapper;
class SpineExtended;

/// A figure on the table of the lucky cards, at one of its nine places.
class LuckyCardsAnimation : public Object {
public:
    static constexpr int MIDDLE = 4; // of the places, row by row
    GUIElement* getElement() const { return _element.get(); }
    void setRarity(LuckyCardsRarity value) { _rarity = value; } // its next turn shows it
    void setVisible(bool value);
    void hide(double delay); // the figure at once, all of it later
    void reposition(int place);
    void animateToPosition(int place, double seconds);

protected:
    LuckyCardsAnimation(GUIElement* holder, ScreenAssetWrapper* assetWrapper, const std::string& skeleton,
                        LuckyCardsRarity rarity);
    std::string getSuffix() const; // of the animations in the look of its rarity
    void play(const std::string& animation, bool loop = false, const Callback<>& then = {});
    void after(double seconds, const Callback<>& step); // one step waits at a time
    GUIElement* part(const char* name) const;
    void onDispose() override;

private:
    void animationEnded(int track);
    Ref<GUIElement> _element;
    Ref<SpineExtended> _spine;
    LuckyCardsRarity _rarity;
    Callback<> _then;
    RunningTween _move, _delay;
};

/// The heap that shuffles itself.
class LuckyCardsShuffleAnimation : public LuckyCardsAnimation {
public:
    LuckyCardsShuffleAnimation(GUIElement* holder, ScreenAssetWrapper* assetWrapper);
    void playShuffle(LuckyCardsRarity rarity, const Callback<>& callback);
};

/// One card: a reward on its front.
class LuckyCardsCardItem : public LuckyCardsAnimation {
public:
    enum Look { NORMAL, GLOWING, OUTLINED };
    LuckyCardsCardItem(GUIElement* holder, Core* core, ScreenAssetWrapper* assetWrapper, LuckyCardsRarity rarity);
    void setItem(const std::optional<RandomRewardItemDef>& item); // seen when its front is shown next
    const std::optional<RandomRewardItemDef>& getItem() const { return _item; }

    void showFrontSide(Look look, double delay = 0); // without a turn
    void showBackSide();
    void flipToFrontSide(Look look, double delay = 0, const Callback<>& callback = {});
    /// Back, and round again with another reward.
    void animateToRarity(LuckyCardsRarity rarity, const std::optional<RandomRewardItemDef>& item, bool glow,
                         const Callback<>& callback);
    void setClickCallback(const Callback<LuckyCardsCardItem*>& callback) { _click = callback; }

private:
    void click_handler(const GMouseInput& input);
    void displayItem();
    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assetWrapper;
    std::optional<RandomRewardItemDef> _item;
    Callback<LuckyCardsCardItem*> _click;
};
