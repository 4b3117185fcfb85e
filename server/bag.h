#pragma once

#include "server/call.h"

namespace server {

// Reading and changing the number of an item in the player's bag. The reply contains each change.
int64_t CountInBag(Call& call, int item);
void ChangeBag(Call& call, int item, int64_t change);
// Adds the whole bag to the reply, including items that were used up. The game needs it at its start, and
// after it may have missed an answer.
void TellBag(Call& call);

// Whether the player may carry more than a hundred of the item.
bool IsPiece(const rows::ItemData& item);
// Whether one more of the item has a use for the player. Souvenirs have none, nor have items that expand the
// bag once those in it are enough for its largest size.
bool IsOfUse(Call& call, const rows::ItemData& item);

// Returns how many more of an item the player may carry. All tools together share the places of the item box.
// Returns 0 for items that the player can't use any more.
int64_t RoomFor(Call& call, const rows::ItemData& item);

// What the player gets for finding `count` items: those that fit into the bag besides `others`, which are
// already on their way, and one walk stone for every ten of the rest, rounded up. Rare useful items are never
// replaced: if they don't fit, they wait among the presents.
struct Found {
  int64_t count = 0, stones = 0;
};
Found FindThings(Call& call, int item, int64_t count, int64_t others = 0);

// Saves tenths of walk stones for the player. Returns the whole stones that have come together, for the
// caller to credit.
int64_t WholeStones(Call& call, int64_t tenths);

// Gives the player an item, up to the number that they may carry, and returns the record for the list of
// rewards. The item is marked as new the first time.
json GiveItem(Call& call, int item, int64_t count);

// Uses up an item and applies its effects. Of items that expand the bag, it uses only as many as still have
// an effect. The parts of a set stay in the bag while their effect is running.
void UseItem(Call& call, int item, int64_t count = 1);
// Adds places to the bag. Refuses the request if the bag already has its largest size.
void WidenBag(Call& call, int64_t places);

// Whether the player has the skin. Skins that are marked as bodies belong to everybody; all others are
// costumes in the bag.
bool OwnsSkin(Call& call, const rows::Skin& skin);
// Returns the reward for the next completed rally: a new costume for every third one, walk stones for the
// others.
town::Text PrizeOfRally(Call& call);
// Counts a completed rally, gives the reward, and sends a letter about it.
void RewardRally(Call& call, const town::Text& rally);

}  // namespace server
