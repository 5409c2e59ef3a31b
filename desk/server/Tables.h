#pragma once
#include <map>
#include <string>
#include <vector>

/// The game's tables, for the few rules that a server can't leave to the game: what a purchase gives, and what is offered.
/// Used by the server's threads only, one at a time.
class Tables {
public:
    /// Folders of the content, the first one that has a table counts.
    static void setFolders(std::vector<std::string> folders);
    static void forget(); // what was read: the files have changed
    static std::vector<int> getIds(const std::string& table);
    static std::vector<int> findRows(const std::string& table, const std::string& column, int value); // their ids
    static std::string getText(const std::string& table, int id, const std::string& column); // "": nothing there
    static int getInt(const std::string& table, int id, const std::string& column);
    static std::vector<int> getList(const std::string& table, int id, const std::string& column);
    /// A text of the game in a player's language ("de").
    static std::string translate(const std::string& lang, const std::string& key);

private:
    using Rows = std::map<int, std::map<std::string, std::string>>;
    static const Rows& getRows(const std::string& table);
};
