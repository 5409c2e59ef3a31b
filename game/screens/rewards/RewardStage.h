#pragma once

class AbstractPopup;
class GUIElement;

/// What the player has won lies on a dark stage in his popup: there white amounts, glows and golden stars can be seen. Its
/// tiles have the style `ON_STAGE`. The popup lights them as it comes into sight:
///
///     tile->setupReward(*_core->getLoadersManager(), *_assetWrapper, RewardStage::ON_STAGE);
///     RewardStage::light(*this, *getElement("rewards"));
class RewardStage {
public:
    static constexpr const char* ON_STAGE = "amount_white";
    /// Each in the row jumps up in its turning glow, one after the other, and stars burst around them.
    static void light(AbstractPopup& popup, GUIElement& row);
    static void lightTiles(GUIElement& row); // without stars
};
