#pragma once

#include <deque>
#include <filesystem>
#include <glm/vec3.hpp>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/object.h"
#include "network/records/blocks.h"

namespace state {
class GameWork;
}

namespace field {

struct Map;

// The way of the player's circle, as far as the server doesn't know of it: points that are on the disk from
// the moment they are made, so that nothing is lost however the game ends.
//
//   made ── all blocks there are visited ──► visited ── the server has counted the way ──► forgotten
//    └──── still not after some seconds ──► owed ◄── not for minutes ──┘
//                                            └── the server has taken them ──► forgotten
//
// What an earlier run has left is owed from the start. The order of the way stays in all of this. Where the
// disk is full, the points wait in memory until it has room.
class KeptWalk : public engine::Component {
 public:
  using Points = std::vector<network::records::Block::BackgroundVisitPoint>;

  KeptWalk(const Map& map, state::GameWork& game) : m_Map(map), m_Game(game) {}

  // Once a frame, after the visits: the player's circle is there.
  void Pass(const glm::vec3& position, float radius);
  // Where it was while nobody looked. Who has asked for it hears of it in any case.
  void Owe(const Points& points, bool isAskedFor = false);

  // The server has counted the way up to that time, in Unix milliseconds.
  void OnCounted(std::int64_t time);

  bool isOwed() const { return !m_Owed.empty(); }
  bool isWritten() const { return m_IsWritten; }  // all of it is on the disk

  void OnUpdate() override;
  void OnDestroy() override;

  // Writes what had no room when the map was left. False while some of it still has none.
  static bool WriteLeft();

 private:
  using Point = Points::value_type;
  struct Fresh {
    Point point;
    double time;  // of the engine
  };

  void Open();
  void Save(const std::string& lines);
  void WriteRest();
  void WriteAll();
  std::string Lines() const;
  void Settle();
  void OweVisited();
  void ClearFile();
  void Send();
  void OnSent(const network::records::Block::BackGroundVisitResponse& reply);
  void OnFailure();
  void TellArrival();

  static inline std::map<std::filesystem::path, std::string> m_Left;

  const Map& m_Map;
  state::GameWork& m_Game;
  std::filesystem::path m_File;  // the player's own; none before there is a player
  std::deque<Fresh> m_Fresh, m_Visited;
  Points m_Owed;
  std::optional<Point> m_Last;
  bool m_IsSettled = false;  // all blocks around were visited a moment ago
  bool m_IsAskedFor = false, m_IsSending = false, m_IsFailureLogged = false;
  bool m_IsWritten = true;
  double m_NextAttempt = 0, m_NextWriting = 0;
  int m_Painted = 0, m_Waiting = 0, m_Metres = 0;  // by what was owed, not yet told
};

}  // namespace field
