#pragma once
#include "base/Dynamic.h"
#include <optional>
#include <string>
#include <vector>

/// The groups that the server has put this player into, one for each test that runs. They are read with the profile,
/// before any table, and switch features on or off; nobody needs to ask again while the game is played.
///
/// A feature that is tested keeps its own switch, and gets a line in the list in `ABTestManager.cpp`.
class ABTestManager : public Object {
public:
    struct ABTestData {
        std::string name, group;
    };
    explicit ABTestManager(const Dynamic& profile);
    std::optional<std::string> getGroupForABTest(const std::string& name) const; // nothing: he takes no part in it
    const std::vector<ABTestData>& getABTestGroups() const { return _abTestGroups; }

private:
    void evaluate();
    std::vector<ABTestData> _abTestGroups;
};
