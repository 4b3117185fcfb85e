#include "screens/inbox/mail.h"

#include <algorithm>

#include "app/analytics/analytics.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/world/map.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"

namespace screens {

using network::services::MyMessageBoxes;
using network::services::MyPresentBoxes;
namespace MessageBoxes = network::records::MessageBoxes;
namespace PresentBoxes = network::records::PresentBoxes;

namespace {

Letters ToLetters(const std::vector<network::records::MyMessageBox>& messages) {
  Letters letters;
  for (const auto& message : messages) letters.push_back(LetterOf(message));
  return letters;
}

// Updates the game's state after an answer, even if the inbox has been closed.
void Reflect(const field::Map& map, const state::GameWork& work, const auto& reply, const Letters& letters) {
  work.badges().Reflect(reply.badge);
  work.wallet().ReflectWalkStone(reply.walkStone);
  if (reply.player) work.notes().Reflect(reply.player->noteRemain);
  if (reply.walkStone && reply.walkStone->earned > 0)
    app::Analytics::LogEarnVirtualCurrency(app::Analytics::EarnType::MessageBox, reply.walkStone->earned);
  if (std::ranges::any_of(letters, [](const Letter& letter) {
        return letter.reason == Letter::Reason::SystemReason_BatchFinish && !letter.refusal;
      })) {
    work.blockPaints().onOutdated.Raise();
    if (map.city) map.city->states().Refresh();
  }
  for (const Letter& letter : letters) {
    const bool isBonus = letter.reason == Letter::Reason::SystemReason_BatchPaintCompleteBonus;
    if (isBonus && !letter.refusal) work.outdated().player = true;  // the bonus changes the walking points
  }
}

std::vector<std::string> IdsOf(const Letters& letters) {
  std::vector<std::string> ids;
  for (const Letter& letter : letters) ids.push_back(letter.id);
  return ids;
}

// ---- Messages

void GetMessages(const masterdata::Database&, Sort, int limit, int offset, OnLetters onPage) {
  std::make_shared<MyMessageBoxes>()->GetPaging(
      [onPage](const auto& records, int total) { onPage(ToLetters(records), total); }, limit, offset);
}

auto AnswerOf(const field::Map& map, const state::GameWork& work, const ui::RequestLock& request,
              OnAnswer then) {
  return request.Answer(
      [&map, &work](const MessageBoxes::ReceiveResult& reply) {
        Reflect(map, work, reply, ToLetters(reply.messageBoxes));
      },
      [then](const MessageBoxes::ReceiveResult& reply) {
        then({ToLetters(reply.messageBoxes), ToLetters(reply.receivedMessageBoxes)});
      });
}

void TakeMessages(const field::Map& map, const state::GameWork& work, const Letters& letters, bool isAll,
                  const ui::RequestLock& request, OnAnswer then) {
  const auto answer = AnswerOf(map, work, request, std::move(then));
  if (isAll) return std::make_shared<MyMessageBoxes>()->ReceiveAllPost(answer);
  std::make_shared<MyMessageBoxes>()->ReceivePost(IdsOf(letters), answer);
}

// ---- Presents

constexpr int kMostPresents = 99;

void GetPresents(const masterdata::Database& tables, Sort sort, int limit, int offset, OnLetters onPage) {
  std::make_shared<MyPresentBoxes>()->GetPaging(
      sort,
      [&tables, onPage](const auto& presents, int total) {
        Letters letters;
        for (const auto& present : presents) letters.push_back(LetterOf(tables, present));
        onPage(letters, std::min(total, kMostPresents));
      },
      limit, offset);
}

// Returns the letters that an answer is about, with their refusals. The answer itself contains only their
// ids.
Letters Outcome(const Letters& asked, const PresentBoxes::ReceiveResult& reply) {
  Letters letters;
  for (const auto& result : reply.presentBoxes) {
    const auto found = std::ranges::find_if(
        asked, [&](const Letter& l) { return result.presentBox && l.id == result.presentBox->id; });
    if (found != asked.end())
      letters.push_back(result.isReceived ? *found : Refused(*found, result.failureReason));
  }
  return letters;
}

void TakePresents(const field::Map& map, const state::GameWork& work, const Letters& letters, bool,
                  const ui::RequestLock& request, OnAnswer then) {
  std::make_shared<MyPresentBoxes>()->ReceivePost(
      IdsOf(letters),
      request.Answer(
          [&map, &work, letters](const auto& reply) { Reflect(map, work, reply, Outcome(letters, reply)); },
          [letters, then](const auto& reply) {
            const Letters taken = Outcome(letters, reply);
            Letters changed;
            for (Letter letter : taken) {
              letter.isTaken = true;
              if (!letter.refusal) changed.push_back(letter);
            }
            then({changed, taken});
          }));
}

}  // namespace

const Box kBox[kBoxes] = {{.tabTextId = "INBOX_MESSAGES",
                           .emptyTextId = "INBOX_NO_MESSAGES",
                           .pageSize = 30,
                           .hasSorts = false,
                           .get = GetMessages,
                           .take = TakeMessages},
                          {.tabTextId = "INBOX_PRESENTS",
                           .emptyTextId = "INBOX_NO_PRESENTS",
                           .pageSize = kMostPresents,
                           .hasSorts = true,
                           .get = GetPresents,
                           .take = TakePresents}};

// The server counts both boxes together, and the presents alone. The difference is the number of messages.
void CountLetters(const state::GameWork& work, std::function<void(int messages, int presents)> then) {
  struct Counts {
    std::optional<int> all, presents;
  };
  const auto tell = [counts = std::make_shared<Counts>(), then = std::move(then)](auto which, int count) {
    (*counts).*which = count;
    if (counts->all && counts->presents)
      then(std::max(*counts->all - *counts->presents, 0), *counts->presents);
  };
  work.badges().Fetch([&work, tell] { tell(&Counts::all, work.badges().presentBox()); });
  std::make_shared<MyPresentBoxes>()->GetPaging(
      Sort::New, [tell](const auto&, int total) { tell(&Counts::presents, total); }, 1, 0);
}

void Read(const field::Map& map, const state::GameWork& work, const Letter& message,
          const ui::RequestLock& request, OnAnswer then) {
  std::make_shared<MyMessageBoxes>()->ReadPost({message.id}, AnswerOf(map, work, request, std::move(then)));
}

}  // namespace screens
