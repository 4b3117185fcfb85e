#include "screens/field/mark_guide.h"

#include <algorithm>
#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/canvas/image.h"
#include "engine/render/camera.h"
#include "engine/scene/maths.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/home_state.h"
#include "ui/theme/parts.h"

namespace App::Sequence {

using namespace engine;
using Work::GameWork;
namespace Theme = UI::Theme;

namespace {

constexpr float kArrowSize = 52, kMargin = 40;

// From the middle of the screen to a point of the world.
glm::vec2 WayTo(const glm::vec3& world, const glm::vec2& screen) {
  constexpr float kFar = 1000;
  const glm::vec3 at = Camera::Main()->WorldToViewport(world);
  const glm::vec2 way = (glm::vec2(at) - .5f) * screen;
  return at.z > 0 ? way : way * -kFar;  // what lies behind is seen upside down,
                                        // and is never near
}

}  // namespace

void MarkGuide::ToggleMarks() {
  bool& shown = GameWork::instance()->home().DispMinimumCityBlock;
  shown = !shown;
}

void MarkGuide::OnUpdate() {
  const auto* player = GameWork::instance()->playerWork();
  m_ButtonMarks->object().SetActive(player != nullptr && player->convenientFunctionEnabled());

  const glm::vec2 screen = RectOf(object()).size();
  auto* marks = Field::Maps::MinimumMarkObjectManager::instance();
  const auto way =
      marks != nullptr && Camera::Main() != nullptr
          ? marks->GetGuide([&](const glm::vec3& world) { return WayTo(world, screen); }, screen / 2.f)
          : std::nullopt;
  m_Arrow->object().SetActive(way.has_value());
  if (!way) return;
  const glm::vec2 edge = screen / 2.f - kMargin, steps = edge / glm::max(glm::abs(*way), glm::vec2(.001f));
  m_Arrow->SetAnchoredPosition(*way * std::min(steps.x, steps.y));
  m_Arrow->object().SetLocalRotation(FromEuler({0, 0, glm::degrees(std::atan2(way->y, way->x))}));
}

void AddMarkGuide(Object& room) {
  Object& holder = Object::Create("MarkGuide", &room);
  RectOf(holder).Fill();
  MarkGuide& guide = holder.Add<MarkGuide>();

  Image& arrow = Theme::AddArea(holder, "Arrow", glm::vec2(kArrowSize), Theme::kPrimary, kArrowSize / 2);
  arrow.SetTakesHits(false);
  Theme::AddIcon(arrow.object(), Theme::Icon::Next, Theme::kPaper, 32);
  guide.m_Arrow = arrow.rect();

  Button& marks = Theme::AddIconButton(holder, "ButtonMarks", Theme::Icon::Brush);
  RectOf(marks.object()).Place({0, 0}, {56, 60}, glm::vec2(60));
  marks.onClick.AddFixed([&guide] { guide.ToggleMarks(); });
  guide.m_ButtonMarks = marks;
}

}  // namespace App::Sequence
