#pragma once

#include "server/call.h"

// What the server writes to a player: messages, which stay and can be read again, and presents, which wait
// for some days and are gone once they are taken.
namespace server {

struct Gift {
  int64_t stones = 0, notes = 0;
  int item = 0, count = 0, walkingPoints = 0;  // presents only
};

void SendMessage(Call& call, const town::Text& title, const town::Text& text, const Gift& gift);
void SendPresent(Call& call, const town::Text& why, const Gift& gift, int64_t days);
// Presents that the game words itself.
void SendAreaBonus(Call& call, const town::RegionFacts& area, int walkingPoints);
void TellBatchPaint(Call& call, int64_t blocks);

// Presents that can't be taken any more, as the player has enough of what is in them, become one of walk
// stones.
void ExchangeStuckPresents(Call& call);

void Welcome(Call& call);
void GreetOnNewDay(Call& call);
// What somebody reads when the game first opens on a new day. Any answer may be lost: it is told until the
// game goes on.
json WelcomeBack(Call& call);
void EndWelcomeBack(Call& call);
void CongratulateOnRank(Call& call, int rank);

// Letters are kept in both languages: the player may change his.
json InPlayersLanguage(const Call& call, json letter);

// Newest first, without those whose time has passed.
std::vector<json> Messages(Call& call);
std::vector<json> Presents(Call& call);
// How many letters and presents somebody should still read or take.
int WaitingLetters(Call& call);

}  // namespace server
