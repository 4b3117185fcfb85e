#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/event.h"

namespace masterdata {
class Database;
}
namespace save {
struct PlayerSave;
}
namespace network::records {
struct FieldEfficacy;
struct Player;
struct WalkStone;
namespace BillingItemShop {
struct PurchaseResult;
}
namespace Block {
struct PlayerUpdates;
struct RangePaintResponse;
struct StateChangingsResponse;
}  // namespace Block
namespace Players {
struct PlayerWithOtherParams;
}
namespace Spots {
struct Speed;
struct SpotsCheckinResponse;
}  // namespace Spots
}  // namespace network::records
namespace network::services {
enum class CreateError;
enum class PurchaseFailure;
}  // namespace network::services

namespace state {

class AnnounceManager;
class BadgeCounts;
class Bag;
class BlockPaints;
class Circle;
class EventWork;
class FieldEfficacies;
class FoundBoxes;
class GameFunction;
class HarvestOfDay;
class ItemBox;
class Notes;
class PlayerWork;
class RangePaint;
class ShopOffers;
class Skins;
class SpotAttributes;
class Today;
class Tutorial;
class WalkingPoints;
class Wallet;
struct GameConstants;
struct HomeState;
struct Profile;
struct Outdated;

// What the client knows about the player in this session, divided into parts. Each part has its own header in
// state/game/session and takes its own piece of a reply. If a piece is missing or can't be read, the part
// stays unchanged and is requested again with the next player package. The parts are new after each
// InitializeWork, and ignore replies after FinalizeWork.
class GameWork : public engine::Tracked {
 public:
  GameWork(const masterdata::Database& tables, save::PlayerSave& save);
  ~GameWork() override;

  void InitializeWork();
  void FinalizeWork();
  bool isEnabled() const;

  PlayerWork* playerWork() const;  // null until the first reply about the player
  const GameConstants& constants() const;
  Outdated& outdated() const;  // parts to request with the next package

  AnnounceManager& announces() const;
  BadgeCounts& badges() const;
  Bag& bag() const;
  BlockPaints& blockPaints() const;
  FoundBoxes& boxes() const;
  Circle& circle() const;
  EventWork& events() const;
  FieldEfficacies& efficacies() const;
  GameFunction& functions() const;
  HarvestOfDay& harvest() const;
  HomeState& home() const;
  ItemBox& itemBox() const;
  Notes& notes() const;
  Profile& profile() const;
  RangePaint& rangePaint() const;
  ShopOffers& shopOffers() const;
  Skins& skins() const;
  SpotAttributes& spotAttributes() const;
  Today& today() const;
  Tutorial& tutorial() const;
  WalkingPoints& walkingPoints() const;
  Wallet& wallet() const;

  // The listeners of these events stay when a session ends, unlike those of the parts.
  engine::Event<std::int32_t /*rank*/, bool /*isNews*/> onRankReached;  // not news: the rank at the start
  // The texts tell how walk stones were earned ("harvest", "rank_up", …) or on what they were spent ("happy",
  // "random_state_all", "qmp_charge", …).
  engine::Event<const std::string& /*how*/, std::int64_t /*walkStones*/> onWalkStonesEarned,
      onWalkStonesSpent;
  engine::Event<const std::string& /*spotId*/, std::int64_t /*checkinCount*/> onCheckin;
  engine::Event<std::int32_t /*itemId*/> onItemUsed;
  // Raised when the server has told new values of the player, even if nobody waited for them.
  engine::Event<> onRefreshed;

  // The Reflect functions apply replies that concern several parts.
  void ReflectPlayer(const network::records::Player& player);
  // Applies what an action on the map has changed, except for the blocks themselves.
  void ReflectChangings(const network::records::Block::StateChangingsResponse& changings);
  void ReflectRangePaint(const network::records::Block::RangePaintResponse& paint);
  void ReflectCheckin(const network::records::Spots::SpotsCheckinResponse& checkin);
  // Raises onWalkStonesSpent if the reply says that walk stones were spent.
  void ReportSpent(const std::string& onWhat, const std::optional<network::records::WalkStone>& walkStone);
  void ReflectRankExp(std::int64_t rankExp);
  // Applies what the player's movement since the last report has brought.
  void ReflectSpeed(const network::records::Spots::Speed& speed);
  void ReflectPurchase(const network::records::BillingItemShop::PurchaseResult& result);

  // -- Requests to the server. Each applies the answer to the state, and then calls back.
  using OnDone = std::function<void()>;
  void GetPlayer(OnDone onSuccess);
  // Changes the player's name or skin. A value that isn't given, or that the server refuses, stays unchanged.
  void ChangePlayer(std::optional<std::string> name, std::optional<std::int32_t> skinId, OnDone onSuccess,
                    OnDone onFailure);
  using CreateError = network::services::CreateError;
  // Creates a new player or, with a recovery code, takes over the player of that code. An account that
  // already has another player must give that one up.
  void CreatePlayer(const std::string& name, std::optional<std::int32_t> skinId,
                    const std::string& recoveryCode,
                    std::function<void(const std::string& playerId)> onSuccess,
                    std::function<void(CreateError)> onFailure, bool givesUpPlayer = false);
  // Requests everything that is outdated, at the same time. That includes parts of the last package without
  // an answer yet: they may take long, and this caller needs them too.
  void GetPlayerPackage(OnDone onSuccess);
  void GetWalkStone(OnDone onSuccess);
  using PurchaseFailure = network::services::PurchaseFailure;
  // Buys a product for walk stones: "qmp_charge", "circle_expansion", "10_notes" or any other product in the
  // table of the item shop.
  void BuyItem(const std::string& productId, std::int32_t count, OnDone onSuccess,
               std::function<void(PurchaseFailure)> onFailure);
  // Uses `count` pieces of an item that the player has.
  void UseItem(std::int32_t itemId, std::int32_t count, OnDone onSuccess, OnDone onRefused = nullptr);

  void Update();  // call this once a frame

 private:
  void Reflect(const network::records::Players::PlayerWithOtherParams& reply);
  void ReportWalkStones(const network::records::Block::StateChangingsResponse& changings);
  void ReflectPlayerUpdates(
      const network::records::Block::PlayerUpdates& updates,
      const std::optional<std::vector<network::records::FieldEfficacy>>& fieldEfficacies);

  const masterdata::Database& tables_;
  save::PlayerSave& save_;
  std::uint64_t listener_;                   // listens to replies
  double nextPackage_ = 0;                   // earliest time for a package that is needed soon
  std::shared_ptr<const Outdated> missing_;  // requested parts of the state that have no answer yet
  struct Session;
  std::unique_ptr<Session> session_;
};

}  // namespace state
