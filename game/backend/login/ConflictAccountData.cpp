/*
 * Copies an account's data from a server record and builds a heading from it; fields that the
 * record lacks keep their former value.
 */
#include "game/backend/login/ConflictAccountData.h"
#include "base/Numbers.h"
#include "client/ReflectUtil.h"
#include "client/log/MurroError.h"
#include "client/utils/NumberFormatUtil.h"
#include "game/backend/localization/LocalizationManager.h"

// Returns this object for chaining, or null for a null record, which leaves the fields untouched.
ConflictAccountData* ConflictAccountData::parseFromData(const Dynamic& data) {
    if (data.isNull()) {
        MurroError::error("ConflictAccountData.parseFromData", "Data is null!");
        return nullptr;
    }
    if (data.has("name"))
        _name = StringUtils::replaceFirst(data["name"].toText(), "Player", LocalizationManager::trans("GUI3642"));
    if (data.has("surname")) _surname = data["surname"].toText();
    // A level that is no number becomes -1, while a missing one stays 0.
    if (data.has("level")) _level = ReflectUtil::stringToIntDef(data["level"].toText(), -1);
    if (data.has("player_id")) _playerId = data["player_id"].toText();
    return this;
}

std::string ConflictAccountData::getHeader() const {
    return _name + " " + _surname + "\n" + LocalizationManager::trans("GUI0001") + formatNumber(_level);
}
