/*
 * Shows reward tiles made in three ways, a row of cards to drag, a tooltip and a pointing hand.
 * The constructor prepares resources, camera and GUI, parses the XML screen with the scene as its
 * controller, and lets one method fill each named holder. The tiles take their pictures from the
 * shared _assets and _loaders, and loading starts once all of them are set up. Afterwards the two
 * handlers named in the XML drive the scene: one doubles rewards and sends off a fly-out, the
 * other passes a press on to the cards. Disposal takes the users of the shared objects first.
 */
#include "desk/scenes/RewardsScene.h"
#include "base/Register.h"
#include "client/Config.h"
#include "desk/driver/Showroom.h"
#include "engine/Engine.h"
#include "engine/components/GSprite.h"
#include "engine/files/GFileInput.h"
#include "engine/files/GFileSystem.h"
#include "engine/gui/GPrototypeFactory.h"
#include "engine/gui/GUI.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUISkinManager.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "engine/input/GMouseInput.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/storage/EmbeddedData.h"
#include "game/backend/storage/LocalStorageService.h"
#include "game/media/assets/AssetSkin.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/screens/rewards/RewardsListBehaviour.h"
#include "game/screens/utils/GameHelper.h"
#include "gui/cameras/IMurroCameraController.h"
#include "host/wrapper/DataFileDeserializer.h"
#include "host/wrapper/HostEngineWrapper.h"
#include "host/wrapper/RectTransform.h"

// The XML names these two in mouseClick and mouseDown, and the scene is set as the screen's
// controller, so the strings must agree on both sides.
static const Register<RewardsScene> scene("RewardsScene", [](auto& c) {
    c.method("double_handler", &RewardsScene::double_handler);
    c.method("cards_handler", &RewardsScene::cards_handler);
});

namespace {

// CARD is the step from one card to the next, not a card's width, which is 20 less. CARDS is how
// many the row pretends to have; addCards makes seven elements for them.
constexpr int CAMERA = 1 << 18, CARD = 260, CARDS = 30;
constexpr double HEIGHT = 1536;

// The constructor and the handlers look up row, double, old, list, info, window and cards by name,
// so a new name here is needed there as well. The window masks its content, which hides the cards
// that stick out at its sides.
const char* const SCREEN = R"(
<element name="rewards" anchorRight="1" anchorBottom="1">
  <element skin="@panel_wood" anchorAlign="MIDDLE_CENTER" pivotAlign="MIDDLE_CENTER" preferredWidth="1640" preferredHeight="1440">
    <element name="row" anchorX="130" anchorY="90" preferredWidth="900" preferredHeight="225"><horizontal gap="10"/></element>
    <element name="double" skin="@btn_green1" anchorAlign="TOP_RIGHT" pivotAlign="TOP_RIGHT" anchorX="-120" anchorY="110" preferredWidth="330" preferredHeight="150" mouseClick="double_handler">
      <element skin="@typeface_54_white_center_middle" anchorRight="1" anchorBottom="1" bottom="16" model="DOUBLE"/>
    </element>
    <element name="old" anchorX="130" anchorY="340" preferredWidth="1380" preferredHeight="300"><horizontal gap="24"/></element>
    <element name="list" anchorX="130" anchorY="680" preferredWidth="1100" preferredHeight="260"/>
    <element name="info" skin="@ico_info" anchorAlign="TOP_RIGHT" pivotAlign="MIDDLE_CENTER" anchorX="-250" anchorY="870"/>
    <element name="window" anchorX="130" anchorY="990" preferredWidth="1380" preferredHeight="300" useMask="true" mouseDown="cards_handler">
      <element name="cards"/>
    </element>
  </element>
</element>)";

// The template of a single tile in the list, handed out by the prefab source that addTemplateTiles
// sets. The "r" lines of cls_tile connect the fields of RewardIcon with the pictures and texts
// further down.
const char* const TILE = R"(o:go_tile
s|name|tile
o:rt_tile
f|sizeDeltaX|200
f|sizeDeltaY|250
o:cls_tile|RewardIcon
r|IconImage|img_icon
r|EnergyImage|img_energy
r|AmountText|txt_amount
r|CountText|txt_count
r|ChanceTooltip|rt_chance
r|ChanceText|txt_chance
o:img_tile
s|sprite|panel_card
i|rectW|128
i|rectH|128
i|borderX|51
i|borderW|51
i|borderZ|51
i|borderY|51
o:go_icon
p:go_tile
o:rt_icon
f|anchorMinX|0.5
f|anchorMinY|0.5
f|anchoredPositionY|24
f|sizeDeltaX|120
f|sizeDeltaY|120
o:img_icon
o:go_energy
p:go_tile
o:rt_energy
f|anchorMinX|1
f|anchorMinY|1
f|anchoredPositionX|-36
f|anchoredPositionY|-36
f|sizeDeltaX|56
f|sizeDeltaY|56
o:img_energy
b|preserveAspect|true
o:go_amount
p:go_tile
o:rt_amount
f|anchorMaxX|1
f|offsetMinY|10
f|offsetMaxY|60
o:txt_amount
s|fontTexture|oswald_bold
i|fontSize|24
d|alignment|Center
f|r|0.42
f|g|0.26
f|b|0.15
o:go_count
p:go_tile
o:rt_count
f|anchorMinY|1
f|anchoredPositionX|50
f|anchoredPositionY|-40
f|sizeDeltaX|80
f|sizeDeltaY|50
o:txt_count
s|fontTexture|oswald_bold
i|fontSize|20
d|alignment|Center
f|r|0.25
f|g|0.54
f|b|0.1
o:go_chance
p:go_tile
o:rt_chance
f|anchorMinX|0.5
f|anchorMinY|1
f|sizeDeltaX|130
f|sizeDeltaY|56
o:img_chance
s|sprite|badge_green
i|rectW|74
i|rectH|74
i|borderX|36
i|borderW|36
i|borderZ|36
i|borderY|36
o:go_chanceText
p:go_chance
o:rt_chanceText
f|anchorMaxX|1
f|anchorMaxY|1
o:txt_chance
s|fontTexture|oswald_bold
i|fontSize|19
d|alignment|Center
)";

// RewardPrefab is given by name; the text behind that name comes from the prefab source, not from
// here.
const char* const LIST = R"(o:go_list
s|name|list
o:rt_list
f|anchorMaxX|1
f|anchorMaxY|1
o:hlg_list
f|spacing|20
d|childAlignment|MiddleLeft
o:cls_list|RewardsListBehaviour
p|RewardPrefab|RewardTile
)";

/// The owner of the pictures in the list, as screens and popups are.
class Pictures : public MurroBehaviour, public IAssetWrapperBehaviour {
public:
    // A weak reference: the scene owns the wrapper and disposes it after the list.
    WeakRef<BaseAssetsWrapper> assets;
    BaseAssetsWrapper* GetAssetWrapper() override { return assets; }
};

/// What the game has done at its start, in case none runs.
void prepare() {
    // A root that is already set stays. The new one is a function, so it reads GATEWAY_URL when it
    // is asked and not now.
    if (LocalStorageService::cdnRoot().empty())
        LocalStorageService::cdnRoot = [] { return Config::GATEWAY_URL + "miner/cdn/"; };
    for (const char* path : {"assets/popups/popup_reward_prototype.xml", "assets/popups/popup_reward_2_prototype.xml",
                             "assets/shop/shop_buy_prototype.xml"}) {
        Ref<GFileInput> file = make<GFileInput>(GFileSystem::applicationDirectory + "/" + path);
        // A resource that is already there is kept, and a file that doesn't open is passed over
        // without an error. So this can run again each time the scene is shown.
        if (EmbeddedData::instance()->hasResource(path) || !file->open()) continue;
        Resource resource;
        resource.bytes = file->getBytes();
        EmbeddedData::instance()->addData(path, resource);
    }
}

} // namespace

RewardsScene::RewardsScene()
    : _node(make<GNode>("rewardsScene")), _loaders(make<LoadersManager>()),
      _assets(make<ScreenAssetWrapper>(nullptr, "rewards")) {
    // The art, the resources and the wrapper come before the elements below, which are built from
    // skins and templates.
    Showroom::loadArt();
    prepare();
    HostEngineWrapper::Initialize();
    if (!GUISkinManager::getSkin("asset")) make<AssetSkin>("asset");
    Engine::instance().root()->addChild(_node);
    const GRectangle& stage = Engine::instance().getStageViewRect();
    // The height is fixed and the width follows the stage: 1920 by 1080 gives 1536 * 1920 / 1080,
    // about 2731.
    double width = HEIGHT * stage.width / stage.height;
    auto* camera = GNode::createWithComponent<DummyMurroCameraController>("rewardsCamera");
    camera->getContextCamera().mask = CAMERA;
    camera->enable();
    _node->addChild(camera->getNode());
    camera->setViewport(width, HEIGHT, true);
    auto* gui = GNode::createWithComponent<GUI>("rewardsGui");
    gui->getNode()->setCameraGroup(CAMERA);
    gui->getNode()->setMouseEnabled(true);
    gui->setBounds({0, 0, width, HEIGHT});
    _node->addChild(gui->getNode());

    _screen = GPrototypeFactory::create<GUIElement>(*GXmlPrototypeParser::fromXml(SCREEN, "RewardsScene"));
    // The scene itself answers the handlers that the XML names.
    _screen->setController(this);
    gui->getRoot()->addChild(_screen);
    addTiles(*_screen->getChildByName("row", true));
    addOldTiles(*_screen->getChildByName("old", true));
    addTemplateTiles(*_screen->getChildByName("list", true));
    addCards(*_screen->getChildByName("cards", true));
    _tooltip = make<GUITooltip>(_screen->getChildByName("info", true),
                                "The chances are shown above the tiles.\nAll of them together make 100 %.",
                                GUI_TOOLTIP_POSITION::TOP, 0, -30);
    // Comes after the tiles, which have made their assets through _assets by now.
    _assets->loadAssets();

    GSprite* hand = GameHelper::getArrowAnimation();
    hand->getNode()->setCameraGroup(CAMERA);
    _node->addChild(hand->getNode());
    // This is about the middle of the DOUBLE button. The panel's right edge lies at width / 2 +
    // 820; less 120 of margin and half of 330 that makes width / 2 + 535. From the top it is 48 +
    // 110 + 75 = 233.
    GameHelper::showArrowAnimation(hand, width / 2 + 540, 240);
}

void RewardsScene::addTiles(GUIElement& holder) {
    for (const ItemDef& reward : {ItemDef{1, ItemType::SYSTEM, 1250}, ItemDef{2, ItemType::SYSTEM, 25},
                                  ItemDef{3, ItemType::ADDON_BUILDING, 1}, ItemDef{0, ItemType::EVENTPASS_XP, 40}}) {
        // The second argument is true for the two SYSTEM rewards and false for the building and
        // the event pass points.
        Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(reward, reward.type == ItemType::SYSTEM);
        tile->setupReward(*_loaders, *_assets);
        holder.addChild(tile->getElement());
        // Kept because double_handler asks them for their bonus and onDispose disposes them.
        _rewards.push_back(tile);
    }
}

// The same kinds of reward through GameHelper, which returns finished elements. They aren't kept
// in _rewards, so the DOUBLE button leaves them as they are.
void RewardsScene::addOldTiles(GUIElement& holder) {
    for (const ItemDef& reward : {ItemDef{1, ItemType::SYSTEM, 1250}, ItemDef{11, ItemType::ADDON_BUILDING, 3},
                                  ItemDef{4, ItemType::ADDON_BUILDING, 1}, ItemDef{0, ItemType::EVENTPASS_XP, 40}})
        holder.addChild(GameHelper::getPopupRewardElement(
            *_loaders, reward, _assets->createAsset(_loaders->getObjectMobileAsset(reward.object_id, reward.type))));
}

void RewardsScene::addTemplateTiles(GUIElement& holder) {
    // Set before the list is deserialized, because the list names its prefab. Whatever name is
    // asked for, the answer is TILE.
    HostEngineWrapper::SetPrefabSource([](const std::string&) { return TILE; });
    _list = DataFileDeserializer::Deserialize(LIST, "RewardsScene");
    _list->getRectTransform()->SetGUIElementParent(&holder);
    std::vector<RandomRewardItemDef> rewards(4);
    int number = 0;
    for (RandomRewardItemDef& reward : rewards) {
        // The type is chosen with number before it is raised, the rest with the raised one. The
        // first reward is SYSTEM with id 1, amount 30 and chance 4; the last is EVENTPASS_XP with
        // id 4, amount 120 and chance 1.
        reward.type = number < 2 ? ItemType::SYSTEM : number == 2 ? ItemType::ADDON_BUILDING : ItemType::EVENTPASS_XP;
        reward.object_id = ++number;
        reward.amount = number * 30;
        reward.chance = 5 - number;
    }
    auto* list = _list->GetComponent<RewardsListBehaviour>();
    // Added to the list's own object, so it goes when the list is destroyed.
    auto* pictures = _list->AddComponent<Pictures>();
    pictures->assets = _assets.get();
    // The chances 4, 3, 2 and 1 add up to the 10 given here; change them together.
    list->ShowRewards(rewards, *pictures, *_loaders, 10);
    list->ShowChances(true);
}

void RewardsScene::addCards(GUIElement& holder) {
    std::vector<GUIElement*> cards;
    // The window is 1380 wide and a step is 260, so parts of up to seven cards can be in view: 10
    // of the first, five whole steps and 70 of the seventh.
    for (int i = 0; i < 7; ++i) {
        Ref<GUIElement> card = make<GUIElement>(GUISkinManager::getSkin("panel_card")),
                        label = make<GUIElement>(GUISkinManager::getSkin("typeface_90_white_center_middle"));
        // Twenty less than the step, which leaves the gap between neighbours.
        card->setPreferredWidth(CARD - 20);
        card->setPreferredHeight(290);
        label->setAnchorRight(1);
        label->setAnchorBottom(1);
        card->addChild(label);
        holder.addChild(card);
        cards.push_back(card);
    }
    // An element isn't tied to one number: the callback writes the label for the index it is
    // given, so index 0 reads "1". The label is the card's first and sole child, hence
    // getChildAt(0).
    _cards = make<SlideController>(
        &holder, cards,
        bind(this, [](int index, GUIElement* card) { card->getChildAt(0)->setModel(std::to_string(index + 1)); }), CARD,
        CARDS);
    _cards->invalidate(false);
}

void RewardsScene::double_handler(const GMouseInput&) {
    // Tiles that can't have a bonus are left out; the fly-out below comes in any case.
    for (const Ref<PopupRewardItemElement>& reward : _rewards)
        if (reward->canBeBonus()) reward->doubleReward();
    GPoint offset{1400, 320};
    // The icon goes into the button's parent, the panel, and not into the button itself.
    GameHelper::createFlyoutIcon(*_screen->getChildByName("double", true)->getParent(),
                                 _assets->createAsset("loot_exp_webgl"), 1250, &offset);
}

void RewardsScene::cards_handler(const GMouseInput& input) {
    GUIElement* window = _screen->getChildByName("window", true);
    // The third argument is the number of stage pixels to a GUI unit: a stage 1080 high gives 1080
    // / 1536, about 0.7.
    _cards->onMouseDown_handler(0, int(window->getFinalWidth()), Engine::instance().getStageViewRect().height / HEIGHT,
                                int(input.contextX));
}

// The list and the tiles use _assets and _loaders, so these two are disposed after them. The list
// also goes before _node, in whose GUI it hangs, and the base class comes last.
void RewardsScene::onDispose() {
    _list->Destroy();
    for (const Ref<PopupRewardItemElement>& reward : _rewards) reward->dispose();
    _tooltip->dispose();
    _cards->dispose();
    _node->dispose();
    _assets->dispose();
    _loaders->dispose();
    GameHelper::dispose();
    Object::onDispose();
}
