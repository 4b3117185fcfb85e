#pragma once

#include "engine/canvas/layout.h"
#include "engine/text/text_settings.h"

namespace engine {

// Distances from the four sides.
struct Sides {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Sides&) const = default;
};

// States or overrides what an object asks of its layout.
class LayoutElement : public Component, public LayoutSource {
 public:
  const LayoutLength& wish(int axis) const { return wishes_[axis]; }
  void SetMinimum(int axis, float length);
  void SetPreferred(int axis, float length);
  void SetFlexible(int axis, float share);
  bool ignored() const { return ignored_; }  // its group leaves it where it is
  void SetIgnored(bool ignored);

  LayoutLength LengthOn(int axis) const override { return wishes_[axis]; }
  int layoutPriority() const override { return 1; }
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Set(float& value, float to);
  LayoutLength wishes_[2];
  bool ignored_ = false;
};

// Lays its active children out in a row or a column, in their order.
class LayoutGroup : public Component,
                    public LayoutSource,
                    public LayoutController,
                    public LayoutListener,
                    public ResizeListener {
 public:
  // Every change of a setting lays the group out again.
  struct Settings {
    Sides padding{};
    float spacing = 0;
    TextAnchor alignment = TextAnchor::UpperLeft;
    // Whether the group sets its children's size on an axis, by what they ask for; else it takes it as it is.
    bool controls[2] = {false, false};
    // Whether children share the room that is left, whatever they ask for.
    bool expands[2] = {false, false};
  };
  const Settings& settings() const { return settings_; }
  void Set(const Settings& settings);
  bool controlsChild(int axis) const { return settings_.controls[axis]; }

  LayoutLength LengthOn(int axis) const override;
  void Arrange(int axis) override;
  void OnResized() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override { Layout::Listen(*this); }
  void OnPreLayout() override;

 protected:
  explicit LayoutGroup(int axis) : axis_(axis) {}

 private:
  template <class F>
  void ForEachChild(F visit) const;
  LayoutLength ChildLength(const Rect& child, int axis) const;
  std::size_t MarkOfChildren() const;

  int axis_;
  Settings settings_;
  std::size_t laidOut_ = 0;  // which children, in which order
};

class HorizontalGroup : public LayoutGroup {
 public:
  HorizontalGroup() : LayoutGroup(0) {}
};

class VerticalGroup : public LayoutGroup {
 public:
  VerticalGroup() : LayoutGroup(1) {}
};

// Gives its own rectangle the size that its content asks for.
class ContentFitter : public Component, public LayoutController, public ResizeListener {
 public:
  enum class Fit { Unconstrained, Minimum, Preferred };
  Fit fit(int axis) const { return fits_[axis]; }
  void SetFit(Fit horizontal, Fit vertical);

  void Arrange(int axis) override;
  bool arrangesChildren() const override { return false; }
  void OnResized() override;
  void OnEnable() override;

 private:
  Fit fits_[2] = {Fit::Unconstrained, Fit::Unconstrained};
};

}  // namespace engine
