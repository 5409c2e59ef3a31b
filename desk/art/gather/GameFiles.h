#pragma once
#include <string>

/// All files that come with the game, and those of its delivery network: the drawn ones, and over them those that are
/// written by hand under `desk/shipped` and `desk/cdn`. It takes moments, so that a changed text is soon in the game.
class GameFiles {
public:
    /// Makes BUILD/shipped and BUILD/cdn anew: what neither the drawings nor the sources have any more is gone.
    static void gather(const std::string& source, const std::string& drawn, const std::string& build);
    /// Puts a whole folder in the place of another one, so quickly that hardly anything can come between.
    static void replace(const std::string& made, const std::string& place);
};
