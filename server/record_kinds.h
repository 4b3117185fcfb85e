#pragma once

namespace server {

// A player's many small things lie in one table, by kind and id. These names are stored.
struct RecordKind {
  const char* name;
};

namespace kinds {

inline constexpr RecordKind kAchievement{"achievement"};  // when its reward was taken
inline constexpr RecordKind kChange{"change"};  // after how many sign-ins something was changed last
inline constexpr RecordKind kCheckin{"checkin"};
inline constexpr RecordKind kEarlier{"earlier"};           // what was taken over from the earlier app
inline constexpr RecordKind kGreeted{"greeted"};           // the days before the last one that was counted
inline constexpr RecordKind kHarvest{"harvest"};           // how many walk stones a day has brought
inline constexpr RecordKind kImage{"image"};               // the only one that isn't JSON
inline constexpr RecordKind kItem{"item"};                 // how many the bag holds
inline constexpr RecordKind kItemProduct{"item-product"};  // how often it was bought
inline constexpr RecordKind kMap{"map"};                   // the world's: of which its regions were counted
inline constexpr RecordKind kMessage{"message"};
inline constexpr RecordKind kNote{"note"};
inline constexpr RecordKind kPayment{"payment"};
inline constexpr RecordKind kPresent{"present"};
inline constexpr RecordKind kPurse{"purse"};  // "tenths": of a walk stone
inline constexpr RecordKind kRecovery{"recovery"};
inline constexpr RecordKind kReserved{"reserved"};  // when a block was walked that is still to be painted
inline constexpr RecordKind kReservedRide{"reserved-ride"};  // the same for one that was passed on a ride
inline constexpr RecordKind kReturn{"return"};               // "days": since the player was here before
inline constexpr RecordKind kSignIn{"sign-in"};
inline constexpr RecordKind kSteps{"ladder"};  // the world's: how many of Upgrade it has taken
inline constexpr RecordKind kStonePurchases{"stone-purchases"};  // how many of a product in a period
inline constexpr RecordKind kWhole{"whole"};                     // regions of which the player was told

}  // namespace kinds

}  // namespace server
