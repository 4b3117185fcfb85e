#include <algorithm>
#include <map>
#include <sstream>

#include "devtools/viewers/stage_viewer.h"
#include "devtools/viewers/viewers.h"
#include "engine/files/files.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/now.h"
#include "field/effects/effect_manager.h"
#include "field/world/map.h"
#include "state/game/game.h"

namespace devtools {

using namespace engine;
using field::EffectManager;

namespace {

namespace fs = std::filesystem;

constexpr float kRound = 3;  // seconds until the effect repeats

// Plays the effects by name. The table is read again whenever it is saved.
class EffectViewer : public StageViewer {
 public:
  using StageViewer::StageViewer;

  void OnUpdate() override {
    StageViewer::OnUpdate();
    if (m_Selector->chosen() < 0) return;
    if (GameTime() > playsAgain_) Play();
    if (const auto written = Written(); written && written != read_) {
      map.effects->Load(Table());
      if (map.effects->table().empty()) return;  // empty while an editor is writing the file
      ListAgain();
      read_ = written;  // the time before the file was read, so that later changes are noticed
    }
  }
  void OnDestroy() override {
    EffectManager::DestroyEffect(effect_, true);
    StageViewer::OnDestroy();
  }

 protected:
  std::vector<std::string> Names() override {
    read_ = Written();
    effects_.clear();
    std::vector<std::string> names;
    const auto purposes = Purposes();
    for (const auto& [effect, parts] : map.effects->table()) {
      effects_.push_back(effect);
      const auto purpose = purposes.find(effect);
      names.push_back(purpose != purposes.end() ? effect + "  " + purpose->second : effect);
    }
    return names;
  }
  void SetUp() override {
    m_Settings->AddSwitch("Effects turn to the camera", false, [this](bool isOn) {
      turnsToCamera_ = isOn;
      Play();
    });
    StageViewer::SetUp();
  }
  void Show(int) override { Play(); }

 private:
  // Updates the list after a change of the table.
  void ListAgain() {
    const std::string shown = effects_[m_Selector->chosen()];
    if (Names() == m_Selector->names()) return Play();
    List();
    const auto place = std::ranges::find(effects_, shown);
    m_Selector->Choose(place != effects_.end() ? static_cast<int>(place - effects_.begin()) : 0);
  }

  static fs::path Table() { return Catalogue::Current().assets() / "effects/effects.tsv"; }
  static std::optional<fs::file_time_type> Written() {
    std::error_code absent;  // the file may be missing for a moment while an editor saves it
    const auto written = fs::last_write_time(Table(), absent);
    return absent ? std::nullopt : std::optional(written);
  }
  // Returns the comments of the table, which describe the effects below them.
  static std::map<std::string, std::string> Purposes() {
    std::map<std::string, std::string> purposes;
    std::istringstream table(engine::ReadFile(Table()).value_or(""));
    std::string purpose;
    for (std::string line; std::getline(table, line);) {
      if (line.starts_with("# ")) {
        purpose = line.substr(2);
      } else {
        std::istringstream effects(line.substr(0, line.find('\t')));
        for (std::string effect; effects >> effect;) purposes.emplace(effect, purpose);
      }
    }
    return purposes;
  }
  void Play() {
    EffectManager::DestroyEffect(effect_, true);
    const std::string& name = effects_[m_Selector->chosen()];
    field::EffectPlace place{.position = m_Stand->position(), .layer = field::kFigureLayer};
    if (turnsToCamera_) place.rotation = field::TurnToCamera(place.position);
    effect_ = map.effects->CreateEffect(name, [place] { return place; });
    const auto& table = map.effects->table();
    const auto parts = table.find(name);
    const bool loops = parts != table.end() && std::ranges::any_of(parts->second, &field::EffectPart::loop);
    playsAgain_ = loops ? std::numeric_limits<double>::infinity() : GameTime() + kRound;
  }

  std::vector<std::string> effects_;  // names in the order of the list
  EffectManager::Player effect_;
  bool turnsToCamera_ = false;
  double playsAgain_ = std::numeric_limits<double>::infinity();
  std::optional<fs::file_time_type> read_;
};

}  // namespace

void AddEffectViewer(state::Game& game, const field::Map& map) {
  AddViewer<EffectViewer>(game, map, "EffectViewer", true, BuildStage);
}

}  // namespace devtools
