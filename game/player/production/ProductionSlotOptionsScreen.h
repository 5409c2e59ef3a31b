#pragma once
#include "game/player/production/ProductionManager.h"
#include "game/screens/AbstractScreen.h"
#include "game/screens/OpenPanel.h"
#include <map>
#include <string>
#include <vector>

class Button;
class Button2;
class GMouseInput;
class ProductionFilters;
class SlideController;
struct PriceRow;

/// Here the player chooses what a free place makes: a destination, a recipe or an alloy. What he can make now stands
/// first. Its data: "mode", the kind, "slot", the place's number, and "wrapper", the pictures of
/// the screen that it opens over.
class ProductionSlotOptionsScreen : public AbstractScreen, public OpenPanel {
public:
    std::string getTopTitle() const override;
    void scrollMouseDown_handler(const GMouseInput& input);
    void backMouseUp_handler(const GMouseInput& input);
    void toggleRegionFiltersVisibility();
    bool closePanel() override; // the filters

    // For the tutorial
    std::string getParentType() const;
    // the card that shows it; null: it is out of view
    GUIElement* getRecipeSlideElement(int recipeId) const;
    void scrollToRecipe(int recipeId);
    bool isInactive(int recipeId) const;
    GUIElement* getObjectiveButton() const { return getGUIElement("objectiveButton"); }

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    bool handleSystemBackButton() override;

private:
    struct Mode;
    const Mode& mode() const;
    ProductionManager* production() const;
    void createList();
    void buildList();
    void renewList();
    void scrollTo(double place);
    void fillList();
    bool isShown(const ProductionItemDef& item) const;
    bool isShownOfEvent(const ProductionItemDef& item) const;
    int getEventId(const ProductionItemDef& item) const; // 0: none
    bool hasMaterials(const ProductionItemDef& item) const;
    int getRoom() const; // for cards, and one that comes into view
    void refreshCard(int index, GUIElement* card);
    std::vector<PriceRow> getPrice(const ProductionItemDef& item) const;
    void sendCard(Button2* button);
    void activateCard(Button2* button);
    void createRegionFilterPanel();
    void changeFilter(Button2* button);
    void refreshRegionButtonFilters();

    std::vector<Ref<ProductionItemDef>> _items; // in the order of the cards
    std::vector<Ref<GUIElement>> _cards;
    std::map<std::string, double> _places; // where he left the row of each kind
    Ref<SlideController> _slide;
    Ref<ProductionFilters> _filters;
    Ref<Button> _btnBack, _btnFilter;
    std::vector<Ref<Button2>> _cardButtons, _filterButtons;
};
