/*
 * Builds widgets out of plain objects, theme parts and components, and wires the parts to the
 * component that drives them, which it returns. The object tree holds what is made here, so
 * handlers may refer to sibling components by reference. The order of the calls matters in places,
 * because the layout groups place children in the order in which they were added, and some steps
 * treat just the children that exist so far.
 */
#include "ui/widgets/templates.h"

#include "engine/canvas/layout_group.h"
#include "engine/scene/catalogue.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/tweens/tween_window.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/answers.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

using namespace engine;

Switch& AddSwitch(Object& parent, std::string name) {
  Object& object = Object::Create(std::move(name), &parent);
  RectOf(object).SetSizeDelta({72, 48});
  object.Add<GraphicCast>();  // the switch is higher than its faces, to be easy to touch
  auto& control = theme::AddControl<Switch>(object);
  control.m_OffObject = theme::AddSwitchFace(object, false);
  control.m_OnObject = theme::AddSwitchFace(object, true);
  // Matches isOn_, which starts as false. Set(false) couldn't do this, as it returns early when
  // the value is unchanged.
  control.m_OnObject->SetActive(false);
  return control;
}

ScrollPoint& AddScrollPoint(Object& parent, std::string name, float width, int pages) {
  constexpr float kTrack = 6, kMarker = 20;
  Object& object = Object::Create(std::move(name), &parent);
  RectOf(object).SetSizeDelta({width, 48});
  object.Add<GraphicCast>();  // the bar is higher than its track, to be easy to touch
  theme::AddArea(object, "Track", {width, kTrack}, theme::kLine, kTrack / 2);
  Object& handle = Object::Create("Handle", &object);
  auto& point = theme::AddControl<ScrollPoint>(object);
  point.handle = RectOf(handle).Fill();
  Image& marker = theme::AddShape(handle, "Marker", {kMarker, kMarker - 48}, theme::Rounded(kMarker / 2),
                                  theme::kPrimary);
  point.m_HandleRect = marker.rect();
  point.target = marker;
  // The handle takes the share of one page, for example .25 with 4 pages. The number of pages is a
  // divisor here, so it must be above 0.
  point.SetSize(1.f / pages);
  point.SetSteps(pages);
  return point;
}

namespace {

constexpr float kEntryHeight = 56;

LinkButton& AddLinkButton(Object& column, const std::string& word, float indent) {
  // The indent is taken off the width, and the column aligns its rows to the right, so the gap
  // appears on the left. An indent above 0 also marks an entry, which gets the lighter paper
  // colour, unlike a section title.
  Image& row = theme::AddArea(column, "LinkButton", {theme::kColumnWidth - indent, kEntryHeight},
                              indent > 0 ? theme::kPaper : theme::kPaperDeep);
  theme::AddText(row.object(), "Text", word, theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft)
      .rect()
      .Fill(theme::kGap, 0, kEntryHeight, 0);
  auto& button = theme::AddControl<LinkButton>(row.object());
  // Changes a copy of the colours and sets it back, so that the other states keep what the theme
  // gave them.
  Selectable::Colours colours = button.colours();
  colours.pressed = theme::Rgb(0xECECE8);  // an open section keeps this colour
  button.SetColours(colours);
  return button;
}

}  // namespace

LinkMenu& AddAccordion(Object& parent, std::string name, const std::vector<LinkSection>& sections,
                       bool slides) {
  constexpr float kSeconds = .15f;
  Object& column = Object::Create(std::move(name), &parent);
  // With the pivot at the top edge, the column grows downwards when the fitter changes its height,
  // and the titles above an opened section stay in place.
  RectOf(column).SetPivot({.5f, 1});
  RectOf(column).SetSizeDelta({theme::kColumnWidth, 0});
  column.Add<VerticalGroup>().Set({.spacing = 4, .alignment = TextAnchor::UpperRight});
  column.Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained, ContentFitter::Fit::Preferred);
  LinkMenu& menu = slides ? column.Add<SlidingLinkMenu>() : column.Add<LinkMenu>();
  for (const LinkSection& section : sections) {
    LinkButton& head = AddLinkButton(column, section.word, 0);
    menu.m_Buttons.emplace_back(head);
    Image& arrow = theme::AddIcon(head.object(), theme::Icon::Next, theme::kInkSoft, 32);
    arrow.rect().Place({1, .5f}, {-kEntryHeight / 2, 0}, glm::vec2(32));
    auto& turn = arrow.object().Add<TweenRotation>();
    turn.m_End = {0, 0, -90};
    turn.m_AnimationTime = kSeconds;
    // Both handlers use the same tween and differ only in the direction flag. They capture the
    // component on the arrow, not something local to the loop, so they can be called long after
    // this function has returned.
    head.onOpen.AddFixed([&turn] { turn.Begin(false); });
    head.onClose.AddFixed([&turn] { turn.Begin(true); });
    for (const std::string& word : section.entries) {
      LinkButton& entry = AddLinkButton(column, word, theme::kMargin);
      head.m_Children.emplace_back(entry);
      auto& tween = entry.object().Add<TweenScale>();
      // Entries unfold from a height of 0, at full width. They take as long as the arrow needs to
      // turn, since both use kSeconds.
      tween.m_Start = {1, 0, 1};
      tween.m_AnimationTime = kSeconds;
      entry.m_Tweener = tween;
      entry.object().Add<TweenerSetActive>();
      // Every section starts closed. This comes last, after the entry has been given its tweens.
      entry.object().SetActive(false);
    }
  }
  return menu;
}

namespace {

constexpr float kChoiceHeight = 60;

void AddChoice(SortFilter& filter, Object& column, ToggleGroup& group) {
  Image& row = theme::AddArea(column, "Choice", {theme::kPanelWidth - 2 * theme::kMargin, kChoiceHeight});
  Text& label =
      theme::AddText(row.object(), "Text", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleLeft);
  label.rect().Fill(theme::kGap, 0, kChoiceHeight, 0);
  auto& toggle = theme::AddControl<Toggle>(row.object());
  toggle.mark = theme::AddIcon(row.object(), theme::Icon::Check, theme::kPrimary);
  toggle.mark->rect().Place({1, .5f}, {-kChoiceHeight / 2, 0}, glm::vec2(40));
  toggle.SetGroup(&group);
  // The toggle and the label of a row are appended together, so the same index in m_Toggles and
  // m_Labels means the same row. Keep the two in step when changing this.
  filter.m_Toggles.emplace_back(toggle);
  filter.m_Labels.emplace_back(label.object().Add<Localize>());
  row.object().SetActive(false);
}

}  // namespace

SortFilter& MakeSortFilter(Object& layer, int choices) {
  Object& made = Instantiate("SortFilter", &layer, [choices](Object& object) {
    RectOf(object).Fill();
    auto& filter = object.Add<SortFilter>();
    theme::AddShade(object);
    Object& panel = theme::AddPanel(object, "Panel", {theme::kPanelWidth, 0}).object();
    // At this point the panel has only the children that AddPanel gave it. They are taken out of
    // the layout, or the group would stack them in the column like choices. Rows added further
    // down must not be ignored, so this loop has to stay ahead of them.
    for (const auto& sheet : panel.children()) sheet->Add<LayoutElement>().SetIgnored(true);
    constexpr float kSide = theme::kMargin;
    panel.Add<VerticalGroup>().Set({.padding = {kSide, kSide, kSide, kSide},
                                    .spacing = theme::kGap,
                                    .alignment = TextAnchor::UpperCenter});
    panel.Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained, ContentFitter::Fit::Preferred);
    auto& group = panel.Add<ToggleGroup>();
    for (int i = 0; i < choices; ++i) AddChoice(filter, panel, group);

    // Added after the choices, so that the group places it below them.
    const auto close = theme::AddButton(panel, "ButtonClose", "", theme::ButtonStyle::Primary);
    close.label.object().Add<Localize>("SYSTEM_BUTTON_OK");
    close.button.onClick.AddFixed([&filter] { filter.OnClickClose(); });
    close.button.object().Add<ButtonClickSound>();
    close.button.object().Add<Answers>();
    filter.m_CloseButton = close.button.object();

    auto& window = object.Add<TweenWindow>();
    // The fade is on the outermost object, so the shade and the panel belong to the same
    // animation.
    window.m_Tweeners = {Ref<TweenAnimation>(AddFade(object))};
    window.m_HiddenWhilePlaying = {close.button.object()};
    filter.m_Window = window;
  });
  return *made.Get<SortFilter>();
}

}  // namespace ui
