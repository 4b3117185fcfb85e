#include "screens/inbox/letter.h"

#include <spdlog/spdlog.h>

#include "framework/records/json.h"
#include "framework/text/numbers.h"
#include "state/game/reading/reading.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/date_words.h"
#include "ui/text/text_tag.h"

namespace screens {

using state::QuestIconKind;
using state::RewardWork;
using ui::ClientText;
using ui::TextTag::ReplaceValue;
using namespace network::records;
using Reason = Letter::Reason;

namespace {

Letter::Gift MakeGift(QuestIconKind kind, const std::optional<std::int32_t>& count) {
  return count ? std::make_shared<RewardWork>(kind, 0, *count) : nullptr;
}

// Parses the details of a present. Returns an empty record if they can't be read.
template <class Record>
Record ReadDetails(const std::string& json) {
  try {
    return framework::Json<Record>::Deserialize(json).value_or(Record());
  } catch (const framework::JsonError& error) {
    spdlog::warn("the message of a present can't be read: {}", error.what());
    return {};
  }
}

// Fills in a letter about a finished batch paint.
void FillFinish(Letter& letter, const network::records::PresentBoxes::PresentBox& present) {
  letter.title = ClientText("SYSTEM_PAINT_RESERVED_BATCH_FINISHED");
  const auto details = ReadDetails<network::records::PresentBoxes::BatchFinish>(present.reasonFreeMsg);
  letter.detail = ReplaceValue(ClientText("SYSTEM_PAINT_RESERVED_BATCH_FINISHED_RESULT_TEXT"),
                               framework::GroupDigits(details.paintCount));
}

void FillBonus(Letter& letter, const network::records::PresentBoxes::PresentBox& present) {
  letter.title = ClientText("SYSTEM_PAINT_RESERVED_BATCH_COMPLETE_BONUS");
  std::string words =
      ReadDetails<network::records::PresentBoxes::BatchPaintCompleteBonus>(present.reasonFreeMsg).blockName;
  std::erase_if(words, [](char c) { return c == '|' || c == ' '; });
  letter.detail = ReplaceValue(ClientText("SYSTEM_PAINT_RESERVED_BATCH_COMPLETE_BONUS_TEXT"),
                               ui::TextTag::Literal(words));
  letter.gift = MakeGift(QuestIconKind::Qmp, present.walkingPoints);
}

}  // namespace

Letter LetterOf(const MyMessageBox& message) {
  const auto gift = message.freeWalkStoneCount
                        ? MakeGift(QuestIconKind::WalkStone, message.freeWalkStoneCount)
                        : MakeGift(QuestIconKind::Note, message.noteCount);
  return {
      .id = message.id,
      .title = message.title,
      .detail = "",
      .text = message.description,
      .date = gift == nullptr || message.receiveAt
                  ? ui::DateWords("DATE_TIME", message.created)
                  : ReplaceValue(ClientText("INBOX_RECEIVE_BY"), ui::DateWords("DATE_TIME", message.expire)),
      .reason = static_cast<Reason>(message.reasonType),
      .gift = gift,
      .isNew = !message.readAt,
      .isTakeable = gift != nullptr,
      .isTaken = message.receiveAt.has_value()};
}

Letter LetterOf(const masterdata::Database& tables,
                const network::records::PresentBoxes::PresentBox& present) {
  Letter letter;
  letter.id = present.id;
  letter.reason = present.reasonType;
  letter.isTakeable = true;
  if (present.reasonType == Reason::SystemReason_BatchFinish) {
    FillFinish(letter, present);
  } else if (present.reasonType == Reason::SystemReason_BatchPaintCompleteBonus) {
    FillBonus(letter, present);
  } else if (present.reasonType < Reason::SysteReasonStart) {
    letter.gift = MakeGift(QuestIconKind::WalkStone, present.freeWalkStoneCount);
    if (!letter.gift) letter.gift = MakeGift(QuestIconKind::Note, present.noteCount);
    if (!letter.gift) letter.gift = MakeGift(QuestIconKind::TreasureBoxKey, present.treasureBoxKeyCount);
    if (!letter.gift && present.item)
      letter.gift = std::make_shared<RewardWork>(tables, present.item->id, present.item->count);
    if (letter.gift) letter.title = letter.gift->name();
    letter.date = ReplaceValue(ClientText("INBOX_RECEIVE_BY"), ui::DateWords("DATE_TIME", present.expire));
    letter.detail = present.reasonFreeMsg;
  }
  if (present.reasonFreeMsg.empty()) letter.detail = state::ServerText(present.reasonTextId.value_or(0));
  letter.text = letter.detail;
  return letter;
}

Letter Refused(Letter letter, Letter::Refusal refusal) {
  letter.refusal = refusal;
  if (const auto& gift = letter.gift) {
    const auto refused = std::make_shared<RewardWork>(*gift);
    refused->SetFailure(static_cast<RewardWork::FailureReason>(refusal));
    letter.gift = refused;
  }
  return letter;
}

std::string OutcomeText(const Letter& letter) {
  static constexpr const char* kRefusals[] = {
      "ERROR_PRESENT_ALREADY_RECEIVED", "ERROR_PRESENT_EXPIRE",
      "ERROR_PRESENT_BOX_OVER",         "ERROR_PRESENT_STACK_OVER",
      "ERROR_PRESENT_STACK_OVER_KEY",   "ERROR_PRESENT_STACK_OVER_GEM",
      "ERROR_PRESENT_STACK_OVER_DRIP",  "ERROR_PRESENT_STACK_OVER_MONSTER"};
  if (letter.reason == Reason::SystemReason_BatchPaintCompleteBonus)
    return ClientText("MESSAGE_BOX_BLOCK_BONUS_WILL_RECEIVE_DESCRIPTION");
  if (letter.reason == Reason::SystemReason_BatchFinish)
    return ClientText("MESSAGE_BOX_BATCH_PAINT_FINISH_DESCRIPTION");
  if (!letter.refusal) return ClientText("MESSAGE_BOX_GET_SINGLE");
  const auto reason = static_cast<std::size_t>(*letter.refusal);
  return ClientText(reason < std::size(kRefusals) ? kRefusals[reason] : "SYSTEM_DIALOG_DEFAULT_ERROR");
}

}  // namespace screens
