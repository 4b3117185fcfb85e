#include "ui/lists/list_page.h"

#include <fmt/format.h>

#include <algorithm>

#include "ui/tweens/spring_position.h"

namespace ui {

using namespace engine;

int ListPage::listItemCount() const { return Grid().x * Grid().y; }

glm::vec2 ListPage::PlaceOf(int index) const {
  const glm::ivec2 grid = Grid();
  const glm::vec2 first = m_Margin + m_CellSize / 2.f, last = RectOf(object()).size() - first;
  const glm::vec2 at =
      glm::mix(first, last, glm::vec2(index % grid.x, index / grid.x) / glm::vec2(glm::max(grid - 1, 1)));
  return {at.x, -at.y};
}

void ListPage::DeleteItem(std::size_t index, std::function<void()> onFinish) {
  cells_.at(index)->ChangeActiveSlot(Empty);
  std::rotate(cells_.begin() + index, cells_.begin() + index + 1, cells_.end());
  const std::size_t last = cells_.size() - 1;
  RectOf(cells_[last]->object()).SetAnchoredPosition(PlaceOf(last));
  for (std::size_t i = index; i <= last; ++i) {
    const auto arrived = [onFinish = i == index ? onFinish : nullptr] {
      if (onFinish) onFinish();
    };
    SpringPosition::Begin(cells_[i]->object(), glm::vec3(PlaceOf(i), 0), {.onFinish = arrived});
  }
}

void ListPage::OnCreate() {
  for (int i = 0; i < listItemCount(); ++i) {
    cells_.emplace_back(Instantiate(fmt::format("ListItem {:02}", i), &object(), [&](Object& cell) {
                          RectOf(cell).Place({0, 1}, PlaceOf(i), m_CellSize);
                          cell.Add<ListSlot>().m_SlotPrefabs = {m_Active, m_Deactive};
                        }).Get<ListSlot>());
  }
}

}  // namespace ui
