#pragma once

#include <functional>
#include <string>

#include "engine/services/answers.h"
#include "engine/services/protected_store.h"

namespace engine {

struct SignInResult {
  enum Outcome { Success, Error, Cancel } outcome = Success;
  std::string accountId, email, idToken;
  std::string error;  // only set if the outcome is Error
};

// SignIn signs the player in with an account of the platform. Every attempt ends in exactly one result, on
// the main thread.
class SignIn {
 public:
  virtual ~SignIn() = default;
  // Begins an attempt. A silent one shows nothing, and fails if the player would have to be asked.
  // `lastAccount` is the id of the account that the player used last, or empty.
  virtual void Begin(const std::string& lastAccount, bool silent,
                     std::function<void(const SignInResult&)> done) = 0;
};

// Signs in with the only account of this machine's user. The first attempt that isn't silent creates it. If
// this machine has lost the account, the next attempt restores it from `lastAccount`.
class LocalSignIn final : public SignIn {
 public:
  explicit LocalSignIn(std::shared_ptr<ProtectedStore> store) : store_(std::move(store)) {}
  void Begin(const std::string& lastAccount, bool silent,
             std::function<void(const SignInResult&)> done) override;

 private:
  SignInResult Attempt(const std::string& lastAccount, bool silent);

  std::shared_ptr<ProtectedStore> store_;
  Answers answers_;
};

}  // namespace engine
