#pragma once
#include "game/screens/AbstractScreen.h"
#include "gui/scroll/SlideController.h"
#include <string>
#include <vector>

class AtlasLoaderCSV;
class Button;
class GMouseInput;
class ScrollAssetsCache;
class ShelfCard;

/// All that one can travel to: a shelf of the map's pages, and below it one of the events that run, or can be bought.
///
/// Data: "scrollToMapId" or "scrollToEventId" is brought into view.
class MapManagerScreen : public AbstractScreen {
public:
    void setup(Core* core) override;
    std::string getTopTitle() const override;
    void scrollMouseDown_handler(const GMouseInput& input);

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void showStart() override;
    void fitScreen() override;
    void hideStart() override;
    void update_protected(double delta) override;
    bool handleSystemBackButton() override;

private:
    struct Shelf {
        Ref<SlideController> slide;
        std::vector<Ref<ShelfCard>> cards;
        Ref<ScrollAssetsCache> pictures;
    };
    std::vector<int> getMaps() const;
    std::vector<int> getStories();
    void refreshShelves();
    void showMoreEvents();
    bool isLocked(int mapId) const;
    bool hasOpenMine(int mapId) const;
    int getWindow() const; // how wide the shelves are
    int getRoom() const; // for cards on a shelf
    static void disposeShelf(Shelf& shelf);
    void createShelf(Shelf& shelf, const char* parent, int count, int first, bool immediate,
                     const Callback<int>& click);
    void fillCard(int index, GUIElement* element);
    void fetchAhead(const Shelf& shelf, int first, int last);
    void mapMouseUp(int id);
    void storyMouseUp(int id);
    AtlasLoaderCSV& table() const;

    std::vector<int> _maps;
    std::vector<int> _stories, _storiesToBuy;
    Shelf _mapShelf, _storyShelf;
    Ref<Button> _btnBack;
    double _sinceRefresh = 0;
};
