#include "screens/home/view/control_places.h"

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/render/screen.h"
#include "field/labels/taken_places.h"
#include "field/world/map.h"
#include "ui/productions/production.h"
#include "ui/roots/ui_root.h"

namespace screens {

using field::TakenPlaces;

void ControlPlaces::OnLateUpdate() {
  constexpr int kFramesApart = 8;  // frames between two updates
  constexpr float kLargest = .4f;  // share of the screen's area; larger images aren't controls
  if (engine::Engine::Current().clock().frame % kFramesApart != 0) return;
  const glm::vec2 screen = engine::Screen::size();
  std::vector<field::LabelBox> places;
  const auto add = [&](const engine::Graphic& graphic) {
    const auto corners = graphic.rect().corners();
    const glm::vec2 from = corners[0], to = corners[2], size = to - from;
    if (size.x * size.y < kLargest * screen.x * screen.y) places.push_back({(from + to) / 2.f, size});
  };
  for (const engine::Image* paper : object().GetAllInChildren<engine::Image>()) add(*paper);
  if (const engine::Object* above = ui::UIRoot::FindRoot("Root Foreground")) {
    for (const ui::Production* celebration : above->GetAllInChildren<ui::Production>()) {
      add(*celebration->m_ImageIcon->object().parent()->Get<engine::Image>());
      add(*celebration->m_TitleText);
      add(*celebration->m_NameText);
    }
  }
  if (map_.takenPlaces) map_.takenPlaces->Set(TakenPlaces::Controls, std::move(places));
}

}  // namespace screens
