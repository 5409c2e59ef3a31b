#pragma once
#include "game/money/payments/IPackManager.h"
#include "game/money/payments/PurchasePopup.h"
#include "game/screens/IPackPopup.h"

class PackController;
class SlideController2;

/// Offers packs for real money, one page each. Its data: "packDefs", "scrollToPackId", and "callback", which hears at the
/// end whether one was bought. An energy pack with a background of its own is a page here like any other: nothing opens a
/// popup for it alone.
class PacksSystemPopup : public PurchasePopup, public IPackPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    bool hasSamePacks(const Dynamic& packDefs) const override;
    bool isPaymentInProgress() const override {
        return getState() != State::STATE_DEFAULT && getState() != State::STATE_PAYMENT_COMPLETED;
    }
    void sliderMouseDown_handler(const GMouseInput& input);
    static inline bool showsWayToMine = false; // when it closes; once

protected:
    std::string getViewResourceId() const override { return "assets/popups/packs_system_popup_prototype.xml"; }
    void show_protected() override;
    void showReady() override;
    bool closesBeside() const override { return _pages.size() < 2; } // the arrows are there, and go at the last page
    bool isMine(const std::string& referenceId) const override;
    std::vector<const char*> getContent() const override { return {"packs_slider_area"}; }
    void refresh() override;
    void tick() override;
    int getPause() const override;
    void claim() override;
    void claimed() override;

private:
    void setPackContainer();
    void removeGone();
    void onBtnBuy(int packId);
    void setActivePack(int index);
    void scroll(int direction);

    IPackManager::Packs _packsDefs;
    std::vector<Ref<PackController>> _pages;
    std::vector<Ref<GUIElement>> _packDots;
    Ref<SlideController2> _packsSlider;
    int _packId = 0, _claimedPack = 0; // bought and not taken yet; the last that was taken
    bool _hasBought = false;
    int _activedPackIndex = 0;
};
