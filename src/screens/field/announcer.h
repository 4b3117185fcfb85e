#pragma once

#include "state/game/session/announce_manager.h"

namespace App::Sequence {

// Tells the player on the map what has happened, one thing after the other, whenever no window is open.
class Announcer : public engine::Component {
 public:
  // Those that the player's rank brings and that were not read yet.
  static void EnqueueFieldMessages();

  void OnUpdate() override;

 private:
  void Show(const Work::RankupAnnounce& announce);
  void Show(const Work::BlockBonusAnnounce& announce);
  void Show(const Work::PlaceLvupAnnounce& announce);
  void Show(const Work::StampRallyCompleteAnnounce& announce);
  void Show(const Work::FieldAnnounce& announce);
  // Their screens tell of these.
  void Show(const auto&) { m_IsShowing = false; }
  // What follows a celebration or window, which may outlive the game by a moment: then nothing does.
  std::function<void()> Then(std::function<void()> next);
  std::function<void()> Done() {
    return Then([this] { m_IsShowing = false; });
  }

  bool m_IsShowing = false;
};

}  // namespace App::Sequence
