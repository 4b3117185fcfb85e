#include "field/effects/popup_label_manager.h"

#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "engine/scene/catalogue.h"
#include "field/camera/field_camera.h"
#include "field/camera/place_of_map.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "ui/theme/look.h"
#include "ui/tweens/tweener.h"

namespace field {

using engine::Curve;
using engine::Object;
using ui::NumbersMesh;
namespace theme = ui::theme;

namespace {

constexpr float kPixel = 1 / 1920.f;  // a pixel on a screen of 1920 rows, as a share of its height
constexpr float kRise = 130, kSeconds = 1.3f, kPopSeconds = .3f, kFadeSeconds = .3f;

const theme::Numerals& NumeralsOf(PopupLabelManager::Kind kind) {
  using Kind = PopupLabelManager::Kind;
  static const theme::Numerals points = theme::DrawNumerals(theme::kPrimary, theme::Icon::Walk),
                               stones = theme::DrawNumerals(theme::kStone, theme::Icon::Stone);
  return kind == Kind::WalkingPoints ? points : stones;
}

void Build(Object& object, PopupLabelManager::Kind kind) {
  object.SetLayer(kOverlayLayer);
  BuildPopupLabel(object, NumeralsOf(kind)).order = static_cast<int>(kind);  // draws equal kinds together
}

}  // namespace

NumbersMesh& BuildPopupLabel(Object& object, const theme::Numerals& numerals) {
  auto& number = object.Add<NumbersMesh>();
  number.m_NumberSprites = numerals;
  number.m_Space = -theme::kNumeralRim;
  number.m_KeepsSize = true;
  number.m_Scale = kPixel;
  number.m_TweenTransition = object.Add<ui::TweenGroup>();

  auto& rise = object.Add<ui::TweenTransition>();
  rise.m_Absolute = true;
  rise.m_End = {0, kRise, 0};
  rise.m_AnimationTime = kSeconds;
  rise.m_AnimationCurve = Curve({{0, 0, 0, 2.5f}, {1, 1, 0, 0}});
  auto& pop = object.Add<ui::TweenScale>();
  pop.m_AnimationTime = kPopSeconds;
  pop.m_AnimationCurve = Curve({{0, 0, 0, 4}, {.7f, 1.15f, 0, 0}, {1, 1, 0, 0}});
  auto& fade = object.Add<ui::TweenMaterialColor>();
  fade.m_Material = number.material();
  fade.m_End.a = 0;
  fade.m_DelayTime = kSeconds - kFadeSeconds;
  fade.m_AnimationTime = kFadeSeconds;
  return number;
}

void PopupLabelManager::OnCreate() {
  object().Add<StaysOnMap>(map_);
  map_.centre->AddListenerOfReset(*this, [this](const glm::vec3& worldShift) {
    for (NumbersMesh* label : object().GetAllInChildren<NumbersMesh>()) label->Shift(worldShift);
  });
}

bool PopupLabelManager::Add(Kind kind, int value, const glm::vec3& position) {
  const auto* camera = engine::Camera::Main();
  const glm::vec3 shown = PlaceOfMap(map_) * glm::vec4(position, 1);
  if (camera == nullptr || !camera->Sees({shown, shown})) return false;
  const Label label = Activate(kind);
  label->Setup(value, position, [this, kind, label] {
    label->object().SetActive(false);
    idle_[static_cast<int>(kind)].push_back(label);
  });
  return true;
}

PopupLabelManager::Label PopupLabelManager::Activate(Kind kind) {
  auto& idle = idle_[static_cast<int>(kind)];
  if (idle.empty())
    return engine::Instantiate("PopupLabel", &object(), [kind](Object& o) { Build(o, kind); })
        .Get<NumbersMesh>();
  const Label label = idle.back();
  idle.pop_back();
  label->object().SetActive(true);
  return label;
}

}  // namespace field
