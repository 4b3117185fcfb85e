#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/services/location.h"
#include "framework/objects/singleton.h"
#include "framework/text/crypto.h"
#include "network/records/blocks.h"

namespace state {
class GameWork;
}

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

  explicit BackgroundVisits(state::GameWork& game);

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
  void TellPaints(int count);

  state::GameWork& m_Game;
  BackgroundMode m_BackgroundMode = BackgroundMode::None;
  framework::Crypto m_BackgroundCrypto;
  Efficacies m_CircleRangeUpEfficacyList;
  int m_BackgroundVisitCount = 0;  // blocks painted, not yet told
  bool m_IsFailureShown = false;
};

}  // namespace field
