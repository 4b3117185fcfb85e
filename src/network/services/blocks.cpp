#include "network/services/blocks.h"

#include "engine/services/services.h"

namespace network::services {

using namespace network::NetworkError;
using namespace network::records::Block;

namespace Block {

void States::Get(const std::vector<std::string>& blockIds, bool fromMaster,
                 OnValues<StateResponse> onSuccess) {
  Clear();
  query_ = ListQuery("blockIds", blockIds);
  if (fromMaster) query_ += "&fromMaster=true";
  GetJson(WithValues(std::move(onSuccess)), {.parallel = Parallels::Immediate});
}

void StatesVisit::Put(const StateUpdating& stateUpdating, OnData<StateChangingsResponse> onSuccess,
                      OnDone onFailure) {
  Clear();
  PutJson(
      Repeat::ById, stateUpdating, WithData(std::move(onSuccess)),
      {.onFailure = Refusals(onFailure, {{BAD_REQUEST_BLOCK_RANGE, 400, true}}), .parallel = Parallels::P1});
}

void StatesTap::Put(const StateUpdatingsWithTapLocation& tap, OnData<StateChangingsResponse> onSuccess,
                    std::function<void(FailureReason)> onFailure) {
  Clear();
  PutJson(
      Repeat::ById, tap, WithData(std::move(onSuccess)),
      {.onFailure = Refusals(onFailure, {{{BAD_REQUEST_BLOCK_RANGE, 400, true}, FailureReason::BadBlockRange},
                                         {{BAD_REQUEST_INVALID_BLOCK_STATE_CHANGE, 400},
                                          FailureReason::InvalidIdBlockStateChange}}),
       .parallel = Parallels::P1});
}

void StatesRemote::Put(const StateUpdatingWithOtherParams& blocks, OnData<StateChangingsResponse> onSuccess,
                       std::function<void(FailureReason)> onFailure) {
  Clear();
  PutJson(
      Repeat::ById, blocks, WithData(std::move(onSuccess)),
      {.onFailure = Refusals(onFailure, {{{BAD_REQUEST_OUT_OF_QMP, 400}, FailureReason::OutOfWalkingPoints},
                                         {{BAD_REQUEST_INVALID_BLOCK_STATE_CHANGE, 400},
                                          FailureReason::InvalidIdBlockStateChange}}),
       .parallel = Parallels::P1});
}

void StatesRangePaint::Get(OnData<RangePaintOffer> onSuccess) {
  Clear();
  GetJson(WithData<RangePaintOffer>([onSuccess = std::move(onSuccess)](const auto& offer) {
    framework::Required(offer.unpainted);
    framework::Required(offer.useful);
    framework::Call(onSuccess, offer);
  }));
}

void StatesRangePaint::Put(const RangePaintUpdating& use, OnData<RangePaintResponse> onSuccess,
                           OnDone onRefused) {
  Clear();
  PutJson(Repeat::KeptDeed, use, WithData(std::move(onSuccess)),
          {.onFailure =
               Refusals(std::move(onRefused), {{BAD_REQUEST, 400}, {BAD_REQUEST_NOT_ENOUGH_POINTS, 400}}),
           .thing = kPurse});
}

void StatesRandom::Put(OnData<StateRandomResponse> onSuccess, std::function<void(FailureReason)> onFailure) {
  Clear();
  PutJson(Repeat::KeptDeed, {}, WithData(std::move(onSuccess)),
          {.onFailure = Refusals(onFailure,
                                 {{{CONFLICT_STATES_RANDOM, 400}, FailureReason::Conflict},
                                  {{BAD_REQUEST, 400}, FailureReason::Conflict},
                                  {{BAD_REQUEST_NOT_ENOUGH_POINTS, 400}, FailureReason::NotEnoughWalkStone}}),
           .parallel = Parallels::P1,
           .thing = kPurse});
}

void BgVisit::PutBgVisit(std::vector<BackgroundVisitPoint> visitPoints,
                         OnData<BackGroundVisitResponse> onSuccess, OnDone onFailure, std::string id,
                         bool isAll) {
  Clear();
  PutJson(Repeat::ById, PutBackgroudVisitBody{std::move(visitPoints), isAll}, WithData(std::move(onSuccess)),
          {.onFailure = AnyFailure(std::move(onFailure)), .parallel = Parallels::P1, .id = std::move(id)});
}

void ReservedCount::Get(OnData<ReservedCountResponse> onSuccess) {
  Clear();
  GetJson(WithData(std::move(onSuccess)));
}

}  // namespace Block

void MyBlockPercents::Put(std::vector<std::string> blockIds, OnValues<BlockPercent> onSuccess) {
  Clear();
  const BlockIds body{std::move(blockIds)};
  PutJson(Repeat::Harmless, body,
          WithData<BlockPercentsAndBlockBonus>([onSuccess = std::move(onSuccess)](const auto& percents) {
            framework::Call(onSuccess, percents.blockPercents);
          }),
          {.onFailure = [toSign = framework::StringToSign(body)](const ErrorInfo& error) {
            if (error.Is(NOT_FOUND_PLAYER)) {  // the server also answers this to a wrong signature
              engine::Services::Current().analytics->ReportException(
                  "[MyBlockPercents] Invalid Signature(StringToSign: " + toSign + ")");
            }
            return false;
          }});
}

}  // namespace network::services
