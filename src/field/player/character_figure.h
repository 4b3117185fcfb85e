#pragma once

#include "engine/scene/animator.h"

namespace field {

inline constexpr float kFigureHeight = 7;  // larger than life, as all that stands on the map

// Builds a walker in the costume of a skin's model below the object: it stands there and looks along its
// forward direction. The animator's "Speed" goes from standing (0) to walking (1), and "Run" on to running;
// it has done so much of a "Round" of two steps, each as long as "Step". "FieldAppeal_1" makes it wave,
// "ViewAppeal_0" to "ViewAppeal_2" wave, jump for joy and stretch, and "Close" blink. While its state is
// kFigureMoves, the head on "Body/neck/head" is free to look around.
engine::Animator& BuildCharacterFigure(engine::Object& object, int skinModelId);
inline constexpr char kFigureMoves[] = "Base Layer.Move";

}  // namespace field
