/*
 * Fills a dialog with the texts, image and reward of one promotion and passes the player's answer
 * to the manager. The id comes with the dialog data as "cross_promo_id", and all else is looked up
 * by it. show_protected() only starts a short delay; refresh() then fills the elements and hands
 * over to the base class, which does the showing.
 */
#include "game/money/ads/CrossPromoPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/CrossPromoLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/CrossPromoManager.h"
#include "game/screens/utils/ButtonBase.h"

static const Register<CrossPromoPopup, AbstractPopup> registered("CrossPromoPopup");

void CrossPromoPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true;
    setAutoZoom();
}

void CrossPromoPopup::show_protected() { addTween(GTween::delay(0.2, bind(this, &CrossPromoPopup::refresh))); }

void CrossPromoPopup::refresh() {
    CrossPromoLoaderCSV& table = *_core->getLoadersManager()->getCrossPromoLoader();
    int id = _data["cross_promo_id"].toInt(), gems = table.getRewardGems(id);
    // The asset is only created and tied to its element at this point; loadAssets() below starts
    // the loading, so it has to come after this.
    AssetSkin::show(getElement("image"), _assetWrapper->createAsset(table.getMobileAsset(id), false, "graphics/news/"),
                    360);
    addButton(Button::create(getElement("btn_play"), bind(this, &CrossPromoPopup::onBtnPlay), _core));
    addButton(Button::create(getElement("btn_close"), bind(this, &CrossPromoPopup::close), _core));
    setText("btn_play_text", LocalizationManager::trans(table.getPlayButtonLoc(id)));
    setText("title_text", LocalizationManager::trans(table.getTitleLoc(id)));
    setText("desc_text", LocalizationManager::trans(table.getDescriptionLoc(id)));
    setText("reward_text", LocalizationManager::trans(table.getRewardTextLoc(id), {gems}));
    // Without gems the picture of the reward goes, while its text is set in either case.
    getElement("rewardImage")->setVisible(gems > 0);
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

void CrossPromoPopup::onBtnPlay() {
    hideDialog();
    // From here the manager asks for the reward and opens the store after its own delay, so
    // neither depends on this dialog.
    _core->getGameManagers()->getCrossPromoManager()->handleClickedCrossPromo();
}

void CrossPromoPopup::onClose() {
    hideDialog();
    // Counts as an answer just as a click does, so the promotion isn't offered again, but without
    // reward or store.
    _core->getGameManagers()->getCrossPromoManager()->handleClosedCrossPromo();
}
