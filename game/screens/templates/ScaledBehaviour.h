#pragma once
#include "host/wrapper/Component.h"

/// A row or column of a template that can be of any length: where the element around it has less room, it gets smaller
/// as a whole.
class ScaledBehaviour : public UIBehaviour {
protected:
    void Awake() override;
};
