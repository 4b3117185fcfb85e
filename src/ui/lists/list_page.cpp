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
  m_Cells.at(index).Show(false);
  std::rotate(m_Cells.begin() + index, m_Cells.begin() + index + 1, m_Cells.end());
  const std::size_t last = m_Cells.size() - 1;
  RectOf(m_Cells[last].object()).SetAnchoredPosition(PlaceOf(last));
  for (std::size_t i = index; i <= last; ++i) {
    const auto arrived = [onFinish = i == index ? onFinish : nullptr] {
      if (onFinish) onFinish();
    };
    SpringPosition::Begin(m_Cells[i].object(), glm::vec3(PlaceOf(i), 0), {.onFinish = arrived});
  }
}

void ListPage::OnCreate() {
  for (int i = 0; i < listItemCount(); ++i) {
    Instantiate(fmt::format("ListItem {:02}", i), &object(), [&](Object& cell) {
      RectOf(cell).Place({0, 1}, PlaceOf(i), m_CellSize);
      const auto face = [&](const char* name, const std::function<void(Object&)>& build) {
        Object& face = Object::Create(name, &cell);
        RectOf(face).Fill();
        build(face);
        return Ref<Object>(face);
      };
      const Ref<Object> deactive = face("Deactive", m_Deactive);
      m_Cells.push_back({face("Active", m_Active), deactive});
    });
    m_Cells.back().Show(false);
  }
}

}  // namespace ui
