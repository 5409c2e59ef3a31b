/*
 * Base of what a symbol shows: it carries just the name, which is fixed from construction until
 * disposal empties it.
 */
#pragma once
#include "base/Object.h"
#include <optional>
#include <string>

/// Something that a symbol can show.
class Attachment : public Object {
public:
    explicit Attachment(const std::optional<std::string>& name);
    const std::string& getName() const { return _name; }
    const std::string& toString() const { return _name; }

protected:
    void onDispose() override;

private:
    std::string _name;
};
