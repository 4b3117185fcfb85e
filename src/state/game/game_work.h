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

// What the client knows of the player in this session, in parts; each has a header of its own in
// state/game/session, and takes its own piece of a reply. A piece that a reply leaves out, or that can't be
// read, stays as it was and is fetched anew with the next player package. One object of the first scene owns
// them; they are new with each InitializeWork and let replies go by after FinalizeWork.
class GameWork : public engine::Tracked {
 public:
  GameWork(const masterdata::Database& tables, save::PlayerSave& save);
  ~GameWork() override;

  void InitializeWork();
  void FinalizeWork();
  bool isEnabled() const;

  PlayerWork* playerWork() const;  // none until the first reply about the player
  const GameConstants& constants() const;
  Outdated& outdated() const;  // for the next package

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

  // These events outlast a session, unlike those of the parts.
  engine::Event<std::int32_t /*rank*/, bool /*isNews*/> onRankReached;  // no news: the session begins with it
  // By "harvest", "rank_up", … and on "happy", "random_state_all", "qmp_charge", …
  engine::Event<const std::string& /*how*/, std::int64_t /*walkStones*/> onWalkStonesEarned,
      onWalkStonesSpent;
  engine::Event<const std::string& /*spotId*/, std::int64_t /*checkinCount*/> onCheckin;
  engine::Event<std::int32_t /*itemId*/> onItemUsed;

  // Replies that tell of several parts.
  void ReflectPlayer(const network::records::Player& player);
  // What an action on the map has changed, apart from the blocks themselves.
  void ReflectChangings(const network::records::Block::StateChangingsResponse& changings);
  void ReflectRangePaint(const network::records::Block::RangePaintResponse& paint);
  void ReflectCheckin(const network::records::Spots::SpotsCheckinResponse& checkin);
  // What the walk stones of a reply went for.
  void ReportSpent(const std::string& onWhat, const std::optional<network::records::WalkStone>& walkStone);
  void ReflectRankExp(std::int64_t rankExp);
  // What the walk since the last report has brought.
  void ReflectSpeed(const network::records::Spots::Speed& speed);
  void ReflectPurchase(const network::records::BillingItemShop::PurchaseResult& result);

  // -- Asks the server. Each writes the answer into the state, and calls back after that.
  using OnDone = std::function<void()>;
  void GetPlayer(OnDone onSuccess);
  // Gives the player another name or skin. What isn't given, or what the server refuses, stays as it was.
  void ChangePlayer(std::optional<std::string> name, std::optional<std::int32_t> skinId, OnDone onSuccess,
                    OnDone onFailure);
  using CreateError = network::services::CreateError;
  // Without a recovery code a new player; with one, the player that it stands for. An account that has
  // another one has to give that up.
  void CreatePlayer(const std::string& name, std::optional<std::int32_t> skinId,
                    const std::string& recoveryCode,
                    std::function<void(const std::string& playerId)> onSuccess,
                    std::function<void(CreateError)> onFailure, bool givesUpPlayer = false);
  // All that is outdated, at the same time, and what the last package still lacks: that may
  // be long in coming, and whoever asks now needs it, too.
  void GetPlayerPackage(OnDone onSuccess);
  void GetWalkStone(OnDone onSuccess);
  using PurchaseFailure = network::services::PurchaseFailure;
  // For walk stones: "qmp_charge", "circle_expansion", "10_notes" and what else the table of the item shop
  // sells.
  void BuyItem(const std::string& productId, std::int32_t count, OnDone onSuccess,
               std::function<void(PurchaseFailure)> onFailure);
  // Uses so many of an item that the player has.
  void UseItem(std::int32_t itemId, std::int32_t count, OnDone onSuccess, OnDone onRefused = nullptr);

  void Update();  // once a frame

 private:
  void Reflect(const network::records::Players::PlayerWithOtherParams& reply);
  void ReportWalkStones(const network::records::Block::StateChangingsResponse& changings);
  void ReflectPlayerUpdates(
      const network::records::Block::PlayerUpdates& updates,
      const std::optional<std::vector<network::records::FieldEfficacy>>& fieldEfficacies);

  const masterdata::Database& tables_;
  save::PlayerSave& save_;
  std::uint64_t listener_;                   // of replies
  double nextPackage_ = 0;                   // the earliest time for one that is wanted soon
  std::shared_ptr<const Outdated> missing_;  // of the last package: what has no answer yet
  struct Session;
  std::unique_ptr<Session> session_;
};

}  // namespace state
