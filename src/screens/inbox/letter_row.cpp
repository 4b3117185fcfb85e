#include "screens/inbox/letter_row.h"

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/text_tag.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace screens {

using namespace engine;
namespace theme = ui::theme;

namespace {

constexpr float kPicture = 60, kLeft = kPicture + 2 * theme::kGap, kButton = 116,
                kRight = kButton + 2 * theme::kGap;

Text& AddLine(Object& row, const char* name, float top, float height, float size, const Colour& colour) {
  Text& text = theme::AddText(row, name, "", size, colour, TextAnchor::MiddleLeft);
  text.rect().SetAnchors({0, 1}, {1, 1});
  text.rect().SetOffsetMin({kLeft, -top - height});
  text.rect().SetOffsetMax({-kRight, -top});
  return text;
}

theme::Icon MarkOf(const Letter& letter) {
  using Reason = Letter::Reason;
  return letter.reason == Reason::SystemReason_BatchFinish               ? theme::Icon::Brush
         : letter.reason == Reason::SystemReason_BatchPaintCompleteBonus ? theme::Icon::Flag
                                                                         : theme::Icon::Mail;
}

}  // namespace

void LetterRow::Setup(const Letter& letter) {
  m_Content->SetActive(true);
  m_Gift->object().SetActive(letter.gift != nullptr);
  m_Mark->object().SetActive(letter.gift == nullptr);
  m_Mark->SetSprite(theme::Picture(MarkOf(letter)));
  if (letter.gift) m_Gift->Set(*letter.gift);
  m_NewMark->SetActive(letter.isNew);
  m_TextCount->SetText(letter.gift ? ui::ClientText("SYSTEM_ICON_SIGN_TIMES") +
                                         framework::GroupDigits(letter.gift->count())
                                   : "");
  m_ButtonTake->object().SetActive(letter.isTakeable);
  m_ButtonTake->SetInteractable(!letter.isTaken);
  m_TextTake->SetText(ui::ClientText(letter.isTaken ? "INBOX_TAKEN"
                                     : letter.gift  ? "SYSTEM_BUTTON_ACCEPT"
                                                    : "SYSTEM_BUTTON_OK"));
  // Without a button, the texts extend to the right edge.
  const float right = letter.isTakeable ? kRight : theme::kGap;
  for (Text* line : {&*m_TextTitle, &*m_TextDetail, &*m_TextDate})
    line->rect().SetOffsetMax({-right, line->rect().offsetMax().y});
  m_TextTitle->SetText(ui::TextTag::Replace(*m_TextTitle, letter.title));
  m_TextDetail->SetText(ui::TextTag::Replace(*m_TextDetail, letter.detail));
  theme::StackWords(*m_TextTitle, *m_TextDetail, 8, 34);
  m_TextDate->SetText(letter.date);
}

void BuildLetterRow(Object& object) {
  LetterRow& row = object.Add<LetterRow>();
  Image& area = theme::AddArea(object, "Area", {});
  area.rect().Fill();
  row.m_ButtonRead = theme::AddControl<Button>(area.object());
  row.m_ButtonRead->onClick.AddFixed([&row] { framework::Call(row.onRead); });
  Object& o = Object::Create("Content", &area.object());
  RectOf(o).Fill();
  row.m_Content = o;

  ui::RewardIcon& gift = ui::AddRewardIcon(o, kPicture);
  RectOf(gift.object()).Place({0, .5f}, {theme::kGap + kPicture / 2, 0}, glm::vec2(kPicture));
  row.m_Gift = gift;
  row.m_Mark = theme::AddIcon(o, theme::Icon::Mail, theme::kPrimary, kPicture);
  row.m_Mark->rect().Place({0, .5f}, {theme::kGap + kPicture / 2, 0}, glm::vec2(kPicture));
  Image& mark = theme::AddArea(o, "NewMark", glm::vec2(18), theme::kDanger, 9);
  mark.rect().Place({0, .5f}, {theme::kGap + kPicture, kPicture / 2}, glm::vec2(18));
  mark.SetTakesHits(false);
  row.m_NewMark = mark.object();

  row.m_TextTitle = AddLine(o, "Title", 8, 34, theme::kTextSize, theme::kInk);
  theme::Embolden(*row.m_TextTitle);
  row.m_TextDetail = AddLine(o, "Detail", 43, 54, theme::kSmallSize, theme::kInkSoft);
  row.m_TextDate = AddLine(o, "Date", 100, 24, theme::kLeastSize + 1, theme::kInkSoft);
  row.m_TextDate->SetWrap(false);

  row.m_TextCount = theme::AddText(o, "Count", "", theme::kTextSize, theme::kPrimary);
  row.m_TextCount->rect().Place({1, 1}, {-theme::kGap - kButton / 2, -28}, {kButton, 36});
  theme::Embolden(*row.m_TextCount);
  const auto take = theme::AddButton(o, "ButtonTake", "", theme::ButtonStyle::Primary);
  take.rect.Place({1, 0}, {-theme::kGap - kButton / 2, 40}, {kButton, 52});
  take.button.onClick.AddFixed([&row] { framework::Call(row.onTake); });
  take.button.object().Add<ui::ButtonClickSound>();
  row.m_ButtonTake = take.button;
  row.m_TextTake = take.label;
}

}  // namespace screens
