/*
 * Looks up the parts of a clip document by name and takes them apart at the end. Searches are
 * linear and return the first match; an unknown name gives null or -1, whereas a missing name
 * throws.
 */
#include "engine/components/clip/ClipStructureData.h"
#include "engine/components/clip/Exception.h"

SymbolData* ClipStructureData::getSymbol(std::optional<std::string_view> symbolName) const {
    int index = getSymbolIndex(symbolName);
    return index < 0 ? nullptr : symbols[size_t(index)].get();
}

int ClipStructureData::getSymbolIndex(std::optional<std::string_view> symbolName) const {
    if (!symbolName) throw Exception("symbolName cannot be null.");
    // The position found is the symbol index that skins and timelines refer to, so the list must
    // not be reordered once they have been read.
    for (size_t i = 0; i < symbols.size(); ++i)
        if (symbols[i]->getName() == *symbolName) return int(i);
    return -1;
}

Animation* ClipStructureData::getAnimation(std::optional<std::string_view> animationName) const {
    if (!animationName) throw Exception("animationName cannot be null.");
    for (auto& animation : animations)
        if (animation->getName() == *animationName) return animation.get();
    return nullptr;
}

void ClipStructureData::setBounds(double x, double y, double width, double height) {
    boundsX = x;
    boundsY = y;
    boundsW = width;
    boundsH = height;
}

void ClipStructureData::onDispose() {
    name.clear();
    pivots.clear();
    version.reset();
    hash.reset();
    for (auto& event : events) event->dispose();
    for (auto& animation : animations) animation->dispose();
    for (auto& skin : skins) skin->dispose();
    for (auto& symbol : symbols) symbol->dispose();
    events.clear();
    animations.clear();
    skins.clear();
    symbols.clear();
    // The default skin is also one of the skins, so it has been disposed above and only the
    // reference is dropped here. The loader is let go last, after the skins whose attachments it
    // made.
    defaultAttachmentBase = nullptr;
    attachmentLoader = nullptr;
    Object::onDispose();
}
