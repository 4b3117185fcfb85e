#pragma once

#include "server/call.h"

// The server's letters to a player: messages, which stay, and presents, which wait for some days and
// disappear when they are taken.
namespace server {

struct Gift {
  int64_t stones = 0, notes = 0;
  int item = 0, count = 0, walkingPoints = 0;  // only in presents, not in messages
};

void SendMessage(Call& call, const town::Text& title, const town::Text& text, const Gift& gift);
void SendPresent(Call& call, const town::Text& why, const Gift& gift, int64_t days);
// Send presents whose text is part of the game.
void SendAreaBonus(Call& call, const town::RegionFacts& area, int walkingPoints);
void TellBatchPaint(Call& call, int64_t blocks);

// Exchanges presents that can't be taken any more, because the player has enough of the item, for one present
// of walk stones.
void ExchangeStuckPresents(Call& call);

void Welcome(Call& call);
void GreetOnNewDay(Call& call);
// Returns the news for the first start on a new day. They are repeated until EndWelcomeBack is called,
// because an answer may be lost.
json WelcomeBack(Call& call);
void EndWelcomeBack(Call& call);
void CongratulateOnRank(Call& call, int rank);

// Returns the letter in the player's language. Letters are stored in both languages, as the player may change
// it.
json InPlayersLanguage(const Call& call, json letter);

// Returns the player's messages, newest first, without expired ones.
std::vector<json> Messages(Call& call);
std::vector<json> Presents(Call& call);
// Returns the number of unread letters and untaken presents.
int WaitingLetters(Call& call);

}  // namespace server
