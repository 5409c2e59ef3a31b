/*
 * Hands out the installed object, or one shared default object while the pointer is null, so
 * callers need no null check.
 */
#include "client/IGameFacts.h"

IGameFacts* IGameFacts::instance = nullptr;

IGameFacts& IGameFacts::get() {
    static IGameFacts none;
    return instance ? *instance : none;
}
