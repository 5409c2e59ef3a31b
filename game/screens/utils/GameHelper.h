#pragma once
#include "base/Dynamic.h"
#include "base/Object.h"
#include "gui/text/TextRuler.h"
#include <optional>
#include <string>
#include <vector>

class BitmapAsset;
class Core;
class GSprite;
class GTweenStep;
class GUIElement;
class GUISkin;
class LoadersManager;
struct GPoint;
struct GViewport;
struct ItemDef;

/// Small helpers that nearly every screen and manager calls.
class GameHelper {
public:
    // Numbers and texts
    static std::string formatNumber(const Dynamic& value, const std::string& thousands_separator = ","); // 1,234,567
    static int sortNumeric(int item1, int item2) { return item1 < item2 ? -1 : item1 > item2; }
    static std::string reduceText(const std::string& text, int length); // ends in "..." when cut
    static std::string wrapText(const std::string& text, int lineLength);
    static bool isValidEmail(const std::string& email);
    /// A formula of a table: numbers, + - * / and parentheses, without blanks.
    static double evaluateMath(const std::string& formula);
    static std::string trimStackMessage(const std::string& msg, int lineLimit = 0);
    static void mailto(const std::string& email, const std::string& subject, const std::string& body);
    static std::string escapeURL(const std::string& url);

    // Texts in the letters of a skin
    static std::string reduceTextEx(const std::string& text, double width, GUIFontSkin* font) {
        return TextRuler(font).reduce(text, width);
    }
    static int getTextHeight(const std::string& text, double width, GUIFontSkin* font, double fontHeightOffset = 0) {
        return TextRuler(font, fontHeightOffset).heightOfParagraph(text, width);
    }
    static int getTextHeightWithNewLines(const std::string& text, double width, GUIFontSkin* font,
                                         double fontHeightOffset = 0) {
        return TextRuler(font, fontHeightOffset).height(text, width);
    }
    /// A translated text, cut when it is too long; testers get a warning.
    static std::string handleLongText(const std::string& loca_id, int max_length);

    // Fields of what a server sent
    static Dynamic getFromJSON(const Dynamic& json, const std::string& param, const Dynamic& fallback,
                               bool log = false);
    // a single value in a list of its own
    static Dynamic getArrayFromJSON(const Dynamic& json);
    static std::string getStringFromJSON(const Dynamic& json, const std::string& param);
    static int getIntFromJSON(const Dynamic& json, const std::string& param);

    // Elements
    static void setTextModel(GUIElement* element, const std::string& text);
    // as wide as its text
    static void resizeGuiElementByTextSize(GUIElement& element, const GUISkin& textSkin, int offset);
    // to both edges of the screen
    static void extendElements(const GViewport& viewport, const GUIElement& holder,
                               const std::vector<std::string>& element_names);
    static GUIElement* seekParentByName(const GUIElement* element, const std::string& name);
    static int getNotchOffset(const Core& core); // 0 without a notch at the sides
    /// What keeps the player from a thing: 2 a region that he hasn't reached, 1 his level, 4 a quest; 0: nothing.
    static int getLockType(const Core& core, int requiredLevel, int requiredRegion = 0, int requiredQuestId = 0);
    // of the screen's width to the design's
    static double getScaleDiff(const Core& core);

    /// A hand that shows where to tap. It is hidden until `showArrowAnimation`; the caller hangs its node into the scene.
    static GSprite* getArrowAnimation();
    static void showArrowAnimation(GSprite* arrow, double x, double y); // taps once
    static void hideArrowAnimation(GSprite* arrow);

    // Rewards
    /// "+5" with its picture rises out of `parent`, fades and ends itself.
    static GUIElement* createFlyoutIcon(GUIElement& parent, BitmapAsset* asset, int amount,
                                        const GPoint* offset = nullptr,
                                        const std::optional<std::string>& customText = {});
    /// One reward with its amount and what it is worth, for popups of the older kind.
    static Ref<GUIElement> getPopupRewardElement(const LoadersManager& loadersManager, const ItemDef& reward,
                                                 BitmapAsset* rewardImage, bool forceShowCount = false);
    static bool showSmallAssetForDrop(const ItemDef& item); // these fly as their small pictures

    static void disposeTween(GTweenStep* tween, bool complete = false); // skips it to its end, or stops it
    static void dispose(); // what it remembers of one session
};
