/*
 * Looks up the name, visibility and icon of a piece of loot when it is made, and works out its
 * amount for a player's level on request.
 */
#include "game/world/mine/Loot.h"
#include "game/Core.h"
#include "game/backend/loaders/LoadersManager.h"
#include "game/backend/loaders/csv_loaders/TokensLoaderCSV.h"
#include "game/backend/records/ItemType.h"
#include "game/media/assets/BitmapAsset.h"
#include "game/world/mine/MineLoader.h"
#include <cmath>

Loot::Loot(Core* core, MineLoader* mineLoader, int id, const std::string& type, int amount, bool isStaminaExp,
           double coef)
    : id(id), type(type), isStaminaExp(isStaminaExp), _amount(amount), _coef(coef) {
    LoadersManager* tables = core ? core->getLoadersManager() : nullptr;
    // Without tables the loot keeps its id, type and amount, but has no name or icon and counts as
    // visible.
    if (!tables) return;
    name = tables->getObjectNameLoc(id, type);
    std::string picture = tables->getObjectMobileAsset(id, type, "", amount);
    // Only tokens can be hidden by their table; other types keep the default.
    if (type == ItemType::TOKEN && tables->getTokensLoader())
        visible = tables->getTokensLoader()->getVisibility(id) != 0;
    if (picture.empty() || !mineLoader) return;
    if (type == ItemType::MURRO_SKIN) {
        asset = mineLoader->createImageAsset(
            picture, {.minePrefix = true, .path = "graphics/gui/murro_skin/", .scaleFactor = 0.3});
        return;
    }
    // A type that isn't listed here keeps a null icon, even if the tables name a picture for it.
    for (const std::string& known : {ItemType::MATERIAL, ItemType::TABLET, ItemType::SYSTEM, ItemType::USABLE,
                                     ItemType::ARTIFACT, ItemType::EVENTPASS_XP, ItemType::TOKEN})
        if (type == known)
            asset = mineLoader->createImageAsset(picture, {.small = true, .minePrefix = type == ItemType::TOKEN});
}

int Loot::getAmount(int level) const {
    // An amount of 10 with a coefficient of 0.05 at level 7 adds 3.5, rounded down to 3, and gives
    // 13. Without a positive coefficient the level doesn't matter.
    return _coef > 0 ? _amount + int(std::floor(_coef * _amount * level)) : _amount;
}
std::string Loot::toString() const { return "[LOOT " + std::to_string(id) + "," + type + "," + name + "]"; }
