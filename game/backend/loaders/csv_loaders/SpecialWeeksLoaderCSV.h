#pragma once
#include "game/backend/loaders/DefinitionLoaderCSVBaseClass.h"

/// Weeks in which something of the game is cheaper, quicker, or there at all.
class SpecialWeeksLoaderCSV : public DefinitionLoaderCSVBaseClass {
public:
    std::string getType(int id) { return getValueString(id, _index_type); }
    int getStart(int id) { return getValueInt(id, _index_start); }             // the server's seconds
    int getFinish(int id) { return getValueInt(id, _index_finish); }
    // mostly ids; what they are depends on the type
    std::string getInfo(int id) { return getValueString(id, _index_info); }
    int getPriority(int id) { return getValueInt(id, _index_priority); }
    std::string getPlatform(int id) { return getValueString(id, _index_platform); }    // "all", or those that have it
    double getCoefficient(int id) { return getValueNumber(id, _index_coeficient); }

private:
    Column _index_type{this, "type"};
    Column _index_start{this, "start"};
    Column _index_finish{this, "finish"};
    Column _index_info{this, "info"};
    Column _index_priority{this, "priority"};
    Column _index_platform{this, "platform"};
    Column _index_coeficient{this, "coeficient"};
};
