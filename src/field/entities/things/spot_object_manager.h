#pragma once

#include <optional>

#include "field/entities/things/thing_manager.h"
#include "field/entities/works/spot_work.h"

namespace field {

// A spot with the circle in which one can check in.
class SpotObjectController : public ThingObjectController {
 public:
  using ThingObjectController::ThingObjectController;

  void Initialize(const SpotWork& work, const glm::vec3& position);
  // Brings it in line with its work. One that opens before the player's eyes appears.
  void UpdateObject(const SpotWork& work, bool circles, bool isSought);
  void CheckIn();  // is glad about it
  bool wantsCircle() const { return wantsCircle_ && isActiveAndEnabled(); }
  void ShowCircle(bool shown) { circleEffectBase_->SetActive(shown); }

  void OnCreate() override;

  engine::Event<const SpotWork&, SpotState>::Id listener = 0;  // of the manager, at the work

 private:
  engine::Ref<engine::Object> circleEffectBase_;
  bool wantsCircle_ = false;
  std::optional<bool> isOpen_;  // none before its state is known
};

// Shows the spots. Those that are closed are pale, and tell when they open.
class SpotObjectManager : public ThingManager<SpotObjectController> {
 public:
  using ThingManager::ThingManager;

  void Activate(SpotWork& work, const glm::vec3& position, bool withEffect);
  bool Release(const std::string& uniqId) override;
  void FollowRegistry() override;

  // What the screen is about, which may matter more than the zoom.
  enum class Mode { Normal, Remote, StampRallyMap, MenuClose };
  void SetMode(Mode mode);
  void SetDisplayMode(DisplayMode displayMode) override;
  // The spot for which the map of a rally was opened is seen before all others. Empty: none.
  void Seek(std::string uniqId) { sought_ = std::move(uniqId); }
  void UpdateVisible();  // all of them, after somebody changed which may be seen

  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 32; }
  std::string GetName() const override { return "SpotObject"; }

 private:
  SpotWork* WorkOf(const std::string& uniqId) const;
  void Update(const SpotWork& work);

  Mode mode_ = Mode::Normal;
  std::string sought_;
  DisplayMode realDisplayMode_ = DisplayMode::Off;                   // as the zoom wants it
  std::vector<std::pair<float, SpotObjectController*>> withCircle_;  // kept for its memory
};

}  // namespace field
