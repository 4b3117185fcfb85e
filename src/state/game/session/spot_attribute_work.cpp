#include "state/game/session/spot_attribute_work.h"

#include "state/game/reading/reading.h"

namespace state {
namespace {

constexpr std::int64_t kOpen = -1;

std::int64_t ReadTime(const std::string& text, std::int64_t otherwise) {
  return text.empty() ? otherwise : ReadCount("period of a spot attribute", text).value_or(otherwise);
}

}  // namespace

SpotAttributeWork::SpotAttributeWork(const network::records::SpotAttribute& attribute,
                                     const SpotAttributeWork* known)
    : id(attribute.attributeId),
      name(attribute.name),
      description(attribute.description),
      availablePeriodStartTime(
          ReadTime(attribute.availablePeriodStartTime, known ? known->availablePeriodStartTime : kOpen)),
      availablePeriodEndTime(
          ReadTime(attribute.availablePeriodEndTime, known ? known->availablePeriodEndTime : kOpen)),
      logoId(attribute.logoId),
      checkinCode(attribute.spotCheckinCode),
      checkinActions(attribute.spotCheckinActions),
      spotDescription(attribute.spotDescription),
      spotPictureId(attribute.spotPictureId) {
  if (known == nullptr) return;
  for (const auto text :
       {&SpotAttributeWork::name, &SpotAttributeWork::description, &SpotAttributeWork::checkinCode,
        &SpotAttributeWork::spotDescription, &SpotAttributeWork::spotPictureId}) {
    if ((this->*text).empty()) this->*text = known->*text;
  }
  if (logoId <= 0) logoId = known->logoId;
  if (checkinActions.empty()) checkinActions = known->checkinActions;
}

bool SpotAttributeWork::IsAvailableAt(std::int64_t time) const {
  if (time == 0) time = NowMilliseconds();
  const bool hasBegun = availablePeriodStartTime < 0 || availablePeriodStartTime <= time;
  return hasBegun && (availablePeriodEndTime < 0 || time <= availablePeriodEndTime);
}

}  // namespace state
