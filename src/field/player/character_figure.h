#pragma once

#include "engine/scene/animator.h"

namespace field {

inline constexpr float kFigureHeight = 7;  // larger than life, like everything on the map

// Builds a character below the object, in the costume of a skin's model. It stands at the object's place, and
// looks along its forward direction. Values of the returned animator: "Speed" goes from standing (0) to
// walking (1), and "Run" from there to running. "Round" is the position in a cycle of two steps, each as long
// as "Step". Triggers: "FieldAppeal_1" makes the figure wave, and "ViewAppeal_0" to "ViewAppeal_2" make it
// wave, jump for joy and stretch. "Close", which makes it blink, is a trigger of the eyes' own animator. In
// the state kFigureMoves, the head on "Body/neck/head" is free to look around.
engine::Animator& BuildCharacterFigure(engine::Object& object, int skinModelId);
inline constexpr char kFigureMoves[] = "Base Layer.Move";

// Adds a boat in which the figure stands, for places on the water.
engine::Object& AddBoat(engine::Object& figure);

}  // namespace field
