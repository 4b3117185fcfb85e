#include "ui/theme/parts.h"

#include "engine/canvas/canvas_group.h"
#include "ui/theme/building.h"
#include "ui/theme/canvas_raycast_shape.h"

namespace ui::theme {

using namespace engine;

namespace {

template <class T>
T& AddChild(Object& parent, std::string name, glm::vec2 size) {
  Object& object = Object::Create(std::move(name), &parent);
  RectOf(object).SetSizeDelta(size);
  return object.Add<T>();
}

}  // namespace

Image& AddShape(Object& parent, std::string name, glm::vec2 size, std::shared_ptr<Sprite> sprite,
                const Colour& colour) {
  Image& image = AddChild<Image>(parent, std::move(name), size);
  image.SetSprite(std::move(sprite));
  image.SetType(Image::Type::Sliced);
  image.SetColour(colour);
  image.role = Graphic::Role::Ink;
  return image;
}

void Embolden(Text& label) {
  TextSettings style = label.style();
  style.bold = true;
  label.SetStyle(style);
}

void AddShadow(Object& parent, float radius, float strength, float fall) {
  const float reach = 4 * fall;
  Image& shadow = AddShape(parent, "Shadow", {0, 0}, Shadow(radius, reach), Rgb(0x1D2A33, strength));
  shadow.rect().Fill(-reach, -reach - fall, -reach, -reach + fall);
  shadow.role = Graphic::Role::Shadow;
  shadow.SetFillsCentre(false);  // the centre is hidden behind the parent
  shadow.SetTakesHits(false);
}

Image& AddShade(Object& parent) {
  Image& image = AddChild<Image>(parent, "Shade", {0, 0});
  image.rect().Fill();
  image.SetColour(kShade);
  return image;
}

Rect& AddPanel(Object& parent, std::string name, glm::vec2 size) {
  Object& panel = Object::Create(std::move(name), &parent);
  RectOf(panel).SetSizeDelta(size);
  AddShadow(panel, kRadius, .35f, 6);
  AddArea(panel, "Paper", {}, kPaper, kRadius).rect().Fill();
  return RectOf(panel);
}

Image& AddArea(Object& parent, std::string name, glm::vec2 size, const Colour& colour, float radius) {
  Image& area = AddShape(parent, std::move(name), size, Rounded(radius), colour);
  area.role = Graphic::Role::Ground;
  return area;
}

Text& AddText(Object& parent, std::string name, std::string text, float size, const Colour& colour,
              TextAnchor anchor) {
  Text& label = AddChild<Text>(parent, std::move(name), {kPanelWidth - 2 * kMargin, size * 1.5f});
  label.SetText(std::move(text));
  label.SetStyle({.size = size, .lineSpacing = 1.15f, .anchor = anchor});
  label.SetLeastFontSize(kLeastSize);
  label.SetColour(colour);
  label.SetTakesHits(false);
  return label;
}

Text& AddTitle(Object& parent, std::string name, std::string text) {
  Text& label = AddText(parent, std::move(name), std::move(text), kTitleSize);
  Embolden(label);
  return label;
}

Image& AddIcon(Object& parent, Icon icon, const Colour& colour, float size) {
  Image& image = AddChild<Image>(parent, "Icon", glm::vec2(size));
  image.SetSprite(Picture(icon));
  image.SetColour(colour);
  image.SetTakesHits(false);
  image.role = Graphic::Role::Ink;
  return image;
}

LabelledButton AddButton(Object& parent, std::string name, std::string text, ButtonStyle style) {
  const bool filled = style != ButtonStyle::Secondary;
  const Colour colour = style == ButtonStyle::Danger ? kDanger : kPrimary;
  const float radius = kButtonHeight / 2;
  Image& shape = AddArea(parent, std::move(name), {200, kButtonHeight}, filled ? colour : kPaper, radius);
  if (!filled) {
    Image& line = AddShape(shape.object(), "Line", {0, 0}, RoundedLine(radius), kPrimary);
    line.rect().Fill();
    line.SetTakesHits(false);
  }
  Text& label = AddText(shape.object(), "Text", std::move(text), kTextSize, filled ? kOnColour : kPrimary);
  // The label has no room for a second line, so that a long text shrinks instead of being wrapped.
  label.rect().SetAnchors({0, .5f}, {1, .5f});
  label.rect().SetSizeDelta({-2 * kGap, kTextSize * 1.5f});
  Embolden(label);
  Button& button = AddControl<Button>(shape.object());
  if (filled) {
    Selectable::Colours colours = button.colours();
    colours.disabled = Rgb(0x999999);  // white words can't be read on ground that is only pale
    button.SetColours(colours);
  }
  return {button, label, shape.rect()};
}

Button& AddIconButton(Object& parent, std::string name, Icon icon, float size) {
  Object& object = Object::Create(std::move(name), &parent);
  RectOf(object).SetSizeDelta(glm::vec2(size));
  AddShadow(object, size / 2, .25f, 3);
  Image& shape = AddArea(object, "Shape", {}, kPaper, size / 2);
  shape.rect().Fill();
  shape.object().Add<CanvasRaycastShape>();
  Button& button = AddButtonWith(object, {&AddIcon(object, icon, kInk, size * .6f)});
  button.target = shape;
  return button;
}

Slider& AddProgressBar(Object& parent, std::string name, float width, const Colour& colour) {
  constexpr float kHeight = 16;
  Image& track = AddArea(parent, std::move(name), {width, kHeight}, kLine, kHeight / 2);
  // At 0, the fill is as wide as the track is high: a narrower one couldn't have round ends.
  Object& room = Object::Create("Room", &track.object());
  RectOf(room).Fill(kHeight, 0, 0, 0);
  Image& fill = AddShape(room, "Fill", {0, 0}, Rounded(kHeight / 2), colour);
  fill.rect().Fill(-kHeight, 0, 0, 0);
  Slider& slider = track.object().Add<Slider>();
  slider.fill = fill.rect();
  slider.tints = false;
  slider.SetInteractable(false);
  return slider;
}

Toggle& AddToggle(Object& parent, std::string name) {
  constexpr float kSize = 44;
  Image& box = AddArea(parent, std::move(name), glm::vec2(kSize), kOnColour, 10);
  Image& line = AddShape(box.object(), "Line", {0, 0}, RoundedLine(10), kInkSoft);
  line.rect().Fill();
  line.SetTakesHits(false);
  Toggle& toggle = AddControl<Toggle>(box.object());
  toggle.mark = AddIcon(box.object(), Icon::Check, kPrimary, kSize * .9f);
  return toggle;
}

Object& AddSwitchFace(Object& parent, bool on) {
  constexpr float kHeight = 40, kRim = 4;
  Image& track =
      AddArea(parent, on ? "On" : "Off", {72, kHeight}, on ? kPrimary : Rgb(0xB9B4A6), kHeight / 2);
  Image& knob = AddShape(track.object(), "Knob", {0, 0}, Rounded(kHeight / 2 - kRim), kOnColour);
  knob.rect().Place({on, .5f}, {(on ? -.5f : .5f) * kHeight, 0}, glm::vec2(kHeight - 2 * kRim));
  return track.object();
}

}  // namespace ui::theme
