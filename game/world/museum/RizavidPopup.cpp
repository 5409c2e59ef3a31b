#include "game/world/museum/RizavidPopup.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/RizavidLoaderCSV.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineManager.h"
#include "game/media/spines/SpineSkin.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/world/museum/RizavidManager.h"
#include "game/world/museum/RizavidSpine.h"

static const Register<RizavidPopup, AbstractPopup> registered("RizavidPopup");

void RizavidPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void RizavidPopup::show_protected() {
    int god = _data["def_id"].toInt();
    RizavidLoaderCSV& table = *_core->getLoadersManager()->getRizavidLoader();
    addButton(Button::create(getElement("btn_ok"), bind(this, &RizavidPopup::close), _core));
    setText("btn_ok_text", LocalizationManager::trans("MOB103"));
    setText("rizavidTitle", LocalizationManager::trans(table.getNameLoc(god)));
    if (std::string description = table.getMobileDesc(god); !description.empty())
        setText("rizavidDesc", LocalizationManager::trans(description));
    _spine = _core->getSpineManager()->getSpineInstance<RizavidSpine>(
        "tablet" + std::to_string(god),
        Dynamic::object({{"tablet_def_id", _data["tablet_id"].toInt()}, {"rizavid_def_id", god}}));
    if (_spine) {
        GUIElement* holder = getElement("spine");
        Ref<SpineSkin> skin = make<SpineSkin>();
        skin->setPreferred(holder->getPreferredWidth(), holder->getPreferredHeight());
        skin->setAlign(GUIAlignType::BOTTOM_CENTER);
        skin->attachSpine(_spine);
        holder->setSkin(skin);
        _spine->playAnimation(table, *_core->getInventoryManager(), bind(this, [this] { _isSeen = true; }));
        bool isWhole = _core->getGameManagers()->getRizavidManager()->isRizavidCompleted(god);
        addTween(GTween::delay(1, bind(this, [this, isWhole] {
                                   _core->getSoundManager()->playSound(isWhole ? SoundManager::SND_RIZAVID_COMPLETE
                                                                               : SoundManager::SND_RIZAVID_PIECE);
                               })));
    } else {
        _isSeen = true;
    }
    AbstractPopup::show_protected();
}

void RizavidPopup::hide() {
    AbstractPopup::hide();
    if (_spine) _spine->dispose();
    _spine = nullptr;
}
