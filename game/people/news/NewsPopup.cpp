#include "game/people/news/NewsPopup.h"
#include "base/Register.h"
#include "base/Text.h"
#include "client/http/ExtendedLoaderLogic.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/spine/GSpine.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/Session.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpinePicture.h"
#include "game/people/news/NewsPopupsManager.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/OwedRewards.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"

static const Register<NewsPopup, AbstractPopup> news("NewsPopup");
static const Register<NewsSegmentedEventPopup, AbstractPopup> segmented("NewsSegmentedEventPopup");

namespace {

constexpr const char* FOLDER = "graphics/news/";
constexpr double PICTURE = 520, SMALL_PICTURE = 360, ICON = 200, STAR = 120, BUTTONS_APART = 260, TO_THE_STORE = 1.4,
                 FIGURE = 2;

} // namespace

void NewsPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void NewsPopup::show_protected() {
    addButton(Button::create(getElement("btn_ok"), bind(this, &NewsPopup::close), _core));
    if (isOtherGame()) {
        GUIElement* look = getElement("btn_tessaly");
        look->setVisible(true);
        look->setAnchorX(-BUTTONS_APART);
        getElement("btn_ok")->setAnchorX(BUTTONS_APART);
        addButton(Button::create(look, bind(this, &NewsPopup::onButtonTessaly), _core));
        setText("btn_tessaly_text", LocalizationManager::trans("MOB261"));
        setText("btn_gems_text", std::to_string(GEMS));
    } else if (!_data["news_link_target"].toText().empty()) showLink();
    std::string picture = _data["news_popup_img"].toText();
    if (picture.starts_with("spine")) showSpine(picture);
    else showPicture("image", picture, PICTURE, FOLDER);
    if (std::string text = _data["news_popup_txt"].toText(); !text.empty())
        setText("text", LocalizationManager::trans(text));
    std::string close = _data["news_close_button_loca"].toText();
    setText("btn_ok_text", LocalizationManager::trans(!close.empty() ? close : isOtherGame() ? "MOB260" : "MOB103"));
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}

void NewsPopup::showSpine(const std::string& id) {
    _figure = make<SpinePicture>(getElement("image"), _core->getSpineManager(), FIGURE);
    _figure->show(id, "news/" + id, bind(this, [](GSpine& figure) { figure.setAnimation(0, "News_popup"); }));
}

void NewsPopup::hide() {
    if (Ref<SpinePicture> figure = std::exchange(_figure, nullptr)) figure->dispose();
    AbstractPopup::hide();
}

/// As a line to tap, as a button, or both.
void NewsPopup::showLink() {
    GUIElement* link = getElement("link");
    std::string button = _data["news_link_button_loca"].toText(), name = _data["news_link_name"].toText();
    if (!button.empty()) {
        GUIElement* open = getElement("btn_open_link");
        open->setVisible(true);
        open->setAnchorX(-BUTTONS_APART);
        getElement("btn_ok")->setAnchorX(BUTTONS_APART);
        setText("btn_open_link_text", LocalizationManager::trans(button));
        addButton(Button::create(open, bind(this, &NewsPopup::onLink), _core));
    }
    link->setVisible(button.empty() || !name.empty());
    if (!link->isVisible()) return;
    setText("link",
            name.empty() ? _data["news_link_target"].toText() : LocalizationManager::trans(name, {}, true, "", name));
    addButton(Button::create(link, bind(this, &NewsPopup::onLink), _core));
}

void NewsPopup::onLink() {
    GetUrlUtil::getUrl(replaceAll(_data["news_link_target"].toText(), "pid=", "pid=" + Session::getUid()));
    hideDialog();
}

void NewsPopup::onButtonTessaly() {
    if (!_core->getGameManagers()->getNewsPopupsManager()->takePromotion()) return hideDialog(); // taken already
    _prototypeInstance->setMouseChildren(false);
    ItemDef gems{ItemId::ITEM_GEM, ItemType::MATERIAL, GEMS};
    LoadersManager& loaders = *_core->getLoadersManager();
    Ref<GUIElement> tile = GameHelper::getPopupRewardElement(
        loaders, gems,
        _assetWrapper->createAsset(
            loaders.getObjectMobileAsset(ItemId::ITEM_GEM, ItemType::MATERIAL, "AddTessalyPromoReward.onButtonOK")));
    tile->setVisible(false);
    getElement("reward_holder")->addChild(tile);
    addRewardElement(tile);
    // The server counts them as paid: they are his, whether its answer finds this popup or gets lost.
    Ref<Debt> debt =
        owe({gems}, bind(_core.get(), [core = _core.get()](const std::vector<ItemDef>& paid) {
                core->getInventoryManager()->collectReward("TessalyPromoRewards.rewardMouseUp_handler", paid);
            }));
    _core->getDataManager()->addTessalyPromoReward(bind(_core.get(), [popup = WeakRef<NewsPopup>(this), debt] {
        if (popup) popup->showRewards();
        debt->pay();
    }));
}

void NewsPopup::showRewards() {
    createRewardDrops({{ItemId::ITEM_GEM, ItemType::MATERIAL, GEMS}});
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    hideDialog();
    GTween::delay(TO_THE_STORE, bind(_core.get(), [] { GetUrlUtil::getUrl(Session::getOtherGameUrl()); }));
}

// An event for some players

void NewsSegmentedEventPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

void NewsSegmentedEventPopup::show_protected() {
    static const Ref<GPrototype> icon = GXmlPrototypeParser::fromXml(
        R"(<element name="item_asset" skin="@asset" preferredWidth="200" preferredHeight="200"/>)");
    addButton(Button::create(getElement("btn_ok"), bind(this, &NewsSegmentedEventPopup::close), _core));
    setText("btn_ok_text", LocalizationManager::trans("MOB103"));
    showPicture("image", _data["news_popup_img"].toText(), SMALL_PICTURE, FOLDER);
    for (const auto& [element, key] : {std::pair("text", "news_popup_txt"),
                                       {"materials_text", "news_popup_txt_materials"},
                                       {"experience_bottom_text", "news_popup_txt_experience"}})
        setText(element, LocalizationManager::trans(_data[key].toText()));
    setText("experience_text", LocalizationManager::trans("GUI2987"));
    LoadersManager& loaders = *_core->getLoadersManager();
    showPicture("experience_icon",
                loaders.getObjectMobileAsset(ItemId::SYSTEM_XP, ItemType::SYSTEM, "NewsSegmentedEventPopup"), STAR);
    for (const Dynamic& material : _data["news_popup_materials"].items()) {
        std::string picture =
            loaders.getObjectMobileAsset(material.toInt(), ItemType::MATERIAL, "NewsSegmentedEventPopup");
        if (picture.empty()) continue;
        Ref<GUIElement> element = GPrototypeFactory::create<GUIElement>(*icon);
        getElement("materials")->addChild(element);
        AssetSkin::show(element, _assetWrapper->createAsset(picture), ICON);
    }
    _assetWrapper->loadAssets();
    AbstractPopup::show_protected();
}
