#include "state/game/session/circle.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/efficacies/running_efficacy.h"

namespace state {

// The client's clock may be slightly behind the server's, so every efficacy that the server has sent counts
// as begun.
float Circle::radius() const {
  std::int64_t now = Now();
  for (const auto& efficacy : efficacies_) now = std::max<std::int64_t>(now, efficacy.applied);
  return GetRadiusByUnixTime(now);
}

float Circle::GetRadiusByUnixTime(std::int64_t unixTime, const Efficacies* efficacies) const {
  if (rankRadius_ == 0) return 0;
  float factor = hasConvenientFunctions_ ? 1 + static_cast<float>(session_.constants.circleRadiusExtra) : 1;
  float radius = rankRadius_;
  for (const auto& efficacy : efficacies != nullptr ? *efficacies : efficacies_) {
    if (unixTime < efficacy.applied || unixTime >= EndOf(efficacy)) continue;
    if (const auto row = RowOf(session_.tables, efficacy)) {
      factor *= 1 + row->efficacyCoefficient;
      radius += static_cast<float>(row->efficacyValue);
    }
  }
  return factor * radius;
}

void Circle::SetRank(float radius, bool hasConvenientFunctions) {
  rankRadius_ = radius;
  hasConvenientFunctions_ = hasConvenientFunctions;
}

}  // namespace state
