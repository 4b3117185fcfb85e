#pragma once

#include <string>
#include <vector>

#include "network/records/spots.h"
#include "network/services/resource.h"

// Spots, the rallies that lead from one to the next, and the way between them.
namespace App::Network::Service::My {

class MySpots : public ApiRequest {
 public:
  MySpots() : ApiRequest("/my/spots") {}
  void Get(const std::vector<std::string>& spotIds, OnValues<Entity::SpotsResponse> onSuccess);
};

class MySpotsCheckin : public ApiRequest {
 public:
  MySpotsCheckin() : ApiRequest("/my/spots/checkin") {}
  void Put(const std::string& spotId, OnData<Entity::Spots::SpotsCheckinResponse> onSuccess,
           OnCode onFailure = nullptr);
};

class MyStampRallies : public ApiRequest {
 public:
  static constexpr std::size_t MaxStampRalliesCount = 200;  // in one request

  MyStampRallies() : ApiRequest("/my/stampRallies") {}
  // All that the player may see, or those of the list, or all there are.
  void Get(bool isVisibleOnly, const std::vector<std::int32_t>& stampRallyIds,
           OnValues<Entity::StampRalliesResponse> onSuccess);

 private:
  using Replies = std::vector<Entity::StampRalliesResponse>;
  void GetBatch(const std::vector<std::int32_t>& ids, const Replies& replies,
                const OnValues<Entity::StampRalliesResponse>& onSuccess);
};

class MyStampRalliesSpots : public ApiRequest {
 public:
  MyStampRalliesSpots() : ApiRequest("/my/stampRallies/spots") {}
  void Get(std::int32_t stampRallyId, OnValues<Entity::SpotsResponse> onSuccess);
};

// The server works out the speed from the locations that all requests carry.
class MySpeeds : public ApiRequest {
 public:
  MySpeeds() : ApiRequest("/my/speeds") {}
  void Post(OnData<Entity::Spots::Speed> onSuccess, OnDone onFailure = nullptr);
};

}  // namespace App::Network::Service::My
