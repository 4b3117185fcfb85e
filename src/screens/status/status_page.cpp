#include "screens/status/status_page.h"

#include <fmt/format.h>

#include "engine/canvas/input_field.h"
#include "engine/canvas/layout_group.h"
#include "framework/text/numbers.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/system.h"
#include "screens/status/appeal_work.h"
#include "state/game/efficacies/running_efficacy.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/reading/reading.h"
#include "state/game/session/circle.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/harvest_of_day.h"
#include "state/game/session/profile.h"
#include "state/game/session/today.h"
#include "state/game/session/wallet.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/efficacies/efficacy_detail.h"
#include "ui/field_dialogs/item_box_window.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/text/date_words.h"
#include "ui/text/text_tag.h"
#include "ui/theme/parts.h"
#include "ui/widgets/game_picture.h"

namespace screens {

using namespace engine;
using framework::GroupDigits;
namespace TextTag = ui::TextTag;
namespace theme = ui::theme;

namespace {

void SetValues(Text& label, const char* textId, const std::string& value0,
               const TextTag::Value& value1 = {}) {
  label.SetText(TextTag::Replace(label, TextTag::ReplaceValue(ui::ClientText(textId), value0, value1)));
}

}  // namespace

const state::PlayerWork& StatusPage::player() const { return *game_.work.playerWork(); }

void StatusPage::Setup() {
  if (!m_InputFieldName->isFocused()) SetName();
  UpdateRankExp();
  UpdateRecords();
  UpdateStatus();
  UpdateEfficacies();
  UpdateAppeal();
  UpdateItemBox();
}

void StatusPage::UpdateItemBox() {
  SetValues(*m_TextItemBox, "PLAYER_STATUS_ITEM_BOX", GroupDigits(ui::CountThings(game_)));
}

void StatusPage::SetName() { m_InputFieldName->SetSilently(player().name()); }

void StatusPage::UpdateRankExp() {
  const std::int64_t rankExp = player().rankExp();
  const state::RankProgress gauge = player().rankProgress();
  m_SliderRankExp->SetNormalized(gauge.bar());
  m_TextRank->SetText(fmt::to_string(player().rank()));
  const std::string next = ui::NewsOfNextRank(game_.tables, player().rank());
  m_TextNextRank->object().SetActive(!next.empty());
  SetValues(*m_TextNextRank, "PLAYER_STATUS_NEXT_RANK", next);
  m_TextTotalRankExp->SetText(GroupDigits(static_cast<double>(rankExp)));
  const auto rest = static_cast<double>(gauge.denominator - gauge.numerator);
  SetValues(*m_TextRemainingRankExp, rest > 0 ? "PLAYER_STATUS_RANK_REST" : "PLAYER_STATUS_RANK_TOP",
            GroupDigits(rest));
}

void StatusPage::UpdateRecords() {
  const state::Profile& profile = game_.work.profile();
  const state::Today& today = game_.work.today();
  const std::string begin = ui::WhenDaysBegin();
  m_TextDay->object().parent()->SetActive(!begin.empty());
  m_TextDay->SetText(begin);
  for (const auto& [label, metres] : {std::pair(&m_TextDistanceToday, today.moveDistance()),
                                      std::pair(&m_TextTotalMoveDistance, profile.totalMoveDistance)}) {
    SetValues(**label, "PLAYER_STATUS_DISTANCE_VALUE", GroupDigits(static_cast<double>(metres) / 1000, 3));
  }
  for (const auto& [label, area] : {std::pair(&m_TextPaintAreaToday, today.blockArea()),
                                    std::pair(&m_TextTotalPaintArea, profile.totalBlockArea),
                                    std::pair(&m_TextMaxBlockArea, profile.maxBlockArea)}) {
    constexpr int64_t kSquareKilometre = 1'000'000;
    const bool isLarge = area >= kSquareKilometre;
    SetValues(**label, isLarge ? "PLAYER_STATUS_LARGE_AREA_VALUE" : "PLAYER_STATUS_AREA_VALUE",
              isLarge ? GroupDigits(static_cast<double>(area) / kSquareKilometre, 3)
                      : GroupDigits(static_cast<double>(area)));
  }
}

void StatusPage::UpdateStatus() {
  const state::GameWork& game = game_.work;
  SetValues(*m_TextCircleRadius, "PLAYER_STATUS_CIRCLE_RADIUS_VALUE",
            fmt::to_string(std::lround(game.circle().radius())));
  m_TextWalkStone->SetText(GroupDigits(static_cast<double>(game.wallet().walkStone())));
  const std::int64_t earned = game.harvest().earned(), most = game.harvest().earnedMax();
  m_HarvestCountBase->SetActive(player().harvestEnabled());
  SetValues(*m_TextHarvestCount,
            earned < most ? "PLAYER_STATUS_HARVEST_COUNT" : "PLAYER_STATUS_HARVEST_COUNT_OVER",
            GroupDigits(earned), GroupDigits(most));
  m_ButtonInheriting->object().SetActive(player().predecessorMigrated.has_value());
}

// Shows the active efficacies. A tap on one explains what it does, and for how long.
void StatusPage::UpdateEfficacies() {
  const state::FieldEfficacies& efficacies = game_.work.efficacies();
  const masterdata::Database& tables = game_.tables;
  int count = 0;
  for (const auto& [kind, efficacy] : efficacies.byKind()) {
    const auto row = state::RowOf(tables, efficacy);
    const auto define = row ? tables.GetEfficacyDefine(row->efficacyDefineId) : nullptr;
    if (!define || !efficacies.IsRunning(kind)) continue;
    const ui::EfficacyDetail::Parameter detail{
        .name = state::ServerText(row->nameTextId),
        .description = state::ServerText(row->descriptionTextId),
        .iconType = static_cast<masterdata::EfficacyIconType>(define->efficacyUpSpriteIndex),
        .appliedTime = efficacy.applied,
        .expireTime = efficacy.expire};
    m_Efficacies->SetEfficacyIcon(count++, detail.iconType, detail.appliedTime, detail.expireTime,
                                  [detail](int) { ui::EfficacyDetail::Show(detail); });
  }
  m_Efficacies->SetEfficacyIconCount(count);
}

// Shows the badges side by side, in as many rows as they need.
void StatusPage::UpdateAppeal() {
  constexpr int kInRow = 5;
  constexpr float kPicture = 76, kHeight = 120;
  DestroyChildren(*m_Appeals);
  const auto appeals = FindAppeals(game_.tables, game_.work.profile().chosenAppeals());
  const float width = RectOf(*m_Appeals).size().x / kInRow;
  for (std::size_t i = 0; i < appeals.size(); ++i) {
    Object& cell = Object::Create("Appeal", &*m_Appeals);
    const glm::vec2 place(i % kInRow, i / kInRow);
    RectOf(cell).Place({0, 1}, {(place.x + .5f) * width, -(place.y + .5f) * kHeight}, {width, kHeight});
    ui::GamePicture& picture = ui::AddGamePicture(cell, kPicture);
    picture.rect().Place({.5f, 1}, {0, -kPicture / 2}, glm::vec2(kPicture));
    picture.Show(ui::GamePicture::Kind::Appeal, PictureOf(*appeals[i]));
    Text& title = theme::AddText(cell, "Title", "", theme::kLeastSize, theme::kInk, TextAnchor::UpperCenter);
    title.rect().Place({.5f, 0}, {0, (kHeight - kPicture) / 2 - 2}, {width - 2, kHeight - kPicture - 4});
    ui::ShowMarkedUp(title, state::ServerText(appeals[i]->textId));
  }
  m_Appeals->SetActive(!appeals.empty());
  m_EmptyMessage->SetActive(appeals.empty());
  const auto rows = static_cast<float>((appeals.size() + kInRow - 1) / kInRow);
  m_Appeals->Get<LayoutElement>()->SetMinimum(1, rows * kHeight);
}

}  // namespace screens
