#pragma once
#include "desk/server/TableRows.h"

/// The quests of the desk's world, written as a story. Each file of `desk/cdn/quests/` has any number of them; the README
/// beside them tells how. This makes the game's tables of them.
class QuestBook {
public:
    QuestBook(const std::string& folder, TableRows& rows); // throws with file and line where one is broken

private:
    using Column = std::map<std::string, std::string>; // by the ids
    static Column readColumn(const std::string& table, const std::string& column);
    void readLine(const std::string& line);
    void addObjective(const std::vector<std::string>& words);
    void addTownChange(const std::vector<std::string>& words);
    TableRows& _rows;
    std::string _quest, _step; // the ones that are written now
    Column _eventStarts;
    std::map<std::string, Column> _pictures; // of each kind of things
    int _objectives = 0, _rewards = 0, _groups = 0, _changes = 0;
};
