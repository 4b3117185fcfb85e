#include "ui/dialogs/dialog_template.h"

#include <algorithm>

#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "ui/text/localize.h"
#include "ui/theme/screen_parts.h"
#include "ui/tweens/tweens.h"

namespace App::UI {

using namespace engine;

namespace {

constexpr float kMostTextHeight = 480;  // what fits on the screen with everything else
constexpr float kMoveTime = .2f;

// A text with the height that it needs, up to a limit, behind which it scrolls.
class TextView : public Component, public LayoutSource, public LayoutController {
 public:
  Wired<Text> text{"text"};
  float leastHeight = 0;

  LayoutLength LengthOn(int axis) const override {
    if (axis == 0) return {};
    return {.preferred = std::clamp(text->preferredHeight(), leastHeight, kMostTextHeight)};
  }
  void Arrange(int axis) override {
    if (axis == 1) text->rect().SetSize(1, std::max(text->preferredHeight(), RectOf(object()).size().y));
  }
};

// Takes the view of a hidden text out of its column.
class HidesView : public Component {
 public:
  void OnEnable() override { Hide(false); }
  void OnDisable() override { Hide(true); }

 private:
  void Hide(bool hide) { object().parent()->Get<LayoutElement>()->SetIgnored(hide); }
};

void Settle(LayoutGroup& group, bool controlsHeight, Sides padding = {}) {
  group.Set({.padding = padding,
             .spacing = Theme::kGap,
             .alignment = TextAnchor::MiddleCenter,
             .controls = {true, controlsHeight}});
}

// As wide as the column, from the start: texts are cut to their label before the first layout.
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
  tween.m_AnimationCurve = Curve({{0, 0, 0, 2}, {1, 1, 0, 0}});
  dialog.m_TweenerArray.emplace_back(tween);
}

void SetWords(Text& text, const char* id) {
  if (id != nullptr) text.object().Add<Localize>(id).OnLocalize();
}

}  // namespace

DialogFrame::DialogFrame(Dialog& dialog, const DialogLook& look)
    : m_Dialog(dialog),
      m_Shade(Theme::AddShade(dialog.object())),
      m_Panel(Theme::AddPanel(dialog.object(), "Panel", {look.width, 0})),
      m_Column(m_Panel.object()) {
  RectOf(dialog.object()).Fill();
  if (dialog.kind().moves) {
    dialog.object().Add<CanvasGroup>();
    AddTween<TweenScale>(dialog, m_Panel.object(), glm::vec3(.9f), glm::vec3(1));
    AddTween<TweenCanvasGroup>(dialog, dialog.object(), 0, 1);
    dialog.m_Tweener = dialog.m_TweenerArray.front();
  }

  for (const auto& sheet : m_Panel.object().children()) sheet->Add<LayoutElement>().SetIgnored(true);
  constexpr float kSide = Theme::kMargin;
  Settle(m_Panel.object().Add<VerticalGroup>(), true, {kSide, kSide, kSide, kSide});
  m_Panel.object().Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained,
                                               ContentFitter::Fit::Preferred);
  if (look.icon) {
    constexpr float kSize = 76;
    Object& row = AddRow(*m_Column, "IconRow", kSize);
    Image& badge = Theme::AddArea(row, "Badge", glm::vec2(kSize), Theme::Rgb(0xE3F1E6), kSize / 2);
    Theme::AddIcon(badge.object(), *look.icon, Theme::kPrimary, kSize * .6f);
  }
}

Object& DialogFrame::BeginGroup(const char* name) {
  Object& group = AddRow(*m_Column, name, 0);
  Settle(group.Add<VerticalGroup>(), true);
  m_Column = group;
  return group;
}

Text& DialogFrame::AddTitle(const char* textId) {
  Text& title = Theme::AddTitle(*m_Column, "TextTitle", "");
  title.object().Add<LayoutElement>().SetFlexible(0, 1);
  SetWords(title, textId);
  return title;
}

Text& DialogFrame::AddText(float leastHeight, const char* textId, float size) {
  Object& view = AddRow(*m_Column, "TextView", 0);
  Text& text = Theme::AddText(view, "Text", "", size);
  text.rect().SetPivot({.5f, 1});
  text.rect().SetAnchors({0, 1}, {1, 1});
  text.rect().SetSizeDelta({0, 0});
  text.object().Add<HidesView>();
  SetWords(text, textId);
  auto& room = view.Add<TextView>();
  room.text = text;
  room.leastHeight = leastHeight;
  view.Add<Graphic>().SetColour({0, 0, 0, 0});  // takes the drags
  view.Add<Mask>();
  auto& scroll = view.Add<ScrollView>();
  scroll.content = text.rect();
  scroll.scrolls[0] = false;
  scroll.movement = ScrollView::Movement::Clamped;
  scroll.wheelSensitivity = 40;
  return text;
}

InputField& DialogFrame::AddInput() {
  Object& row = AddRow(*m_Column, "InputRow", Theme::kButtonHeight);
  InputField& input = Theme::AddInputField(row, "Input");
  RectOf(input.object()).Fill();
  return input;
}

Theme::LabelledButton DialogFrame::AddButton(const char* textId, Theme::ButtonStyle style,
                                             std::function<void()> onClick) {
  if (!m_Dialog.m_Buttons) {
    // The row keeps its place while the buttons are away.
    constexpr float kDistance = 10;  // to the words above, beyond the usual gap
    Object& row = AddRow(m_Panel.object(), "ButtonRow", Theme::kButtonHeight + kDistance);
    m_Dialog.m_Buttons = Object::Create("Buttons", &row);
    RectOf(*m_Dialog.m_Buttons).Fill(0, 0, 0, kDistance);
    Settle(m_Dialog.m_Buttons->Add<HorizontalGroup>(), false);
  }
  const auto button = Theme::AddButton(*m_Dialog.m_Buttons, "Button", "", style);
  SetWords(button.label, textId);
  auto& size = button.button.object().Add<LayoutElement>();
  size.SetMinimum(0, (Theme::kPanelWidth - 2 * Theme::kMargin - Theme::kGap) / 2);
  size.SetPreferred(0, 260);
  button.button.onClick.AddFixed(std::move(onClick));
  button.button.object().Add<ButtonClickSound>(
      style == Theme::ButtonStyle::Secondary ? SoundSetting::Type::Cancel : SoundSetting::Type::Decide);
  return button;
}

}  // namespace App::UI
