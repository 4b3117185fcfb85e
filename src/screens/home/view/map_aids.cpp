#include "screens/home/view/map_aids.h"

#include <algorithm>
#include <cmath>
#include <glm/trigonometric.hpp>
#include <limits>

#include "engine/render/camera.h"
#include "engine/scene/maths.h"
#include "field/camera/camera_controller.h"
#include "field/entities/things/minimum_mark_object_manager.h"
#include "field/world/map.h"
#include "screens/home/view/view_parts.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/text/text_tag.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

void StandOut(Button& button, bool isOn, bool isUsable) {
  const bool standsOut = isOn && isUsable;
  button.SetInteractable(isUsable);
  button.target->SetColour(standsOut ? theme::kPrimary : theme::kPaper);
  button.object().Find("Icon")->Get<Image>()->SetColour(standsOut ? theme::kOnColour : theme::kInk);
}

}  // namespace

void MapAids::SetFreeCamera(bool isFree, bool isUsable) { StandOut(*m_ResetCamera, isFree, isUsable); }

void MapAids::SetGyro(bool isOn, bool isUsable) { StandOut(*m_ButtonGyro, isOn, isUsable); }

void MapAids::SetCompassAngle(float degrees) { m_CompassArrow->SetLocalRotation(FromEuler({0, 0, degrees})); }

void MapAids::SetZoomLevel(bool canGoCloser, bool canGoFarther, int level) {
  m_ButtonPlus->SetInteractable(canGoCloser);
  m_ButtonMinus->SetInteractable(canGoFarther);
  const int before = std::exchange(zoomLevel_, level);
  if (before < 0 || before == level) return;
  Tell(ui::TextTag::ReplaceValue(ui::ClientText("SYSTEM_ZOOM_LEVEL"), std::to_string(level)));
}

void MapAids::TellGyro(bool isOn) { Tell(ui::ClientText(isOn ? "HOME_MAP_TURNS" : "HOME_MAP_STAYS")); }

// Shows a text above the buttons. Its paper is as wide as the text, and extends to the left.
void MapAids::Tell(const std::string& text) {
  constexpr float kPadding = 14;
  ui::ShowMarkedUp(*m_ZoomLevelText, text);
  Rect& paper = RectOf(m_ZoomLevelTweenAlpha->object());
  const glm::vec2 size(m_ZoomLevelText->preferredWidth() + 2 * kPadding, paper.size().y);
  paper.SetSizeDelta(size);
  paper.SetAnchoredPosition({-std::max(kColumn, kEdge + size.x / 2), paper.anchoredPosition().y});
  m_ZoomLevelTweenAlpha->object().SetActive(true);
  m_ZoomLevelTweenAlpha->Begin();
}

void MapAids::HideZoomLevel() { m_ZoomLevelTweenAlpha->object().SetActive(false); }

namespace {

// Returns the direction from the middle of the screen to a point in the world.
glm::vec2 WayTo(const glm::vec3& world, const glm::vec2& screen) {
  constexpr float kFar = 1000;
  const glm::vec3 at = Camera::Main()->WorldToViewport(world);
  const glm::vec2 way = (glm::vec2(at) - .5f) * screen;
  return at.z > 0 ? way : way * -kFar;  // points behind the camera are projected upside down
}

// Adds the text for the zoom level above the buttons.
void AddZoomLevel(MapAids& aids, Object& room, float height) {
  constexpr glm::vec2 kSize(84, 32);
  Image& paper = theme::AddArea(room, "ZoomLevel", kSize, theme::kGlass, kSize.y / 2);
  paper.rect().Place({1, 0}, {-kColumn, kBottom + height + kSize.y / 2}, kSize);
  paper.SetTakesHits(false);
  aids.m_ZoomLevelText = theme::AddText(paper.object(), "Text", "", 17);
  aids.m_ZoomLevelText->rect().Fill();
  auto& fade = ui::AddFade(paper.object());  // visible for a moment, then fades out
  fade.m_Start = 1;
  fade.m_End = 0;
  fade.m_DelayTime = 1.5f;
  fade.m_AnimationTime = .5f;
  fade.onFinish.Add(aids, [&paper] { paper.object().SetActive(false); });  // lets the map show names there
  aids.m_ZoomLevelTweenAlpha = fade;
  paper.object().SetActive(false);
}

void AddTarget(MapAids& aids, Object& room) {
  Object& target = Object::Create("MapTarget", &room);
  RectOf(target).SetSizeDelta(glm::vec2(48));
  for (const glm::vec2 size : {glm::vec2(48, 3), glm::vec2(3, 48)}) {
    theme::AddArea(target, "Line", size, theme::kAccent, 1).SetTakesHits(false);
  }
  target.SetActive(false);
  aids.m_TargetBase = target;
}

// Adds the needle of the compass, whose red end points to the north.
Object& AddNeedle(Object& compass) {
  constexpr float kSize = 48;
  Image& north = *compass.Find("Icon")->Get<Image>();
  north.SetColour(theme::kDanger);
  north.rect().SetSizeDelta(glm::vec2(kSize));
  Image& south = theme::AddIcon(north.object(), theme::Icon::Needle, theme::kInkSoft, kSize);
  south.object().SetLocalRotation(FromEuler({0, 0, 180}));
  return north.object();
}

}  // namespace

MapAids& AddMapAids(Object& room, Object& group) {
  constexpr float kButton = 60, kStep = 72;
  auto& aids = group.Add<MapAids>();
  float height = 0;
  const auto add = [&](const char* name, theme::Icon icon) -> Button& {
    Button& button = theme::AddIconButton(group, name, icon, kButton);
    RectOf(button.object()).Place({.5f, 0}, {0, height + kButton / 2}, glm::vec2(kButton));
    height += kStep;
    return button;
  };
  aids.m_ResetCamera = add("ButtonCameraReset", theme::Icon::Here);
  aids.m_ButtonMinus = add("ButtonZoomOut", theme::Icon::Minus);
  aids.m_ButtonPlus = add("ButtonZoomIn", theme::Icon::Plus);
  Button& compass = add("ButtonCompass", theme::Icon::Needle);
  aids.m_ButtonCompass = compass;
  aids.m_CompassArrow = AddNeedle(compass.object());
  aids.m_ButtonGyro = add("ButtonGyro", theme::Icon::Compass);
  RectOf(group).SetSizeDelta({kButton, height});
  AddZoomLevel(aids, room, height);
  AddTarget(aids, room);
  return aids;
}

glm::vec2 EdgeOnTheWay(const glm::vec2& way, const Area& room) {
  const auto steps = [](float way, float min, float max) {
    return way > 0 ? max / way : way < 0 ? min / way : std::numeric_limits<float>::infinity();
  };
  const float first = std::min(steps(way.x, room.min.x, room.max.x), steps(way.y, room.min.y, room.max.y));
  return std::isfinite(first) ? way * first : glm::vec2(0, room.max.y);
}

Area GuideRoom(glm::vec2 screen) { return RoomBetween({132, 362, 132, 434}, screen); }

void PaintGuide::OnCreate() {
  m_Button->onClick.AddFixed([this] {
    const auto* mark = map_.marks ? map_.marks->guided() : nullptr;
    if (mark != nullptr) map_.rig->target().GlideTo(mark->position());
  });
}

void PaintGuide::OnUpdate() {
  const glm::vec2 screen = RectOf(object()).size();
  auto* marks = map_.marks.get();
  const auto way =
      marks != nullptr && Camera::Main() != nullptr
          ? marks->GetGuide([&](const glm::vec3& world) { return WayTo(world, screen); }, screen / 2.f)
          : std::nullopt;
  Object& button = m_Button->object();
  button.SetActive(way.has_value());
  if (!way) return;
  constexpr float kBeside = 70;  // least horizontal distance, so that the flag doesn't cover the player
  const glm::vec2 at = EdgeOnTheWay(*way, GuideRoom(screen));
  RectOf(button).SetAnchoredPosition({std::copysign(std::max(std::abs(at.x), kBeside), at.x), at.y});
  m_Tip->SetLocalRotation(FromEuler({0, 0, glm::degrees(std::atan2(way->y, way->x))}));
}

// Adds the guide: a round button with a tip, which is the corner of a square behind it.
void AddPaintGuide(Object& room, const field::Map& map) {
  constexpr float kButton = 52, kCorner = kButton * .6f;
  Object& holder = Object::Create("PaintGuide", &room);
  RectOf(holder).Fill();
  Button& button = theme::AddIconButton(holder, "Guide", theme::Icon::Flag, kButton);
  button.object().SetActive(false);             // hidden until there is a direction to show
  button.target->SetColour(theme::kAccentInk);  // same colour as the marks on the unpainted blocks
  button.object().Find("Icon")->Get<Image>()->SetColour(theme::kOnColour);
  Object& tip = Object::Create("Tip", &button.object());
  RectOf(tip);
  tip.SetSiblingIndex(1);  // in front of the button's shadow
  Image& corner = theme::AddArea(tip, "Corner", glm::vec2(kCorner), theme::kAccentInk, 3);
  corner.rect().SetAnchoredPosition({kGuideSize / 2 - kCorner * .7071f, 0});
  corner.object().SetLocalRotation(FromEuler({0, 0, 45}));
  corner.SetTakesHits(false);
  auto& guide = holder.Add<PaintGuide>(map);
  guide.m_Button = button;
  button.object().Add<ui::ButtonClickSound>();
  guide.m_Tip = tip;
}

}  // namespace screens
