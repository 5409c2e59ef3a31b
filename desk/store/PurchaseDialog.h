#pragma once
#include "game/screens/AbstractPopup.h"

class SimulatedStore;
struct StoreProduct;

/// Where the player says whether he buys. It belongs to the store: the game only sees the answer.
class PurchaseDialog : public AbstractPopup {
public:
    static void open(SimulatedStore* store, const StoreProduct& product);
    /// A dialog of the desk's own, from its file.
    static GUIElement* buildFrom(const std::string& file, Object* controller, GUI* gui);
    void hide() override; // without an answer it is a no
    void buyMouseUp_handler(const GMouseInput& input);
    void cancelMouseUp_handler(const GMouseInput& input);

protected:
    void show_protected() override;

private:
    void answer(bool isBought);
    bool _isBought = false, _isAnswered = false;
};
