#pragma once
#include "game/backend/records/ItemDef.h"
#include "game/screens/AbstractPopup.h"
#include <vector>

class RotationElements;

/// A chest opens, and shows what the player has earned. He taps, it flies to its counter, and the callback gives it:
///
///     popups->showDialog<ClaimChestPopup>(Dynamic::object({{"rewards", Dynamic::ofRecord(rewards)}, {"callback", callback}}), {.alwaysOnTop = true});
///
/// Its data: "rewards"; "callback"; "targetElementForRewards", where they fly if not to their counter; "chest", if it
/// isn't one of energy.
class ClaimChestPopup : public AbstractPopup {
public:
    static constexpr const char* PASS_CHEST = "event_pass_box";

    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void chestBackMouseUp_handler(const GMouseInput& input);

protected:
    std::string getViewResourceId() const override { return "assets/popups/claim_chest_popup_prototype.xml"; }
    void show_protected() override;
    // nobody forgets his reward: only one that he has already flies to him
    bool canClose() const override { return !_data.has("callback"); }
    void onClose() override;

private:
    void addSpine();
    void addPrize(const ItemDef& prize);
    void reveal();
    std::vector<ItemDef> _rewards;
    bool _closeClickLocked = true, _claimed = false;
    Ref<RotationElements> _rotationElements;
};
