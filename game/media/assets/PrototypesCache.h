#pragma once
#include "engine/gui/GPrototype.h"
#include <string>
#include <unordered_map>

/// Shipped GUI prototypes, each parsed once.
class PrototypesCache : public Object {
public:
    /// Throws when the text is broken; the message names file and line.
    GPrototype* get(const std::string& resourceId);
    static Ref<GPrototype> createProto(const std::string& resourceId);

protected:
    void onDispose() override;

private:
    std::unordered_map<std::string, Ref<GPrototype>> _guiProtos;
};
