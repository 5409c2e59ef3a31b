#pragma once
#include <string>
#include <vector>

/// What team mates gave is taken once, though the server tells of it in two ways: among the gifts that wait, and as
/// progress of what the player has asked for. Both may come late. So each question notes its moment, and its answer is
/// compared with what was taken since.
///
///     int asked = account.now();                         // the question leaves
///     int rest = account.restOfList("material", 1, 40, asked);           // its answer lists 40 coins
class GiftAccount {
public:
    int now() const { return _now; }
    void take(const std::string& type, int objectId, int amount, bool wasListed);
    void confirm(); // the server knows of one more of them

    /// How much of it is new. An amount is taken off once for each answer: give all gifts of a kind together.
    int restOfList(const std::string& type, int objectId, int amount, int asked) const;
    int restOfProgress(const std::string& type, int objectId, int amount);
    void readProgress(int asked); // all that this answer tells of it

private:
    struct Taken {
        std::string type;
        int objectId, amount;
        int at, confirmed; // moments; 0: not yet
        int untold; // of what was listed: the progress hasn't told it yet
    };
    std::vector<Taken> _taken;
    int _now = 1;
};
