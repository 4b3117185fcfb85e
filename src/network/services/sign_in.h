#pragma once

#include <memory>
#include <string>

// Sign-in with an account, which identifies the player.
namespace network::AccountProvider {

class IProvider;

// An object that needs an account. It owns the provider, which reports the result of the sign-in once.
class IHandler {
 public:
  virtual std::string AccountId() const = 0;  // the account known so far; empty: none
  virtual void OnSuccess(const IProvider& provider) = 0;
  virtual void OnError(const IProvider& provider) = 0;
  virtual void OnCancel(const IProvider& provider) = 0;

 protected:
  ~IHandler() = default;
};

// One attempt to sign in. It is finished once the handler knows the result, even if the player cancelled it.
class IProvider {
 public:
  virtual ~IProvider() = default;
  virtual void Initialize(IHandler& handler) = 0;
  virtual const char* Name() const = 0;  // the provider's name on the server

  const std::string& Error() const { return error_; }
  const std::string& AccountId() const { return accountId_; }
  const std::string& Email() const { return email_; }
  const std::string& IdToken() const { return idToken_; }
  bool Finished() const { return finished_; }

 protected:
  std::string error_, accountId_, email_, idToken_;
  bool finished_ = false;
};

// Signs in with an account of the platform. In the first attempt of the process, a player who already has an
// account isn't asked anything.
class PhoneAccount : public IProvider, public std::enable_shared_from_this<PhoneAccount> {
 public:
  void Initialize(IHandler& handler) override;
  const char* Name() const override { return "Google"; }

 private:
  static inline bool mayTrySilentLogin_ = true;
};

// An account that only this device knows.
class Anonymous : public IProvider {
 public:
  void Initialize(IHandler& handler) override;
  const char* Name() const override { return "Anonymous"; }
};

struct Factory {
  static inline bool loginType = true;  // developers turn it off to play without a platform account

  // Creates a provider and starts the sign-in.
  static std::shared_ptr<IProvider> Create(IHandler& handler);
};

}  // namespace network::AccountProvider
