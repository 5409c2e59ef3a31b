/*
 * Insists on a name at construction, though it may be empty, and clears it on disposal.
 */
#include "engine/components/clip/attachment/Attachment.h"
#include "engine/components/clip/Exception.h"

Attachment::Attachment(const std::optional<std::string>& name) {
    if (!name) throw Exception("name cannot be null.");
    _name = *name;
}

void Attachment::onDispose() {
    _name.clear();
    Object::onDispose();
}
