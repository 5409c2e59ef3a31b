#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A regular expression that is safe on texts from outside: its time grows with the text only.
class Pattern {
public:
    explicit Pattern(std::string_view expression, bool ignoreCase = false);
    ~Pattern();
    bool matches(std::string_view text) const; // somewhere in it
    /// The first match and its groups; nothing when there is none.
    std::optional<std::vector<std::string>> find(std::string_view text) const;
    std::string replaceAll(std::string_view text, std::string_view with) const; // groups are written \1

private:
    struct Compiled;
    std::unique_ptr<Compiled> _compiled;
};
