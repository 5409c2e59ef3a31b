#pragma once
#include "game/backend/loaders/csv_loaders/MysteryBoxLoaderCSV.h"
#include "game/managers/GameManagerInstance.h"
#include <vector>

class Core;

/// A box that the server has opened, with what was in it: the best thing first.
struct MysteryBox {
    int uuid = 0, id = 0; // the server's number of this box, and its kind
    std::vector<MysteryBoxItemDef> items;
};

/// Sells mystery boxes while a week for them runs. The server draws what is in one; it stays with the server until the
/// player has taken it, so nothing is lost when the game ends in between.
class MysteryBoxManager : public GameManagerInstance {
public:
    static constexpr const char *BOX_BUILDING = "building", *BOX_ENERGY = "energy"; // kinds of looks
    void init(Core* core); // asks for boxes that were opened, but not taken
    void refreshOffer(); // from the weeks that run now
    void update() override;

    bool isMysteryBoxAvailable() const;
    const std::vector<int>& getBoxes() const { return _mysteryBoxes; }
    int getFinish() const { return _finish; } // of the offer, in the server's seconds
    const MysteryBox& getCurrentBox() const { return _currentMysteryBox; }
    const std::vector<MysteryBox>& getUnconfirmedBoxes() const { return _unconfirmedMysteryBoxes; }

    bool getMysteryBoxShown() const { return _mysteryBoxShown; } // by itself, once a session
    void setMysteryBoxShown(bool value) { _mysteryBoxShown = value; }

    void buyBox(int id, const Callback<int, int, const Dynamic&>& opened);
    void mysteryBoxOpen(int uuid, int id, const Dynamic& items); // the server has
    void claimCurrentBox(); // its things are the player's
    void confirmBox(int uuid); // nobody has to be reminded of it

    /// The folder of the figures that the shown boxes have.
    static std::string getGraphicsPath(const Core& core);
    static double getGraphicsScale(const Core& core);
    static std::string getButtonPath(const Core& core); // the folder of its button's figure

private:
    static constexpr int LEVEL = 20;
    void unconfirmedBoxes_completed(const Dynamic& reply);
    bool isWithinLimit(int id) const;
    MysteryBoxLoaderCSV& table() const;
    WeakRef<Core> _core;
    std::vector<int> _mysteryBoxes;
    int _finish = 0;
    bool _mysteryBoxShown = false;
    MysteryBox _currentMysteryBox;
    std::vector<MysteryBox> _unconfirmedMysteryBoxes;
};
