#pragma once
#include <string>

/// The files of the content delivery network. What people wrote lies in `desk/cdn`; this makes the rest out of it: the
/// texts of each language from all features' files, tables that nobody has filled yet, and the archive of all tables.
class CdnFolder {
public:
    /// Reads `written`, and fills `made` unless nothing changed since the last time.
    CdnFolder(const std::string& written, const std::string& made);
    /// Changes with every change of a file: the game then fetches them anew.
    int getVersion() const { return _version; }

private:
    void makeTables();
    void makeTexts();
    void makeArchive();
    std::string _written, _made;
    int _version = 1;
};
