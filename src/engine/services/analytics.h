#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <variant>
#include <vector>

#include "engine/services/answers.h"

namespace spdlog {
class logger;
}

namespace engine {

// Analytics records what players do and what goes wrong, for the people who run the game.
class Analytics {
 public:
  using Parameter = std::pair<std::string, std::variant<std::int64_t, std::string>>;

  // Standard names of events and parameters, which analytics services know.
  struct Events {
    static constexpr const char *kAppOpen = "app_open", *kSignUp = "sign_up", *kLogin = "login",
                                *kLevelUp = "level_up", *kTutorialBegin = "tutorial_begin",
                                *kTutorialComplete = "tutorial_complete",
                                *kUnlockAchievement = "unlock_achievement",
                                *kEarnVirtualCurrency = "earn_virtual_currency",
                                *kSpendVirtualCurrency = "spend_virtual_currency";
  };
  struct Parameters {
    static constexpr const char *kMethod = "method", *kLevel = "level", *kAchievementId = "achievement_id",
                                *kVirtualCurrencyName = "virtual_currency_name", *kValue = "value";
  };

  virtual ~Analytics() = default;
  virtual void Start(std::function<void(bool available)> answer) = 0;
  virtual void LogEvent(const std::string& event, const std::vector<Parameter>& parameters = {}) = 0;
  virtual void SetCurrentScreen(const std::string& name, const std::string& className) = 0;
  virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
  virtual void SetUserId(const std::string& id) = 0;  // reported exceptions contain the id
  virtual void ReportException(const std::string& text) = 0;
  // From now on, exceptions that nothing else handles are reported: those that the game survives, and one
  // that ends it.
  virtual void CatchExceptions() = 0;
};

// Writes everything to files on this machine. Nothing leaves it.
class LocalAnalytics final : public Analytics {
 public:
  explicit LocalAnalytics(const std::filesystem::path& folder);
  ~LocalAnalytics() override;
  void Start(std::function<void(bool available)> answer) override;
  void LogEvent(const std::string& event, const std::vector<Parameter>& parameters) override;
  void SetCurrentScreen(const std::string& name, const std::string& className) override;
  void SetUserProperty(const std::string& name, const std::string& value) override;
  void SetUserId(const std::string& id) override;
  void ReportException(const std::string& text) override;
  void CatchExceptions() override;

 private:
  std::shared_ptr<spdlog::logger> events_, crashes_;
  std::mutex userMutex_;  // any thread may report an exception
  std::string userId_;
  Answers answers_;
};

}  // namespace engine
