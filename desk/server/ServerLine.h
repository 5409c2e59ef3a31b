#pragma once
#include <optional>
#include <string>

/// Asks the desk's server what the game itself doesn't: where its keys lie, what was said in the chat. It is on this machine
/// and answers within a moment.
class ServerLine {
public:
    /// `address` is its root, "http://127.0.0.1:4000/miner/". Says who plays, if somebody does. Nothing: no answer.
    static std::optional<std::string> ask(const std::string& address, const std::string& question,
                                          const std::string& body = "");
};
