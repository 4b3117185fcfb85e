#pragma once

#include "engine/canvas/layout.h"
#include "engine/text/text_settings.h"

namespace engine {

// Distances from the four sides.
struct Sides {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool operator==(const Sides&) const = default;
};

// Sets or overrides the size that an object asks its layout for.
class LayoutElement : public Component, public LayoutSource {
 public:
  const LayoutLength& wish(int axis) const { return wishes_[axis]; }
  void SetMinimum(int axis, float length);
  void SetPreferred(int axis, float length);
  void SetFlexible(int axis, float share);
  bool ignored() const { return ignored_; }  // whether the group of the parent leaves this object alone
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
    // Whether the group sets its children's size on an axis, based on what they ask for. Otherwise they keep
    // their own.
    bool controls[2] = {false, false};
    // Whether all children share the space that is left over, even if they don't ask for it.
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
  std::size_t laidOut_ = 0;  // hash of the children and their order at the last layout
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
