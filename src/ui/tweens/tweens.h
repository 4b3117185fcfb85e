#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "engine/render/light.h"
#include "engine/scene/maths.h"
#include "engine/text/colour.h"
#include "ui/tweens/tween_animation.h"

// A tween for each visual property. It ignores targets without that property.
namespace ui {

// Moves one value of its target between m_Start and m_End.
template <class Value>
class ValueTween : public TweenAnimation {
 public:
  Value m_Start, m_End;

  void RecordStart() override { m_Start = Read().value_or(m_Start); }
  void RecordEnd() override { m_End = Read().value_or(m_End); }
  void ReflectStart() override { Write(m_Start); }
  void ReflectEnd() override { Write(m_End); }

 protected:
  ValueTween(Value start, Value end) : m_Start(start), m_End(end) {}
  virtual std::optional<Value> Read() const = 0;  // empty if the target doesn't have the property
  virtual void Write(const Value& value) = 0;
  void OnRate(float rate) override {
    rate_ = rate;
    Write(engine::Lerp(m_Start, m_End, rate));
  }
  void WriteAgain() { OnRate(rate_); }

 private:
  float rate_ = 0;
};

class TweenScale : public ValueTween<glm::vec3> {
 public:
  TweenScale() : ValueTween(glm::vec3(0), glm::vec3(1)) {}

 protected:
  std::optional<glm::vec3> Read() const override { return target().localScale(); }
  void Write(const glm::vec3& scale) override { target().SetLocalScale(scale); }
};

// Animates the size delta of a rectangle: its size without the distance between its anchors.
class Tween2DSize : public ValueTween<glm::vec2> {
 public:
  Tween2DSize() : ValueTween(glm::vec2(0), glm::vec2(0)) {}

 protected:
  std::optional<glm::vec2> Read() const override;
  void Write(const glm::vec2& size) override;
};

// Animates the alpha of a canvas group.
class TweenCanvasGroup : public ValueTween<float> {
 public:
  TweenCanvasGroup() : ValueTween(1, 0) {}

 protected:
  std::optional<float> Read() const override;
  void Write(const float& alpha) override;
  void OnTargetChanged() override { WriteAgain(); }
};

// Adds a short tween that fades an object in, and in reverse fades it out. Begin plays it.
TweenCanvasGroup& AddFade(engine::Object& object);

class TweenLight : public ValueTween<glm::vec3> {
 public:
  TweenLight() : ValueTween(glm::vec3(1), glm::vec3(1)) {}

 protected:
  std::optional<glm::vec3> Read() const override;
  void Write(const glm::vec3& colour) override;
};

// The pivot and the anchors of a rectangle, which define its place in the parent.
struct PivotAnchor {
  glm::vec2 anchorMax{0}, anchorMin{0}, pivot{0};
  PivotAnchor operator+(const PivotAnchor& o) const {
    return {anchorMax + o.anchorMax, anchorMin + o.anchorMin, pivot + o.pivot};
  }
  PivotAnchor operator-(const PivotAnchor& o) const { return *this + o * -1; }
  PivotAnchor operator*(float f) const { return {anchorMax * f, anchorMin * f, pivot * f}; }
};
class TweenPivotAnchor : public ValueTween<PivotAnchor> {
 public:
  TweenPivotAnchor() : ValueTween({.pivot = {-1, 0}}, {.pivot = {1, 0}}) {}

 protected:
  std::optional<PivotAnchor> Read() const override;
  void Write(const PivotAnchor& value) override;
};

// The alpha of a canvas group and the anchors of its rectangle. TweenAlphaAnchor adds the group if it is
// missing.
struct AlphaAnchor {
  float alpha = 1;
  glm::vec2 anchorMax{0}, anchorMin{0};
  AlphaAnchor operator+(const AlphaAnchor& o) const {
    return {alpha + o.alpha, anchorMax + o.anchorMax, anchorMin + o.anchorMin};
  }
  AlphaAnchor operator-(const AlphaAnchor& o) const { return *this + o * -1; }
  AlphaAnchor operator*(float f) const { return {alpha * f, anchorMax * f, anchorMin * f}; }
};
class TweenAlphaAnchor : public ValueTween<AlphaAnchor> {
 public:
  TweenAlphaAnchor() : ValueTween({.alpha = 1}, {.alpha = 0}) {}

 protected:
  std::optional<AlphaAnchor> Read() const override;
  void Write(const AlphaAnchor& value) override;
  void OnTargetChanged() override { WriteAgain(); }
};

// Animates the local rotation between two sets of angles, in degrees.
class TweenRotation : public TweenAnimation {
 public:
  glm::vec3 m_Start{0}, m_End{0, 0, 180};
  bool m_Slerp = false;  // spherical interpolation between the two vectors

 protected:
  void OnRate(float rate) override;
};

// Animates the position: on a canvas relative to the anchors, without z; otherwise relative to the parent.
class TweenTransition : public TweenAnimation {
 public:
  glm::vec3 m_Start{0}, m_End{0};
  bool m_Absolute = false;      // m_End is a position; otherwise an offset from the initial position
  bool m_AffectedMove = false;  // adds a part of m_End to the current position in every frame
  bool m_ResetOnBegin = false;  // if not absolute: each Begin starts from the current position

  void RecordStart() override { m_Start = position(); }
  void RecordEnd() override { m_End = m_Absolute ? position() : position() - m_Start; }
  void ReflectStart() override { SetPosition(m_Start); }
  void ReflectEnd() override { SetPosition(m_Absolute ? m_End : m_Start + m_End); }

 protected:
  void OnInitialize() override;
  void OnBeginInitialize() override;
  void OnRate(float rate) override;

 private:
  glm::vec3 position() const;
  void SetPosition(const glm::vec3& position);

  glm::vec3 absoluteEnd_{0};
};

// Base of the tweens that change all graphics of the target. The graphics are collected at the first Begin.
class GraphicsTween : public TweenAnimation {
 public:
  bool m_IncludeChildren = true;

  void ReflectStart() override { Reflect(0); }
  void ReflectEnd() override { Reflect(1); }
  // Searches for the graphics again.
  void Collect();

 protected:
  struct Found {
    engine::Ref<engine::Graphic> graphic;
    float alpha;  // the graphic's own alpha when it was found
  };
  virtual void Write(engine::Graphic& graphic, float ownAlpha, float rate) = 0;
  virtual void Reflect(float rate) {
    Collect();
    OnRate(rate);
  }
  void CollectOnce();
  void OnInitialize() override { CollectOnce(); }
  void OnTargetChanged() override { Collect(); }
  void OnRate(float rate) override;

 private:
  std::vector<Found> graphics_;
};

// Animates the alpha of graphics: as a factor of each one's own alpha, or with m_Absolute the same for all.
class TweenAlpha : public GraphicsTween {
 public:
  float m_Start = 1, m_End = 0;
  bool m_Absolute = false;

 protected:
  void Write(engine::Graphic& graphic, float ownAlpha, float rate) override;
  // Unlike the base class, doesn't collect the graphics again: while they are half faded, it would take the
  // faded alpha for their own.
  void Reflect(float rate) override;
};

// Animates the alpha with which graphics are drawn, in addition to the alpha of their colour.
class TweenCanvasAlpha : public GraphicsTween {
 public:
  float m_Start = 1, m_End = 0;

 protected:
  void Write(engine::Graphic& graphic, float ownAlpha, float rate) override;
};

class TweenColor : public GraphicsTween {
 public:
  engine::Colour m_Start{1}, m_End{1, 1, 1, 0};
  bool m_IgnoreAlpha = false;  // each graphic keeps its own alpha

 protected:
  void Write(engine::Graphic& graphic, float ownAlpha, float rate) override;
};

}  // namespace ui
