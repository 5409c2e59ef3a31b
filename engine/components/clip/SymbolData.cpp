/*
 * Holds what the document says about a symbol, including its attachment and tint; Symbol::setup
 * copies the starting pose from here.
 */
#include "engine/components/clip/SymbolData.h"
#include "engine/components/clip/ClipStructureParser.h"
#include "engine/components/clip/Exception.h"

SymbolData::SymbolData(const std::optional<std::string>& name, SymbolData* parent) : _parent(parent) {
    // Only a missing name is refused; an empty one passes.
    if (!name) throw Exception("name cannot be null.");
    _name = *name;
}

void SymbolData::setAttachment(RegionAttachment* value, const std::optional<std::string>& attachmentName, bool additive,
                               const std::optional<std::string>& color) {
    attachment_name = attachmentName;
    // An empty name is recorded, but the earlier attachment stays; a missing name goes on and
    // replaces it.
    if (attachmentName && attachmentName->empty()) return;
    attachment = value;
    attachment_add = additive;
    // Without a colour the tint set before is kept.
    if (!color || color->empty()) return;
    attachment_r = ClipStructureParser::toColor(*color, 0);
    attachment_g = ClipStructureParser::toColor(*color, 1);
    attachment_b = ClipStructureParser::toColor(*color, 2);
    attachment_a = ClipStructureParser::toColor(*color, 3);
}

void SymbolData::onDispose() {
    _name.clear();
    _parent = nullptr;
    attachment = nullptr;
    attachment_name.reset();
    Object::onDispose();
}
