#include "game/people/news/SurveyPopup.h"
#include "base/Register.h"
#include "client/Config.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "game/Core.h"
#include "game/backend/Session.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/sound/SoundManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/Curtain.h"
#include "game/screens/RatingTime.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/utils/ButtonBase.h"
#include "host/services/IRateBoxExtension.h"
#include "host/services/StaticNativeExtension.h"

static const Register<SurveyPopup, AbstractPopup> registered("SurveyPopup");

void SurveyPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void SurveyPopup::show_protected() {
    for (const auto& [label, key] : {std::pair("having_fun", "MOB171"),
                                     {"not_having_fun", "MOB172"},
                                     {"remind", "MOB180"},
                                     {"wikipedia", "MOB174"},
                                     {"contact", "MOB175"},
                                     {"close", "MOB176"},
                                     {"rate", Config::isPlatform(Config::PLATFORM_APPLE) ? "MOB178" : "MOB179"}})
        setText(label, LocalizationManager::trans(key));
    auto add = [this](const char* element, auto click) {
        addButton(Button::create(getElement(element), bind(this, click), _core));
    };
    add("btn_having_fun", [this] { DWHEvents::sendEventRateBox("having_fun"), refresh(RATE); });
    add("btn_not_having_fun", [this] { DWHEvents::sendEventRateBox("not_fun"), refresh(NORATE); });
    add("btn_rate", [this] {
        DWHEvents::sendEventRateBox("rate");
        StaticNativeExtension::instance().rateBoxExtension()->gotoAppstoreRatings();
        refresh(REWARD);
    });
    add("btn_remind", [this] { leave("remind_later"); });
    add("btn_reward", [this] { rewardMouseUp_handler(); });
    add("btn_wikipedia", [this] { reportOnce("faq"), GetUrlUtil::getUrl(Session::WIKI_URL); });
    add("btn_contact", [this] { reportOnce("contact"), Curtain::openSupport(); });
    add("btn_close", [this] { close(); });
    refresh(_data["state"].toInt(START));
    addRewardElement(getElement("btn_reward"));
    DWHEvents::sendEventRateBox("opened");
    AbstractPopup::show_protected();
}

void SurveyPopup::refresh(int state) {
    _state = state;
    _prototypeInstance->setState("default");
    _prototypeInstance->setState(std::to_string(state));
    static constexpr const char* TITLES[] = {"MOB170", "MOB177", "MOB181", "MOB173"};
    if (state >= START && state <= NORATE) setText("title", LocalizationManager::trans(TITLES[state - START]));
    if (state != REWARD) return;
    setText("get_reward", LocalizationManager::trans("MOB182"));
    _debt = owe({{ItemId::ITEM_GEM, ItemType::MATERIAL, GEM_REWARD}},
                bind(_core.get(), [core = _core.get()](const std::vector<ItemDef>& gems) {
                    core->getRatingTime()->setRated();
                    core->getInventoryManager()->collectReward("SurveyPopup.rewardMouseUp_handler", gems);
                }));
    _debt->isOfferedAgain = true;
}

void SurveyPopup::reportOnce(const char* action) {
    if (!std::exchange(_dwhDataSent, true)) DWHEvents::sendEventRateBox(action);
}

void SurveyPopup::leave(const char* action) {
    if (_debt) return rewardMouseUp_handler(); // he has rated
    reportOnce(action);
    _core->getRatingTime()->setRatingDate();
    hideDialog();
}

void SurveyPopup::rewardMouseUp_handler() {
    reportOnce("collect_reward");
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    createRewardDrops(_debt->getRewards());
    _debt->pay();
    hideDialog();
}
