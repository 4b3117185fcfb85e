#pragma once

#include <string>
#include <vector>

#include "network/records/spots.h"
#include "network/services/resource.h"

// Services for spots, the stamp rallies that connect them, and the player's movement.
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
  static constexpr std::size_t kMostRallies = 200;  // most rallies in one request

  MyStampRallies() : ApiRequest("/my/stampRallies") {}
  // Gets all rallies that the player may see or, without `isVisibleOnly`, those with these ids. No ids mean
  // all rallies.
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

// Reports the player's movement. The server calculates the speed from the locations that all requests carry.
class MySpeeds : public ApiRequest {
 public:
  MySpeeds() : ApiRequest("/my/speeds") {}
  // Sent once: if a report is lost, the next one covers its distance too.
  void Post(OnData<records::Spots::Speed> onSuccess, OnDone onFailure = nullptr);
};

}  // namespace network::services
