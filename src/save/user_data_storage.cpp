#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/random/random.h"
#include "engine/services/services.h"
#include "framework/records/json.h"
#include "framework/records/key_value_store.h"
#include "framework/records/make_shape.h"
#include "save/user_data.h"

namespace save {
namespace {

using framework::DateTime;
using Ids = std::vector<std::int32_t>;
using IdLists = framework::OrderedDictionary<std::string, Ids>;

constexpr char kGuestLogin[] = "GLOUD_STORE_DISALLOW_GUEST_LOGIN";

engine::Preferences& Preferences() { return *engine::Services::Current().preferences; }
engine::ProtectedStore& Secrets() { return *engine::Services::Current().secrets; }

std::string DateText(DateTime date) {
  const std::time_t time = date.time_since_epoch().count();
  std::tm t{};
  gmtime_r(&time, &t);
  return fmt::format("{:04}/{:02}/{:02} {}:{:02}:{:02}", t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour,
                     t.tm_min, t.tm_sec);
}

// As devices in Japanese and in English write it.
DateTime ReadDate(const std::string& text) {
  for (const char* form : {"%Y/%m/%d %H:%M:%S", "%m/%d/%Y %I:%M:%S %p"}) {
    std::tm t{};
    const char* end = strptime(text.c_str(), form, &t);
    if (end != nullptr && *end == '\0') return DateTime(std::chrono::seconds(timegm(&t)));
  }
  return UserData::kNoDate;
}

Ids ReadJsonList(const std::string& text, const char* name) {
  try {
    const auto lists = framework::Json<IdLists>::Deserialize(text);
    if (lists && lists->ContainsKey(name)) return lists->at(name);
  } catch (const framework::JsonError&) {
  }
  return {};
}

std::string WriteJsonList(const Ids& ids, const char* name) {
  IdLists lists;
  lists.Add(name, ids);
  return framework::Json<IdLists>::Serialize(lists);
}

}  // namespace

// One value of the save: its key on the device and its place in memory. The names are those of the saves that
// players already have.
struct UserData::Row {
  enum Trait {
    Kept = 1,     // outlives Reset
    Lasting = 2,  // outlives Clear
    Secret = 4,
  };

  const char* key;
  std::variant<std::int32_t UserData::*, bool UserData::*, float UserData::*, std::string UserData::*,
               DateTime UserData::*, Ids UserData::*>
      member;
  int traits = 0;
  const char* listName = nullptr;  // within the JSON of a list

  bool Is(Trait trait) const { return (traits & trait) != 0; }
  std::string& SecretOf(UserData& data) const { return data.*std::get<std::string UserData::*>(member); }

  void Read(UserData& data) const {
    const engine::Preferences& store = Preferences();
    std::visit(
        [&]<class T>(T UserData::*place) {
          if constexpr (std::is_same_v<T, bool>) {
            data.*place = store.Get<std::int32_t>(key) != 0;
          } else if constexpr (std::is_same_v<T, DateTime>) {
            data.*place = ReadDate(store.Get<std::string>(key));
          } else if constexpr (std::is_same_v<T, Ids>) {
            data.*place = ReadJsonList(store.Get<std::string>(key), listName);
          } else {
            data.*place = store.Get<T>(key);
          }
        },
        member);
  }

  void Write(const UserData& data) const {
    std::visit(
        [&]<class T>(T UserData::*place) {
          if constexpr (std::is_same_v<T, bool>) {
            Preferences().Set(key, static_cast<std::int32_t>(data.*place));
          } else if constexpr (std::is_same_v<T, DateTime>) {
            Preferences().Set(key, DateText(data.*place));
          } else if constexpr (std::is_same_v<T, Ids>) {
            Preferences().Set(key, WriteJsonList(data.*place, listName));
          } else {
            Preferences().Set(key, data.*place);
          }
        },
        member);
  }

  void Copy(const UserData& from, UserData& to) const {
    std::visit([&](auto place) { to.*place = from.*place; }, member);
  }
};

const std::vector<UserData::Row>& UserData::Rows() {
  using U = UserData;
  static const std::vector<Row> rows = {
      {"VERSION", &U::m_Version},
      {"ACCOUNT_ID", &U::accountId},
      {"ACCOUNT_PROVIDER", &U::accountProvider},
      {"ACCOUNT_SECRET_KEY", &U::m_AccountSecretKey, Row::Secret},
      {"PLAYER_ID", &U::playerId},
      {"SECRET_KEY", &U::m_SecretKey, Row::Secret},
      {"PUSH_TOKEN", &U::PushToken, Row::Kept},
      {"LAST_LOGIN_UUID", &U::uuid, Row::Secret},
      {"PAINT_VIBERATE_MODE", &U::paintViberateMode, Row::Kept},
      {"AUTO_SLEEP", &U::autoSleep, Row::Lasting},
      {"NIGHT_MODE", &U::nightMode},
      {"MAP_TARGET_MODE", &U::mapTargetMode, Row::Kept},
      {"HOME_UI_SPOT_MODE", &U::homeUISpotMode, Row::Kept},
      {"SINGLE_SWIPE_ROTATE_2D", &U::singleSwipeRotate2D},
      {"SINGLE_SWIPE_ROTATE_3D", &U::singleSwipeRotate3D},
      {"IS_LOW_RESOLUTION", &U::isLowResolution},
      {"REMOTE_MONOCHROME", &U::remoteMonochrome},
      {"IS_VERTICAL_CAMERA_REVERSE", &U::isVerticalCameraReverse},
      {"IS_HORIZONTAL_CAMERA_REVERSE", &U::isHorizontalCameraReverse},
      {"IS_ROOT_MENU_OPENED", &U::isRootMenuOpened, Row::Kept},
      {"VISIBLE_FLAG", &U::visibleFlag, Row::Kept},
      {"VISIBLE_BACKGROUND", &U::visibleBackground, Row::Kept},
      {"WARNED_PERMISSIOIN_CAMERA", &U::isWarnedPermissionCamera},
      {"WARNED_PERMISSIOIN_GPS", &U::isWarnedPermissionGPS},
      {"WARNED_PERMISSIOIN_STORAGE", &U::isWarnedPermissionStorage},
      {"IS_VISIBLE_MAP_TEXT", &U::visibleMapText},
      {"AGE", &U::m_Age, Row::Kept},
      {"FIELD_MESSAGE_RANK", &U::m_PlayerRank},
      {"MESSAGE_HISTORY_LIST", &U::m_MessageHistory, 0, "historyList"},
      {"TUTORIAL_KIND", &U::m_TutorialKind},
      {"TUTORIAL_REQUEST_LIST", &U::m_TutorialRequests, 0, "requestList"},
      {"VISIT_WALK_STONE_SHOP_TIME", &U::visitWalkStoneShopTime},
      {"VISIT_CONVENIENT_FUNCTION_TIME", &U::visitConvenientFunctionTime},
      {"VISIT_WALK_STONE_SHOP_LIST", &U::m_WalkStoneShopSaleList, 0, "historyList"},
      {"VISIT_CONVENIENT_FUNCTION_LIST", &U::m_ConvenientFunctionSaleList, 0, "historyList"},
      {"REMOTE_MODE_QMP_LIMIT", &U::remoteModeQmpLimit},
      {"SE_VOLUME", &U::seVolume},
      {"BGM_VOLUME", &U::bgmVolume},
      {"DATE_TIME", &U::m_DateTime},
      {"FIELD_BGM_ID", &U::fieldBGMSoundId},
      {"LAST_LOGIN_DATE_TIME", &U::lastLoginDateTime},
      {"LAST_MAP_DATA_VERSION", &U::m_LastMapDataVersion, Row::Kept | Row::Lasting},
      {"LAST_MASTER_DATA_VERSION", &U::m_LastMasterDataVersion, Row::Kept | Row::Lasting},
  };
  return rows;
}

bool UserData::Load() {
  static const UserData kDefaults;
  engine::Preferences& store = Preferences();
  const std::string session = uuid;
  bool moved = false;
  for (const Row& row : Rows()) {
    if (row.Is(Row::Secret)) {
      if (store.Has(row.key)) {  // earlier saves had them among the settings
        row.Read(*this);
        if (!Secrets().Set(row.key, row.SecretOf(*this))) continue;
        store.Delete(row.key);
        moved = true;
      } else {
        row.SecretOf(*this) = Secrets().Get(row.key);
      }
    } else if (store.Has(row.key)) {
      row.Read(*this);
    } else {
      row.Copy(kDefaults, *this);
    }
  }
  if (moved) store.Flush();
  if (uuid.empty()) uuid = session;
  singleSwipeRotate2D |= !store.Has("SINGLE_SWIPE_ROTATE_2D");  // as it was before there was a choice
  std::sort(m_TutorialRequests.begin(), m_TutorialRequests.end());
  m_Open = true;

  if (m_Version == kDefaults.m_Version) {  // no save yet
    Clear();
    return true;
  }
  if (m_Version != SAVE_VERSION) return false;
  ReadGuestLoginBlocked();
  return true;
}

// The old secrets go first and the new ones come last: whenever the device fails, no secret is left beside
// the name of another account or player. One that is missing is asked for at the next start.
void UserData::Save() {
  if (!m_Open) return;
  m_DateTime = framework::TimeManager::UnixTimeToDate(std::time(nullptr));
  engine::ProtectedStore& secrets = Secrets();
  for (const Row& row : Rows()) {
    if (!row.Is(Row::Secret)) {
      row.Write(*this);
    } else if (secrets.Has(row.key) && secrets.Get(row.key) != row.SecretOf(*this)) {
      secrets.Delete(row.key);
    }
  }
  if (!Preferences().Flush()) return;
  for (const Row& row : Rows()) {
    if (row.Is(Row::Secret) && !row.SecretOf(*this).empty() && !secrets.Has(row.key)) {
      secrets.Set(row.key, row.SecretOf(*this));
    }
  }
}

void UserData::Clear() {
  static const UserData kDefaults;
  for (const Row& row : Rows()) {
    if (!row.Is(Row::Lasting)) row.Copy(kDefaults, *this);
  }
  m_Version = SAVE_VERSION;
  uuid = engine::RandomGuid();
  userId.clear();
  idToken.clear();
  assetBundleVersion.clear();
  soundVersion.clear();
  masterDataVersion = mapDataVersion = 0;
  initialized = false;
  ReadGuestLoginBlocked();
}

void UserData::Close() {
  Clear();
  m_Open = false;
}

void UserData::Reset() {
  for (const Row& row : Rows()) {
    if (row.Is(Row::Secret)) {
      Secrets().Delete(row.key);
    } else if (!row.Is(Row::Kept)) {
      Preferences().Delete(row.key);
    }
  }
  Preferences().Flush();
  CloudDataStore::KVS cloud(Preferences());
  cloud.Remove(kGuestLogin);
  cloud.Sync();
  Clear();
}

void UserData::ReadGuestLoginBlocked() {
  m_GuestLoginBlocked = CloudDataStore::KVS(Preferences()).Get<std::int32_t>(kGuestLogin) != 0;
}

void UserData::SetGuestLoginBlocked(bool value) {
  m_GuestLoginBlocked = value;
  CloudDataStore::KVS cloud(Preferences());
  cloud.Set<std::int32_t>(kGuestLogin, value);
  cloud.Sync();
}

}  // namespace save
