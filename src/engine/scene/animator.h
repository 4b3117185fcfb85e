#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace engine {

// The clips that an Animator can play, and when it changes between them. A clip writes the pose for a time
// into the objects below the animator.
struct AnimatorPlan {
  struct Clip {
    std::string state;  // name with its layer: "Base Layer.Move"
    float length = 1;
    bool loop = false;
    std::function<void(Object& root, float time)> pose;
    std::function<void(Object& root)> onEnd;  // called at the end of each round
  };
  // Goes from a state (empty: any) to another, when a parameter turns true or, without one, when the clip has
  // ended.
  struct Change {
    std::string from, parameter, to;
  };
  using Value = std::variant<float, int, bool>;

  std::vector<Clip> clips;  // the first one is the state at the start
  std::vector<Change> changes;
  std::map<std::string, Value, std::less<>> parameters;  // triggers are bools that a change of state resets
};

// Plays an AnimatorPlan, driven by named parameters; names that the plan doesn't have are ignored. The pose
// is written again in every frame, so that the rotations of later hooks don't add up.
class Animator : public Component {
 public:
  explicit Animator(std::shared_ptr<const AnimatorPlan> plan = nullptr) : plan_(std::move(plan)) {}

  static std::uint32_t StateId(std::string_view state);
  bool isInitialized() const { return plan_ != nullptr && !plan_->clips.empty(); }
  std::uint32_t stateId() const;
  const std::shared_ptr<const AnimatorPlan>& plan() const { return plan_; }

  void SetFloat(std::string_view name, float value) { Set(name, value); }
  void SetInteger(std::string_view name, int value) { Set(name, value); }
  void SetBool(std::string_view name, bool value) { Set(name, value); }
  void SetTrigger(std::string_view name);
  void ResetTrigger(std::string_view name);
  float GetFloat(std::string_view name) const;
  bool GetBool(std::string_view name) const;

  void Play(std::string_view state, float normalisedTime = 0);
  float speed = 1;

  void OnCreate() override;
  void OnAnimate() override;

 private:
  void Set(std::string_view name, AnimatorPlan::Value value);
  void Enter(std::size_t clip, float time);
  bool Follow(bool ended);

  std::shared_ptr<const AnimatorPlan> plan_;
  std::map<std::string, AnimatorPlan::Value, std::less<>> values_;
  std::vector<std::string> triggers_;  // triggers that are set and haven't changed the state yet
  std::size_t clip_ = 0;
  float time_ = 0;
};

}  // namespace engine
