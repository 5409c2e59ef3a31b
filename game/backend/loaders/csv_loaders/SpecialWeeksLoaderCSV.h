#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Weeks in which something of the game is cheaper, quicker, or there at all.
class SpecialWeeksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    TextColumn getType{this, "type"};
    IntColumn getStart{this, "start"}; // the server's seconds
    IntColumn getFinish{this, "finish"};
    // mostly ids; what they are depends on the type
    TextColumn getInfo{this, "info"};
    IntColumn getPriority{this, "priority"};
    TextColumn getPlatform{this, "platform"}; // "all", or those that have it
    NumberColumn getCoefficient{this, "coeficient"};
};
