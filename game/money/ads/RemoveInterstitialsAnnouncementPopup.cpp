#include "game/money/ads/RemoveInterstitialsAnnouncementPopup.h"
#include "base/Register.h"
#include "game/Core.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ScreenType.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/money/payments/IPackManager.h"
#include "game/player/hud/HudButton.h"
#include "game/player/hud/TopMenu.h"
#include "game/screens/PopupManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<RemoveInterstitialsAnnouncementPopup, AbstractPopup>
    registered("RemoveInterstitialsAnnouncementPopup");

static const HudButton::Register button({.name = "removeInterstitialsButton",
                                         .icon = "ico_no_ads",
                                         .isShown =
                                             [](Core& core) {
                                                 return core.getActiveScreen() == ScreenType::CAMP_UPPER &&
                                                        VideoRewardsManager::seesInterstitials(&core);
                                             },
                                         .open = [](Core& core) { core.getTopMenu()->openRemoveInterstitials(); }});

void RemoveInterstitialsAnnouncementPopup::show_protected() {
    addButton(Button::create(getElement("btn_close"), bind(this, [this] { close(); }), _core));
    addButton(Button::create(getElement("btn_seeOffers"),
                             bind(this, &RemoveInterstitialsAnnouncementPopup::onBtnSeeOffers), _core));
    for (const auto& [label, key] :
         {std::pair("lbl_seeOffers", "GUI3778"), {"lbl_noAds", "GUI3776"}, {"lbl_text", "GUI3777"}})
        setText(label, LocalizationManager::trans(key));
    AbstractPopupNew::show_protected();
}

void RemoveInterstitialsAnnouncementPopup::onBtnSeeOffers() {
    Ref<Core> core = _core.get();
    IPackManager* packs = core->getPackManager();
    const PackDef* best = packs ? packs->getPackWithHighestDefId() : nullptr;
    int pack = best ? best->id : 0;
    hideDialog();
    if (pack) core->getPopupManager()->showPackPopup(PackDef::toDynamic(packs->getPacksWithDefId(pack)), {}, pack);
    else core->showGemScreen();
}
