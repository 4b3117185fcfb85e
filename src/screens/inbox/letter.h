#pragma once

#include <optional>

#include "network/records/inbox.h"
#include "state/game/items/reward_work.h"

namespace screens {

// What lies in the boxes: a message, perhaps with a gift, or a present.
struct Letter {
  using Gift = std::shared_ptr<const state::RewardWork>;
  using Refusal = network::records::PresentBoxes::ReceiveFailureReason;
  using Reason = network::records::PresentBoxes::ReasonType;  // the same for messages

  std::string id, title;
  std::string detail;  // a smaller line below the title
  std::string text;    // to be read in a window of its own
  std::string date;
  Reason reason = Reason::ManagePresent;
  Gift gift;                // none: only words
  bool isNew = false;       // nobody has read it
  bool isTakeable = false;  // has a button for that
  bool isTaken = false;
  std::optional<Refusal> refusal = {};  // why it couldn't be taken

  bool canTake() const { return isTakeable && !isTaken; }
};
using Letters = std::vector<Letter>;

Letter LetterOf(const network::records::MyMessageBox& message);
Letter LetterOf(const masterdata::Database& tables,
                const network::records::PresentBoxes::PresentBox& present);
Letter Refused(Letter letter, Letter::Refusal refusal);

// What the player is told of a single letter once it was asked for.
std::string OutcomeText(const Letter& letter);

}  // namespace screens
