#pragma once

#include "server/call.h"

namespace server {

// The player's bag: how many there are of an item, and a change of that, which the reply tells.
int64_t CountInBag(Call& call, int item);
void ChangeBag(Call& call, int item, int64_t change);
// The whole bag, told once more, with what has been used up: the game begins each time with an empty one, and
// may have missed an answer.
void TellBag(Call& call);

// Small things, which a player may have by the hundred.
bool IsPiece(const rows::ItemData& item);
// Whether it does anything for the player: a souvenir doesn't, nor does a cloth once the bag is as large as
// it gets.
bool IsOfUse(Call& call, const rows::ItemData& item);

// How many more the player may carry of it. Tools share the places of the item box. There is no room for what
// has become useless.
int64_t RoomFor(Call& call, const rows::ItemData& item);

// What the player gets who finds so many, besides others that are on their way already. In place of what
// neither fits nor is worth waiting for, there are walk stones: one for ten things, and for a smaller find.
struct Found {
  int64_t count = 0, stones = 0;
};
Found FindThings(Call& call, int item, int64_t count, int64_t others = 0);

// Tenths of walk stones add up: the whole ones that the player gets now.
int64_t WholeStones(Call& call, int64_t tenths);

// What the player finds: no more than they may carry of it, and new the first time. The record of a reward's
// line.
json GiveItem(Call& call, int item, int64_t count);

// Takes so many and does what they are for. Of those that make the bag larger, only as many as still help.
// The parts of a set whose effect is running already stay in the bag.
void UseItem(Call& call, int item, int64_t count = 1);
// More places in it, as far as a bag can grow.
void WidenBag(Call& call, int64_t places);

// Bodies with a mark in the list of skins are everybody's; all others are costumes, which lie in the bag.
bool OwnsSkin(Call& call, const rows::Skin& skin);
// What the next completed rally brings: every third one a costume that the player doesn't have yet, the
// others walk stones.
town::Text PrizeOfRally(Call& call);
// Counts the rally of that name, and gives the prize for it. A letter says so.
void RewardRally(Call& call, const town::Text& rally);

}  // namespace server
