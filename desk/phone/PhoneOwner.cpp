/*
 * Finds the owner's folder by cutting the device folder's name at its first dash.
 */
#include "desk/phone/PhoneOwner.h"
#include <filesystem>

std::string PhoneOwner::of(const std::string& file) {
    std::filesystem::path path(file), device = path.parent_path();
    std::string folder = device.filename();
    // The search begins at the second character, so a leading dash can't leave the name empty.
    return device.parent_path() / folder.substr(0, folder.find('-', 1)) / path.filename();
}
