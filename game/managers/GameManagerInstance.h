#pragma once
#include "client/AbstractGameObject.h"

class Dynamic;

/// Base of the feature managers, which `GameManagers` makes, keeps and disposes.
class GameManagerInstance : public AbstractGameObject {
public:
    /// Takes from the player's profile what is this manager's. Called once, when it has just been made.
    virtual void readProfile(const Dynamic&) {}
    /// All managers stand and know what is theirs: from now on one may ask the others.
    virtual void begin() {}
    virtual void update() {} // twice a second while the game runs
};
