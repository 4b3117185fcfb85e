#pragma once

#include "save/kept.h"

namespace save {

// Who plays, and how the device proves it to the server.
class Account : public Kept<Account> {
 public:
  // Part of every account's identity on the server: must stay the same for the life of the accounts.
  static inline std::string accountIdSalt = "b07e3c19d5a8264f91ce0d7a3b6f5e28";

  void Load();
  void Clear();
  void Reset();

  std::string accountId, accountProvider;  // the provider's name: "Google", "Apple", "Anonymous"
  std::string playerId;
  std::string lostPlayerId;  // has moved to another device; none once there is a player here again
  std::string uuid;          // the session's id
  std::string pushToken;
  const std::string& accountSecretKey() const { return accountSecretKey_; }
  const std::string& secretKey() const { return secretKey_; }  // signs the requests
  // Stands for the time from which on the player is on this device, until another takes the player over.
  // Tells nothing of the secret.
  std::string signIn() const;
  // The setters throw std::logic_error where another secret is held: it would be lost.
  void SetAccountSecretKey(std::string value);
  void SetSecretKey(std::string value);

  std::string hashedAccountId() const;
  // Proves to the server that this device holds the account's secret.
  std::string AccountSignature(std::string& nonce) const;
  static std::string GetSecureRandomBytesAsString(int length);  // two digits a byte, upper case

  void RevokeAccountSecret() { accountSecretKey_.clear(); }
  void RevokePlayerSecret();
  void LosePlayer();     // the same, to another device
  void ForgetAccount();  // and its player
  void SetPredecessorMigrate(std::string playerId, std::string secretKey);
  void PrepareReconnectAccount();
  bool guestLoginBlocked() const { return guestLoginBlocked_; }
  void SetGuestLoginBlocked(bool value);
  bool hasConnectedWithPhoneAccount() const { return accountProvider == "Google"; }

  // Never saved.
  std::string idToken, userId, receiptToken;
  bool initialized = false;  // the session reached the game

 private:
  friend Kept<Account>;
  friend Row<Account>;
  static const std::vector<Row<Account>>& Rows();
  void ReadGuestLoginBlocked();

  std::string accountSecretKey_, secretKey_;
  bool guestLoginBlocked_ = false;
};

}  // namespace save
