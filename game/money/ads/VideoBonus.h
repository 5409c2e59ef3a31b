#pragma once
#include "engine/GCallback.h"
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/records/ItemDef.h"
#include <optional>
#include <vector>

class Button;
class Core;
class GUIElement;
class PopupRewardItemElement;
class ScreenAssetWrapper;
class ShowVideoCommand;
struct VideoAdsDef;

/// Lets the player multiply the rewards in a popup by watching a video. The popup gives it the element for the button,
/// which stays empty when there is no video, and pays `getRewards()` at its end:
///
///     _bonus = make<VideoBonus>(_core, VideoRewardsConstants::PLACEMENT_QUEST_FINISHED, Dynamic::object({{"quest_id", id}}));
///     for (PopupRewardItemElement* tile : _bonus->addRewards(rewards, *getElement("rewards"), *_assetWrapper)) addRewardElement(tile->getElement());
///     _bonus->addButton(*getElement("videoButtonHolder"), *_assetWrapper);
class VideoBonus : public Object {
public:
    VideoBonus(Core* core, const std::string& placement, const Dynamic& trackingData);
    /// Their tiles; first those that a video multiplies.
    std::vector<PopupRewardItemElement*> addRewards(std::vector<ItemDef> rewards, GUIElement& holder,
                                                    ScreenAssetWrapper& assets);
    void addButton(GUIElement& holder, ScreenAssetWrapper& assets);
    bool isVideoInProgress() const { return _showVideoCommand; } // the popup waits
    std::vector<ItemDef> getRewards() const;

protected:
    void onDispose() override;

private:
    void showVideo();
    void videoEnded();
    WeakRef<Core> _core;
    std::string _placement;
    Dynamic _trackingData;
    std::optional<VideoRewardGeneratedId> _generatedRewardId;
    const VideoAdsDef* _definition = nullptr; // null: no video
    std::vector<Ref<PopupRewardItemElement>> _tiles;
    Ref<ShowVideoCommand> _showVideoCommand;
    Ref<Button> _button;
    WeakRef<GUIElement> _holder;
};
