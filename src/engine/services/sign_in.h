#pragma once

#include <functional>
#include <string>

#include "engine/services/answers.h"
#include "engine/services/protected_store.h"

namespace engine {

struct SignInResult {
  enum Outcome { Success, Error, Cancel } outcome = Success;
  std::string accountId, email, idToken;
  std::string error;  // with Error only
};

// The platform's accounts. Every attempt ends in exactly one result, on the main thread.
class SignIn {
 public:
  virtual ~SignIn() = default;
  // A silent attempt shows nothing, and fails where the player has to be asked. `lastAccount` is the id under
  // which the player has signed in before; empty: none is known.
  virtual void Begin(const std::string& lastAccount, bool silent,
                     std::function<void(const SignInResult&)> done) = 0;
};

// One account that belongs to this machine's user. It is made by the first attempt that isn't silent, and
// stays the same from then on, also where only the game still knows it.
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
