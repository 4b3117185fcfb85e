#pragma once

#include "save/kept.h"

namespace save {

// The player's account, and the secrets that prove it to the server.
class Account : public Kept<Account> {
 public:
  // Part of the hash that identifies an account on the server. Must never change, because existing accounts
  // would no longer be found.
  static inline std::string accountIdSalt = "b07e3c19d5a8264f91ce0d7a3b6f5e28";

  void Load();
  void Clear();
  void Reset();

  std::string accountId, accountProvider;  // the provider's name: "Google", "Apple", "Anonymous"
  std::string playerId;
  std::string lostPlayerId;    // the last player who left this device, while the title may offer a way back
  std::string unreadPlayerId;  // the last player who left, until the texts that they hadn't sent were read
  std::string newPlayerName;   // typed for a player who doesn't exist yet
  std::string uuid;            // the session's id
  std::string pushToken;
  const std::string& accountSecretKey() const { return accountSecretKey_; }
  const std::string& secretKey() const { return secretKey_; }  // signs the requests
  // Returns an id for the player's stay on this device, which ends when another device takes the player over.
  // The id doesn't reveal the secret from which it is made.
  std::string signIn() const;
  // The setters throw std::logic_error if another secret is stored already, because it would be lost.
  void SetAccountSecretKey(std::string value);
  void SetSecretKey(std::string value);

  std::string hashedAccountId() const;
  // Returns a signature that proves to the server that this device holds the account's secret.
  std::string AccountSignature(std::string& nonce) const;
  static std::string GetSecureRandomBytesAsString(int length);  // upper-case hexadecimal; length in bytes

  void RevokeAccountSecret() { accountSecretKey_.clear(); }
  void RevokePlayerSecret();  // call this when the player isn't on this device any more
  void ForgetAccount();       // also forgets the player of the account
  void SetPredecessorMigrate(std::string playerId, std::string secretKey);
  void PrepareReconnectAccount();
  bool guestLoginBlocked() const { return guestLoginBlocked_; }
  void SetGuestLoginBlocked(bool value);
  bool hasConnectedWithPhoneAccount() const { return accountProvider == "Google"; }

  // Never saved.
  std::string idToken, userId, receiptToken;
  bool initialized = false;  // the game has logged in, or tried to, since its start

 private:
  friend Kept<Account>;
  friend Row<Account>;
  static std::span<const Row<Account>> Rows();
  void ReadGuestLoginBlocked();

  std::string accountSecretKey_, secretKey_;
  bool guestLoginBlocked_ = false;
};

}  // namespace save
