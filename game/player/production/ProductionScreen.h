#pragma once
#include "game/media/assets/ScreenAssetWrapper.h"
#include "game/player/production/ProductionManager.h"
#include "game/screens/AbstractScreen.h"
#include <string>
#include <vector>

class Button;
class Button2;
class GUIElement;

/// The pictures of the production screens.
class ProductionAssetWrapper : public ScreenAssetWrapper {
public:
    explicit ProductionAssetWrapper(Core* core) : ScreenAssetWrapper(core, "ProductionAssetWrapper") {}
};

/// The six places of one kind of production as cards: what is made there, how long it takes, and what the player can do
/// with it. Each kind brings its texts and a few habits of its own.
class ProductionScreen : public AbstractScreen {
public:
    ProductionScreen() { showLoading = true; }
    void unpauseScreen() override;
    std::string getTopTitle() const override;
    GUIElement* getFirstSlot() const { return getGUIElement("slot0"); }
    const std::string& getProductionType() const { return texts().type; }

    // What the cards' buttons do
    void collectSlot(int index);
    void collectAll();
    void resendSlot(int index);
    void resendAll();
    void cancelSlot(int index);
    virtual bool buySlot(int index); // false: nothing was bought

protected:
    struct Texts {
        std::string type;
        const char *title, *hint, *send, *delivered, *empty, *buyQuestion;
        const char *enterSound, *shopType;
    };
    virtual const Texts& texts() const = 0;
    virtual std::string getStateIcon(bool canBeBought) const; // a skin
    virtual bool speedupWithToken(int /*index*/) { return false; } // true: it is done

    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override { return make<ProductionAssetWrapper>(_core.get()); }
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;
    ProductionManager* production() const;

private:
    void showHeader();
    void showSlots();
    void createSlotButtons(int index);
    void refresh();
    void refreshMultiButtons();
    void refreshSlotOnChange(int index);
    void refreshEmpty(const ProductionSlot& slot);
    void refreshLocked(ProductionSlot& slot);
    void refreshProduction(ProductionSlot& slot);
    void refreshSlotTimer(const ProductionSlot& slot);
    void collect(int index);
    void resend(int index);
    void createRewardDrops(int index);
    void speedup(int index);
    void speedupSlotConfirmed_handler(const std::string& type, int index);
    void slotArrived_handler(ProductionSlot* slot);
    GUIElement* part(int index, const std::string& name) const; // of a card
    void setText(int index, const std::string& name, const std::string& text) const;
    void showIcon(GUIElement* element, const std::string& asset, double width, bool small = false,
                  const std::string& folder = "graphics/all/") const;

    bool _slots_initialized = false;
    Ref<Button> _btnBack, _btnCollectAll, _btnRestartAll;
    std::vector<Ref<Button2>> _slotButtons;
};
