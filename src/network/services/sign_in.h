#pragma once

#include <memory>
#include <string>

// Who plays, according to the platform.
namespace network::AccountProvider {

class IProvider;

// Whoever needs an account: holds the provider, and is told once how its attempt went.
class IHandler {
 public:
  virtual std::string AccountId() const = 0;  // held so far; empty: none
  virtual void OnSuccess(const IProvider& provider) = 0;
  virtual void OnError(const IProvider& provider) = 0;
  virtual void OnCancel(const IProvider& provider) = 0;

 protected:
  ~IHandler() = default;
};

// One attempt to sign in. It has finished once the handler was told, also when the player cancelled it.
class IProvider {
 public:
  virtual ~IProvider() = default;
  virtual void Initialize(IHandler& handler) = 0;
  virtual const char* Name() const = 0;  // as the server knows it

  const std::string& Error() const { return error_; }
  const std::string& AccountId() const { return accountId_; }
  const std::string& Email() const { return email_; }
  const std::string& IdToken() const { return idToken_; }
  bool Finished() const { return finished_; }

 protected:
  std::string error_, accountId_, email_, idToken_;
  bool finished_ = false;
};

// The platform's accounts. A player who has one is asked nothing, in the first attempt of the process.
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
  static inline bool loginType = true;  // developers turn it off to play without an account of the platform

  // A provider that is already signing in.
  static std::shared_ptr<IProvider> Create(IHandler& handler);
};

}  // namespace network::AccountProvider
