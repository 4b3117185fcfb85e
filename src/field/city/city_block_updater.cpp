#include "field/city/city_block_updater.h"

#include <fmt/format.h>

#include <unordered_set>

namespace App::Field::Maps::CityBlockUpdater {

namespace Service = Network::Service::Block;
namespace Entity = Network::Entity::Block;

void GetStates(const Ids& blockIds, std::function<void(const States&)> onSuccess, bool fromMaster) {
  std::make_shared<Service::States>()->Get(blockIds, fromMaster, [=](const States& states) {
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
  std::make_shared<Service::StatesVisit>()->Put(
      {.blockIds = blockIds, .useWowType = {}},
      [=](const Changings& changings) { onSuccess(changings, blockIds); }, [=] { onFailure(blockIds); });
}

void Tap(const Ids& blockIds, const engine::GeoPoint& location, OnChanged onSuccess, OnFailure onFailure) {
  Entity::StateUpdatingsWithTapLocation tap;
  tap.blockIds = blockIds;
  tap.lat = fmt::format("{}", location.latitude);  // as short as it reads back to the same number
  tap.lng = fmt::format("{}", location.longitude);
  std::make_shared<Service::StatesTap>()->Put(
      tap, [=](const Changings& changings) { onSuccess(changings, blockIds); },
      [=](auto) { onFailure(blockIds); });
}

void RemoteState(const Ids& blockIds, OnChanged onSuccess, OnFailure onFailure,
                 OnFailure onShortageWalkingPoints) {
  std::make_shared<Service::StatesRemote>()->Put(
      {.blockIds = blockIds}, [=](const Changings& changings) { onSuccess(changings, blockIds); },
      [=](Service::StatesRemote::FailureReason reason) {
        (reason == Service::StatesRemote::FailureReason::OutOfWalkingPoints ? onShortageWalkingPoints
                                                                            : onFailure)(blockIds);
      });
}

void RangePaint(Entity::UseRangePaintType useWowType,
                std::function<void(const Entity::RangePaintResponse&)> onSuccess) {
  std::make_shared<Service::StatesRangePaint>()->Put(useWowType, std::move(onSuccess));
}

void Random(std::function<void(const Entity::StateRandomResponse&)> onSuccess,
            std::function<void()> onFailure) {
  std::make_shared<Service::StatesRandom>()->Put(std::move(onSuccess), [=](auto) { onFailure(); });
}

}  // namespace App::Field::Maps::CityBlockUpdater
