#include "field/city/city_block_updater.h"

#include <fmt/format.h>

#include <unordered_set>

namespace field::CityBlockUpdater {

namespace services = network::services::Block;
namespace records = network::records::Block;

void GetStates(const Ids& blockIds, std::function<void(const States&)> onSuccess, bool fromMaster) {
  std::make_shared<services::States>()->Get(blockIds, fromMaster, [=](const States& states) {
    States all = states;
    std::unordered_set<std::string> named;
    for (const auto& state : states) named.insert(state.blockId);
    for (const std::string& id : blockIds) {
      if (named.insert(id).second) all.emplace_back().blockId = id;
    }
    onSuccess(all);
  });
}

void Visited(const Ids& blockIds, OnChanged onSuccess, OnFailure onFailure) {
  std::make_shared<services::StatesVisit>()->Put(
      {.blockIds = blockIds, .useWowType = {}},
      [=](const Changings& changings) { onSuccess(changings, blockIds); }, [=] { onFailure(blockIds); });
}

void Tap(const Ids& blockIds, const engine::GeoPoint& location, OnChanged onSuccess, OnFailure onFailure) {
  records::StateUpdatingsWithTapLocation tap;
  tap.blockIds = blockIds;
  tap.lat = fmt::format("{}", location.latitude);  // as short as it reads back to the same number
  tap.lng = fmt::format("{}", location.longitude);
  std::make_shared<services::StatesTap>()->Put(
      tap, [=](const Changings& changings) { onSuccess(changings, blockIds); },
      [=](auto) { onFailure(blockIds); });
}

void RemoteState(const Ids& blockIds, OnChanged onSuccess, OnFailure onFailure,
                 OnFailure onShortageWalkingPoints) {
  std::make_shared<services::StatesRemote>()->Put(
      {.blockIds = blockIds}, [=](const Changings& changings) { onSuccess(changings, blockIds); },
      [=](services::StatesRemote::FailureReason reason) {
        (reason == services::StatesRemote::FailureReason::OutOfWalkingPoints ? onShortageWalkingPoints
                                                                             : onFailure)(blockIds);
      });
}

void RangePaint(records::UseRangePaintType useWowType,
                std::function<void(const records::RangePaintResponse&)> onSuccess) {
  std::make_shared<services::StatesRangePaint>()->Put(useWowType, std::move(onSuccess));
}

void Random(std::function<void(const records::StateRandomResponse&)> onSuccess,
            std::function<void()> onFailure) {
  std::make_shared<services::StatesRandom>()->Put(std::move(onSuccess), [=](auto) { onFailure(); });
}

}  // namespace field::CityBlockUpdater
