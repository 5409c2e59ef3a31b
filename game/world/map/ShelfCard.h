#pragma once
#include "engine/GCallback.h"
#include <string>

class Core;
class GMouseInput;
class GUIElement;
class ScreenAssetWrapper;
class ScrollAssetsCache;
struct StoryProgress;

/// A card of the map's shelves: a page of the map, or an event with how long it stays and what the player has done there.
class ShelfCard : public Object {
public:
    ShelfCard(Core* core, ScreenAssetWrapper* assets, ScrollAssetsCache* pictures, GUIElement* shelf);
    GCallback1<int> onClick; // with the page's or the event's id
    GUIElement* getElement() const { return _element; }
    void showMap(int id, bool isLocked);
    void showStory(int id);
    void refreshTime();

    /// It pays the same everywhere: it comes from a time without regions.
    static bool isVintageEvent(Core& core, int storyId);

protected:
    void onDispose() override {
        onClick.removeAll();
        Object::onDispose();
    }

private:
    void mouseUp(const GMouseInput& input);
    void show(int id, const std::string& name, const std::string& picture);
    void showBadges(const StoryProgress& progress);
    void setVisible(const char* name, bool visible);
    void setText(const char* name, const std::string& text);
    WeakRef<Core> _core;
    WeakRef<ScreenAssetWrapper> _assets;
    WeakRef<ScrollAssetsCache> _pictures;
    WeakRef<GUIElement> _element;
    static inline WeakRef<GUIElement> _openBubble; // one at a time, on all cards
    int _id = 0, _finish = 0; // the server's seconds; 0: it stays
    bool _endsWithTime = false; // the card goes then
};
