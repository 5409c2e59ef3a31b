#pragma once

/// What the components of an object are told, with the component or transform that it is about.
enum class UiObjectMessages { ComponentEnabledChanged, ChildAdded, ChildRemoved, ComponentAdded, ComponentRemoved };
