#include "screens/progress/progress_row.h"

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "ui/text/localize.h"
#include "ui/text/text_tag.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kLeft = 92, kRight = 132;  // room for the icon and the button beside the texts

void AddReward(ProgressRow& row, Object& area) {
  Object& reward = Object::Create("Reward", &area);
  RectOf(reward).Place({1, .5f}, {-kRight / 2, 0}, {kRight - theme::kGap, kProgressRowHeight});
  const theme::Counter stones = theme::AddCounter(reward, theme::Icon::Stone, theme::kStone);
  stones.rect.Place({.5f, 1}, {6, -30}, {92, 40});
  row.m_TextReward = stones.number;
  const auto get = theme::AddButton(reward, "ButtonGet", "", theme::ButtonStyle::Primary);
  get.rect.Place({.5f, 0}, {0, 40}, {kRight - theme::kGap, 52});
  get.label.object().Add<ui::Localize>("PROGRESS_GET");
  get.button.onClick.AddFixed([&row] { framework::Call(row.onGet); });
  get.button.object().Add<ui::ButtonClickSound>();
  row.m_ButtonGet = get.button;
  row.m_Reward = reward;
}

}  // namespace

// Shows the texts, which share the room above the bar.
void ProgressRow::ShowWords(const Progress& progress) {
  constexpr float kTop = 8, kBottom = 39;
  const float right = progress.reward || progress.isDone ? kRight : theme::kGap;
  m_TextTitle->SetText(ui::TextTag::Replace(*m_TextTitle, progress.title));
  m_TextDetail->SetText(progress.detail);
  for (Text* text : {&*m_TextTitle, &*m_TextDetail}) {
    text->rect().SetAnchors({0, 1}, {1, 1});
    text->rect().SetOffsetMin({kLeft, 0});
    text->rect().SetOffsetMax({-right, 0});
  }
  // A long count ends below the mark.
  m_TextCount->rect().SetOffsetMax({progress.reward ? -kRight : -theme::kGap, 40});
  RectOf(*m_CompleteMark).SetAnchoredPosition(glm::vec2(-kRight / 2, progress.count.empty() ? 0 : 14));
  theme::StackWords(*m_TextTitle, *m_TextDetail, kTop, kBottom);
}

void ProgressRow::Setup(const Progress& progress, std::function<void()> click, std::function<void()> get) {
  onClick = std::move(click);
  onGet = std::move(get);
  const auto& reward = progress.reward;
  m_GraphicsGroup->SetMultiplyColor({1, 1, 1, progress.isOver ? .5f : 1});
  m_Icon->SetSprite(theme::Picture(progress.icon));
  m_TextCount->SetText(progress.count);
  m_Slider->object().SetActive(progress.rate >= 0);
  m_Slider->SetNormalized(progress.rate);
  ShowWords(progress);
  m_CompleteMark->SetActive(progress.isDone);
  m_Reward->SetActive(reward.has_value());
  m_ImageAppeal->SetActive(progress.hasAppeal);
  if (!reward) return;
  m_TextReward->SetText("×" + framework::GroupDigits(reward->walkStones));
  m_TextReward->object().parent()->SetActive(reward->walkStones > 0);
  m_ButtonGet->SetInteractable(reward->canReceive);
}

void BuildProgressRow(Object& object) {
  constexpr float kBadge = 60, kBar = 136;
  ProgressRow& row = object.Add<ProgressRow>();
  Image& area = theme::AddArea(object, "Area", {});
  area.rect().Fill();
  row.m_ButtonRow = theme::AddControl<Button>(area.object());
  row.m_ButtonRow->onClick.AddFixed([&row] { row.onClick(); });
  Object& o = area.object();
  Image& badge = theme::AddArea(o, "Badge", glm::vec2(kBadge), theme::kPrimaryPale, kBadge / 2);
  badge.rect().Place({0, .5f}, {theme::kGap + kBadge / 2, 0}, glm::vec2(kBadge));
  row.m_Icon = theme::AddIcon(badge.object(), theme::Icon::Star, theme::kPrimary, kBadge * .62f);
  Image& appeal = theme::AddArea(o, "ImageAppeal", glm::vec2(28), theme::kAccent, 14);
  appeal.rect().Place({0, .5f}, {theme::kGap + kBadge - 6, -kBadge / 2 + 8}, glm::vec2(28));
  theme::AddIcon(appeal.object(), theme::Icon::Heart, theme::kOnColour, 18);
  row.m_ImageAppeal = appeal.object();
  const auto left = TextAnchor::MiddleLeft;
  row.m_TextTitle = theme::AddText(o, "Title", "", theme::kTextSize, theme::kInk, left);
  theme::Embolden(*row.m_TextTitle);
  row.m_TextDetail = theme::AddText(o, "Detail", "", theme::kSmallSize, theme::kInkSoft, left);
  row.m_Slider = theme::AddProgressBar(o, "Slider", kBar);
  RectOf(row.m_Slider->object()).Place({0, 0}, {kLeft + kBar / 2, 22}, {kBar, 16});
  row.m_TextCount = theme::AddText(o, "Count", "", theme::kSmallSize, theme::kInk, left);
  row.m_TextCount->rect().SetAnchors({0, 0}, {1, 0});
  row.m_TextCount->rect().SetOffsetMin({kLeft + kBar + 12, 4});
  AddReward(row, o);
  Object& mark = theme::AddPostmark(o, theme::Icon::Check, 84);
  RectOf(mark).Place({1, .5f}, {-kRight / 2, 0}, glm::vec2(84));
  row.m_CompleteMark = mark;
  auto& all = object.Add<ui::GraphicsGroup>();
  for (Graphic* part : object.GetAllInChildren<Graphic>(true)) all.m_Graphics.emplace_back(*part);
  row.m_GraphicsGroup = all;
}

}  // namespace screens
