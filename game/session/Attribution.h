#pragma once
#include <string>

class DataManager;

/// How the player came to the game: the attribution service's own text goes to the server as it is.
class Attribution {
public:
    static void start(DataManager* dataManager); // the player is known

private:
    static void setAppsflyerData(DataManager& dataManager, const std::string& data, const char* type);
};
