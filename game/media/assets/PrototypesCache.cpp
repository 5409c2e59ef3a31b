/*
 * Parses a shipped GUI prototype at the first request and gives back that same object until
 * disposal.
 */
#include "game/media/assets/PrototypesCache.h"
#include "engine/gui/GXmlPrototypeParser.h"
#include "game/backend/storage/EmbeddedData.h"

GPrototype* PrototypesCache::get(const std::string& resourceId) {
    // If parsing throws, the slot stays null and the next call tries again.
    Ref<GPrototype>& prototype = _guiProtos[resourceId];
    if (!prototype) prototype = createProto(resourceId);
    return prototype;
}

Ref<GPrototype> PrototypesCache::createProto(const std::string& resourceId) {
    return GXmlPrototypeParser::fromXml(EmbeddedData::instance()->getAsString(resourceId), resourceId);
}

void PrototypesCache::onDispose() {
    _guiProtos.clear();
    Object::onDispose();
}
