#include "ui/field_dialogs/walk_stone_bill.h"

#include "ui/dialogs/client_text.h"

namespace ui {

using namespace engine;

void WalkStoneBill::Show(std::int64_t walkStone, std::int64_t cost) {
  const bool enough = cost <= walkStone;
  m_CurrentWalkStoneText->Set(walkStone);
  m_CostValue->RunTo(cost);
  m_RestCaption->SetText(ClientText(enough ? "WALK_STONE_BILL_REST" : "WALK_STONE_BILL_SHORT"));
  m_RestText->object().Get<Text>()->SetColour(enough ? theme::kPrimary : theme::kDanger);
  m_RestText->RunTo(enough ? walkStone : 0);  // the number starts at the balance and runs to the rest
  m_RestText->RunTo(std::abs(walkStone - cost));
}

void AddStoneBefore(Text& price) {
  constexpr float kStone = 30;
  Image& stone = theme::AddIcon(*price.object().parent(), theme::Icon::Stone, price.colour(), kStone);
  stone.rect().SetAnchoredPosition(glm::vec2(-price.preferredWidth() / 2 - 4, 0));
  price.rect().Fill(kStone + 8, 0, 0, 0);
}

WalkStoneBill& AddWalkStoneBill(DialogFrame& frame) {
  constexpr float kLine = 40, kSide = 20, kNumber = 130;
  Object& row = frame.AddRow("Bill", 3 * kLine + kSide);
  auto& bill = row.Add<WalkStoneBill>();
  Image& area = theme::AddArea(row, "Area", {});
  area.rect().Fill();
  float down = (kSide + kLine) / 2;
  const auto addLine = [&](const char* textId) {
    Text& caption = theme::AddText(area.object(), "Caption", textId != nullptr ? ClientText(textId) : "",
                                   theme::kSmallSize, theme::kInkSoft, TextAnchor::MiddleLeft);
    caption.rect().SetAnchors({0, 1}, {1, 1});
    caption.rect().SetSizeDelta({-kSide - kNumber - 40, kLine});
    caption.rect().SetAnchoredPosition(glm::vec2((kSide - kNumber - 40) / 2, -down));
    Text& number =
        theme::AddText(area.object(), "Number", "", theme::kTextSize, theme::kInk, TextAnchor::MiddleRight);
    number.rect().Place({1, 1}, {-kSide - kNumber / 2, -down}, {kNumber, kLine});
    theme::AddIcon(area.object(), theme::Icon::Stone, theme::kStone, 26)
        .rect()
        .Place({1, 1}, {-kSide - kNumber - 16, -down}, {26, 26});
    down += kLine;
    return std::pair<Text*, RunningNumber*>(&caption, &number.object().Add<RunningNumber>());
  };
  bill.m_CurrentWalkStoneText = *addLine("WALK_STONE_BILL_OWNED").second;
  bill.m_CostValue = *addLine("WALK_STONE_BILL_COST").second;
  const auto [caption, rest] = addLine(nullptr);
  bill.m_RestCaption = *caption;
  bill.m_RestText = *rest;
  return bill;
}

}  // namespace ui
