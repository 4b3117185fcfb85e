#pragma once

#include <optional>

#include "network/records/inbox.h"
#include "state/game/items/reward_work.h"

namespace screens {

// An entry of the inbox: a message, which may have a gift, or a present.
struct Letter {
  using Gift = std::shared_ptr<const state::RewardWork>;
  using Refusal = network::records::PresentBoxes::ReceiveFailureReason;
  using Reason = network::records::PresentBoxes::ReasonType;  // why it was sent, for messages and presents

  std::string id, title;
  std::string detail;  // a smaller line below the title
  std::string text;    // long text, shown in a separate window
  std::string date;
  Reason reason = Reason::ManagePresent;
  Gift gift;                // null: the letter is only a text
  bool isNew = false;       // not read yet
  bool isTakeable = false;  // the letter has a button to take the gift
  bool isTaken = false;
  std::optional<Refusal> refusal = {};  // why the gift couldn't be taken

  bool canTake() const { return isTakeable && !isTaken; }
};
using Letters = std::vector<Letter>;

Letter LetterOf(const network::records::MyMessageBox& message);
Letter LetterOf(const masterdata::Database& tables,
                const network::records::PresentBoxes::PresentBox& present);
Letter Refused(Letter letter, Letter::Refusal refusal);

// Returns the message that says whether the player got the gift of a letter.
std::string OutcomeText(const Letter& letter);

}  // namespace screens
