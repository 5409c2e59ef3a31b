#pragma once
#include "base/Dynamic.h"
#include <map>
#include <set>
#include <string>
#include <vector>

/// One floor of a mine, drawn with letters; notes tell what the letters are. Makes the game's plan of it, and "start",
/// what the server knows of it at first.
class MineFloor {
public:
    static constexpr int MARGIN = 2; // of dark rock around each map
    // throws where one is broken
    /// `head`: its background, and what is special about it: "2 water skin 5 music music_camp".
    MineFloor(const std::vector<std::string>& head, const std::vector<std::string>& map,
              const std::vector<std::string>& notes);
    Dynamic toPlan(int order) const;
    int getTiles() const { return _tiles; } // to be dug

private:
    struct Cell {
        int x, y;
        std::string toText() const { return std::to_string(y) + "," + std::to_string(x); }
        auto operator<=>(const Cell&) const = default;
    };
    using Words = std::vector<std::string>;
    struct Switch;

    void readMap(const std::vector<std::string>& map);
    void readNote(const std::string& note);
    void addLoot(const Words& words);
    void bury(const Words& words);
    void addSwitch(const Switch& kind, const Words& words);
    void addTunnel(const Words& words);
    void addStairs(const Words& words);
    bool readChange(const Words& words, size_t& next, Dynamic& actions);
    Dynamic readEffects(const Words& words, size_t first, bool isOnce);
    void addArea(const std::string& type, int object, int min, int max, const std::string& tiles, int count);
    void cover(char mark, int addon);
    void block(const Cell& from, const char* table, int id, int down);
    bool isSoil(char mark) const;
    bool isLocked(char door, const std::set<int>& keys, bool buysKeys) const;
    std::vector<std::string> walk(bool buysKeys) const;
    void checkWays() const;
    void fill();
    std::string open(const std::string& mark, const std::string& from, const std::string& to, Cell& middle);
    std::string area(const std::string& from, const std::string& to, Cell& middle) const;
    const std::vector<Cell>& cellsOf(const std::string& mark) const;
    int beaconOf(const std::string& mark) const { return 100 + mark[0]; }
    static Cell readCell(const std::string& text);
    static Dynamic at(const Cell& cell, int id);
    static Dynamic picture(const char* idKey, int id, const std::string& asset, int frames = 1);

    std::vector<std::string> _map, _seen; // with the margin; what is seen from the start
    std::map<char, std::vector<Cell>> _marks;
    std::map<char, char> _covers; // the ground over marks that lie in it
    std::vector<std::pair<Cell, Cell>> _tunnels;
    std::string _text, _soil; // all tiles; those to be dug
    Cell _start{1, 1};
    int _tiles = 0, _ids = 10;
    Words _head, _comingLooks, _comingThings; // what scripts may bring
    std::vector<char> _given; // places whose loot they give
    std::vector<std::pair<char, std::string>> _buriedTokens;
    std::vector<Cell> _arrivals; // from other floors
    std::vector<Cell> _rooms; // that can only be looked into
    std::set<Cell> _solid; // nobody walks there: people, signs, levers, a throne
    std::map<char, int> _doors; // and their keys
    std::map<Cell, int> _keys; // that lie here, or are handed over
    std::vector<std::pair<char, Cell>> _uncovered; // by a switch, a crack, a whirlpool: its letter, and what it shows
    Dynamic _begin = Dynamic::object(), _plan = Dynamic::object(); // lists by their names
};
