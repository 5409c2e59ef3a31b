#pragma once
#include "client/AbstractGameObject.h"

/// Base of the feature managers, which `GameManagers` makes, keeps and disposes.
class GameManagerInstance : public AbstractGameObject {};
