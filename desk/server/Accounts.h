#pragma once
#include "base/Dynamic.h"
#include <string>

class KeptFiles;

/// To whom a device, a login and a receipt belong: the ids of players, "" for nobody's. One player may have many of each.
class Accounts {
public:
    explicit Accounts(const KeptFiles& files);

    /// A device has the player who plays on it. Whoever made room for him waits there, or has logged out, and goes on once he
    /// does; not if he can come back otherwise, since nobody is asked for a password then.
    std::string ofDevice(const std::string& device) const;
    void play(const std::string& device, const std::string& player, const std::string& waiting = "");
    void logOut(const std::string& device, const std::string& player);

    /// A login is what he comes back with on any device: "email:..", "facebook:..", "apple:..".
    std::string ofLogin(const std::string& login) const;
    void setLogin(const std::string& login, const std::string& player);
    std::string ofLoginBefore(const std::string& login) const; // whose it was until another game took it
    /// Where two games meet he says once on each device which one goes on there, until he logs out.
    void decline(const std::string& device, const std::string& other);
    bool isDeclined(const std::string& device, const std::string& other) const;
    bool isRightPassword(const std::string& email, const std::string& password) const;
    bool hasPassword(const std::string& email) const;
    void setPassword(const std::string& email, const std::string& password);

    /// A receipt of the store counts for one player.
    std::string ofReceipt(const std::string& token) const;
    void setReceipt(const std::string& token, const std::string& player);

    /// He has a login, or plays on some device now: what is his needn't go to anybody else.
    bool canComeBack(const std::string& player) const;
    void forget(const std::string& player); // he is deleted; his devices keep his id, and so learn of it

private:
    std::string find(const std::string& way) const;
    void set(const std::string& way, const std::string& player);
    bool isWaiting(const std::string& player) const; // on some device
    void save() const;
    const KeptFiles& _files;
    /// "players": by way. "before": by login. "passwords": by address. "declined": by device. "waiting": by device, who went
    /// last comes last.
    Dynamic _all;
};
