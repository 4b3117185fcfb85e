#pragma once

namespace server {

// The kinds of a player's records, which share one table with kind and id. These names are stored.
struct RecordKind {
  const char* name;
};

namespace kinds {

inline constexpr RecordKind kAchievement{"achievement"};   // time at which the reward was taken
inline constexpr RecordKind kChange{"change"};             // number of the sign-in that last changed a thing
inline constexpr RecordKind kCheckin{"checkin"};           // only in older worlds
inline constexpr RecordKind kEarlier{"earlier"};           // data from the earlier app
inline constexpr RecordKind kGreeted{"greeted"};           // earlier days on which the player was greeted
inline constexpr RecordKind kHarvest{"harvest"};           // walk stones from fields, by day
inline constexpr RecordKind kImage{"image"};               // the only kind that isn't JSON
inline constexpr RecordKind kItem{"item"};                 // number in the bag
inline constexpr RecordKind kItemProduct{"item-product"};  // number of purchases
inline constexpr RecordKind kMap{"map"};  // shared by all players: the map for which regions were counted
inline constexpr RecordKind kMessage{"message"};
inline constexpr RecordKind kNote{"note"};
inline constexpr RecordKind kPayment{"payment"};
inline constexpr RecordKind kPresent{"present"};
inline constexpr RecordKind kPurse{"purse"};  // the id is "tenths": tenths of a walk stone
inline constexpr RecordKind kRecovery{"recovery"};
inline constexpr RecordKind kReserved{"reserved"};           // as below, for a walk; only in older worlds
inline constexpr RecordKind kReservedRide{"reserved-ride"};  // when a ride has passed the unpainted block
inline constexpr RecordKind kReturn{"return"};  // the id is "days": days since the player's last visit
inline constexpr RecordKind kSignIn{"sign-in"};
inline constexpr RecordKind kSteps{"ladder"};  // shared by all players: number of completed upgrades
inline constexpr RecordKind kStonePurchases{"stone-purchases"};  // purchases of a product in a period
inline constexpr RecordKind kWhole{"whole"};                     // regions that were reported as complete

}  // namespace kinds

}  // namespace server
