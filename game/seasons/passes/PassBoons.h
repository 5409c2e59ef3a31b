#pragma once
#include <string>
#include <vector>

class LoadersManager;
class PassInstance;

/// Something that the premium track of a pass brings beside its rewards, and a few words more on it.
struct PassBoon {
    std::string name, detail;
};

/// Only what this very pass has.
std::vector<PassBoon> getPassBoons(PassInstance& pass, LoadersManager& loaders);
const char* getPassVideoPlacement(const PassInstance& pass);
