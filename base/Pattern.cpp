#include "base/Pattern.h"
#include <re2/re2.h>

struct Pattern::Compiled {
    Compiled(std::string_view expression, const RE2::Options& options)
        : re(re2::StringPiece(expression.data(), expression.size()), options) {}
    RE2 re;
};

Pattern::Pattern(std::string_view expression, bool ignoreCase) {
    RE2::Options options;
    options.set_case_sensitive(!ignoreCase);
    options.set_log_errors(false);
    _compiled = std::make_unique<Compiled>(expression, options);
}

Pattern::~Pattern() = default;

bool Pattern::matches(std::string_view text) const {
    return RE2::PartialMatch(re2::StringPiece(text.data(), text.size()), _compiled->re);
}

std::optional<std::vector<std::string>> Pattern::find(std::string_view text) const {
    if (!_compiled->re.ok()) return std::nullopt;
    std::vector<re2::StringPiece> groups(size_t(_compiled->re.NumberOfCapturingGroups()) + 1);
    re2::StringPiece piece(text.data(), text.size());
    if (!_compiled->re.Match(piece, 0, text.size(), RE2::UNANCHORED, groups.data(), int(groups.size())))
        return std::nullopt;
    std::vector<std::string> found;
    for (const re2::StringPiece& group : groups) found.emplace_back(group.data(), group.size());
    return found;
}

std::string Pattern::replaceAll(std::string_view text, std::string_view with) const {
    std::string result(text);
    RE2::GlobalReplace(&result, _compiled->re, re2::StringPiece(with.data(), with.size()));
    return result;
}
