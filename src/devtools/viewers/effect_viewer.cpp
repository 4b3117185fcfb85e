#include <algorithm>

#include "devtools/viewers/stage_viewer.h"
#include "devtools/viewers/viewers.h"
#include "engine/scene/catalogue.h"
#include "field/effects/effect_manager.h"

namespace devtools {

using namespace engine;
using field::EffectManager;

namespace {

namespace fs = std::filesystem;

constexpr float kRound = 3;  // seconds until it plays again

// Plays the effects by name. A saved table is read again, so that its changes are seen at once.
class EffectViewer : public StageViewer {
 public:
  using StageViewer::StageViewer;

  void OnUpdate() override {
    StageViewer::OnUpdate();
    if (m_Selector->chosen() < 0) return;
    if (Engine::Current().clock().time > m_PlaysAgain) Play();
    if (const auto written = Written(); written && written != m_Read) {
      m_Read = written;
      EffectManager::instance()->Load(Table());
      Play();
    }
  }
  void OnDestroy() override {
    EffectManager::DestroyEffect(m_Effect, true);
    StageViewer::OnDestroy();
  }

 protected:
  std::vector<std::string> Names() override {
    m_Read = Written();
    std::vector<std::string> names;
    for (const auto& [name, parts] : EffectManager::instance()->table()) names.push_back(name);
    return names;
  }
  void Show(int) override { Play(); }

 private:
  static fs::path Table() { return Catalogue::Current().assets() / "effects/effects.tsv"; }
  static std::optional<fs::file_time_type> Written() {
    std::error_code absent;  // for a moment, while an editor saves it
    const auto written = fs::last_write_time(Table(), absent);
    return absent ? std::nullopt : std::optional(written);
  }
  void Play() {
    EffectManager::DestroyEffect(m_Effect, true);
    const std::string& name = m_Selector->names()[m_Selector->chosen()];
    m_Effect = EffectManager::CreateEffect(
        name, [place = m_Stand->position()] { return place; }, field::kFigureLayer);
    const auto& table = EffectManager::instance()->table();
    const auto parts = table.find(name);
    const bool loops = parts != table.end() && std::ranges::any_of(parts->second, &field::EffectPart::loop);
    m_PlaysAgain = loops ? std::numeric_limits<double>::infinity() : Engine::Current().clock().time + kRound;
  }

  EffectManager::Player m_Effect;
  double m_PlaysAgain = std::numeric_limits<double>::infinity();
  std::optional<fs::file_time_type> m_Read;
};

}  // namespace

void AddEffectViewer(state::Game& game) { AddViewer<EffectViewer>(game, "EffectViewer", true, BuildStage); }

}  // namespace devtools
