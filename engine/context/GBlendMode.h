/*
 * The ways in which drawn colours mix with those below.
 */
#pragma once

enum class GBlendMode { NORMAL, ADD, MULTIPLY, SCREEN, NONE };
