#pragma once
#include "base/Dynamic.h"
#include "client/AbstractGameObject.h"
#include "engine/GCallback.h"
#include <map>
#include <string>
#include <vector>

class PacksLoaderCSV;

/// A pack that the player can buy now, until its time is up.
class PackDef {
public:
    explicit PackDef(int packId = 0) : id(packId) {}
    int id; // in the packs table
    int getRemainingTime() const; // seconds; below 0 once it is over
    void setDuration(double seconds); // from now on
    int getExpireAt() const { return _expireTime; }

    /// As popups get them, and back.
    static Dynamic toDynamic(const std::vector<PackDef>& packs);
    static std::vector<PackDef> fromDynamic(const Dynamic& packs);

private:
    int _expireTime = 0; // the server's seconds
};

/// Packs for real money that the game server offers this player.
class IPackManager : public AbstractGameObject {
public:
    using Packs = std::vector<PackDef>;
    virtual void init(const Dynamic& xml) = 0; // with the player's profile
    virtual void evaluatePacks(bool atLogin = false) = 0; // asks the server which packs there are now
    virtual bool isMaxBought(int id) const = 0;
    virtual bool canShowPack() const = 0; // one at least can still be bought
    virtual const Packs& getActivePacks() const = 0;
    virtual bool haveActivePacks() const = 0;
    virtual void buyPack(int id) = 0; // it has been paid
    virtual event::Signal2<const Packs&, PacksLoaderCSV*>& onEvaluatePack() = 0; // the server named packs
    virtual int getViewedPackCount() const = 0;
    virtual const std::map<std::string, Packs>& getPacksMap() const = 0; // by the icon of their button
    virtual const PackDef* getPackWithHighestDefId() const = 0; // good for the frame; null: none
    virtual GCallback0& getPacksMapChangedSignal() = 0; // some are over or sold out
    virtual Packs getPacksWithDefId(int defId) const = 0; // those that share a button with it
};
