#pragma once
#include <string>
#include <vector>

class Class;
struct FontMetadata;

/// What templates refer to beside each other: fonts and classes of components.
class HostAdditionalData {
public:
    static std::vector<FontMetadata> GetFonts();
    /// A component's class by its name; null when there is none, or it is no component.
    static const Class* GetComponentClass(const std::string& className);
};
