#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "network/services/blocks.h"

// The requests of the city map. Replies come back with the ids that were sent; a block that the server
// doesn't know reads as one without a state.
namespace field::CityBlockUpdater {

using Ids = std::vector<std::string>;
using States = std::vector<network::records::Block::StateResponse>;
using Changings = network::records::Block::StateChangingsResponse;
using OnChanged = std::function<void(const Changings& changings, const Ids& blockIds)>;
using OnFailure = std::function<void(const Ids& blockIds)>;

void GetStates(const Ids& blockIds, std::function<void(const States&)> onSuccess, bool fromMaster);
void Visited(const Ids& blockIds, OnChanged onSuccess, OnFailure onFailure);
void Tap(const Ids& blockIds, const engine::GeoPoint& location, OnChanged onSuccess, OnFailure onFailure);
void RemoteState(const Ids& blockIds, OnChanged onSuccess, OnFailure onFailure,
                 OnFailure onShortageWalkingPoints);
void RangePaint(network::records::Block::UseRangePaintType useWowType,
                std::function<void(const network::records::Block::RangePaintResponse&)> onSuccess);
void Random(std::function<void(const network::records::Block::StateRandomResponse&)> onSuccess,
            std::function<void()> onFailure);

}  // namespace field::CityBlockUpdater
