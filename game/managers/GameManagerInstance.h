#pragma once
#include "client/AbstractGameObject.h"

/// Base of the feature managers, which `GameManagers` makes, keeps and disposes.
class GameManagerInstance : public AbstractGameObject {
public:
    virtual void update() {}                               // twice a second while the game runs
};
