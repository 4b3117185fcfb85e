#pragma once

#include "server/call.h"

namespace server {

// The player's bag: how many there are of an item, and a change of that, which the reply tells.
int64_t CountInBag(Call& call, int item);
void ChangeBag(Call& call, int item, int64_t change);
// The whole bag, told once more, with what has been used up: the game begins each time with an empty one, and
// may have missed an answer.
void TellBag(Call& call);

// How many more the player may carry of it. Tools share the places of the item box.
int64_t RoomFor(Call& call, const rows::ItemData& item);

// What the player finds: no more than they may carry of it, and new the first time. The record of a reward's
// line.
json GiveItem(Call& call, int item, int64_t count);

// Takes so many and does what they are for. Of those that make the bag larger, only as many as still help.
void UseItem(Call& call, int item, int64_t count = 1);
// More places in it, as far as a bag can grow.
void WidenBag(Call& call, int64_t places);

// Bodies with a mark in the list of skins are everybody's; all others are costumes, which lie in the bag.
bool OwnsSkin(Call& call, const rows::Skin& skin);
// What the next completed rally brings: a costume that the player doesn't have yet, else walk stones.
town::Text PrizeOfRally(Call& call);
// Gives it for the rally of that name. A letter says so.
void RewardRally(Call& call, const town::Text& rally);

}  // namespace server
