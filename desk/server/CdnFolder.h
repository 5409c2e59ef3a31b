#pragma once
#include <string>
#include <utility>
#include <vector>

/// The files of the content delivery network. What people wrote lies in `desk/cdn`; this makes the rest out of it: the
/// texts of each language from all features' files, tables that nobody has filled yet, and the archive of all tables.
class CdnFolder {
public:
    /// Reads `written`, and fills `made` unless nothing changed since the last time.
    CdnFolder(const std::string& written, const std::string& made);
    /// Changes with every change of a file and with each round of events: the game then fetches them anew.
    int getVersion() const { return _version; }
    void update(); // at a login: a new round has new dates
    /// For play-throughs: another value in a table; without a column its row goes.
    void change(const std::string& table, const std::string& id, const std::string& column, const std::string& value);

private:
    void beginRound();
    void makeTables(bool withPlans); // of the mines, too: they have no dates
    void makeTexts();
    void makeArchive();
    void finish();
    std::string _written, _made;
    std::vector<std::pair<std::string, std::string>> _tables; // each file with its first line, as the game expects it
    std::string _state; // of all that was written
    double _round = 0; // whose dates the tables have
    int _version = 1;
};
