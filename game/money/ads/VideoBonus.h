#pragma once
#include "game/backend/IVideoRewardsManager.h"
#include "game/backend/records/ItemDef.h"
#include <optional>
#include <vector>

class AbstractPopup;
class Button;
class Core;
class Debt;
class GUIElement;
class PopupRewardItemElement;
class ScreenAssetWrapper;
struct VideoAdsDef;

/// Lets the player multiply the rewards in a popup by watching a video. The popup gives it the element for the button,
/// which stays empty when there is no video. What the popup owes rises when the video has been seen:
///
///     _bonus = make<VideoBonus>(_core, VideoRewardsConstants::PLACEMENT_QUEST_FINISHED, Dynamic::object({{"quest_id", id}}), _debt);
///     _bonus->showRewards(*this, "rewards");
///     _bonus->addButton(*getElement("videoButtonHolder"), *_assetWrapper);
class VideoBonus : public Object {
public:
    VideoBonus(Core* core, const std::string& placement, const Dynamic& trackingData, Debt* debt);
    void showRewards(AbstractPopup& popup, const std::string& row); // first those that a video multiplies
    void addButton(GUIElement& holder, ScreenAssetWrapper& assets);
    bool isVideoInProgress() const; // the popup waits
    std::vector<ItemDef> getRewards() const; // in the order of their tiles

protected:
    void onDispose() override;

private:
    bool opensFilms(int quest) const;
    void showVideo();
    void videoSeen();
    WeakRef<Core> _core;
    std::string _placement;
    Dynamic _trackingData;
    Ref<Debt> _debt;
    std::optional<VideoRewardGeneratedId> _generatedRewardId;
    const VideoAdsDef* _definition = nullptr; // null: no video
    std::vector<Ref<PopupRewardItemElement>> _tiles;
    Ref<Button> _button;
    WeakRef<GUIElement> _holder;
};
