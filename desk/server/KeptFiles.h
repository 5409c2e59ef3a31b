#pragma once
#include "base/Dynamic.h"
#include <map>
#include <string>

/// The files of a folder. One is replaced whole, and the one before stays beside it: neither a machine that stops in the middle
/// nor a damaged disk costs a player his game.
class KeptFiles {
public:
    explicit KeptFiles(std::string folder); // "": only in memory
    const std::string& getFolder() const { return _folder; }
    Dynamic read(const std::string& name) const; // the one before when it can't be read; null without any
    void write(const std::string& name, const Dynamic& content) const;
    bool keepsAll() const; // tries again what a full disk has refused; false as long as it does

private:
    std::string _folder;
    mutable std::map<std::string, std::string> _refused; // by name
};
