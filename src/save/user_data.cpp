#include "save/user_data.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include "engine/random/random.h"
#include "framework/text/sha256.h"

namespace save {
namespace {

using Ids = std::vector<std::int32_t>;

bool Contains(const Ids& list, std::int32_t id) {
  return std::find(list.begin(), list.end(), id) != list.end();
}

bool ContainsAll(const Ids& list, const Ids& ids) {
  return std::all_of(ids.begin(), ids.end(), [&](std::int32_t id) { return Contains(list, id); });
}

std::string ServerTime() {
  using namespace std::chrono;
  const framework::TimeManager* clock = framework::TimeManager::instance();
  if (clock != nullptr && clock->IsValid()) return std::to_string(clock->GetUnixTimeMillisecond());
  return std::to_string(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

}  // namespace

void UserData::SetAccountSecretKey(std::string value) {
  if (!m_AccountSecretKey.empty()) throw std::logic_error("m_AccountSecretKey only set when empty");
  m_AccountSecretKey = std::move(value);
}

void UserData::SetSecretKey(std::string value) {
  if (value == m_SecretKey) return;
  if (!m_SecretKey.empty()) throw std::logic_error("secretKey only set when empty");
  m_SecretKey = std::move(value);
}

std::string UserData::hashedAccountId() const {
  std::string hash = framework::Sha256(accountIdSalt + accountId);
  std::transform(hash.begin(), hash.end(), hash.begin(),
                 [](char c) { return c >= 'a' ? static_cast<char>(c - 'a' + 'A') : c; });
  return hash;
}

std::string UserData::AccountSignature(std::string& nonce) const {
  nonce = ServerTime();
  return framework::Sha256(accountProvider + hashedAccountId() + m_AccountSecretKey + nonce);
}

std::string UserData::GetSecureRandomBytesAsString(int length) {
  std::string text;
  for (const unsigned char byte : engine::RandomBytes(static_cast<std::size_t>(length))) {
    text += fmt::format("{:02X}", byte);
  }
  return text;
}

void UserData::RevokePlayerSecret() { SetPredecessorMigrate("", ""); }

void UserData::SetPredecessorMigrate(std::string newPlayerId, std::string newSecretKey) {
  playerId = std::move(newPlayerId);
  m_SecretKey = std::move(newSecretKey);
  Save();
}

void UserData::ForgetAccount() {
  accountProvider.clear();
  accountId.clear();
  m_AccountSecretKey.clear();
  RevokePlayerSecret();
}

void UserData::PrepareReconnectAccount() {
  accountProvider.clear();
  accountId.clear();
  m_AccountSecretKey.clear();
  SetGuestLoginBlocked(true);
}

void UserData::SetPlayerRank(std::int32_t value) {
  if (value == m_PlayerRank) return;
  m_PlayerRank = value;
  Save();
}

bool UserData::CheckMessageHistory(std::int32_t messageId) const {
  return Contains(m_MessageHistory, messageId);
}

void UserData::SetMessageHistory(std::int32_t messageId) {
  if (Contains(m_MessageHistory, messageId)) return;
  m_MessageHistory.push_back(messageId);
  Save();
}

bool UserData::QueueTutorial(std::int32_t requestKind) {
  if (Contains(m_TutorialRequests, requestKind)) return false;
  m_TutorialRequests.push_back(requestKind);
  std::sort(m_TutorialRequests.begin(), m_TutorialRequests.end());
  return true;
}

void UserData::AddTutorialRequest(std::int32_t requestKind) {
  if (QueueTutorial(requestKind)) Save();
}

std::int32_t UserData::GetTutorialRequest() {
  if (m_TutorialRequests.empty()) return 0;
  const std::int32_t first = m_TutorialRequests.front();
  m_TutorialRequests.erase(m_TutorialRequests.begin());
  return first;
}

bool UserData::RequestTutorial(std::int32_t requestKind) {
  if (m_TutorialKind != 0 && requestKind == m_TutorialKind) return false;
  const bool added = requestKind != 0 && QueueTutorial(requestKind);
  const bool starts = m_TutorialKind == 0 && (m_TutorialKind = GetTutorialRequest()) != 0;
  if (added || starts) Save();
  return starts;
}

void UserData::EndTutorial() {
  if (m_TutorialKind == 0) return;
  m_TutorialKind = 0;
  Save();
}

bool UserData::CheckWalkStoneShopSaleList(const ProductIds& list) const {
  return !ContainsAll(m_WalkStoneShopSaleList, list);
}

bool UserData::CheckConvenientFunctionSaleList(const ProductIds& list) const {
  return !ContainsAll(m_ConvenientFunctionSaleList, list);
}

void UserData::SetWalkStoneShopSaleList(const ProductIds& list) {
  SetSaleList(m_WalkStoneShopSaleList, list);
}

void UserData::SetConvenientFunctionSaleList(const ProductIds& list) {
  SetSaleList(m_ConvenientFunctionSaleList, list);
}

void UserData::SetSaleList(ProductIds& stored, const ProductIds& list) {
  if (stored.size() == list.size() && ContainsAll(stored, list)) return;
  stored = list;
  Save();
}

void UserData::UpdateCacheDataVersion() {
  m_LastMasterDataVersion = static_cast<std::int32_t>(masterDataVersion);
  m_LastMapDataVersion = static_cast<std::int32_t>(mapDataVersion);
  Save();
}

}  // namespace save
