#pragma once

#include "engine/render/sprite.h"

namespace ui::theme {

// White sprites, which get their colour from the image, drawn by code at twice the resolution of the canvas.
// Rounded, RoundedLine and Shadow are sliced.
std::shared_ptr<engine::Sprite> Rounded(float radius);
std::shared_ptr<engine::Sprite> RoundedLine(float radius, float width = 2);  // draws only the edge
// The soft shadow of a Rounded sprite, which extends by `reach` beyond it on every side.
std::shared_ptr<engine::Sprite> Shadow(float radius, float reach);

// Icons that are drawn with lines of one width, and can have any colour.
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
  Pen,  // for things that can be changed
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
