#pragma once

#include <optional>

#include "field/entities/things/thing_manager.h"
#include "field/entities/works/spot_work.h"

namespace field {

// Shows a spot, and the circle in which the player can check in.
class SpotObjectController : public ThingObjectController {
 public:
  using ThingObjectController::ThingObjectController;

  void Initialize(const SpotWork& work, const glm::vec3& position);
  // Shows the spot's current state. A spot that opens while it is visible appears with an effect. The map of
  // a rally shows all of its spots, but no circles.
  void UpdateObject(const SpotWork& work, bool isRally);
  void CheckIn();  // makes the spot hop, with an effect
  bool wantsCircle() const { return wantsCircle_ && isActiveAndEnabled(); }
  void ShowCircle(bool shown) { circleEffectBase_->SetActive(shown); }

  void OnCreate() override;

  engine::Event<const SpotWork&, SpotState>::Id listener = 0;  // the manager's listener for spot changes

 private:
  engine::Ref<engine::Object> circleEffectBase_;
  bool wantsCircle_ = false;
  std::optional<bool> isOpen_;  // none before the spot's state is known
};

// Shows the spots. Closed ones are pale, and have their opening hours next to their names. On the flat map, a
// tick marks those where the player has checked in today.
class SpotObjectManager : public ThingManager<SpotObjectController> {
 public:
  using ThingManager::ThingManager;

  void Activate(SpotWork& work, const glm::vec3& position, bool withEffect);
  bool Release(const std::string& uniqId) override;
  void FollowRegistry() override;

  // The kind of screen, which may change how spots are shown at the current zoom. A change ends Seek.
  enum class Mode { Normal, Remote, StampRallyMap, MenuClose };
  void SetMode(Mode mode);
  void SetDisplayMode(DisplayMode displayMode) override;
  void UpdateVisible();  // updates all spots after a change of what may be visible

  void OnLateUpdate() override;

 protected:
  int GetParkedCapacity() const override { return 32; }
  std::string GetName() const override { return "SpotObject"; }

 private:
  SpotWork* WorkOf(const std::string& uniqId) const;
  void Update(const SpotWork& work);

  Mode mode_ = Mode::Normal;
  DisplayMode realDisplayMode_ = DisplayMode::Off;                   // the mode for the current zoom
  std::vector<std::pair<float, SpotObjectController*>> withCircle_;  // kept to avoid allocations
};

}  // namespace field
