#include "host/wrapper/HostAdditionalData.h"
#include "base/Class.h"
#include "host/wrapper/HostEngineWrapper.h"

std::vector<FontMetadata> HostAdditionalData::GetFonts() {
    std::vector<FontMetadata> fonts;
    for (const char* id : {"font_bold", "font_regular", "font_bold_shadow", "murro_typeface", "oswald_bold"})
        fonts.push_back({32, id});
    return fonts;
}

const Class* HostAdditionalData::GetComponentClass(const std::string& className) {
    // A button of the screens built in code has the plain name.
    for (const std::string& name : {"wrapper." + className, className})
        if (const Class* found = Class::find(name); found && found->isA(Class::of<Component>())) return found;
    return nullptr;
}
