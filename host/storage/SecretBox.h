#pragma once
#include <optional>
#include <string>

/// Locks texts with a key that lies in a file of its own, readable by this user only.
class SecretBox {
public:
    explicit SecretBox(std::string keyFile) : _keyFile(std::move(keyFile)) {}
    std::string lock(const std::string& text); // throws std::runtime_error when no key can be kept
    std::optional<std::string> unlock(const std::string& locked); // nothing: another key, or damaged

private:
    const std::string& key(bool make);
    std::string _keyFile, _key;
};
