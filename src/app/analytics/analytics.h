#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/services/services.h"

namespace app {

// The statistics that the game reports. Each call is one event, which is lost if the analytics service isn't
// ready.
class Analytics {
 public:
  static inline bool ready = false;  // whether the service is ready; set by the app manager

  static void SetCurrentScreen(const std::string& name, const std::string& className) {
    if (ready) Service().SetCurrentScreen(name, className);
  }
  static void SetUserPropertyPlayerRank(int rank) { Set("player_rank", std::to_string(rank)); }
  // `name` is the provider: "Anonymous", "Google", "Apple".
  static void SetUserPropertyAccountProvider(const std::string& name) { Set("account_provider", name); }

  static void LogAppOpen() { Log(Events::kAppOpen); }
  static void LogSignUp(const std::string& provider) {
    Log(Events::kSignUp, {{Parameters::kMethod, provider}});
  }
  static void LogLogin(const std::string& provider) {
    Log(Events::kLogin, {{Parameters::kMethod, provider}});
  }
  static void LogRankup(int rank) { Log(Events::kLevelUp, {{Parameters::kLevel, rank}}); }
  static void LogUnlockAchievement(const std::string& achievementUnlockId) {
    Log(Events::kUnlockAchievement, {{Parameters::kAchievementId, achievementUnlockId}});
  }
  static void LogPredecessorMigration() { Log("qmr_orvel_migration"); }

  static void LogTutorialBegin() { Log(Events::kTutorialBegin); }
  static void LogTutorialComplete() { Log(Events::kTutorialComplete); }
  static void LogRemotePaintTutorialBegin() { Log("qmr_remote_paint_tutorial_begin"); }
  static void LogRemotePaintTutorialComplete() { Log("qmr_remote_paint_tutorial_complete"); }

  static void LogCreateNote() { Log("qmr_create_note"); }
  static void LogUpdateNote() { Log("qmr_update_note"); }
  static void LogDeleteNote() { Log("qmr_delete_note"); }
  static void LogUploadNoteImage() { Log("qmr_upload_note_image"); }

  static void LogOpenSpot(const std::string& spotId) { Log("qmr_open_spot", {{"spot_id", spotId}}); }
  static void LogCheckinSpot(const std::string& spotId, std::int64_t checkinCount) {
    Log("qmr_checkin_spot", {{"spot_id", spotId}, {"sum_checkin_count", checkinCount}});
  }

  // Report purchases of walk stones.
  static void LogOpenInAppPurchase(const std::string& productId) {
    Log("qmr_open_in_app_purchase", {{"product_id", productId}});
  }
  static void LogCompleteInAppPurchase(const std::string& productId) {
    Log("qmr_complete_in_app_purchase", {{"product_id", productId}});
  }
  static void LogCancelInAppPurchase(const std::string& productId) {
    Log("qmr_cancel_in_app_purchase", {{"product_id", productId}});
  }
  static void LogInAppPurchaseNoReserved(const std::string& productId) {
    Log("qmr_in_app_purchase_no_reserved", {{"product_id", productId}});
  }

  // Report walk stones that the player receives or spends.
  struct EarnType {
    static constexpr const char *Buy = "buy", *Achievement = "achievement", *MessageBox = "message_box",
                                *RankUp = "rank_up", *Harvest = "harvest";
  };
  static void LogEarnVirtualCurrency(const std::string& earnType, std::int64_t walkStoneCount) {
    LogWalkStones(Events::kEarnVirtualCurrency, {"earn_type", earnType}, walkStoneCount);
  }
  // `spendType` is what the walk stones were spent on: a product of the shop, or a way of painting.
  static void LogSpendVirtualCurrency(const std::string& spendType, std::int64_t walkStoneCount) {
    LogWalkStones(Events::kSpendVirtualCurrency, {"spend_type", spendType}, walkStoneCount);
  }

 private:
  using Events = engine::Analytics::Events;
  using Parameters = engine::Analytics::Parameters;
  using Parameter = engine::Analytics::Parameter;

  static engine::Analytics& Service() { return *engine::Services::Current().analytics; }
  static void Log(const char* event, const std::vector<Parameter>& parameters = {}) {
    if (ready) Service().LogEvent(event, parameters);
  }
  static void LogWalkStones(const char* event, const Parameter& type, std::int64_t count) {
    Log(event, {{Parameters::kVirtualCurrencyName, "walk_stone"}, type, {Parameters::kValue, count}});
  }
  static void Set(const char* property, const std::string& value) {
    if (ready) Service().SetUserProperty(property, value);
  }
};

}  // namespace app
