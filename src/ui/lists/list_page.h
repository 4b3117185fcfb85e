#pragma once

#include "ui/lists/list_slot.h"

namespace ui {

// A page with as many equal cells as fit, evenly distributed. Each cell has two faces: one with content, and
// one for the empty cell.
class ListPage : public engine::Component {
 public:
  enum Face { Filled, Empty };
  using Cell = engine::Ref<ListSlot>;

  glm::vec2 m_Margin{0};    // distance between the edges of the page and the outer cells
  glm::vec2 m_CellSize{0};  // set by the template, like the two faces
  std::function<void(engine::Object&)> m_Active, m_Deactive;

  const std::vector<Cell>& cells() const { return cells_; }
  int listItemCount() const;
  // Removes a thing. The following ones move up by one cell, so that the last cell becomes empty.
  void DeleteItem(std::size_t index, std::function<void()> onFinish = nullptr);

  void OnCreate() override;

 private:
  glm::ivec2 Grid() const { return engine::RectOf(object()).size() / m_CellSize; }
  glm::vec2 PlaceOf(int index) const;  // middle of a cell, relative to the upper left corner
  std::vector<Cell> cells_;            // row by row
};

}  // namespace ui
