/*
 * Leads the player from the choice of a box to its claimed contents, as a chain of states in
 * _state. With several boxes it begins at START and goes on to BUY; a single box begins at SINGLE;
 * INFO is a side step from these. buy enters TAP, where the server's answer and the chest's
 * animation meet in chestMoved, which opens the lid; then the cards are laid out and turned. When
 * the last card is turned the state is FINAL, and claim hands the things over and returns to the
 * offer or closes. In TAP and FINAL the popup can't be closed, and update_protected leaves the
 * offer alone.
 */
#include "game/seasons/mysterybox/MysteryBoxPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/DataManager.h"
#include "game/backend/ServerTime.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/UsablesLoaderCSV.h"
#include "game/backend/localization/LanguageFormat.h"
#include "game/backend/localization/LocalizationManager.h"
#include "game/backend/records/ItemType.h"
#include "game/managers/GameManagers.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/media/sound/SoundManager.h"
#include "game/media/spines/SpineManager.h"
#include "game/media/spines/SpineSkin.h"
#include "game/player/inventory/Gems.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/rewards/PopupRewardItemElement.h"
#include "game/screens/utils/ButtonBase.h"
#include "game/screens/utils/GameHelper.h"
#include "game/seasons/mysterybox/MysteryBoxManager.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/DragController.h"
#include <cmath>

static const Register<MysteryBoxPopup, AbstractPopup> registered("MysteryBoxPopup", [](auto& c) {
    c.method("scrollMouseDown_handler", &MysteryBoxPopup::scrollMouseDown_handler);
});

// These are states of the prototype as well as values of _state. FINAL is never given to the
// prototype: offerClaim only notes it in _state, so the cards stay as they lie.
static const std::string START = "start_state", SINGLE = "single_state", BUY = "buy_state", INFO = "info_state",
                         TAP = "tap_state", FINAL = "final_state";

void MysteryBoxPopup::setup(Core* core, const Dynamic& dialogData) {
    AbstractPopup::setup(core, dialogData);
    setAutoZoom();
}

MysteryBoxManager& MysteryBoxPopup::boxes() const { return *_core->getGameManagers()->getMysteryBoxManager(); }
// Whatever is not of the energy kind is red. The color is also part of the figures' names.
std::string MysteryBoxPopup::getColor(int box) const {
    return _core->getLoadersManager()->getMysteryBoxLoader()->getGraphic(box) == MysteryBoxManager::BOX_ENERGY ? "green"
                                                                                                               : "red";
}

void MysteryBoxPopup::show_protected() {
    SpineManager& spines = *_core->getSpineManager();
    // Eight figures, loaded in one batch. The ids must be the ones that showSpine is asked for
    // later, such as "box_red" or "card_green_rare_glow".
    for (const std::string color : {"red", "green"})
        for (const std::string& id :
             {"box_" + color, "card_" + color, "card_" + color + "_under_glow", "card_" + color + "_rare_glow"})
            spines.batchAddSpine(id, MysteryBoxManager::getGraphicsPath(*_core) + "/" + id);
    spines.batchLoad();
    auto button = [this](const char* name, const char* text, const char* key, const Callback<>& click) {
        addButton(Button::create(getElement(name), click, _core));
        if (text) setText(text, LocalizationManager::trans(key));
    };
    button("btn_cancel", nullptr, nullptr, bind(this, &MysteryBoxPopup::close));
    button("btn_back", "backButtonLabel", "GUI2849", bind(this, &MysteryBoxPopup::back));
    button("btn_close", "closeButtonLabel", "GUI2846", bind(this, &MysteryBoxPopup::back));
    button("btn_turnAll", "turnAllButtonLabel", "GUI2857", bind(this, &MysteryBoxPopup::turnAll));
    button("btn_claimReward", "claimButtonLabel", "GUI2848", bind(this, &MysteryBoxPopup::claim));
    // These buttons sit on the three fixed slots and outlive the cards that showCards puts there,
    // so tapCard has to check the index itself. They are silent because tapCard plays its own
    // sound.
    for (size_t i = 0; i < 3; ++i)
        addButton(Button::create(getElement("card" + std::to_string(i)), bind(this, [this, i] { tapCard(i); }), _core))
            ->setSoundEnabled(false);
    setText("infoFootNote", LocalizationManager::trans("GUI2845"));
    setText("mainLabel", LocalizationManager::trans("GUI2838"));
    showOffer();
    DWHEvents::sendShopOpened("mystery_box", "");
    AbstractPopup::show_protected();
}

void MysteryBoxPopup::hide() {
    AbstractPopup::hide();
    // Each return to the offer makes new chests, and their figures and buttons gather in these
    // lists until now. The list is emptied before its members are disposed, so nothing finds half
    // of it.
    for (const Ref<AutoCreationSpine>& spine : std::exchange(_spineInstances, {})) spine->dispose();
    for (const Ref<Button2>& button : std::exchange(_chestButtons, {})) button->dispose();
}

// `ended` can come more than once: from the timer, from a failed load and from each completed
// round, and none of these cancels the others. What is passed as `ended` must therefore bear
// repetition, as chestMoved and cardTurned do by checking their state first.
void MysteryBoxPopup::showSpine(GUIElement* holder, const std::string& id, const std::string& animation, bool loop,
                                const Callback<>& ended) {
    constexpr double LONGEST = 4; // seconds; nobody waits for a figure that stands still
    Ref<AutoCreationSpine> spine = _core->getSpineManager()->getSpineInstance<AutoCreationSpine>(id);
    bool isGone = !holder || !spine || spine->isFailed();
    // Started before the return below, so that the game goes on even without a figure: with a
    // delay of 0 if there is none or it has failed, otherwise after 4 seconds at the latest.
    if (ended) addTween(GTween::delay(isGone ? 0 : LONGEST, ended));
    if (!holder || !spine) return;
    if (ended) spine->onFailed.add(bind(this, [ended](BaseSpine*) { ended(); }));
    _spineInstances.push_back(spine);
    Ref<SpineSkin> skin = make<SpineSkin>();
    skin->setPreferred(holder->getPreferredWidth(), holder->getPreferredHeight());
    if (id.starts_with("box_")) skin->setAlign(GUIAlignType::BOTTOM_CENTER); // chests stand, cards hang
    // The clip may come only after loading, so the animation is started from here. The weak
    // reference keeps this callback from holding on to a figure that hide has let go.
    skin->getOnSetClip().add(
        bind(this, [this, spine = WeakRef<AutoCreationSpine>(spine), animation, loop, ended](SpineSkin*) {
            GClip* clip = spine ? spine->getClip() : nullptr;
            if (!clip) return;
            clip->setCustomRescale(MysteryBoxManager::getGraphicsScale(*_core));
            clip->setAnimation(animation, loop);
            if (ended && clip->OnComplete())
                clip->OnComplete()->add(bind(this, [ended](const TrackEntry&) { ended(); }));
        }));
    // Comes after the callback is added; a figure that is loaded already could set its clip at
    // once, and the animation would not start.
    skin->attachSpine(spine);
    holder->setSkin(skin);
}

// The offer

void MysteryBoxPopup::showOffer() {
    _cards.clear();
    // Without this reset chestMoved would take the next chest's lid for open already, and the
    // second purchase would never get to its cards.
    _chestOpened = _lidOpens = false;
    _offered = boxes().getBoxes();
    // A single box skips the choice. An empty offer lands in START without chests, and
    // update_protected then closes the popup.
    if (_offered.size() == 1) openBox(_offered.front());
    else setState(START);
}

/// Only what belongs to that state is there.
void MysteryBoxPopup::setState(const std::string& state) {
    _state = state;
    _prototypeInstance->setState("default");
    _prototypeInstance->setState(state);
    // Hidden in whatever state comes; offerClaim alone brings it back.
    getElement("btn_claimReward")->setVisible(false);
    if (state != START) return;
    for (size_t i = 0; i < 2; ++i) {
        GUIElement* slot = getElement("chestSlot" + std::to_string(i));
        slot->disposeChildren();
        // There are two slots. A slot without a box stays empty, and boxes after the second get no
        // chest here.
        if (i < boxes().getBoxes().size()) slot->addChild(createChest(boxes().getBoxes()[i]));
    }
}

Ref<GUIElement> MysteryBoxPopup::createChest(int box) {
    MysteryBoxLoaderCSV& table = *_core->getLoadersManager()->getMysteryBoxLoader();
    Ref<GUIElement> chest = _assetWrapper->createGUIElement("assets/popups/mystery_box_chest_prototype.xml");
    auto part = [&](const char* name) { return chest->getChildByName(name, true); };
    int price = table.getGemsPrice(box);
    // A price below 1 counts as free, both for the look and for the label, which then shows a word
    // instead of a number.
    chest->setState(price < 1 ? "free" : "paid");
    GameHelper::setTextModel(part("chestLabel"),
                             LocalizationManager::trans(getColor(box) == "red" ? "GUI2840" : "GUI2839"));
    GameHelper::setTextModel(part("chestPriceLabel"),
                             price < 1 ? LocalizationManager::trans("GUI3816") : GameHelper::formatNumber(price));
    GameHelper::setTextModel(part("chestButtonLabel"), LocalizationManager::trans("GUI2841"));
    showSpine(part("chestSpine"), "box_" + getColor(box), "idle", true);
    // Both buttons carry the box in their data: in START there are two chests and _boxID does not
    // yet tell which one is meant.
    _chestButtons.push_back(Button2::create(box, part("chestButton"), bind(this, &MysteryBoxPopup::buy), _core));
    _chestButtons.push_back(Button2::create(box, part("chestInfo"), bind(this, &MysteryBoxPopup::showInfo), _core));
    return chest;
}

void MysteryBoxPopup::openBox(int box) {
    _boxID = box;
    // SINGLE and BUY differ for goBack: with one box there is no choice to return to.
    setState(boxes().getBoxes().size() == 1 ? SINGLE : BUY);
    setText("buyLabel", LocalizationManager::trans(getColor(box) == "red" ? "GUI2842" : "GUI2843"));
    getElement("buyChestSlot")->disposeChildren();
    getElement("buyChestSlot")->addChild(createChest(box));
}

// What may be in it

/// Its best things, with the chance of each.
void MysteryBoxPopup::showInfo(Button2* button) {
    constexpr int ROWS = 2, WIDTH = 280, HEIGHT = 320;
    // Leaving TAP now would make the popup closable while a paid box is still opening.
    if (_state == TAP) return;
    _boxID = button->data.toInt();
    setState(INFO);
    setText("infoLabel", LocalizationManager::trans(getColor(_boxID) == "red" ? "GUI2844" : "GUI2847"));
    GUIElement* holder = getElement("infoCards");
    holder->disposeChildren();
    int region = _core->getDataManager()->getLastRegion();
    std::vector<MysteryBoxPoolDef> pools = _core->getLoadersManager()->getMysteryBoxLoader()->getPools(_boxID);
    std::erase_if(pools, [](const MysteryBoxPoolDef& pool) { return pool.type != "main"; });
    for (const MysteryBoxPoolDef& pool : pools) { // each gives one of its things
        // The chances are shares of what this region can get, so the sum leaves out things of
        // other regions. Region 0 counts everywhere.
        double all = 0;
        for (const MysteryBoxItemDef& item : pool.items)
            if (!item.region_id || item.region_id == region) all += item.chance;
        for (const MysteryBoxItemDef& item : pool.items) {
            if (item.region_id && item.region_id != region) continue;
            Ref<GUIElement> element = createItem(item);
            GameHelper::setTextModel(
                element->getChildByName("prob_txt", true),
                LanguageFormat::percent(std::floor(item.chance / std::max(all, 1.0) * 1000) / 10, 1));
            holder->addChild(element);
        }
    }
    // Rounded up, so that two rows hold them all: five things need (5 + 1) / 2 = 3 columns, and
    // the last, at index 4, lands in column 1 of row 1, at 280, 320. With none there are 0
    // columns, but then the loop that divides by them does not run.
    int count = holder->getChildCount(), columns = (count + ROWS - 1) / ROWS;
    for (int i = 0; i < count; ++i) {
        holder->getChildAt(i)->setAnchorX(i % columns * WIDTH);
        holder->getChildAt(i)->setAnchorY(i / columns * HEIGHT);
    }
    // Fewer things than fit are centered: three columns take 840, and in a wrapper of 1000 they
    // start at 80. If they are wider than the wrapper they start at 0.
    double free = getElement("infoCardsWrapper")->getPreferredWidth() - columns * WIDTH;
    holder->setAnchorX(std::max(0.0, free / 2)); // more of them slide
    holder->setPreferredWidth(columns * WIDTH);
    _assetWrapper->loadAssets();
}

void MysteryBoxPopup::scrollMouseDown_handler(const GMouseInput& input) {
    GUIElement* cards = getElement("infoCards");
    int length = roundHalfUp(cards->getPreferredWidth()),
        window = roundHalfUp(getElement("infoCardsWrapper")->getPreferredWidth());
    // Only a row that is wider than its window can be dragged. Its length is the preferred width
    // that showInfo has set from the columns.
    if (length > window)
        DragController::initializeDrag(cards, 0, length, 0, window, getPopupCamera()->getZoom(), int(input.contextX));
}

Ref<GUIElement> MysteryBoxPopup::createItem(const MysteryBoxItemDef& item) {
    Ref<GUIElement> element =
        _assetWrapper->createGUIElement("assets/popups/mystery_box_popup_info_item_prototype.xml");
    element->setState(item.rarity == "rare" ? "rare" : "default"); // its tile has states of its own
    UsablesLoaderCSV& usables = *_core->getLoadersManager()->getUsablesLoader();
    // The action is looked up only for usables, because the id of another type means nothing in
    // that table. createItem serves both the info page and the turned cards.
    bool isUsable = item.type == ItemType::USABLE,
         isSpeedup = isUsable && usables.getAction(item.object_id) == InventoryManager::SPEEDUP_CTRL;
    GameHelper::setTextModel(element->getChildByName("title", true),
                             isSpeedup ? LocalizationManager::trans("SPP07")
                                       : LocalizationManager::trans(_core->getLoadersManager()->getObjectNameLoc(
                                             item.object_id, item.type, "MysteryBoxPopup")));
    Ref<PopupRewardItemElement> tile = make<PopupRewardItemElement>(item, false);
    tile->setupReward(*_core->getLoadersManager(), *_assetWrapper);
    element->getChildByName("reward_element", true)->addChild(tile->getElement());
    // Other types count as 0 here and keep the label as it is. For food the value itself is shown;
    // for the rest it is seconds, turned into whole hours: three of 7200 give "3 x " and a text
    // with the number 2.
    if (int value = isUsable ? usables.getValue(item.object_id) : 0; value > 0) {
        constexpr int HOUR = 3600;
        bool isFood = usables.getAction(item.object_id) == "add_stamina";
        std::string times = item.amount > 1 ? GameHelper::formatNumber(item.amount) + " x " : "",
                    worth = isFood ? GameHelper::formatNumber(value)
                                   : LocalizationManager::trans("MOB146", {GameHelper::formatNumber(value / HOUR)});
        GameHelper::setTextModel(element->getChildByName("rewardAmount", true), times + worth);
        element->getChildByName("energy", true)->setVisible(isFood);
    }
    return element;
}

// It is bought, and opens

void MysteryBoxPopup::buy(Button2* button) {
    // The same button has two meanings: in START it only chooses the box, and the second press, in
    // BUY or SINGLE, pays for it.
    if (_state == START) return openBox(button->data.toInt());
    if (_state != BUY && _state != SINGLE) return;
    // Has to come before buyBox, which takes the gems without asking.
    if (!checkGems(*_core, _core->getLoadersManager()->getMysteryBoxLoader()->getGemsPrice(_boxID))) return;
    // Set directly and not through setState, because the chest must stay in view while it rattles.
    // From here on a second press buys nothing and the popup can't be closed.
    _state = TAP;
    GUIElement* slot = getElement("buyChestSlot");
    for (const char* part : {"chestButton", "chestInfo", "chestLabel"})
        slot->getChildByName(part, true)->setVisible(false);
    for (const char* gone : {"btn_back", "btn_cancel"}) getElement(gone)->setVisible(false);
    setText("buyLabel", "");
    // Loops, so chestMoved is asked again after each round until the answer is there.
    showSpine(slot->getChildByName("chestSpine", true), "box_" + getColor(_boxID), "unlock", true,
              bind(this, &MysteryBoxPopup::chestMoved));
    boxes().buyBox(_boxID, bind(this, &MysteryBoxPopup::boxOpened));
}

void MysteryBoxPopup::boxOpened(int uuid, int id, const Dynamic& items) {
    constexpr double LONGEST = 1.5; // seconds until the lid opens, also without a chest
    boxes().mysteryBoxOpen(uuid, id, items);
    _chestOpened = true;
    // The lid opens at the end of the next round or after 1.5 seconds, whichever is first: if the
    // answer comes at second 2, it is open by 3.5. By then the 4 second timer of the rattling
    // figure may be spent, and a figure that failed gives no rounds.
    addTween(GTween::delay(LONGEST, bind(this, &MysteryBoxPopup::chestMoved)));
}

/// It rattles until the server has said what is in it.
void MysteryBoxPopup::chestMoved() {
    // The order matters: _lidOpens may be set only once the answer is there, or a round that ends
    // too early would use up the one opening. Later calls find it set and return.
    if (!_chestOpened || std::exchange(_lidOpens, true)) return;
    _core->getSoundManager()->playSound(SoundManager::SND_CELEBRATE);
    showSpine(getElement("buyChestSlot")->getChildByName("chestSpine", true), "box_" + getColor(_boxID), "open", false,
              bind(this, [this] {
                  // Reports come repeatedly, and one may be left over from an earlier box. The
                  // cards are laid only while this box's lid is open and none are there yet.
                  if (_state == TAP && _lidOpens && _cards.empty()) showCards();
              }));
}

// Its cards

void MysteryBoxPopup::showCards() {
    constexpr double MAIN = 1.2; // the best thing has a larger card
    setState(TAP);
    for (const char* gone : {"btn_back", "btn_cancel"}) getElement(gone)->setVisible(false);
    const std::vector<MysteryBoxItemDef>& items = boxes().getCurrentBox().items;
    for (size_t i = 0; i < 3; ++i) {
        GUIElement* slot = getElement("card" + std::to_string(i));
        slot->disposeChildren();
        slot->setVisible(i < items.size());
        // Things after the third get no card, but claimCurrentBox still gives them to the player.
        if (i >= items.size()) continue;
        Card card{_assetWrapper->createGUIElement("assets/popups/mystery_box_card_prototype.xml"), HIDDEN};
        slot->addChild(card.element);
        GUIElement *figure = card.element->getChildByName("card", true),
                   *light = card.element->getChildByName("underglow", true);
        // The sizes must be set before showSpine, which takes the skin's size from its holder.
        // Only index 0 grows: a width of 200 becomes 240.
        for (GUIElement* part : {figure, light}) {
            part->setPreferredWidth(part->getPreferredWidth() * (i ? 1 : MAIN));
            part->setPreferredHeight(part->getPreferredHeight() * (i ? 1 : MAIN));
        }
        std::string glow = "card_" + getColor(_boxID) + (items[i].rarity == "rare" ? "_rare_glow" : "_under_glow");
        showSpine(light, glow, glow, true);
        showSpine(figure, "card_" + getColor(_boxID), "idle_" + items[i].poolType, false);
        _cards.push_back(card);
    }
    offerClaim(); // an empty box has nothing to turn
}

void MysteryBoxPopup::tapCard(size_t index) {
    // A card turns once. turnAll relies on this to pass over those that are turning or shown, and
    // an index without a card is ignored.
    if (_state != TAP || index >= _cards.size() || _cards[index].state != HIDDEN) return;
    _cards[index].state = TURNING;
    _core->getSoundManager()->playSound("puzzle_slide");
    _cards[index].element->getChildByName("underglow", true)->setVisible(false);
    showSpine(_cards[index].element->getChildByName("card", true), "card_" + getColor(_boxID),
              "unhide_" + boxes().getCurrentBox().items[index].poolType, false,
              bind(this, [this, index] { cardTurned(index); }));
}

void MysteryBoxPopup::cardTurned(size_t index) {
    // The animation and its timer can both report the same turn; the second time the card is
    // SHOWN, or the cards are gone, and its thing is not added again.
    if (index >= _cards.size() || _cards[index].state != TURNING) return;
    _cards[index].state = SHOWN;
    _cards[index].element->getChildByName("item", true)->addChild(createItem(boxes().getCurrentBox().items[index]));
    _assetWrapper->loadAssets();
    offerClaim();
}

/// When he has seen everything.
void MysteryBoxPopup::offerClaim() {
    // One card that is not yet shown is enough to wait. Without cards the loop finds nothing to
    // object to, and an empty box can be claimed at once.
    for (const Card& card : _cards)
        if (card.state != SHOWN) return;
    _state = FINAL;
    getElement("btn_turnAll")->setVisible(false);
    getElement("btn_claimReward")->setVisible(true);
}

void MysteryBoxPopup::turnAll() {
    getElement("btn_turnAll")->setVisible(false);
    for (size_t i = 0; i < _cards.size(); ++i) tapCard(i);
}

void MysteryBoxPopup::claim() {
    if (_state != FINAL) return;
    const std::vector<MysteryBoxItemDef>& items = boxes().getCurrentBox().items;
    // The drops are made from the cards and the current box, so this comes before showOffer clears
    // the cards.
    clearRewardElements();
    for (const Card& card : _cards) addRewardElement(card.element);
    createRewardDrops({items.begin(), items.end()});
    _core->getSoundManager()->playSound(SoundManager::SND_CLAIM_REWARD);
    boxes().claimCurrentBox();
    // Read after the claim, because claimCurrentBox has just chosen the offer anew.
    const std::vector<int>& offered = boxes().getBoxes();
    // Over when nothing is left, or when the one box left is free. So a lone box with a price of 0
    // closes the popup, while one for 100 gems is offered again.
    bool isOver =
        offered.empty() ||
        (offered.size() == 1 && !_core->getLoadersManager()->getMysteryBoxLoader()->getGemsPrice(offered.front()));
    if (isOver) hideDialog();
    else showOffer();
}

// Time, and the way out

void MysteryBoxPopup::update_protected(double) {
    int remaining = boxes().getFinish() - ServerTime::now();
    if (remaining >= 0) setText("timerLabel", LocalizationManager::formatTime(remaining));
    // The offer may run out or change while a paid box is open; the popup stays until it is
    // claimed, and the label keeps its last time.
    if (!canClose()) return;
    if (boxes().getBoxes().empty()) hideDialog();
    else if (_offered != boxes().getBoxes()) showOffer(); // the next week has others
}

bool MysteryBoxPopup::canClose() const { return _state != TAP && _state != FINAL; }

bool MysteryBoxPopup::goBack() {
    // False tells the caller that there was no step to go back. INFO returns to the offer as a
    // whole, even when it was opened from BUY.
    if (_state != INFO && _state != BUY) return false;
    showOffer();
    return true;
}
