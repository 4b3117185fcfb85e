#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

#include "framework/clock/time_manager.h"
#include "framework/objects/singleton.h"

namespace save {

// The player's local save: credentials, settings, and what was already shown. Plain members change in memory
// only; whoever changes one calls Save. Secrets and the session id live in the platform's protected store,
// everything else in its preferences.
class UserData : public framework::Singleton<UserData> {
 public:
  static constexpr std::int32_t SAVE_VERSION = 1;

  // Part of every account's identity on the server: must stay the same for the life of the accounts.
  static inline std::string accountIdSalt = "b07e3c19d5a8264f91ce0d7a3b6f5e28";

  static constexpr framework::DateTime kNoDate = std::chrono::local_days(std::chrono::year(1) / 1 / 1);

  // False for a save of another version, which is taken over as far as it can be read.
  bool Load();
  // Writes nothing before the first Load and after Close: it could only replace a good save by an empty one.
  void Save();
  void Clear();  // in memory only
  void Close();  // the game is torn down
  void Reset();  // deletes the account and most settings from the device

  // The account and its player.
  std::string accountId, accountProvider;  // the provider's name: "Google", "Apple", "Anonymous"
  std::string playerId;
  std::string uuid;  // the session's id
  std::string PushToken;
  const std::string& accountSecretKey() const { return m_AccountSecretKey; }
  const std::string& secretKey() const { return m_SecretKey; }  // signs the requests
  // Both throw std::logic_error where another secret is held: it would be lost.
  void SetAccountSecretKey(std::string value);
  void SetSecretKey(std::string value);

  std::string hashedAccountId() const;
  // Proves to the server that this device holds the account's secret.
  std::string AccountSignature(std::string& nonce) const;
  static std::string GetSecureRandomBytesAsString(int length);  // two digits a byte, upper case

  void RevokePlayerSecret();
  void ForgetAccount();  // and its player
  void SetPredecessorMigrate(std::string playerId, std::string secretKey);
  void PrepareReconnectAccount();
  bool guestLoginBlocked() const { return m_GuestLoginBlocked; }
  void SetGuestLoginBlocked(bool value);
  bool hasConnectedWithPhoneAccount() const { return accountProvider == "Google"; }

  // Settings.
  bool paintViberateMode = true, autoSleep = true, nightMode = true, mapTargetMode = true;
  bool homeUISpotMode = true, singleSwipeRotate2D = false, singleSwipeRotate3D = true;
  bool isLowResolution = false, remoteMonochrome = false;
  bool isVerticalCameraReverse = false, isHorizontalCameraReverse = false;
  bool isRootMenuOpened = true, visibleFlag = true, visibleBackground = true, visibleMapText = true;
  bool isWarnedPermissionCamera = false, isWarnedPermissionGPS = false, isWarnedPermissionStorage = false;
  std::int32_t remoteModeQmpLimit = -1;  // walking points; -1: no limit
  float seVolume = 1.0f, bgmVolume = 0.7f;
  std::string fieldBGMSoundId = "BGM_FIELD_01";

  std::int32_t age() const { return 20; }  // the shops ask for one; nobody is asked

  // Progress.
  std::int32_t playerRank() const { return m_PlayerRank; }
  void SetPlayerRank(std::int32_t value);
  framework::DateTime lastLoginDateTime = kNoDate;
  std::int32_t visitWalkStoneShopTime = 0, visitConvenientFunctionTime = 0;  // Unix seconds

  bool CheckMessageHistory(std::int32_t messageId) const;
  void SetMessageHistory(std::int32_t messageId);

  std::int32_t tutorialKind() const { return m_TutorialKind; }
  void AddTutorialRequest(std::int32_t requestKind);
  std::int32_t GetTutorialRequest();  // takes the smallest; 0: none
  // True when a tutorial starts now: the smallest of those asked for, unless one is running.
  bool RequestTutorial(std::int32_t requestKind);
  void EndTutorial();

  // Whether the list has a product that the player hasn't seen there.
  using ProductIds = std::vector<std::int32_t>;
  bool CheckWalkStoneShopSaleList(const ProductIds& list) const;
  bool CheckConvenientFunctionSaleList(const ProductIds& list) const;
  void SetWalkStoneShopSaleList(const ProductIds& list);
  void SetConvenientFunctionSaleList(const ProductIds& list);

  // What the server offers now, against what the caches hold.
  std::string assetBundleVersion, soundVersion;
  std::int64_t masterDataVersion = 0, mapDataVersion = 0;
  static constexpr const char* mapDataVersionString = "3";
  bool isMasterDataVersionChanged() const { return m_LastMasterDataVersion < masterDataVersion; }
  bool isMapDataVersionChanged() const { return m_LastMapDataVersion < mapDataVersion; }
  void UpdateCacheDataVersion();

  // Never saved.
  std::string idToken, userId, receiptToken;
  bool initialized = false;  // the session reached the game

 private:
  struct Row;
  static const std::vector<Row>& Rows();
  void ReadGuestLoginBlocked();
  bool QueueTutorial(std::int32_t requestKind);
  void SetSaleList(ProductIds& stored, const ProductIds& list);

  std::string m_AccountSecretKey, m_SecretKey;
  bool m_GuestLoginBlocked = false;
  std::int32_t m_Version = -1, m_Age = 0, m_PlayerRank = -1, m_TutorialKind = 0;
  std::int32_t m_LastMapDataVersion = 0, m_LastMasterDataVersion = 0;
  std::vector<std::int32_t> m_MessageHistory, m_TutorialRequests;
  ProductIds m_WalkStoneShopSaleList, m_ConvenientFunctionSaleList;
  framework::DateTime m_DateTime = kNoDate;
  bool m_Open = false;
};

// The shops' badges on the home screen: they come back some days after the last visit.
struct UserDataUtilities {
  static constexpr int DAY_TO_SHOW_BADGE_PURCHASE_MENU = 3;
  static std::chrono::seconds GetTimeSpan(std::int64_t pastUnixTime);
  static bool ExistBadgeWalkStoneShop();
  static bool ExistBadgeConvenientFunction();
  static void DeleteBadgeWalkStoneShop();
  static void DeleteBadgeConvenientFunction();
};

}  // namespace save
