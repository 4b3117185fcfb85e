#pragma once

#include "engine/render/sprite.h"

namespace ui::theme {

// White sprites for the colour of their image, drawn by code at twice the size of the canvas. The first three
// are shown sliced.
std::shared_ptr<engine::Sprite> Rounded(float radius);
std::shared_ptr<engine::Sprite> RoundedLine(float radius, float width = 2);  // only the edge
// The soft shadow of a Rounded one, which reaches so far beyond it on every side.
std::shared_ptr<engine::Sprite> Shadow(float radius, float reach);

// Line drawings of one width, for any colour.
enum class Icon {
  Close,
  Check,
  Back,
  Next,
  Menu,
  Plus,
  Minus,
  Settings,
  Place,
  Here,
  Walk,
  Stone,
  Star,
  Gift,
  Mail,
  Info,
  Help,
  Lock,
  Person,
  Compass,
  Brush,
  Shop,
  Search,
  Pen,  // what can be changed
  Note,
  Copy,
  Bin,
  Again,
  Heart,
  Clock,
  Stamp,
  Bag,
  Top,
  Flag,
  Widen,
  Phone,
  Needle,
};
std::shared_ptr<engine::Sprite> Picture(Icon icon);

}  // namespace ui::theme
