#pragma once
#include "game/money/payments/IPackManager.h"
#include "game/screens/AbstractPopup.h"

class Button;
class EnergyOffers;
class LuckyCardsController;
class ResourceBars;
class SandGlass;

/// The newer popup for a hero without energy: his best food, the best for gems, a film that pays energy or the lucky
/// cards, and the pack with the most energy. What there isn't now leaves its place to the others. Its data:
/// "lastMineId", "calledFromHud".
class OutOfEnergyPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;

protected:
    void onClose() override;
    std::string getViewResourceId() const override { return "assets/popups/out_of_energy_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;

private:
    void refresh();
    void checkOfferPack();
    bool isVideoOffered();
    bool areLuckyCardsOffered() const;
    void refreshPanels(); // those that are offered stand side by side
    void showOwnFood();
    void showBuyableFood();
    void evaluateState();
    void packsChanged();
    void refreshTimes();

    void onShopMouseUp_handler();
    void onUsableBuyMouseUp_handler();
    void videoChestUp_handler();
    void showVideoUp_handler();
    void filmSeen(int energy);
    void showLuckyCards_handler();
    void onViewPackMouseUp_handler();
    bool hideDialogWithState(const std::string& state); // false: a film plays
    void createRewardsDrops(int amount, const char* origin);

    Ref<EnergyOffers> _offers;
    Ref<LuckyCardsController> _luckyCards;
    Ref<ResourceBars> _resourceBars;
    Ref<SandGlass> _sandGlass;
    WeakRef<Button> _videoButton;
    std::vector<Ref<GUIElement>> _panels;
    std::vector<bool> _offered;
    int _packWithHighestEnergy = 0;
    bool _videoCooldown = false, _hasFullStamina = false, _isContentShown = false;
};
