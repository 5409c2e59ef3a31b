#pragma once
#include "desk/server/FloorMachine.h"
#include <map>
#include <string>
#include <vector>

/// A floor as a player left it. Only what he has changed is kept (dug, uncovered, moved, switched, taken) and laid over
/// today's map, so a map can be drawn anew at any time: what is left of it can always be dug.
class KeptFloor {
public:
    /// `record` is what is kept of it, `plan` how everybody finds it.
    KeptFloor(const Dynamic& record, const Dynamic& plan);

    void stand(int row, int column); // the hero
    bool dig(int row, int column); // false: there is nothing to dig
    void uncoverRoom(int row, int column); // the dark one there
    void solve(int puzzle);
    void follow(const Dynamic& told); // what the game tells of all the rest, see `FloorLedger`
    /// Their ids: of doors that he had opened, and that a new map has shut, since other things lie behind them.
    std::vector<std::string> takeBackKeys();
    void layKeys(const Dynamic& owned); // that a new map has where he had dug before; by the key's id, how many he has
    void leaveOne(); // where all is dug, one tile is there again

    int countDug() const;
    Dynamic toFloor() const; // all of it, as the game reads it

private:
    struct Tile { // written "kind,status,0,look,visible"
        int kind = 0, status = 0, look = 0;
        bool isVisible = true;
        static std::vector<Tile> readAll(const Dynamic& floor);
        std::string toText() const;
        bool isSoil() const;
        bool isFree() const;
    };
    void readWhole();
    void lay();
    void apply(int index, const std::string& change);
    void change(int index, const std::string& what);
    bool fits(const Dynamic& things) const;
    void remember(const FloorMachine& machine, const Dynamic& states, const Dynamic& things) const;
    void showRooms(const FloorMachine& machine);
    const FloorMachine* findCrack(int index) const; // what begins when that cell is dug
    bool isKept(const FloorMachine& machine) const { return _record["machines"].has(machine.sign); }
    Dynamic mergePeople() const;
    void findStairs();
    std::map<std::string, std::string> findLocks() const; // the keys of doors that are shut, by the doors' names
    bool isOnMap(int row, int column) const;
    int indexOf(const Dynamic& place) const { return place["row"].toInt() * _columns + place["column"].toInt(); }
    std::string cellOf(int index) const {
        return std::to_string(index / _columns) + "," + std::to_string(index % _columns);
    }

    Dynamic _record, _plan, _map;
    int _columns;
    std::vector<FloorMachine> _machines;
    std::vector<Tile> _tiles; // with his changes
};
