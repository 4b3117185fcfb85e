#include "ui/tweens/tweens.h"

#include <glm/geometric.hpp>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"

namespace ui {

using namespace engine;

std::optional<glm::vec2> Tween2DSize::Read() const {
  const Rect* rect = FindRect(target());
  return rect != nullptr ? std::optional(rect->sizeDelta()) : std::nullopt;
}
void Tween2DSize::Write(const glm::vec2& size) {
  if (Rect* rect = FindRect(target())) rect->SetSizeDelta(size);
}

std::optional<float> TweenCanvasGroup::Read() const {
  const auto* group = target().Get<CanvasGroup>();
  return group != nullptr ? std::optional(group->alpha()) : std::nullopt;
}
void TweenCanvasGroup::Write(const float& alpha) {
  if (auto* group = target().Get<CanvasGroup>()) group->SetAlpha(alpha);
}

std::optional<glm::vec3> TweenLight::Read() const {
  const auto* light = target().Get<Light>();
  return light != nullptr ? std::optional(light->colour) : std::nullopt;
}
void TweenLight::Write(const glm::vec3& colour) {
  if (auto* light = target().Get<Light>()) light->colour = colour;
}

std::optional<PivotAnchor> TweenPivotAnchor::Read() const {
  const Rect* rect = FindRect(target());
  if (rect == nullptr) return std::nullopt;
  return PivotAnchor{rect->anchorMax(), rect->anchorMin(), rect->pivot()};
}
void TweenPivotAnchor::Write(const PivotAnchor& value) {
  Rect* rect = FindRect(target());
  if (rect == nullptr) return;
  rect->SetAnchors(value.anchorMin, value.anchorMax);
  rect->SetPivot(value.pivot);
}

std::optional<AlphaAnchor> TweenAlphaAnchor::Read() const {
  const Rect& rect = RectOf(target());
  return AlphaAnchor{target().GetOrAdd<CanvasGroup>().alpha(), rect.anchorMax(), rect.anchorMin()};
}
void TweenAlphaAnchor::Write(const AlphaAnchor& value) {
  RectOf(target()).SetAnchors(value.anchorMin, value.anchorMax);
  target().GetOrAdd<CanvasGroup>().SetAlpha(value.alpha);
}

namespace {

// Interpolates the direction and the length of two vectors separately.
glm::vec3 SlerpVectors(const glm::vec3& from, const glm::vec3& to, float t) {
  const float lengthFrom = glm::length(from), lengthTo = glm::length(to);
  if (lengthFrom == 0 || lengthTo == 0) return Lerp(from, to, t);
  const glm::vec3 a = from / lengthFrom, b = to / lengthTo;
  const float angle = std::acos(std::clamp(glm::dot(a, b), -1.f, 1.f));
  if (std::sin(angle) < 1e-4f) return Lerp(from, to, t);
  t = std::clamp(t, 0.f, 1.f);
  const glm::vec3 direction = (a * std::sin((1 - t) * angle) + b * std::sin(t * angle)) / std::sin(angle);
  return direction * Lerp(lengthFrom, lengthTo, t);
}

}  // namespace

void TweenRotation::OnRate(float rate) {
  const glm::vec3 angles = m_Slerp    ? SlerpVectors(m_Start, m_End, rate)
                           : rate < 0 ? Lerp(m_Start, -m_End, -rate)  // an overshooting curve goes below 0
                                      : Lerp(m_Start, m_End, rate);
  target().SetLocalRotation(FromEuler(angles));
}

glm::vec3 TweenTransition::position() const {
  const Rect* rect = FindRect(target());
  return rect != nullptr ? glm::vec3(rect->anchoredPosition(), 0) : target().localPosition();
}
void TweenTransition::SetPosition(const glm::vec3& position) {
  if (Rect* rect = FindRect(target())) {
    rect->SetAnchoredPosition(glm::vec2(position));
  } else {
    target().SetLocalPosition(position);
  }
}

void TweenTransition::OnInitialize() {
  if (!m_Absolute) m_Start = position();
  absoluteEnd_ = m_Absolute ? m_End : m_Start + m_End;
}
void TweenTransition::OnBeginInitialize() {
  if (m_ResetOnBegin) OnInitialize();
}
void TweenTransition::OnRate(float rate) {
  SetPosition(m_AffectedMove ? position() + Lerp(glm::vec3(0), m_End, rate)
                             : Lerp(m_Start, absoluteEnd_, rate));
}

void GraphicsTween::Collect() {
  graphics_.clear();
  target().Visit([this](Object& object) {
    Graphic* graphic = object.Get<Graphic>();
    if (graphic == nullptr || (!m_IncludeChildren && &object != &target())) return;
    graphics_.push_back({*graphic, graphic->colour().a});
  });
}
void GraphicsTween::CollectOnce() {
  if (graphics_.empty()) Collect();
}
void GraphicsTween::OnRate(float rate) {
  for (const Found& found : graphics_) {
    if (found.graphic) Write(*found.graphic, found.alpha, rate);
  }
}

void TweenAlpha::Write(Graphic& graphic, float ownAlpha, float rate) {
  const float alpha = Lerp(m_Start, m_End, rate);
  graphic.SetAlpha(m_Absolute ? alpha : alpha * ownAlpha);
}
void TweenAlpha::Reflect(float rate) {
  CollectOnce();
  OnRate(rate);
}

void TweenCanvasAlpha::Write(Graphic& graphic, float, float rate) {
  graphic.SetRenderAlpha(Lerp(m_Start, m_End, rate));
}

void TweenColor::Write(Graphic& graphic, float, float rate) {
  Colour colour = Lerp(m_Start, m_End, rate);
  if (m_IgnoreAlpha) colour.a = graphic.colour().a;
  graphic.SetColour(colour);
}

TweenCanvasGroup& AddFade(Object& object) {
  object.GetOrAdd<CanvasGroup>();
  auto& fade = object.Add<TweenCanvasGroup>();
  fade.m_Start = 0;
  fade.m_End = 1;
  fade.m_AnimationTime = .2f;
  fade.m_UseUnscaledTime = true;
  fade.SetEnabled(false);
  return fade;
}

}  // namespace ui
