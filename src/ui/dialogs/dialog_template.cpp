#include "ui/dialogs/dialog_template.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "ui/text/localize.h"
#include "ui/theme/screen_parts.h"
#include "ui/theme/scrollbar.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/answers.h"

namespace ui {

using namespace engine;

namespace {

constexpr float kMostTextHeight = 480;  // a longer text scrolls, so that the window fits on the screen
constexpr float kMoveTime = .2f;

// A view that is as high as its content, up to a limit. Longer content scrolls.
class ContentView : public Component, public LayoutSource, public LayoutController {
 public:
  Wired<Rect> content{"content"};
  float leastHeight = 0, mostHeight = kMostTextHeight;

  LayoutLength LengthOn(int axis) const override {
    if (axis == 0) return {};
    return {.preferred = std::clamp(height(), leastHeight, mostHeight)};
  }
  void Arrange(int axis) override {
    if (axis == 1) content->SetSize(1, std::max(height(), RectOf(object()).size().y));
  }

 private:
  // Returns the height of the content, with a margin for letters that reach below their line.
  float height() const { return Layout::LengthOf(*content, 1).preferred + 6; }
};

// Passes layout changes of its content on to the window, whose size may depend on them.
class Viewport : public Mask, public LayoutController {
 public:
  void Arrange(int) override {}
};

Object& AddViewport(Object& row) {
  Object& viewport = Object::Create("Viewport", &row);
  RectOf(viewport).Fill();
  viewport.Add<Viewport>();
  return viewport;
}

// Adds the scrolling view of a text, with a bar beside it if there is more to read.
ContentView& AddView(Object& row, Object& viewport, Rect& content) {
  content.SetPivot({.5f, 1});
  content.SetAnchors({0, 1}, {1, 1});
  content.SetSizeDelta({0, 0});
  auto& view = row.Add<ContentView>();
  view.content = content;
  row.Add<Graphic>().SetColour({0, 0, 0, 0});  // receives drags beside the text
  auto& scroll = row.Add<ScrollView>();
  scroll.content = content;
  scroll.viewport = RectOf(viewport);
  scroll.scrolls[0] = false;
  scroll.movement = ScrollView::Movement::Clamped;
  scroll.wheelSensitivity = 40;
  scroll.bars[1] = {theme::AddScrollbar(row, theme::kMargin / 2), ScrollView::BarVisibility::AutoHide};
  return view;
}

// Takes a scrolling view out of its column's layout while its content is hidden.
class HidesView : public Component {
 public:
  void OnEnable() override { Hide(false); }
  void OnDisable() override { Hide(true); }

 private:
  void Hide(bool hide) { object().parent()->parent()->Get<LayoutElement>()->SetIgnored(hide); }
};

void Settle(LayoutGroup& group, bool controlsHeight, Sides padding = {}) {
  group.Set({.padding = padding,
             .spacing = theme::kGap,
             .alignment = TextAnchor::MiddleCenter,
             .controls = {true, controlsHeight}});
}

// Adds a row. It has the width of the column from the start, because texts are shortened to fit their label
// before the first layout.
Object& AddRow(Object& column, const char* name, float height) {
  Object& row = Object::Create(name, &column);
  const float margins = column.Get<VerticalGroup>()->settings().padding.left * 2;
  RectOf(row).SetSizeDelta({RectOf(column).size().x - margins, height});
  auto& size = row.Add<LayoutElement>();
  size.SetMinimum(1, height);
  size.SetFlexible(0, 1);
  return row;
}

template <class Tween>
void AddTween(Dialog& dialog, Object& object, decltype(Tween::m_Start) start, decltype(Tween::m_End) end) {
  auto& tween = object.Add<Tween>();
  tween.m_Start = start;
  tween.m_End = end;
  tween.m_AnimationTime = kMoveTime;
  tween.m_UseUnscaledTime = true;
  tween.m_AnimationCurve = Curve({{0, 0, 0, 2}, {1, 1, 0, 0}});
  dialog.m_Tweeners.emplace_back(tween);
}

void SetWords(Text& text, const char* id) {
  if (id != nullptr) text.object().Add<Localize>(id).OnLocalize();
}

}  // namespace

DialogFrame::DialogFrame(Dialog& dialog, const DialogLook& look)
    : shade_(theme::AddShade(dialog.object())),
      panel_(theme::AddPanel(dialog.object(), "Panel", {look.width, 0})),
      column_(panel_.object()) {
  RectOf(dialog.object()).Fill();
  dialog.m_Panel = panel_.object().Add<CanvasGroup>();
  if (dialog.kind().moves) {
    dialog.object().Add<CanvasGroup>();
    AddTween<TweenScale>(dialog, panel_.object(), glm::vec3(.9f), glm::vec3(1));
    AddTween<TweenCanvasGroup>(dialog, dialog.object(), 0, 1);
    dialog.m_Tweener = dialog.m_Tweeners.front();
  }

  for (const auto& sheet : panel_.object().children()) sheet->Add<LayoutElement>().SetIgnored(true);
  constexpr float kSide = theme::kMargin;
  Settle(panel_.object().Add<VerticalGroup>(), true, {kSide, kSide, kSide, kSide});
  panel_.object().Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained,
                                              ContentFitter::Fit::Preferred);
  if (look.icon) {
    constexpr float kSize = 76;
    Object& row = AddRow("IconRow", kSize);
    Image& badge = theme::AddArea(row, "Badge", glm::vec2(kSize), theme::kPrimaryPale, kSize / 2);
    theme::AddIcon(badge.object(), *look.icon, theme::kPrimary, kSize * .6f);
  }
}

Object& DialogFrame::AddRow(const char* name, float height) { return ui::AddRow(*column_, name, height); }

Object& DialogFrame::BeginGroup(const char* name) {
  Object& group = AddRow(name, 0);
  Settle(group.Add<VerticalGroup>(), true);
  column_ = group;
  return group;
}

Text& DialogFrame::AddTitle(const char* textId) {
  Text& title = theme::AddTitle(*column_, "TextTitle", "");
  title.object().Add<LayoutElement>().SetFlexible(0, 1);
  SetWords(title, textId);
  return title;
}

Text& DialogFrame::AddText(float leastHeight, const char* textId, float size) {
  Object& view = AddRow("TextView", 0);
  Object& viewport = AddViewport(view);
  Text& text = theme::AddText(viewport, "Text", "", size);
  AddView(view, viewport, text.rect()).leastHeight = leastHeight;
  text.object().Add<HidesView>();
  SetWords(text, textId);
  return text;
}

Object& DialogFrame::AddColumn(float mostHeight) {
  Object& view = AddRow("ColumnView", 0);
  Object& viewport = AddViewport(view);
  Object& column = Object::Create("Column", &viewport);
  column.Add<VerticalGroup>().Set(
      {.spacing = theme::kGap, .alignment = TextAnchor::UpperCenter, .controls = {true, true}});
  AddView(view, viewport, RectOf(column)).mostHeight = mostHeight;
  column.Add<HidesView>();
  return column;
}

InputField& DialogFrame::AddInput() {
  Object& row = AddRow("InputRow", theme::kButtonHeight);
  InputField& input = theme::AddInputField(row, "Input");
  RectOf(input.object()).Fill();
  return input;
}

theme::LabelledButton DialogFrame::AddButton(const char* textId, const DialogButton& look,
                                             std::function<void()> onClick) {
  if (!buttons_) {
    constexpr float kDistance = 10;  // additional gap below the text
    Object& row = ui::AddRow(panel_.object(), "ButtonRow", theme::kButtonHeight + kDistance);
    buttons_ = Object::Create("Buttons", &row);
    RectOf(*buttons_).Fill(0, 0, 0, kDistance);
    buttons_->Add<Answers>();
    Settle(buttons_->Add<HorizontalGroup>(), false);
  }
  const auto button = MakeButton(*buttons_, textId, look, std::move(onClick));
  if (look.leadsFurther) buttons_->Get<Answers>()->m_Further = button.button;
  auto& size = button.button.object().Add<LayoutElement>();
  size.SetMinimum(0, (theme::kPanelWidth - 2 * theme::kMargin - theme::kGap) / 2);
  size.SetPreferred(0, 260);
  return button;
}

theme::LabelledButton DialogFrame::AddWideButton(const char* textId, const DialogButton& look,
                                                 std::function<void()> onClick) {
  Object& row = AddRow("WideButtonRow", theme::kButtonHeight);
  row.Add<Decision>();
  const auto button = MakeButton(row, textId, look, std::move(onClick));
  button.rect.Fill();
  return button;
}

theme::LabelledButton DialogFrame::MakeButton(Object& parent, const char* textId, const DialogButton& look,
                                              std::function<void()> onClick) {
  const auto button = theme::AddButton(parent, "Button", "", look.style);
  SetWords(button.label, textId);
  button.button.onClick.AddFixed(std::move(onClick));
  button.button.object().Add<ButtonClickSound>(look.sound);
  return button;
}

}  // namespace ui
