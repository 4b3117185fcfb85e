#include "save/account.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include "engine/random/random.h"
#include "framework/clock/time_manager.h"
#include "framework/records/key_value_store.h"
#include "framework/text/sha256.h"
#include "save/kept_rows.h"

namespace save {
namespace {

constexpr char kGuestLogin[] = "GLOUD_STORE_DISALLOW_GUEST_LOGIN";

std::string ServerTime() {
  using namespace std::chrono;
  const framework::TimeManager* clock = framework::TimeManager::instance();
  if (clock != nullptr && clock->IsValid()) return std::to_string(clock->GetUnixTimeMillisecond());
  return std::to_string(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

}  // namespace

std::span<const Row<Account>> Account::Rows() {
  using A = Account;
  static const Row<Account> rows[] = {
      {"ACCOUNT_ID", &A::accountId},
      {"ACCOUNT_PROVIDER", &A::accountProvider},
      {"ACCOUNT_SECRET_KEY", &A::accountSecretKey_, Secret},
      {"PLAYER_ID", &A::playerId},
      {"LOST_PLAYER_ID", &A::lostPlayerId},
      {"UNREAD_PLAYER_ID", &A::unreadPlayerId},
      {"NEW_PLAYER_NAME", &A::newPlayerName},
      {"SECRET_KEY", &A::secretKey_, Secret},
      {"PUSH_TOKEN", &A::pushToken, KeptByReset},
      {"LAST_LOGIN_UUID", &A::uuid, Secret},
  };
  return rows;
}
template class Kept<Account>;

void Account::Load() {
  const std::string session = uuid;
  Kept::Load();
  if (uuid.empty()) uuid = session;
  ReadGuestLoginBlocked();
}

void Account::Clear() {
  Kept::Clear();
  uuid = engine::RandomGuid();
  userId.clear();
  idToken.clear();
  initialized = false;
  ReadGuestLoginBlocked();
}

void Account::Reset() {
  CloudDataStore::KVS cloud(Preferences());
  cloud.Remove(kGuestLogin);
  cloud.Sync();
  Kept::Reset();
}

void Account::SetAccountSecretKey(std::string value) {
  if (!accountSecretKey_.empty()) throw std::logic_error("m_AccountSecretKey only set when empty");
  accountSecretKey_ = std::move(value);
}

void Account::SetSecretKey(std::string value) {
  if (value == secretKey_) return;
  if (!secretKey_.empty()) throw std::logic_error("secretKey only set when empty");
  secretKey_ = std::move(value);
  newPlayerName.clear();
}

std::string Account::signIn() const {
  return secretKey_.empty() ? "" : framework::Sha256("sign-in " + secretKey_);
}

std::string Account::hashedAccountId() const {
  std::string hash = framework::Sha256(accountIdSalt + accountId);
  std::transform(hash.begin(), hash.end(), hash.begin(),
                 [](char c) { return c >= 'a' ? static_cast<char>(c - 'a' + 'A') : c; });
  return hash;
}

std::string Account::AccountSignature(std::string& nonce) const {
  nonce = ServerTime();
  return framework::Sha256(accountProvider + hashedAccountId() + accountSecretKey_ + nonce);
}

std::string Account::GetSecureRandomBytesAsString(int length) {
  std::string text;
  for (const unsigned char byte : engine::RandomBytes(static_cast<std::size_t>(length))) {
    text += fmt::format("{:02X}", byte);
  }
  return text;
}

void Account::RevokePlayerSecret() {
  if (!playerId.empty()) lostPlayerId = unreadPlayerId = playerId;
  SetPredecessorMigrate("", "");
}

void Account::SetPredecessorMigrate(std::string newPlayerId, std::string newSecretKey) {
  playerId = std::move(newPlayerId);
  secretKey_ = std::move(newSecretKey);
  Save();
}

void Account::ForgetAccount() {
  accountProvider.clear();
  accountId.clear();
  RevokeAccountSecret();
  RevokePlayerSecret();
}

void Account::PrepareReconnectAccount() {
  accountProvider.clear();
  accountId.clear();
  RevokeAccountSecret();
  SetGuestLoginBlocked(true);
}

void Account::ReadGuestLoginBlocked() {
  guestLoginBlocked_ = CloudDataStore::KVS(Preferences()).Get<std::int32_t>(kGuestLogin) != 0;
}

void Account::SetGuestLoginBlocked(bool value) {
  guestLoginBlocked_ = value;
  CloudDataStore::KVS cloud(Preferences());
  cloud.Set<std::int32_t>(kGuestLogin, value);
  cloud.Sync();
}

}  // namespace save
