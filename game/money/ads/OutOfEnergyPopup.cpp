#include "game/money/ads/OutOfEnergyPopup.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/ads/EnergyOffers.h"
#include "game/money/ads/LuckyCardsController.h"
#include "game/money/ads/VideoRewardsManager.h"
#include "game/player/energy/EnergyManagers.h"
#include "game/player/hud/ResourceBars.h"
#include "game/screens/PopupManager.h"
#include "game/screens/popups/ClaimChestPopup.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/screens/utils/SandGlass.h"

static const Register<OutOfEnergyPopup, AbstractPopup> registered("OutOfEnergyPopup");

enum Panel { OWN_FOOD, BUYABLE_FOOD, VIDEO, LUCKY_CARDS, PACK };
static constexpr const char* PANELS[] = {"eat_holder", "buy_directly", "video_holder", "lucky_cards_holder",
                                         "offer_holder"};

void OutOfEnergyPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    _inputDelay = true; // he was just tapping at a wall
    _offers = make<EnergyOffers>(core, dialogData);
}

void OutOfEnergyPopup::show_protected() {
    auto button = [this](const char* name, void (OutOfEnergyPopup::*click)()) {
        return addButton(Button::create(getElement(name), bind(this, click), _core));
    };
    button("btn_shop_or_eat", &OutOfEnergyPopup::onShopMouseUp_handler);
    button("buy_directly_btn", &OutOfEnergyPopup::onUsableBuyMouseUp_handler);
    button("btn_view", &OutOfEnergyPopup::onViewPackMouseUp_handler);
    button("chest", &OutOfEnergyPopup::videoChestUp_handler);
    button("luckyCardsButton", &OutOfEnergyPopup::showLuckyCards_handler);
    button("btn_back", &OutOfEnergyPopup::close);
    _videoButton = button("videoButton", &OutOfEnergyPopup::showVideoUp_handler);
    getElement("videoButton")->addChild(_assetWrapper->createGUIElement("assets/popups/show_video_button.xml"));
    for (const auto& [element, key] : {std::pair("title", "GUI0066"),
                                       {"btn_shop_or_eat_text", "MOB036"},
                                       {"show_video_btn_txt", "NEF001"},
                                       {"lucky_cards_title", "LCK001"},
                                       {"lucky_cards_btn_text", "GUI3121"},
                                       {"btn_view_text", "OOE003"},
                                       {"full_text", "OOE001"},
                                       {"energyTimeLabel", "OOE002"}})
        setText(element, LocalizationManager::trans(key));
    _sandGlass = make<SandGlass>(getElement("sand_glass"));
    _luckyCards = make<LuckyCardsController>(_core);
    _luckyCards->evaluateState();
    _hasFullStamina = _core->getEnergyManager()->hasFullEnergy(EnergyManagers::STAMINA);
    for (const char* name : PANELS) _panels.push_back(getElement(name));
    _resourceBars = make<ResourceBars>(_core);
    _resourceBars->setup(getElement("resource_bars"), {.xp = false, .coins = false});
    if (IPackManager* packs = _core->getPackManager()) {
        packs->onEvaluatePack().add(
            bind(this, [this](const IPackManager::Packs&, PacksLoaderCSV*) { packsChanged(); }));
        packs->getPacksMapChangedSignal().add(bind(this, &OutOfEnergyPopup::packsChanged));
    }
    refresh();
    DWHEvents::sendShopOpened("out_of_energy", "");
    addTween(GTween::delay(0.1, bind(this, [this] { AbstractPopup::show_protected(); })));
}

void OutOfEnergyPopup::hide() {
    AbstractPopup::hide();
    for (Object* part : std::initializer_list<Object*>{_resourceBars.get(), _sandGlass.get(), _offers.get()})
        if (part) part->dispose();
}

// What is offered

void OutOfEnergyPopup::refresh() {
    if (!_core || _core->isDisposed()) return;
    _offers->chooseFood();
    checkOfferPack();
    bool video = isVideoOffered();
    _isContentShown = false;
    _offered = {true, _offers->buyableFood > 0, video, !video && areLuckyCardsOffered(), _packWithHighestEnergy > 0};
    refreshPanels();
    showOwnFood();
    showBuyableFood();
    setText("chest_content_text", GameHelper::formatNumber(_offers->getMostFilmEnergy()));
    evaluateState();
    _offers->sendEvent("open");
    _assetWrapper->loadAssets();
}

void OutOfEnergyPopup::refreshPanels() {
    GUIElement* row = getElement("panels");
    for (const Ref<GUIElement>& panel : _panels)
        if (panel->getParent()) row->removeChild(panel);
    for (size_t i = 0; i < _panels.size(); ++i)
        if (_offered[i]) row->addChild(_panels[i]);
    row->renew(); // with other prices
}

/// The pack with the most energy, the newest of equals.
void OutOfEnergyPopup::checkOfferPack() {
    _packWithHighestEnergy = 0;
    IPackManager* packs = _core->getPackManager();
    PacksLoaderCSV* table = _core->getLoadersManager()->getPacksLoader();
    int best = 0;
    for (const PackDef& pack : packs ? packs->getActivePacks() : IPackManager::Packs()) {
        int energy = 0;
        for (const ItemDef& item : table->getPackItems(pack.id))
            if (item.type == ItemType::SYSTEM && item.object_id == ItemId::SYSTEM_STAMINA) energy += item.amount;
        if (!energy || energy < best || (energy == best && pack.id < _packWithHighestEnergy)) continue;
        best = energy;
        _packWithHighestEnergy = pack.id;
    }
    if (!best) return;
    setText("offer_amount_text", GameHelper::formatNumber(best));
    setText("offer_discount_text", LanguageFormat::percent(-table->getDiscount(_packWithHighestEnergy)));
}

void OutOfEnergyPopup::packsChanged() {
    bool was = _packWithHighestEnergy;
    checkOfferPack();
    _offered[PACK] = _packWithHighestEnergy;
    if (was != _offered[PACK]) refreshPanels();
    evaluateState();
}

/// A film that is on its cool-down shows when it comes again, unless the lucky cards have something sooner.
bool OutOfEnergyPopup::isVideoOffered() {
    VideoRewardsManager* videos = VideoRewardsManager::of(_core);
    const std::string placement = EnergyOffers::VIDEO_PLACEMENT;
    _videoCooldown = false;
    if (!videos) return false;
    int cooldown = videos->isVideoPossibleForPlacement(placement) ? videos->getRemainingCooldownSeconds(placement) : 0;
    if (cooldown < 1) return videos->canShowVideo(placement);
    using Cards = LuckyCardsController;
    if (_luckyCards->getState() == Cards::CHEST_FULL || _luckyCards->getState() == Cards::VIDEO_READY) return false;
    return _videoCooldown = _luckyCards->getState() != Cards::VIDEO_COOLDOWN ||
                            _luckyCards->getRemainingCooldownSeconds() >= cooldown;
}

bool OutOfEnergyPopup::areLuckyCardsOffered() const {
    using Cards = LuckyCardsController;
    return _luckyCards->getState() == Cards::CHEST_FULL || _luckyCards->getState() == Cards::VIDEO_COOLDOWN ||
           _luckyCards->canEnableButton();
}

// What it shows

void OutOfEnergyPopup::showOwnFood() {
    _offers->pointToFood(getElement("btn_shop_or_eat"));
    if (!_offers->ownFood) return;
    showPicture("usable_icon_asset", _core->getLoadersManager()->getUsablesLoader()->getMobileAsset(_offers->ownFood),
                200);
    setText("usable_icon_text2", GameHelper::formatNumber(_offers->ownValue));
    _assetWrapper->loadAssets();
}

void OutOfEnergyPopup::showBuyableFood() {
    if (!_offers->buyableFood) return;
    showPicture("buy_directly_image",
                _core->getLoadersManager()->getUsablesLoader()->getMobileAsset(_offers->buyableFood), 200);
    setText("buy_directly_value", GameHelper::formatNumber(_offers->buyableValue));
    setText("buy_directly_btn_gem_text", GameHelper::formatNumber(_offers->getPrice()));
}

void OutOfEnergyPopup::evaluateState() {
    auto state = [this](const char* name) { _prototypeInstance->setState(name); };
    state("default");
    state(_offers->ownFood ? "storage_usable" : "no_storage_usable");
    if (_offered[VIDEO]) state(_isContentShown ? "chest_content_shown" : "chest_closed");
    state(_offers->isFilmRunning() ? "videoInProgress" : "videoNotInProgress");
    _sandGlass->setTurning(_offers->isFilmRunning());
    if (_hasFullStamina) state("hasFullStamina");
    if (_luckyCards->getState() == LuckyCardsController::VIDEO_COOLDOWN) state("luckyCardsCooldown");
    if (_videoCooldown) state("videoCooldown");
    _videoButton->setEnabledWithGrayscale(!_offers->isFilmRunning() && !_videoCooldown);
    refreshTimes();
}

void OutOfEnergyPopup::refreshTimes() {
    int energy = _core->getEnergyManager()->getEnergyFinishTime(EnergyManagers::STAMINA) - ServerTime::now();
    if (energy > 0) setText("energyTimeValue", LocalizationManager::formatTime(energy));
    if (_offered[LUCKY_CARDS])
        setText("lucky_cards_cooldown_text",
                LocalizationManager::formatTime(_luckyCards->getRemainingCooldownSeconds()));
    if (_videoCooldown)
        setText("video_cooldown_text",
                LocalizationManager::formatTime(
                    VideoRewardsManager::of(_core)->getRemainingCooldownSeconds(EnergyOffers::VIDEO_PLACEMENT)));
}

void OutOfEnergyPopup::update_protected(double) {
    bool isFull = _core->getEnergyManager()->hasFullEnergy(EnergyManagers::STAMINA),
         changed = std::exchange(_hasFullStamina, isFull) != isFull;
    if (_luckyCards->getState() == LuckyCardsController::VIDEO_COOLDOWN && !_luckyCards->isOnCooldown()) {
        _luckyCards->evaluateState();
        changed = true;
    }
    if (_videoCooldown &&
        VideoRewardsManager::of(_core)->getRemainingCooldownSeconds(EnergyOffers::VIDEO_PLACEMENT) < 1)
        return refresh();
    if (changed) evaluateState();
    else refreshTimes();
}

// Food

void OutOfEnergyPopup::onShopMouseUp_handler() {
    if (!_offers->ownFood) return;
    if (int energy = _offers->eat()) createRewardsDrops(energy, "btn_shop_or_eat");
    showOwnFood();
    evaluateState();
}

void OutOfEnergyPopup::onUsableBuyMouseUp_handler() {
    if (_offers->isFilmRunning()) return;
    _offers->buy(bind(this, [this] { createRewardsDrops(_offers->buyableValue, "buy_directly_btn"); }),
                 bind(this, [this] { hideDialogWithState("gem_screen"); }));
}

/// A picture only: the hero has it already.
void OutOfEnergyPopup::createRewardsDrops(int amount, const char* origin) {
    clearRewardElements();
    addRewardElement(getElement(origin));
    createRewardDrops({{ItemId::SYSTEM_STAMINA, ItemType::SYSTEM, amount}},
                      _resourceBars->getDecalTarget(ItemType::ENERGY, EnergyManagers::STAMINA).value_or(nullptr));
}

// The film, and the cards

void OutOfEnergyPopup::videoChestUp_handler() {
    _isContentShown = !_isContentShown;
    evaluateState();
}

void OutOfEnergyPopup::showVideoUp_handler() {
    _offers->watchFilm(bind(this, &OutOfEnergyPopup::filmSeen), bind(this, &OutOfEnergyPopup::refresh));
    if (_offers->isFilmRunning()) evaluateState();
}

/// He has it already. The chest only shows what there was in it.
void OutOfEnergyPopup::filmSeen(int energy) {
    refresh();
    std::vector<ItemDef> rewards{{ItemId::SYSTEM_STAMINA, ItemType::SYSTEM, energy}};
    _core->getPopupManager()->showDialog<ClaimChestPopup>(Dynamic::object({{"rewards", Dynamic::ofRecord(rewards)}}),
                                                          {.alwaysOnTop = true});
}

void OutOfEnergyPopup::showLuckyCards_handler() {
    if (hideDialogWithState("close")) _core->getPopupManager()->showDialog("LuckyCardsPopup", Dynamic::object());
}

// Packs

/// Who doesn't buy it comes back here.
void OutOfEnergyPopup::onViewPackMouseUp_handler() {
    IPackManager* packs = _core->getPackManager();
    int pack = _packWithHighestEnergy;
    if (!packs || !pack || !hideDialogWithState("close")) return;
    auto closed = bind(_core.get(), [core = _core](bool bought) {
        if (!bought)
            core->getPopupManager()->showDialog<OutOfEnergyPopup>(
                Dynamic::object({{"lastMineId", core->getDataManager()->getLastMine()}}));
    });
    _core->getPopupManager()->showPackPopup(PackDef::toDynamic(packs->getPacksWithDefId(pack)), closed, pack);
}

// Its end

void OutOfEnergyPopup::onClose() {
    if (_isContentShown) videoChestUp_handler();
    else hideDialogWithState("close");
}

bool OutOfEnergyPopup::hideDialogWithState(const std::string& state) {
    if (RewardFilm::isPlaying(EnergyOffers::VIDEO_PLACEMENT)) return false;
    _offers->sendClosed(state);
    hideDialog();
    return true;
}
