/*
 * Stores attachments in one list per symbol index and searches that list by name. Disposing the
 * skin disposes its attachments as well, so they must not be needed elsewhere by then.
 */
#include "engine/components/clip/attachment/AttachmentBase.h"
#include "engine/components/clip/Exception.h"

AttachmentBase::AttachmentBase(const std::optional<std::string>& name) {
    if (!name) throw Exception("name cannot be null.");
    _name = *name;
}

void AttachmentBase::addAttachment(int symbolIndex, const std::string& name, Attachment* attachment) {
    if (!attachment) throw Exception("attachment cannot be null.");
    if (symbolIndex < 0) throw Exception("symbolIndex cannot be negative.");
    // Grows up to the index: a first attachment for symbol 3 makes four lists, three of them
    // empty.
    if (size_t(symbolIndex) >= _attachments.size()) _attachments.resize(size_t(symbolIndex) + 1);
    Names& names = _attachments[size_t(symbolIndex)];
    for (auto& [known, value] : names)
        if (known == name) {
            // A name occurs once per symbol; adding it again replaces the attachment in its old
            // position.
            value = attachment;
            return;
        }
    names.emplace_back(name, attachment);
}

Attachment* AttachmentBase::getAttachment(int symbolIndex, std::string_view name) const {
    if (symbolIndex < 0 || size_t(symbolIndex) >= _attachments.size()) return nullptr;
    for (auto& [known, value] : _attachments[size_t(symbolIndex)])
        if (known == name) return value.get();
    return nullptr;
}

void AttachmentBase::onDispose() {
    _name.clear();
    for (Names& names : _attachments)
        for (auto& entry : names) entry.second->dispose();
    _attachments.clear();
    Object::onDispose();
}
