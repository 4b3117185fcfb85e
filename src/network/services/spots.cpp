#include "network/services/spots.h"

#include <algorithm>

namespace network::services {

using namespace network::NetworkError;
using records::SpotsResponse;
using records::StampRalliesResponse;

void MySpots::Get(const std::vector<std::string>& spotIds, OnValues<SpotsResponse> onSuccess) {
  Clear();
  query_ = ListQuery("spotIds", spotIds);
  GetJson(WithValues(std::move(onSuccess)));
}

void MySpotsCheckin::Put(const std::string& spotId, OnData<records::Spots::SpotsCheckinResponse> onSuccess,
                         OnCode onFailure) {
  Clear();
  PutJson(
      Repeat::KeptDeed, records::Spots::Spot{spotId}, WithData(std::move(onSuccess)),
      {.onFailure = Refusals(onFailure, {{SPOTS_INVALID}, {SPOTS_NOTFOUND}, {SPOTS_RESTRICTED_BY_TIME}})});
}

void MyStampRallies::Get(bool isVisibleOnly, const std::vector<std::int32_t>& stampRallyIds,
                         OnValues<StampRalliesResponse> onSuccess) {
  Clear();
  if (isVisibleOnly) query_ = "_filter=visible";
  GetBatch(isVisibleOnly ? std::vector<std::int32_t>() : stampRallyIds, {}, onSuccess);
}

void MyStampRallies::GetBatch(const std::vector<std::int32_t>& ids, const Replies& replies,
                              const OnValues<StampRalliesResponse>& onSuccess) {
  const auto end = ids.begin() + static_cast<std::ptrdiff_t>(std::min(ids.size(), kMostRallies));
  if (!ids.empty()) query_ = ListQuery("stampRallyIds", std::vector(ids.begin(), end));
  GetJson<List<StampRalliesResponse>>(
      [=, this, rest = std::vector(end, ids.end())](const std::optional<List<StampRalliesResponse>>& reply) {
        const Replies& values = framework::Required(framework::Required(reply).data).values;
        Replies all = replies;
        all.insert(all.end(), values.begin(), values.end());
        if (!rest.empty()) return GetBatch(rest, all, onSuccess);
        framework::Call(onSuccess, all);
      });
}

void MyStampRalliesSpots::Get(std::int32_t stampRallyId, OnValues<SpotsResponse> onSuccess) {
  Clear();
  query_ = fmt::format("stampRallyId={}", stampRallyId);
  GetJson(WithValues(std::move(onSuccess)));
}

void MySpeeds::Post(OnData<records::Spots::Speed> onSuccess, OnDone onFailure) {
  Clear();
  // The reply has no data when nothing has changed.
  const OnReply<Resource<records::Spots::Speed>> take = [onSuccess =
                                                             std::move(onSuccess)](const auto& reply) {
    if (reply && reply->data) framework::Call(onSuccess, *reply->data);
  };
  PostJson(Repeat::Harmless, {}, take, {.onFailure = AnyFailure(std::move(onFailure))});
}

}  // namespace network::services
