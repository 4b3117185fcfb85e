#pragma once

#include "ui/lists/list_slot.h"

namespace ui {

// A page of equal cells, as many as fit, evenly spread from edge to edge. A cell has two faces: one for what
// it holds, and one for while it is empty.
class ListPage : public engine::Component {
 public:
  enum Face { Filled, Empty };
  using Cell = engine::Ref<ListSlot>;

  glm::vec2 m_Margin{0};    // from the page's edges to the outermost cells
  glm::vec2 m_CellSize{0};  // set by the template, like the two faces
  std::function<void(engine::Object&)> m_Active, m_Deactive;

  const std::vector<Cell>& cells() const { return cells_; }
  int listItemCount() const;
  // Takes a thing off the page. Those behind it move up, and its cell comes last, empty.
  void DeleteItem(std::size_t index, std::function<void()> onFinish = nullptr);

  void OnCreate() override;

 private:
  glm::ivec2 Grid() const { return engine::RectOf(object()).size() / m_CellSize; }
  glm::vec2 PlaceOf(int index) const;  // of a cell's middle, from the upper left corner
  std::vector<Cell> cells_;            // row by row
};

}  // namespace ui
