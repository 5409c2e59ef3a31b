#pragma once

class Core;

/// Opens the shop for gems: the one that the player's group gets, or the sale while there is one for him.
class GemsPopupFactory {
public:
    static inline bool NEW_GEMS_POPUP = false; // the newer shop
    static void openGemsPopup(Core* core, bool checkGemSale);
};
