#include "game/screens/templates/ScaledBehaviour.h"
#include "base/Register.h"
#include "engine/gui/GUIElement.h"
#include "engine/gui/GUILayout.h"

static const Register<ScaledBehaviour, UIBehaviour> registered("ScaledBehaviour");

void ScaledBehaviour::Awake() { GetGUIElement()->setLayout(make<GUIScaledLayout>()); }
