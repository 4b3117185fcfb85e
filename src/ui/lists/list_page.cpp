#include "ui/lists/list_page.h"

#include <fmt/format.h>

#include <algorithm>

namespace App::UI {

using namespace engine;

int ListPage::listItemCount() const { return Grid().x * Grid().y; }

void ListPage::OnCreate() {
  const glm::ivec2 grid = Grid();
  const glm::vec2 first = m_Margin + m_CellSize / 2.f, last = RectOf(object()).size() - first;
  const glm::vec2 steps = glm::max(grid - 1, 1);
  for (int i = 0; i < listItemCount(); ++i) {
    const glm::vec2 at = glm::mix(first, last, glm::vec2(i % grid.x, i / grid.x) / steps);
    Instantiate(fmt::format("ListItem {:02}", i), &object(), [&](Object& cell) {
      RectOf(cell).Place({0, 1}, {at.x, -at.y}, m_CellSize);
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

}  // namespace App::UI
