#include "game/people/teams/screens/TeamMaterialsReceivedPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/people/teams/TeamDonationDef.h"
#include "game/people/teams/screens/TeamVisuals.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include <algorithm>

static const Register<TeamMaterialsReceivedPopup, AbstractPopup> registered("TeamMaterialsReceivedPopup");

static constexpr int PLACES = 6, PICTURE_SIZE = 250;

void TeamMaterialsReceivedPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void TeamMaterialsReceivedPopup::show_protected() {
    for (const char* name : {"btn_close", "team_material_claim_btn"})
        addButton(Button::create(getElement(name), bind(this, &TeamMaterialsReceivedPopup::close), _core));
    setupMaterials();
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

/// Gifts of one kind are shown together; there is room for six kinds.
void TeamMaterialsReceivedPopup::setupMaterials() {
    struct Gift {
        std::string type;
        int id, amount;
    };
    std::vector<Gift> gifts;
    for (const Dynamic& item : _data["donations"].items()) {
        const auto* donation = item.to<TeamDonationDef>();
        if (!donation) continue;
        auto same = std::find_if(gifts.begin(), gifts.end(), [&](const Gift& gift) {
            return gift.type == donation->type && gift.id == donation->objectId;
        });
        if (same != gifts.end()) same->amount += donation->amount;
        else gifts.push_back({donation->type, donation->objectId, donation->amount});
    }
    int count = std::min(int(gifts.size()), PLACES);
    _prototypeInstance->setState(std::to_string(count));
    for (int i = 0; i < count; ++i) {
        const Gift& gift = gifts[size_t(i)];
        Ref<GUIElement> tile = _assetWrapper->createGUIElement("assets/team/team_material_item_prototype.xml");
        TeamVisuals::showPicture(_assetWrapper, tile->getChildByName("team_material_asset", true),
                                 _core->getLoadersManager()->getObjectMobileAsset(gift.id, gift.type), PICTURE_SIZE);
        GameHelper::setTextModel(tile->getChildByName("team_material_amount", true),
                                 GameHelper::formatNumber(gift.amount));
        getElement("materials_holder_" + std::to_string(i))->addChild(tile);
    }
}

void TeamMaterialsReceivedPopup::hide() {
    AbstractPopup::hide();
    _data["callback"]();
}
