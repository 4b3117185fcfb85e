#pragma once

#include "engine/canvas/caret.h"
#include "engine/canvas/input_field.h"

namespace engine {

// Draws marks at the letters of the label: as a ground, the selection behind them; as ink, the caret and the
// line below composing text.
class InputField::Marks : public Graphic {
 public:
  Ref<InputField> field;
  bool caretSeen = false;

  void OnPopulateMesh(Geometry& geometry) override {
    if (!field || !field->focused_) return;
    role == Role::Ground ? AddSelection(geometry) : AddCaret(geometry);
  }

 private:
  void AddSelection(Geometry& geometry) {
    const bool composes = !field->composing_.empty();
    const std::size_t converted = field->shownCaret().at;
    AddSpan(geometry, composes ? converted : field->selectionBegin(),
            composes ? converted + field->convertedLength_ : field->selectionEnd(), field->selectionColour,
            1);
  }
  void AddCaret(Geometry& geometry) {
    const std::size_t begin = field->caret_.at;
    AddSpan(geometry, begin, begin + field->composing_.size(), field->caretColour, .06f);
    if (!caretSeen || field->convertedLength_ > 0) return;
    const TextLayout& layout = field->label->layout();
    const Caret caret = field->shownCaret();
    const TextLine& line = layout.lines[LineOf(layout, caret)];
    const float x = CaretX(layout, caret);
    Add(geometry, x - 1, x + 1, line.top - line.height, line.top, field->caretColour);
  }
  void AddSpan(Geometry& geometry, std::size_t from, std::size_t to, const Colour& colour, float part) {
    const TextLayout& layout = field->label->layout();
    for (std::size_t l = LineOf(layout, {from}); from < to && l < layout.lines.size(); ++l) {
      const TextLine& line = layout.lines[l];
      const std::size_t end = l + 1 < layout.lines.size() ? std::min(to, layout.lines[l + 1].first) : to;
      const float left = CaretX(layout, {from});
      float right = left;
      for (; from < end; ++from) right += layout.characters[from].advance;
      Add(geometry, left, right, line.top - line.height, line.top - line.height * (1 - part), colour);
    }
  }
  void Add(Geometry& geometry, float left, float right, float bottom, float top, const Colour& colour) {
    const Object& label = field->label->object();
    const Area area = field->label->rect().area();
    const glm::vec2 origin =
        object().InverseTransformPoint(label.TransformPoint({area.min.x, area.max.y, 0}));
    geometry.AddQuad({origin + glm::vec2(left, bottom), origin + glm::vec2(right, top)}, {},
                     PackColour(colour));
  }
};

}  // namespace engine
