#include "save/user_data.h"

namespace save {
namespace {

using Visit = std::int32_t UserData::*;

bool ExistBadge(Visit visit) {
  const auto since = UserDataUtilities::GetTimeSpan(UserData::instance().*visit);
  return since >= std::chrono::days(UserDataUtilities::DAY_TO_SHOW_BADGE_PURCHASE_MENU);
}

void DeleteBadge(Visit visit) {
  if (!ExistBadge(visit)) return;
  UserData& user = UserData::instance();
  user.*visit = framework::TimeManager::instance()->GetUnixTime();
  user.Save();
}

}  // namespace

std::chrono::seconds UserDataUtilities::GetTimeSpan(std::int64_t pastUnixTime) {
  using framework::TimeManager;
  return engine::Ref<TimeManager>(TimeManager::instance())->GetDateTime() -
         TimeManager::UnixTimeToDate(pastUnixTime);
}

bool UserDataUtilities::ExistBadgeWalkStoneShop() { return ExistBadge(&UserData::visitWalkStoneShopTime); }
bool UserDataUtilities::ExistBadgeConvenientFunction() {
  return ExistBadge(&UserData::visitConvenientFunctionTime);
}
void UserDataUtilities::DeleteBadgeWalkStoneShop() { DeleteBadge(&UserData::visitWalkStoneShopTime); }
void UserDataUtilities::DeleteBadgeConvenientFunction() {
  DeleteBadge(&UserData::visitConvenientFunctionTime);
}

}  // namespace save
