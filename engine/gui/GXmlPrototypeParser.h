#pragma once
#include "base/Object.h"
#include <string>
#include <string_view>

class GPrototype;

/// Reads prototypes written as XML.
class GXmlPrototypeParser {
public:
    /// Throws std::runtime_error with file and line when the text is broken.
    static Ref<GPrototype> fromXml(std::string_view xml, const std::string& file = "");
};
