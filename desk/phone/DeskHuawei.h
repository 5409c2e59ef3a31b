#pragma once
#include <string>

/// The game as it is built for Huawei's store: without a chat, a wall of offers and analytics. Scripts choose that build by
/// `device huawei`; the device keeps it for as long as its storage.
class DeskHuawei {
public:
    static void install(const std::string& folder); // of its file; before the host starts, which asks what build it is
    static void become();

private:
    static inline std::string _file;
};
