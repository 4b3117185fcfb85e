#include "app/boot/bootstrap.h"

#include <map>

#include "app/analytics/analytics.h"
#include "app/boot/await.h"
#include "app/flow/scene_loader.h"
#include "app/flow/sequence_manager.h"
#include "app/resources/asset_bundle_manager.h"
#include "app/resources/texture_loader.h"
#include "engine/input/input.h"
#include "state/game/game_work_updater.h"

namespace App {

using Fwk::Scene::SequenceManager;
using Work::GameWorkUpdater;

namespace {

// Changes between screens of one group don't fade.
enum class Group { None, First, Loading, Map, Viewer };
struct SequenceSetting {
  const char* sceneName;
  Group group;
};

SequenceSetting SettingOf(const std::string& sequenceName) {
  static const std::map<std::string, SequenceSetting> settings = [] {
    std::map<std::string, SequenceSetting> all{{"Loading", {"Default", Group::Loading}},
                                               {"PlayerCreation", {"Map", Group::First}}};
    for (const char* name : {"Title",           "Home",          "OptionSetting",
                             "PlayerStatus",    "PresentBox",    "MyMessageBox",
                             "Prologue",        "WalkStoneShop", "ConvenientFunction",
                             "SkinSelection",   "Startup",       "TreasureBoxOpening",
                             "GachaBoxOpening", "StampRally",    "StampRallySpots",
                             "Achievement",     "SpotDetail",    "NoteList",
                             "ApiTest",         "SoundPackTest", "GpsTest",
                             "SoundTest",       "TestTimeline",  "ActionViewer"}) {
      all[name] = {"Map", Group::Map};
    }
    for (const char* name : {"EffectViewer", "Viewer2D"}) all[name] = {"Viewer", Group::Viewer};
    return all;
  }();
  const auto found = settings.find(sequenceName);
  return found != settings.end() ? found->second : SequenceSetting{"Default", Group::None};
}

// From its bundle, where the asset server has one.
void LoadLevel(const std::string& scene, std::function<void()> onFinish) {
  using Fwk::Core::AssetBundleManager;
  const std::string bundle = Fwk::Core::ToLower(scene) + ".bundle";
  if (auto* bundles = AssetBundleManager::instance(); bundles->IsExists(bundle)) {
    bundles->LoadLevelAsync(bundle, scene, false, std::move(onFinish));
  } else {
    Fwk::Scene::SceneLoader::instance()->Load(scene, false, std::move(onFinish));
  }
}

engine::Steps ChangeScene(std::string sequenceName) {
  const char* scene = SettingOf(sequenceName).sceneName;
  Analytics::SetCurrentScreen(sequenceName, scene);
  if (engine::Engine::Current().activeScene() == scene) co_return;
  co_await Await([scene](auto done) { LoadLevel(scene, done); });
}

// The game's state has taken in the reply before the screen hears of it.
bool Connect(const std::string& sequenceName, const SequenceManager::OnSuccess& onSuccess,
             const SequenceManager::OnFailure& onFailure) {
  const auto done = [onSuccess] { onSuccess({}); };
  if (sequenceName == "Home") {
    GameWorkUpdater::GetPlayerPackage(done, onFailure);
  } else if (sequenceName == "PlayerStatus") {
    GameWorkUpdater::PutPlayer(done, onFailure);
  } else if (sequenceName == "Startup") {
    GameWorkUpdater::GetPlayer(done, true);
  } else if (sequenceName == "SkinSelection") {
    GameWorkUpdater::GetSkins(done);
  } else {
    return false;
  }
  return true;
}

}  // namespace

void Bootstrap::OnStart() {
  SequenceManager& flow = *SequenceManager::instance();
  flow.m_ChangeSceneEvent.Add(ChangeScene);
  flow.m_GetConnectionInformationEvent.Add(
      [](std::string name, bool, SequenceManager::OnSuccess onSuccess, SequenceManager::OnFailure onFailure) {
        return Connect(name, onSuccess, onFailure);
      });
  flow.m_GetSequencePrefabPathEvent.Add(
      [](std::string name) { return "Prefabs/Sequence/" + name + "/Main"; });
  flow.m_IsFadeEvent.Add([](std::string previous, std::string next) {
    return SettingOf(previous).group != SettingOf(next).group;
  });
  flow.m_PreCreateEvent.Add(
      [](const std::string& name) { engine::Input::Current().SetMultiTouch(name == "Home"); });
  flow.m_PreDestroyEvent.Add([](const std::string&) {
    if (auto* textures = App::General::TextureLoader::instance()) textures->UnloadAllDependsOnSequence();
  });
  flow.RequestChange("Loading", false, false);
}

}  // namespace App
