#pragma once
#include <string>

/// A table of things that can be owned, paid or given. The loaders of materials, tablets, buildings, tokens, usables,
/// artifacts, extras, passive extensions and hero skins are such.
class IObjectLoader {
public:
    virtual ~IObjectLoader() = default;
    virtual std::string getNameLoc(int id) = 0; // key of its name
    virtual std::string getMobileAsset(int) { return ""; } // name of its icon
    virtual int getBadgeMark(int) { return 0; } // buildings and usables

    // Buildings
    virtual int getStaminaReg(int) { return 0; }
    virtual int getMaxStamina(int) { return 0; }
    virtual int getRows(int) { return 0; } // tiles that it takes
    virtual int getColumns(int) { return 0; }

    // Usables
    virtual std::string getAction(int) { return ""; }
    virtual int getValue(int) { return 0; }
};
