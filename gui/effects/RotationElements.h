#pragma once
#include "base/Object.h"
#include <map>
#include <string>

class GTweenStep;
class GUIElement;

/// Turns pictures without end, such as the shine behind a reward, each under a key of its own.
class RotationElements : public Object {
public:
    void createRotation(const std::string& key, GUIElement* element); // a key that turns already: nothing
    void disposeRotation(const std::string& key);
    void stopAllRotations();

protected:
    void onDispose() override;

private:
    std::map<std::string, WeakRef<GTweenStep>> _rotationElementsMap;
};
