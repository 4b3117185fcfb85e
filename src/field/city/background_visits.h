#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"
#include "engine/services/location.h"
#include "field/city/kept_walk.h"
#include "framework/text/crypto.h"
#include "network/records/blocks.h"

namespace state {
class GameWork;
}

namespace field {

struct Map;

// The way that the player walks while the app is away: the phone records positions, and what they touch is
// owed to the player from the return on. Survives the end of the app: that a walk waits, and which efficacies
// widened the circle when it began, is kept on the device.
//
//   Title ── the map opens ──► Idle ── focus lost ──► Background ── focus back ──► Returned ──► Idle
//     └──── it opens, and a walk of an earlier run waits ─────────────────────────────┘
class BackgroundVisits : public engine::Component {
 public:
  using Efficacies = std::vector<network::records::FieldEfficacy>;

  BackgroundVisits(const Map& map, state::GameWork& game);

  enum class BackgroundMode { None, Title, Idle, Background, Returned };
  BackgroundMode mode() const { return m_BackgroundMode; }

  // The map screen has opened.
  void RestoreBackgroundRequiredInfo();

  // A walk that another device has recorded.
  void Add(const std::vector<engine::StoredFix>& fixes);

  void OnStart() override;
  void OnFocus(bool focused) override;
  void OnUpdate() override;

 private:
  bool IsWalkWaiting() const;
  void LoadEfficacies();
  void SaveBackgroundRequiredInfo(bool waiting);
  KeptWalk::Points ReadPoints(const std::vector<engine::StoredFix>& fixes,
                              const Efficacies& efficacies) const;

  const Map& m_Map;
  state::GameWork& m_Game;
  BackgroundMode m_BackgroundMode = BackgroundMode::None;
  framework::Crypto m_BackgroundCrypto;
  Efficacies m_CircleRangeUpEfficacyList;
};

}  // namespace field
