#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/services/location.h"
#include "framework/objects/singleton.h"
#include "framework/text/crypto.h"
#include "network/records/blocks.h"

namespace field {

// The blocks that the player walked over while the app was away: the phone has recorded positions, and the
// server turns them into visits, portion after portion. Survives the end of the app: that a walk waits, and
// which efficacies widened the circle when it began, is kept on the device.
//
//   Title ── the map opens ──► Idle ── focus lost ──► Background ── focus back ──► SendEnable ◄─► Sending
//     └──── it opens, and a walk of an earlier run waits ──────────────────────────────┘
//
// SendEnable goes back to Idle when nothing is left, Sending when the server didn't take a portion.
class BackgroundVisits : public framework::SingletonBehaviour<BackgroundVisits> {
 public:
  using Efficacies = std::vector<network::records::FieldEfficacy>;

  // Filled at start-up, for the whole run of the app.
  struct Sources {
    std::function<Efficacies()> circleRangeUpEfficacyList;  // now
    // The radius of the player's circle at a past moment, in Unix seconds, with the efficacies of that time.
    std::function<float(std::int64_t unixTime, const Efficacies& efficacies)> circleRadius;
    std::function<void()> enableBackgroundLocation;  // the phone is to record
    std::function<void(int count)> addBackgroundVisitedCount;
    std::function<void(const std::string& title)> showMessage;
  };
  static inline Sources sources;

  BackgroundVisits();

  enum class BackgroundMode { None, Title, Idle, Background, SendEnable, Sending };
  BackgroundMode mode() const { return m_BackgroundMode; }

  // The map screen has opened.
  void RestoreBackgroundRequiredInfo();

  void OnStart() override;
  void OnFocus(bool focused) override;
  void OnUpdate() override;

 private:
  using Points = std::vector<network::records::Block::BackgroundVisitPoint>;

  bool IsWalkWaiting() const;
  void LoadEfficacies();
  void SaveBackgroundRequiredInfo(bool waiting);
  Points ReadPoints(const std::vector<engine::StoredFix>& fixes) const;
  void Send(const Points& points);
  void OnSent(const Points& points, const network::records::Block::BackGroundVisitResponse& reply);
  void OnFailure();
  void EndWalk();

  BackgroundMode m_BackgroundMode = BackgroundMode::None;
  framework::Crypto m_BackgroundCrypto;
  Efficacies m_CircleRangeUpEfficacyList;
  int m_BackgroundVisitCount = 0;  // blocks painted, not yet told
  bool m_IsFailureShown = false;
};

}  // namespace field
