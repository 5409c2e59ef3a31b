#pragma once
#include "game/screens/AbstractPopup.h"
#include <string>
#include <vector>

class AutoCreationSpine;
class Button2;
class MysteryBoxManager;
struct MysteryBoxItemDef;

/// The player chooses a mystery box, sees what may be in it, buys it, and turns its cards one by one.
class MysteryBoxPopup : public AbstractPopup {
public:
    void setup(Core* core, const Dynamic& dialogData) override;
    void hide() override;
    void scrollMouseDown_handler(const GMouseInput& input); // on what may be in the box

protected:
    std::string getViewResourceId() const override { return "assets/popups/mystery_box_popup_prototype.xml"; }
    void show_protected() override;
    void update_protected(double deltaMs) override;
    bool canClose() const override; // a box that is open is his
    bool goBack() override;

private:
    enum CardState { HIDDEN, TURNING, SHOWN };
    struct Card {
        Ref<GUIElement> element;
        CardState state = HIDDEN;
    };
    void showOffer(); // from the beginning, or the end when nothing is left
    void setState(const std::string& state); // of the prototype
    Ref<GUIElement> createChest(int box);
    void openBox(int box); // to buy it
    void showInfo(Button2* button);
    void buy(Button2* button);
    void boxOpened(int uuid, int id, const Dynamic& items);
    void chestMoved();
    void showCards();
    void tapCard(size_t index);
    void cardTurned(size_t index);
    void turnAll();
    void offerClaim();
    void claim();
    MysteryBoxManager& boxes() const;
    std::string getColor(int box) const; // "red" or "green"
    Ref<GUIElement> createItem(const MysteryBoxItemDef& item);
    /// A figure in an element; `ended` after each round of its movement, and at once when there is no figure.
    void showSpine(GUIElement* holder, const std::string& id, const std::string& animation, bool loop,
                   const Callback<>& ended = {});

    std::string _state;
    int _boxID = 0; // the one that is looked at
    std::vector<Card> _cards;
    std::vector<Ref<AutoCreationSpine>> _spineInstances;
    std::vector<Ref<Button2>> _chestButtons;
    std::vector<int> _offered; // boxes, when it was last shown
    bool _chestOpened = false, _lidOpens = false;
};
