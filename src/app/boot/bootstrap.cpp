#include "app/boot/bootstrap.h"

#include "app/analytics/analytics.h"
#include "app/boot/await.h"
#include "app/flow/scene_loader.h"
#include "app/flow/sequence_manager.h"
#include "app/flow/sequence_setting.h"
#include "app/resources/asset_bundle_manager.h"
#include "app/resources/texture_loader.h"
#include "engine/input/input.h"

namespace app {

namespace {

// Loads a scene from its bundle if the asset server has one, otherwise from the program.
void LoadLevel(const std::string& scene, std::function<void()> onFinish) {
  const std::string bundle = ToLower(scene) + ".bundle";
  if (auto* bundles = AssetBundleManager::instance(); bundles->HasBundle(bundle)) {
    bundles->LoadLevelAsync(bundle, scene, false, std::move(onFinish));
  } else {
    SceneLoader::instance()->Load(scene, false, std::move(onFinish));
  }
}

}  // namespace

// Loads the scene of a screen unless it is active already. The scene is loaded again if a different one was
// requested in between, because that may still be loading and would replace it.
engine::Steps Bootstrap::ChangeScene(std::string sequenceName) {
  const std::string scene = SequenceSettingOf(sequenceName).scene;
  Analytics::SetCurrentScreen(sequenceName, scene);
  const bool isLastAskedFor = std::exchange(scene_, scene) == scene;
  if (isLastAskedFor && engine::Engine::Current().activeScene() == scene) co_return;
  const auto load = [&scene](auto done) { LoadLevel(scene, done); };
  co_await Await(load);
}

void Bootstrap::OnStart() {
  scene_ = engine::Engine::Current().activeScene();
  SequenceManager& flow = *SequenceManager::instance();
  flow.changeScene = [this](std::string name) { return ChangeScene(std::move(name)); };
  flow.onPreCreate.Add([](const std::string& name) {
    engine::Input::Current().SetMultiTouch(SequenceSettingOf(name).playsField);
  });
  flow.onPreDestroy.Add([](const std::string&) {
    if (auto* textures = TextureLoader::instance()) textures->UnloadAllDependsOnSequence();
  });
  flow.RequestChange(Loading(), false, false);
}

}  // namespace app
