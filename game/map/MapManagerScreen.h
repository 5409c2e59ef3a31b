#pragma once
#include "game/screens/AbstractScreen.h"
#include "gui/scroll/SlideController.h"
#include <functional>
#include <string>
#include <vector>

class AtlasLoaderCSV;
class Button;
class GMouseInput;

/// All that one can travel to: a shelf of the map's pages, and below it one of the events that run now.
///
/// Data: "scrollToMapId" or "scrollToEventId" is brought into view.
class MapManagerScreen : public AbstractScreen {
public:
    std::string getTopTitle() const override;
    void scrollMouseDown_handler(const GMouseInput& input);

    /// What the stories' manager tells of an event that runs.
    struct Story {
        int id = 0;
        std::string name, mobileAsset;
        double endsAt = 0;                                 // of the server's clock; 0: not soon
    };
    static inline std::function<std::vector<Story>()> getStories = [] { return std::vector<Story>(); };

protected:
    Ref<ScreenAssetWrapper> getAssetWrapperInstance() override;
    void initBeforeFirstShow_custom() override;
    void showStart() override;
    void hideStart() override;
    bool handleSystemBackButton() override;

private:
    struct Shelf {
        Ref<SlideController> slide;
        std::vector<GUIElement*> cards;
    };
    std::vector<int> getMaps() const;
    bool isLocked(int mapId) const;
    Shelf createShelf(const char* parent, int count, int first, bool immediate, const SlideController::FillCard& fill);
    void fillMap(int index, GUIElement* card);
    void fillStory(int index, GUIElement* card);
    void mapMouseUp(int index);
    void storyMouseUp(int index);
    AtlasLoaderCSV& table() const;

    std::vector<int> _maps;
    std::vector<Story> _stories;
    Shelf _mapShelf, _storyShelf;
    Ref<Button> _btnBack;
};
