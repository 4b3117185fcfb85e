#include "ui/lists/column.h"

#include "engine/canvas/scroll_view.h"

namespace App::UI {

using namespace engine;

Object& AddColumn(Object& parent, float width, float spacing) {
  Object& view = Object::Create("Column", &parent);
  RectOf(view).Fill();
  view.Add<GraphicCast>();  // takes the drags
  view.Add<Mask>();
  auto& scroll = view.Add<ScrollView>();
  scroll.scrolls[0] = false;
  scroll.wheelSensitivity = 60;
  scroll.wheelSoftness = 1;
  Object& column = Object::Create("Content", &view);
  RectOf(column).SetPivot({.5f, 1});
  RectOf(column).Place({.5f, 1}, {}, {width, 0});
  column.Add<VerticalGroup>().Set({.padding = {.bottom = spacing, .top = spacing},
                                   .spacing = spacing,
                                   .alignment = TextAnchor::UpperCenter,
                                   .controls = {true, true}});
  column.Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained, ContentFitter::Fit::Preferred);
  scroll.content = RectOf(column);
  return column;
}

Object& AddPart(Object& column, const char* name, float height) {
  Object& part = Object::Create(name, &column);
  RectOf(part).SetSizeDelta({RectOf(column).size().x, height});
  auto& size = part.Add<LayoutElement>();
  size.SetPreferred(1, height);
  size.SetFlexible(0, 1);
  return part;
}

}  // namespace App::UI
