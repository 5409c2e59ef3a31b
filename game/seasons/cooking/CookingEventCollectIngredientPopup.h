#pragma once
#include "game/backend/records/CookingEventDefs.h"
#include "game/screens/templates/HostPopup.h"
#include "host/wrapper/Prefab.h"

class CookingIngredientBehaviour;
class Text;
namespace wrapper {
class Button;
}

/// The mine is dug: a light runs over all that it can yield, and stops at what the server has drawn. Its data:
/// "wonIngredientId", and "deathTokenProgress", the finds since the last burnt pot.
class CookingEventCollectIngredientPopup : public HostPopupBehaviour {
public:
    WeakRef<RectTransform> Grid, FillImage, ProgressBar;
    Ref<Prefab> IngredientPrefab;
    WeakRef<wrapper::Button> SpinButton, CollectButton;

    void OnSpinClicked();
    void OnCollectClicked();
    bool HandleSystemBackButton() override { return false; }

protected:
    void Start() override;
    void Update(double deltaMilliseconds) override;

private:
    void shine(size_t step);
    void showProgress(int finds);
    std::vector<CookingEventItemDef> _items;
    std::vector<WeakRef<CookingIngredientBehaviour>> _cards;
    std::vector<size_t> _order;                            // in which the light visits them
    size_t _won = 0;
    int _finds = 0, _step = 1; // so many finds bring a burnt pot
    bool _collected = false;
};
