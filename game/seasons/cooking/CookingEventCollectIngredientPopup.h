#pragma once
#include "game/backend/records/CookingEventDefs.h"
#include "game/screens/templates/HostPopup.h"
#include "host/wrapper/Prefab.h"
#include <optional>

class CookingIngredientBehaviour;
class Text;
namespace wrapper {
class Button;
}

/// The mine is dug: a light runs over all that it can yield, and stops at what the server has drawn. Its data:
/// "wonIngredientId", and "deathTokenProgress", the finds since the last burnt pot.
class CookingEventCollectIngredientPopup : public HostPopupBehaviour {
public:
    WeakRef<RectTransform> Grid, FillImage, ProgressBar, PotImage, SackImage, InfoBubble;
    WeakRef<RectTransform> CauldronImage; // trophies go there
    WeakRef<Text> SackText;
    Ref<Prefab> IngredientPrefab;
    WeakRef<wrapper::Button> SpinButton, CollectButton;

    void OnSpinClicked();
    void OnCollectClicked();
    void OnInfoClicked(); // what the bar is for
    bool CanClose() const override { return false; }

protected:
    void Start() override;
    void Update(double deltaMilliseconds) override;

private:
    void shine(size_t step);
    void showProgress(int finds);
    void showSack();
    GUIElement* getPlaceOfWon() const;
    std::vector<CookingEventItemDef> _items;
    std::vector<WeakRef<CookingIngredientBehaviour>> _cards;
    std::vector<size_t> _order; // in which the light visits them
    std::optional<CookingEventItemDef> _won; // none: the server named something that there isn't
    size_t _wonCard = 0; // behind the last one: it has none
    int _finds = 0, _step = 1; // so many finds bring a burnt pot
    bool _collected = false;
};
