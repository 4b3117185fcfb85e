#pragma once

#include <string>
#include <vector>

#include "network/records/spots.h"
#include "network/services/resource.h"

// Spots, the rallies that lead from one to the next, and the way between them.
namespace network::services {

class MySpots : public ApiRequest {
 public:
  MySpots() : ApiRequest("/my/spots") {}
  void Get(const std::vector<std::string>& spotIds, OnValues<records::SpotsResponse> onSuccess);
};

class MySpotsCheckin : public ApiRequest {
 public:
  MySpotsCheckin() : ApiRequest("/my/spots/checkin") {}
  void Put(const std::string& spotId, OnData<records::Spots::SpotsCheckinResponse> onSuccess,
           OnCode onFailure = nullptr);
};

class MyStampRallies : public ApiRequest {
 public:
  static constexpr std::size_t kMostRallies = 200;  // in one request

  MyStampRallies() : ApiRequest("/my/stampRallies") {}
  // All that the player may see, or those of the list, or all there are.
  void Get(bool isVisibleOnly, const std::vector<std::int32_t>& stampRallyIds,
           OnValues<records::StampRalliesResponse> onSuccess);

 private:
  using Replies = std::vector<records::StampRalliesResponse>;
  void GetBatch(const std::vector<std::int32_t>& ids, const Replies& replies,
                const OnValues<records::StampRalliesResponse>& onSuccess);
};

class MyStampRalliesSpots : public ApiRequest {
 public:
  MyStampRalliesSpots() : ApiRequest("/my/stampRallies/spots") {}
  void Get(std::int32_t stampRallyId, OnValues<records::SpotsResponse> onSuccess);
};

// The server works out the speed from the locations that all requests carry.
class MySpeeds : public ApiRequest {
 public:
  MySpeeds() : ApiRequest("/my/speeds") {}
  // Sent once: the next report covers the way of a lost one.
  void Post(OnData<records::Spots::Speed> onSuccess, OnDone onFailure = nullptr);
};

}  // namespace network::services
