#include "desk/server/FloorMachine.h"
#include "base/Text.h"
#include <map>

namespace {

constexpr int THINGS = 0; // stands for all that can be moved; switches have other ids
const std::set<std::string> SHOWN = {"vision", "focus", "force_focus",    "instant_focus",
                                     "delay",  "loot",  "force_idle_text"}; // changes no switch and no ground
const std::set<std::string> BY_THINGS = {"push", "sensor", "pit"};

int number(const std::string& text) { return Dynamic(text).toInt(); }

/// Who belongs to whom: each names another one, the last one itself.
struct Groups {
    std::map<int, int> leaders;
    int find(int id) {
        int leader = leaders.try_emplace(id, id).first->second;
        return leader == id ? id : leaders[id] = find(leader);
    }
    void join(int one, int other) { leaders[find(one)] = find(other); }
};

std::vector<int> findMoved(const Dynamic& action) {
    std::string layer = action["layer"].toText();
    std::vector<int> moved;
    if (layer.starts_with("drag")) moved.push_back(THINGS);
    if (layer == "misc") // "B_71_1_0,B_71_1_1"
        for (const std::string& part : split(action["values"].toText(), ","))
            if (std::vector<std::string> fields = split(part, "_"); fields.size() > 1)
                moved.push_back(number(fields[1]));
    return moved;
}

std::string describe(const Dynamic& beacon) {
    std::string text = beacon["beacon_id"].toText();
    for (const Dynamic& part : beacon["parts"]["part"].items())
        for (const char* field : {"part_id", "activation", "type", "req_drag", "req_drag_rotation", "req_material"})
            text += "," + part[field].toText();
    for (const Dynamic& action : beacon["actions"]["action"].items())
        if (std::string layer = action["layer"].toText(); !SHOWN.contains(layer))
            text += ";" + layer + (layer == "misc" ? "" : action["tiles"].toText()) + action["values"].toText();
    return text + "\n";
}

} // namespace

std::vector<FloorMachine> FloorMachine::findAll(const Dynamic& plan) {
    const std::vector<Dynamic> beacons = plan["beacons"]["beacon"].items();
    Groups groups;
    for (const Dynamic& beacon : beacons) {
        int id = beacon["beacon_id"].toInt();
        groups.find(id);
        for (const Dynamic& part : beacon["parts"]["part"].items())
            if (BY_THINGS.contains(part["activation"].toText())) groups.join(id, THINGS);
        for (const Dynamic& action : beacon["actions"]["action"].items())
            for (int other : findMoved(action)) groups.join(id, other);
    }
    std::map<int, FloorMachine> found;
    FloorMachine& things = found[groups.find(THINGS)];
    things.hasThings = true;
    things.sign = plan["start"]["drags"].toJson() + "\n";
    for (const Dynamic& beacon : beacons) {
        int id = beacon["beacon_id"].toInt();
        FloorMachine& machine = found[groups.find(id)];
        machine.switches.insert(id);
        machine.sign += describe(beacon);
        if (machine.hasThings) // here it matters where they lie
            for (const Dynamic& place : plan["start"]["beacons"].items())
                if (place["def_id"].toInt() == id)
                    machine.sign += place["row"].toText() + "," + place["column"].toText() + ";";
        for (const Dynamic& action : beacon["actions"]["action"].items())
            if (std::string layer = action["layer"].toText(); layer == "id" || layer == "status")
                for (const std::string& cell : split(action["tiles"].toText(), ";"))
                    if (!cell.empty()) machine.ground.insert(cell);
    }
    std::vector<FloorMachine> all;
    for (auto& [leader, machine] : found) {
        machine.sign = md5Hex(machine.sign).substr(0, 8);
        all.push_back(machine);
    }
    return all;
}
