#include "field/entities/things/thing_names.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <glm/vector_relational.hpp>

#include "engine/canvas/canvas.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "field/camera/camera_controller.h"
#include "field/camera/field_camera.h"
#include "field/camera/place_of_map.h"
#include "field/entities/things/thing_icons.h"
#include "field/entities/things/thing_view.h"
#include "field/labels/taken_places.h"
#include "field/world/map.h"
#include "ui/theme/night.h"
#include "ui/theme/parts.h"

namespace field {

namespace theme = ui::theme;

namespace {

constexpr float kHeight = 30, kNextLine = 20, kPadding = 12, kTextSize = 17, kLogoSize = 36;
constexpr float kFadeSeconds = .15f;
constexpr float kReach = 260;   // greatest distance of a name from the camera, on the street
constexpr float kAbove = 1.6f;  // height of a name above the model, in units of the world
constexpr float kBelow = 1;     // distance between an icon and the name below it, in canvas units

}  // namespace

void ThingNameRenderer::Build(engine::Object& object) {
  ThingNameRenderer& label = object.Add<ThingNameRenderer>();
  engine::RectOf(object).SetAnchors({0, 0});
  label.m_Group = object.Add<engine::CanvasGroup>();
  label.m_Group->SetTakesHits(false);
  label.m_Group->SetAlpha(0);
  label.m_Group->recolouring = &theme::night;
  label.m_Paper = theme::AddArea(object, "Paper", {0, 0}, theme::kGlass, kHeight / 2);
  label.m_Paper->rect().Fill();
  engine::Text& name =
      theme::AddText(object, "TextName", "", kTextSize, theme::kInk, engine::TextAnchor::MiddleCenter);
  name.SetTakesHits(false);
  name.rect().Fill();
  label.m_TextName = name;
  ui::GamePicture& logo = ui::AddGamePicture(object, kLogoSize);
  logo.rect().Place({0, .5f}, {kHeight / 2, 0}, glm::vec2(kLogoSize));
  label.m_Logo = logo;
}

void ThingNameRenderer::SetName(const std::string& name, int logoId) {
  if (name == m_TextName->text() && logoId == logoId_) return;
  logoId_ = logoId;
  m_Logo->Show(ui::GamePicture::Kind::SpotLogo, logoId > 0 ? fmt::format("SpotLogo_{}", logoId) : "");
  const float besideLogo = logoId > 0 ? kLogoSize - kPadding / 2 : 0;
  m_TextName->SetText(name);
  m_TextName->rect().Fill(besideLogo);
  const auto furtherLines = static_cast<float>(std::ranges::count(name, '\n'));
  engine::RectOf(object()).SetSizeDelta(
      {m_TextName->preferredWidth() + 2 * kPadding + besideLogo, kHeight + furtherLines * kNextLine});
}

void ThingNameRenderer::SetSought(bool isSought) {
  m_Paper->SetColour(isSought ? theme::kPrimary : theme::kGlass);
  m_TextName->SetColour(isSought ? theme::kOnColour : theme::kInk);
}

glm::vec2 ThingNameRenderer::size() const { return engine::FindRect(object())->size(); }

// Rounds to whole units; otherwise the letters would tremble while the map moves.
void ThingNameRenderer::SetPosition(glm::vec2 position) {
  engine::FindRect(object())->SetAnchoredPosition(glm::round(position));
}

std::optional<engine::Hit> ThingNameRenderer::HitAt(glm::vec2 screen) const {
  if (!isShown_ || !tapped_ || !engine::FindRect(object())->ContainsScreenPoint(screen)) return {};
  return engine::Hit{.object = tapped_, .worldPosition = tapped_->position()};
}

void ThingNameRenderer::OnLateUpdate() {
  const float target = isShown_ ? 1 : 0, step = engine::Engine::Current().clock().delta / kFadeSeconds;
  m_Group->SetAlpha(std::clamp(target, m_Group->alpha() - step, m_Group->alpha() + step));
}

void ThingNames::Set(engine::Object& owner, Name name) {
  Entry& entry = names_[&owner];
  if (!entry.owner) {
    entry.owner = owner;
    entry.id = fmt::format("{}", fmt::ptr(&owner));
  }
  entry.name = std::move(name);
  changed_ = true;
}

void ThingNames::Remove(const engine::Object& owner) { changed_ |= names_.erase(&owner) > 0; }

// Finds the nearest names. Chooses them only every few frames, but updates their positions in every frame.
void ThingNames::FindNearest() {
  constexpr int kFramesApart = 8;
  const engine::Camera* camera = engine::Camera::Main();
  const auto* rig = map_.rig.get();
  // While the rig is disabled, the camera shows something other than the map.
  if (visible_ == Which::None || camera == nullptr || (rig != nullptr && !rig->enabled())) {
    nearest_.clear();
    changed_ = true;
    return;
  }
  const float unit = object().Get<engine::Canvas>()->scaleFactor();
  const glm::vec2 screen = engine::Screen::size();
  const glm::vec3 eye = camera->object().position();
  const glm::mat4 map = PlaceOfMap(map_);
  const glm::mat4 seen = camera->projection() * camera->viewMatrix();  // computed once for thousands of names
  // The steeper the view, the farther a name must be from the model's middle so as not to cover the model.
  const float steep = camera->object().forward().y;
  const glm::vec3 up = camera->object().up();
  // Computes the place of a name. Returns false if it isn't in view.
  const auto find = [&](Near& near) {
    const Name& name = near.entry->name;
    if (!near.entry->owner) return false;
    const engine::Object& owner = *near.entry->owner;
    const glm::vec3 foot = name.isIcon ? owner.position() : owner.Get<ThingView>()->place();
    const glm::vec3 place =
        name.isIcon ? glm::vec3(map * glm::vec4(foot, 1))
                    : foot + glm::vec3(0, name.height, 0) + up * (kAbove + name.radius * steep * steep);
    near.distance = name.isSought ? 0 : glm::distance(place, eye);
    if (!name.isIcon && near.distance > kReach) return false;
    const glm::vec4 at = seen * glm::vec4(place, 1);
    if (at.w <= 0 || std::abs(at.x) > at.w || std::abs(at.y) > at.w) return false;
    const auto onCanvas = [&](const glm::vec4& p) {
      return (glm::vec2(p) / p.w * .5f + .5f) * screen / unit;
    };
    near.at = onCanvas(at) - glm::vec2(0, name.isIcon ? kBelow : 0);
    near.thing = onCanvas(seen * glm::vec4(foot + glm::vec3(0, name.height / 2, 0), 1));
    return !IsUnderAnother(near);
  };
  if (!std::exchange(changed_, false) && engine::Engine::Current().clock().frame % kFramesApart != 0) {
    std::erase_if(nearest_, [&](Near& near) { return !find(near); });
    return;
  }
  nearest_.clear();
  const auto* icons = map_.icons.get();
  for (const auto& [object, entry] : names_) {
    if (entry.name.isOptional && visible_ != Which::All) continue;
    if (entry.name.isIcon && icons != nullptr && !icons->IsSeen(*object)) continue;
    Near near{.entry = &entry};
    if (find(near)) nearest_.push_back(near);
  }
  const auto end = nearest_.begin() + std::min<std::ptrdiff_t>(kMost, std::ssize(nearest_));
  std::ranges::partial_sort(nearest_, end, {}, &Near::distance);
  nearest_.erase(end, nearest_.end());
}

// Whether the name of a nearer thing covers this thing. This thing's own name, above the other one, would
// then seem to belong to the nearer thing.
bool ThingNames::IsUnderAnother(const Near& near) const {
  if (near.entry->name.isIcon) return false;  // names never cover icons
  const std::size_t words = std::hash<std::string>()(near.entry->name.text);
  return std::ranges::any_of(boxes_, [&](const LabelBox& box) {
    return box.shown && box.words != words && -box.rank < near.distance &&
           glm::all(glm::lessThan(glm::abs(near.thing - box.centre), box.size / 2.f));
  });
}

void ThingNames::OnLateUpdate() {
  FindNearest();
  gone_.clear();
  live().ForEach([this](const std::string& id, ThingNameRenderer& label) {
    const bool isNear = std::ranges::any_of(nearest_, [&](const Near& near) { return near.entry->id == id; });
    if (isNear) return;
    label.SetShown(false);
    if (label.isGone()) gone_.push_back(id);
  });
  for (const std::string& id : gone_) Release(id);

  const float unit = object().Get<engine::Canvas>()->scaleFactor();
  const glm::vec2 picture = glm::vec2(engine::Screen::size()) / unit;
  boxes_.clear();
  for (const Near& near : nearest_) {
    ThingNameRenderer& label = CreateIfNotExist(near.entry->id).block;
    label.SetName(near.entry->name.text, near.entry->name.logoId);
    label.SetSought(near.entry->name.isSought);
    LabelBox& box = boxes_.emplace_back(LabelBox{near.at, label.size(), -near.distance, label.isShown()});
    box.centre.y += (near.entry->name.isIcon ? -1 : 1) * box.size.y / 2;
    box.words = std::hash<std::string>()(near.entry->name.text);
    StayWithin(box, picture);
    if (near.entry->name.isSought) {
      constexpr float kFarthest = 120;  // canvas units above or below the thing
      for (const LabelBox& control :
           map_.takenPlaces->Before(TakenPlaces::Icons, unit, TakenPlaces::Controls))
        StayBeside(box, control);
      box.reach = {box.size.x / 2, kFarthest};
    } else {
      box.rank -= std::abs(box.centre.x - near.at.x);  // a name far from its thing seems to name a neighbour
    }
    label.SetTapped(near.entry->name.takesTaps ? near.entry->owner : engine::Ref<engine::Object>());
  }
  map_.takenPlaces->Arrange(TakenPlaces::NamesOfThings, boxes_, unit);
  for (std::size_t i = 0; i < boxes_.size(); ++i) {
    const Near& near = nearest_[i];
    ThingNameRenderer& label = *Get(near.entry->id);
    label.SetPosition(boxes_[i].centre);
    label.SetShown(boxes_[i].shown);
    if (!boxes_[i].shown || near.entry->name.isIcon) continue;
    const float size = 2 * (near.at.y - near.thing.y);  // size of the thing, up to its name
    map_.takenPlaces->Add(TakenPlaces::NamesOfThings,
                          {.centre = near.thing * unit, .size = glm::vec2(size * unit)});
  }
}

}  // namespace field
