#include "ui/widgets/templates.h"

#include "engine/canvas/layout_group.h"
#include "engine/scene/catalogue.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/tweens/tweens.h"

namespace App::UI {

using namespace engine;

Switch& AddSwitch(Object& parent, std::string name) {
  Object& object = Object::Create(std::move(name), &parent);
  RectOf(object).SetSizeDelta({72, 48});
  object.Add<GraphicCast>();  // higher than its faces, for the finger
  auto& control = Theme::AddControl<Switch>(object);
  control.m_OffObject = Theme::AddSwitchFace(object, false);
  control.m_OnObject = Theme::AddSwitchFace(object, true);
  control.m_OnObject->SetActive(false);
  return control;
}

namespace {

constexpr float kChoiceHeight = 60;

void AddChoice(SortFilter& filter, Object& column, ToggleGroup& group) {
  Image& row = Theme::AddArea(column, "Choice", {Theme::kPanelWidth - 2 * Theme::kMargin, kChoiceHeight});
  Text& label =
      Theme::AddText(row.object(), "Text", "", Theme::kTextSize, Theme::kInk, TextAnchor::MiddleLeft);
  label.rect().Fill(Theme::kGap, 0, kChoiceHeight, 0);
  auto& toggle = Theme::AddControl<Toggle>(row.object());
  toggle.mark = Theme::AddIcon(row.object(), Theme::Icon::Check, Theme::kPrimary);
  toggle.mark->rect().Place({1, .5f}, {-kChoiceHeight / 2, 0}, glm::vec2(40));
  toggle.SetGroup(&group);
  filter.m_ToggleArray.emplace_back(toggle);
  filter.m_LocalizeArray.emplace_back(label.object().Add<Localize>());
  row.object().SetActive(false);
}

}  // namespace

SortFilter& MakeSortFilter(Object& layer, int choices) {
  Object& made = Instantiate("SortFilter", &layer, [choices](Object& object) {
    RectOf(object).Fill();
    auto& filter = object.Add<SortFilter>();
    Theme::AddShade(object);
    Object& panel = Theme::AddPanel(object, "Panel", {Theme::kPanelWidth, 0}).object();
    for (const auto& sheet : panel.children()) sheet->Add<LayoutElement>().SetIgnored(true);
    constexpr float kSide = Theme::kMargin;
    panel.Add<VerticalGroup>().Set({.padding = {kSide, kSide, kSide, kSide},
                                    .spacing = Theme::kGap,
                                    .alignment = TextAnchor::UpperCenter});
    panel.Add<ContentFitter>().SetFit(ContentFitter::Fit::Unconstrained, ContentFitter::Fit::Preferred);
    auto& group = panel.Add<ToggleGroup>();
    for (int i = 0; i < choices; ++i) AddChoice(filter, panel, group);

    const auto close = Theme::AddButton(panel, "ButtonClose", "", Theme::ButtonStyle::Primary);
    close.label.object().Add<Localize>("SYSTEM_BUTTON_OK");
    close.button.onClick.AddFixed([&filter] { filter.OnClickClose(); });
    filter.m_CloseButton = close.button.object();

    object.Add<CanvasGroup>();
    auto& fade = object.Add<TweenCanvasGroup>();
    fade.m_Start = 0;
    fade.m_End = 1;
    fade.m_AnimationTime = .2f;
    fade.SetEnabled(false);
    filter.m_Tweener = fade;
    filter.m_TweenerArray = {Ref<TweenAnimation>(fade)};
  });
  return *made.Get<SortFilter>();
}

}  // namespace App::UI
