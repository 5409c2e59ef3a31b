#include "game/money/payments/PacksSystemPopup.h"
#include "base/Numbers.h"
#include "base/Register.h"
#include "client/log/DWHEvents.h"
#include "engine/gui/GUIElement.h"
#include "engine/input/GMouseInput.h"
#include "engine/tween/GTween.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/PacksLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/backend/records/ScreenType.h"
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/money/payments/PackController.h"
#include "game/money/payments/PaymentManager.h"
#include "game/money/payments/PurchaseGrant.h"
#include "game/player/hud/BottomMenu.h"
#include "game/player/inventory/InventoryManager.h"
#include "game/screens/utils/ButtonBase.h"
#include "gui/cameras/IMurroCameraController.h"
#include "gui/scroll/SlideController2.h"
#include <algorithm>

static const Register<PacksSystemPopup, AbstractPopup> registered("PacksSystemPopup", [](auto& c) {
    c.method("sliderMouseDown_handler", &PacksSystemPopup::sliderMouseDown_handler);
});

static constexpr int SCROLL_SPEED = 5000, PAGE = 1430;

void PacksSystemPopup::setup(Core* core, const Dynamic& dialogData) {
    PurchasePopup::setup(core, dialogData);
    _packsDefs = PackDef::fromDynamic(dialogData["packDefs"]);
    PacksLoaderCSV& table = *core->getLoadersManager()->getPacksLoader();
    std::sort(_packsDefs.begin(), _packsDefs.end(), [&](const PackDef& a, const PackDef& b) {
        int first = table.getOrderId(a.id), second = table.getOrderId(b.id);
        return first != second ? first < second : a.id > b.id;
    });
}

bool PacksSystemPopup::hasSamePacks(const Dynamic& packDefs) const {
    IPackManager::Packs others = PackDef::fromDynamic(packDefs);
    return others.size() == _packsDefs.size() &&
           std::all_of(others.begin(), others.end(), [this](const PackDef& other) {
               return std::any_of(_packsDefs.begin(), _packsDefs.end(),
                                  [&](const PackDef& pack) { return pack.id == other.id; });
           });
}

void PacksSystemPopup::show_protected() {
    _core->getPurchaseGrant()->onPackConfirmed.add(bind(this, [this](int packId) {
        _packId = packId;
        _hasBought = true;
    }));
    setPackContainer();
    addButton(Button::create(getElement("btn_left"), bind(this, [this] { scroll(-1); }), _core));
    addButton(Button::create(getElement("btn_right"), bind(this, [this] { scroll(1); }), _core));
    PurchasePopup::show_protected();
    std::string ids;
    for (const PackDef& pack : _packsDefs) ids += (ids.empty() ? "" : ",") + formatNumber(pack.id);
    DWHEvents::sendShopOpened("special_pack", ids);
}

void PacksSystemPopup::setPackContainer() {
    GUIElement *packs = getElement("packs"), *dots = getElement("pack_dots");
    std::vector<int> sizes;
    for (const PackDef& pack : _packsDefs) {
        Ref<PackController> page = make<PackController>(_core, _assetWrapper, pack);
        page->onBtnBuySignal.add(bind(this, &PacksSystemPopup::onBtnBuy));
        page->getElement()->setAnchorX(double(_pages.size()) * PAGE);
        packs->addChild(page->getElement());
        _pages.push_back(page);
        sizes.push_back(PAGE);
        _packDots.push_back(_assetWrapper->createGUIElement("assets/popups/packs_pack_dot_prototype.xml"));
        dots->addChild(_packDots.back());
    }
    dots->setVisible(_pages.size() > 1);
    _packsSlider = make<SlideController2>(getElement("packs"), SlideController2::MODE_HORIZONTAL, 0);
    _packsSlider->setViewport(0, PAGE);
    _packsSlider->snapEnabled = _packsSlider->snapImmediatlyAfterDrag = true;
    _packsSlider->setElementsSizes(sizes);
    _packsSlider->snapIndexChangedCallback.add(bind(this, &PacksSystemPopup::setActivePack));
}

void PacksSystemPopup::showReady() {
    PurchasePopup::showReady();
    int wanted = _data["scrollToPackId"].toInt(-1);
    auto page = std::find_if(_pages.begin(), _pages.end(),
                             [wanted](const Ref<PackController>& other) { return other->getPackDefId() == wanted; });
    int index = page != _pages.end() ? int(page - _pages.begin()) : 0;
    if (_pages.size() > 1) _packsSlider->setToIndex(index);
    setActivePack(index);
}

// Turning the pages

void PacksSystemPopup::setActivePack(int index) {
    _activedPackIndex = std::clamp(index, 0, std::max(0, int(_pages.size()) - 1));
    for (size_t i = 0; i < _packDots.size(); ++i)
        _packDots[i]->setState(int(i) == _activedPackIndex ? "active" : "inactive");
    getElement("btn_left")->setVisible(_activedPackIndex > 0);
    getElement("btn_right")->setVisible(_activedPackIndex + 1 < int(_pages.size()));
}

void PacksSystemPopup::scroll(int direction) {
    setActivePack(_activedPackIndex + direction);
    _packsSlider->stopAutoScroll();
    _packsSlider->scrollToIndex(_activedPackIndex, {}, SlideController2::ALIGN_TO_VIEPORT_START, SCROLL_SPEED);
}

void PacksSystemPopup::sliderMouseDown_handler(const GMouseInput& input) {
    if (_pages.size() > 1)
        _packsSlider->onMouseDown_handler(0, PAGE, getPopupCamera()->getZoom(), roundHalfUp(input.contextX));
}

// Buying

/// What he has paid for before may arrive while he looks at it, and a pack's time may end: that page goes.
void PacksSystemPopup::removeGone() {
    size_t before = _pages.size();
    for (int i = int(before) - 1; i >= 0; --i) {
        Ref<PackController> page = _pages[size_t(i)];
        if (!_core->getPackManager()->isMaxBought(page->getPackDefId()) && !page->isOver()) continue;
        Ref<GUIElement> element = page->getElement(), dot = _packDots.back();
        page->dispose();
        element->dispose();
        dot->dispose();
        _pages.erase(_pages.begin() + i);
        _packDots.pop_back();
        if (i < _activedPackIndex) --_activedPackIndex;
    }
    if (_pages.size() == before) return;
    if (_pages.empty()) return (void)addTween(GTween::delay(0, bind(this, &PacksSystemPopup::hideDialog)));
    for (size_t i = 0; i < _pages.size(); ++i) _pages[i]->getElement()->setAnchorX(double(i) * PAGE);
    getElement("pack_dots")->setVisible(_pages.size() > 1);
    _packsSlider->stopMovement();
    _packsSlider->setElementsSizes(std::vector<int>(_pages.size(), PAGE));
    setActivePack(_activedPackIndex);
    _packsSlider->setToIndex(_activedPackIndex);
}

void PacksSystemPopup::refresh() {
    removeGone();
    for (const Ref<PackController>& page : _pages) {
        page->refresh();
        page->refreshBtnBuy();
    }
}

void PacksSystemPopup::tick() {
    for (const Ref<PackController>& page : _pages) page->update();
    if (getState() == State::STATE_DEFAULT) removeGone();
}

int PacksSystemPopup::getPause() const { return payments().getRemainingTimeForPackBuyable(); }

void PacksSystemPopup::onBtnBuy(int packId) {
    const PaymentStruct* product = payments().getPackItem(packId);
    if (!product) return refresh();
    buy(PaymentStruct(*product)); // a copy: the list may change meanwhile
}

/// One that is shown here, also when it was paid before the popup opened.
bool PacksSystemPopup::isMine(const std::string& referenceId) const {
    return std::ranges::any_of(_packsDefs, [&](const PackDef& pack) {
        return referenceId == PaymentManager::PACK_PREFIX + formatNumber(pack.id);
    });
}

/// The core has given him the things already; here they fly to their places, and the gems follow.
void PacksSystemPopup::claim() {
    int packId = std::exchange(_packId, 0);
    _claimedPack = packId;
    if (!_core || !packId) return giveUnclaimedGems();
    std::vector<ItemDef> items = _core->getLoadersManager()->getPacksLoader()->getPackItems(packId);
    std::erase_if(items, [](const ItemDef& item) {
        return item.type == ItemType::MATERIAL && item.object_id == ItemId::ITEM_GEM;
    });
    clearRewardElements();
    for (size_t i = 0; i < items.size(); ++i) addRewardElement(getElement("payment_progres"));
    createRewardDrops(items);
    clearRewardElements();
    giveUnclaimedGems();
}

/// A pack that can be bought again is offered again.
void PacksSystemPopup::claimed() {
    bool isSoldOut = _core->getPackManager()->isMaxBought(_claimedPack);
    if (isSoldOut || !payments().getPackItem(_claimedPack)) onClose();
    else sellAgain();
}

void PacksSystemPopup::hide() {
    if (_core && _core->getActiveScreen() != ScreenType::MINE && std::exchange(showsWayToMine, false))
        _core->getBottomMenu()->animateButton(BottomMenu::MINE, true);
    PurchasePopup::hide();
    if (_packsSlider) _packsSlider->dispose();
    for (const Ref<PackController>& page : std::exchange(_pages, {})) page->dispose();
    _data["callback"](_hasBought);
}
