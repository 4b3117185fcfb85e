#pragma once

#include <string>
#include <vector>

#include "network/records/blocks.h"
#include "network/services/resource.h"

// Services for the blocks of the map: their state for the player, and everything the player does to them.
// Actions carry an id, so that the server applies them only once.
namespace network::services::Block {

class States : public ApiRequest {
 public:
  States() : ApiRequest("/my/states") {}
  void Get(const std::vector<std::string>& blockIds, bool fromMaster,
           OnValues<records::Block::StateResponse> onSuccess);
};

class StatesVisit : public ApiRequest {
 public:
  StatesVisit() : ApiRequest("/my/states/visit") {}
  void Put(const records::Block::StateUpdating& stateUpdating,
           OnData<records::Block::StateChangingsResponse> onSuccess, OnDone onFailure = nullptr);
};

class StatesTap : public ApiRequest {
 public:
  enum class FailureReason { None, BadBlockRange, InvalidIdBlockStateChange };

  StatesTap() : ApiRequest("/my/states/tap") {}
  void Put(const records::Block::StateUpdatingsWithTapLocation& tap,
           OnData<records::Block::StateChangingsResponse> onSuccess,
           std::function<void(FailureReason)> onFailure = nullptr);
};

class StatesRemote : public ApiRequest {
 public:
  enum class FailureReason { None, OutOfWalkingPoints, InvalidIdBlockStateChange };

  StatesRemote() : ApiRequest("/my/states/remote") {}
  void Put(const records::Block::StateUpdatingWithOtherParams& blocks,
           OnData<records::Block::StateChangingsResponse> onSuccess,
           std::function<void(FailureReason)> onFailure = nullptr);
};

class StatesRangePaint : public ApiRequest {
 public:
  StatesRangePaint() : ApiRequest("/my/states/happy") {}
  void Get(OnData<records::Block::RangePaintOffer> onSuccess);
  void Put(const records::Block::RangePaintUpdating& use,
           OnData<records::Block::RangePaintResponse> onSuccess, OnDone onRefused = nullptr);
};

class StatesRandom : public ApiRequest {
 public:
  enum class FailureReason { None, Conflict, NotEnoughWalkStone };

  static constexpr char kPath[] = "/my/states/random";
  StatesRandom() : ApiRequest(kPath) {}
  void Put(OnData<records::Block::StateRandomResponse> onSuccess,
           std::function<void(FailureReason)> onFailure = nullptr);
};

// Reports where the player walked while the server couldn't be reached.
class BgVisit : public ApiRequest {
 public:
  BgVisit() : ApiRequest("/my/states/bgVisit") {}
  // Sends the points once, without retries. The caller gets every failure and decides when to try again, with
  // the same id.
  void PutBgVisit(std::vector<records::Block::BackgroundVisitPoint> visitPoints,
                  OnData<records::Block::BackGroundVisitResponse> onSuccess, OnDone onFailure = nullptr,
                  std::string id = "", bool isAll = false);
};

class ReservedCount : public ApiRequest {
 public:
  ReservedCount() : ApiRequest("/my/states/reservedCount") {}
  void Get(OnData<records::Block::ReservedCountResponse> onSuccess);
};

}  // namespace network::services::Block

namespace network::services {

// Requests how much of larger regions is painted.
class MyBlockPercents : public ApiRequest {
 public:
  MyBlockPercents() : ApiRequest("/my/blockPercents") {}
  void Put(std::vector<std::string> blockIds, OnValues<records::Block::BlockPercent> onSuccess);
};

}  // namespace network::services
