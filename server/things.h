#pragma once

namespace server {

// A player's many small things lie in one table, by kind and id. These names are stored.
struct Kind {
  const char* name;
};

namespace kinds {

inline constexpr Kind kAchievement{"achievement"};  // when its reward was taken
inline constexpr Kind kChange{"change"};            // after how many sign-ins something was changed last
inline constexpr Kind kCheckin{"checkin"};
inline constexpr Kind kEarlier{"earlier"};           // what was taken over from the earlier app
inline constexpr Kind kGreeted{"greeted"};           // the days before the last one that was counted
inline constexpr Kind kHarvest{"harvest"};           // how many walk stones a day has brought
inline constexpr Kind kImage{"image"};               // the only one that isn't JSON
inline constexpr Kind kItem{"item"};                 // how many the bag holds
inline constexpr Kind kItemProduct{"item-product"};  // how often it was bought
inline constexpr Kind kMap{"map"};                   // the world's: of which its regions were counted
inline constexpr Kind kMessage{"message"};
inline constexpr Kind kNote{"note"};
inline constexpr Kind kPayment{"payment"};
inline constexpr Kind kPresent{"present"};
inline constexpr Kind kPurse{"purse"};  // "tenths": of a walk stone
inline constexpr Kind kRecovery{"recovery"};
inline constexpr Kind kReserved{"reserved"};           // when a block was walked that is still to be painted
inline constexpr Kind kReservedRide{"reserved-ride"};  // the same for one that was passed on a ride
inline constexpr Kind kReturn{"return"};               // "days": since the player was here before
inline constexpr Kind kSignIn{"sign-in"};
inline constexpr Kind kSteps{"ladder"};                    // the world's: how many of Upgrade it has taken
inline constexpr Kind kStonePurchases{"stone-purchases"};  // how many of a product in a period
inline constexpr Kind kWhole{"whole"};                     // regions of which the player was told

}  // namespace kinds

}  // namespace server
