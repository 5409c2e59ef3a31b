#pragma once
#include "desk/art/puppets/Puppet.h"

enum class Headgear { HARD_HAT, EXPLORER, BEANIE, FIRE_HELMET, MASK, FLOWER_HAT };

/// What tells one costume of the hero from another.
struct MinerLook {
    std::string skin = "#f6c79c", hair = "#6b4326", shirt = "url(#blue)", trousers = "#2f5f9e", helmet = "url(#gold)";
    bool lamp = true;
    Headgear headgear = Headgear::HARD_HAT;
    std::string beard, cape, pattern; // colours; "": none
};

/// The hero: about 75 units high, standing on his origin.
Puppet minerBody();
void drawMiner(PartSheet& sheet, const std::string& prefix, const MinerLook& look);
void drawMinerTools(PartSheet& sheet);
/// The hero's face, for who looks for him.
Picture drawMinerFace(int pixels);
/// "Idle", "Idle_wave", "Idle_jump", "Tired", "Tired_wipe", and all that the hero does in a mine.
void addMinerMovements(Puppet& puppet);
void addMinerIdles(Puppet& puppet, const std::string& idle);
/// One movement of the hero's old look, by its name.
void addOldMinerMovement(Puppet& puppet, const std::string& name);
