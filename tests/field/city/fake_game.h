#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/render/camera.h"
#include "engine/render/scene_drawer.h"
#include "engine/scene/maths.h"
#include "field/city/city_game.h"

namespace field {

// The session as the test sets it.
struct FakeGame : CityGame {
  bool enableGame() const override { return enabled; }
  int harvestNextTime() const override { return 10800; }
  bool harvestEnabled() const override { return harvest; }
  bool isAutoPaint() const override { return autoPaint; }
  bool dispMinimumCityBlock() const override { return marks; }
  int qmp() const override { return 40; }
  int maxQmp() const override { return 100; }
  std::optional<int> GetSectionPaintPercent(const std::string&) const override { return sectionPercent; }
  bool AddBlockPaintPercent(int, const std::string&, int) override { return false; }
  void ReflectPlayerUpdates(const network::records::Block::PlayerUpdates&, const Efficacies&) override {}
  void ReflectSpeed(const network::records::Spots::Speed& speed) override { walkingPoints = speed.qmp; }
  void ReflectRangePaint(const network::records::Wow&) override {}
  void ReflectWalkStone(const network::records::WalkStone&) override {}
  void ReflectBadgeCount(const network::records::BadgeCountResult&) override {}
  void EnqueueBlockBonusAnnounce(const std::vector<network::records::BlockBonus>&) override {}
  void EnqueueCriterionBoxRewardAnnounce(const std::string&,
                                         const network::records::Block::Reward&) override {}
  void LogCheckinSpot(const std::string&, int) override {}
  void LogBlockPercent(const std::string& blockName, int percent) override {
    lines.push_back(blockName + " " + std::to_string(percent));
  }
  void LogRankExp(const network::records::Block::AddedRankExps&, const std::string&) override {}
  void LogHarvest(int) override {}
  void LogUsedWalkingPoints(int) override {}
  void LogWalkStones(const network::records::Block::StateChangingsResponse&) override {}
  void LogSpentWalkStones(const char*, int) override {}
  void LogRemoteShortageWalkingPoints() override { lines.push_back("no points"); }

  bool enabled = true, harvest = true, marks = false, autoPaint = false;
  int walkingPoints = 0;
  std::optional<int> sectionPercent;
  std::vector<std::string> lines;
};

// What all cameras were given to draw in the last frame.
struct RecordingRenderer : engine::Renderer {
  void AddShader(const std::string&, const engine::Shader&) override {}
  void Draw(const engine::View&, std::span<const engine::DrawItem> drawn) override {
    next.insert(next.end(), drawn.begin(), drawn.end());
  }
  void Run(const engine::CommandList&) override {}
  std::shared_ptr<engine::Texture> Read(const engine::Target&) override { return nullptr; }
  void EndFrame() override { items = std::exchange(next, {}); }

  std::vector<engine::DrawItem> items, next;
};

// Sees everything around the origin from above.
inline void AddWatcher(float height = 900) {
  engine::Object& above = engine::Object::Create("watcher");
  above.SetPosition({0, height, 0});
  above.SetRotation(engine::FromEuler({90, 0, 0}));
  engine::Camera& camera = above.Add<engine::Camera>();
  camera.orthographic = true;
  camera.orthographicSize = 1500;
  camera.aspect = 1;
}

}  // namespace field
