/*
 * Registers the material seller by name as a kind of `Npc`.
 */
#include "game/world/hero/MaterialSellerNpc.h"
#include "base/Register.h"

static const Register<MaterialSellerNpc, Npc> registered("MaterialSellerNpc");
