/*
 * Turns each call to the analytics into one line of text for `Told`, or throws while a script has
 * it broken.
 */
#include "desk/phone/DeskAnalytics.h"
#include "desk/driver/Driver.h"
#include "desk/phone/Told.h"
#include <stdexcept>

static void tell(const std::string& line) {
    // Thrown before anything is added, so a broken call leaves no line behind.
    if (DeskAnalytics::isBroken) throw std::runtime_error("The analytics library is broken");
    Told::add("analytics " + line);
}

void DeskAnalytics::setUserId(const std::string& userId) { tell("user " + userId); }

void DeskAnalytics::logEvent(const std::string& name, const Dynamic& parameters) {
    std::string line = name;
    for (const std::string& key : parameters.keys()) line += " " + key + "=" + parameters[key].toText();
    tell(line);
}

static const bool worded = (Driver::addWord("analytics",
                                            [](Driver&, const Driver::Words& words) {
                                                // Any other word, or none, mends it again.
                                                DeskAnalytics::isBroken = words.size() > 1 && words[1] == "breaks";
                                            }),
                            true);
