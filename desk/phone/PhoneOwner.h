#pragma once
#include <string>

/// Whose accounts a device of the desk knows. `--storage anna` and `--storage anna-tablet` are two devices of one person.
class PhoneOwner {
public:
    /// The owner's own place for a file that the device keeps: "anna/apple.txt" for "anna-tablet/apple.txt".
    static std::string of(const std::string& file);
};
