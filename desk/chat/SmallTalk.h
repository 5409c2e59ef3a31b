#pragma once
#include <string>
#include <vector>

/// What members of the desk's teams say in a player's language. Who speaks another one than those is talked to in English.
struct SmallTalk {
    using Lines = std::vector<std::string>;
    Lines earlier; // before the player came, in this order
    Lines remarks;
    Lines hellos; // how a greeting begins, in small letters
    Lines greetings, answers, replies; // to a greeting, to a question, to anything else
    std::string question; // after a greeting

    static const SmallTalk& in(const std::string& language);
};
