#include "engine/scene/component.h"

#include <cxxabi.h>

#include <cstdlib>

#include "engine/scene/engine.h"
#include "engine/scene/object.h"
#include "engine/scene/routine_state.h"

namespace engine {

Component::~Component() = default;

std::string Component::Name() const {
  char* text = abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr);
  const std::string name = text != nullptr ? text : typeid(*this).name();
  std::free(text);
  return name;
}

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  if (object_ != nullptr) object_->UpdateOn(*this);
}

Routine Component::Run(Steps steps) {
  auto state = std::make_shared<RoutineState>(*this, std::move(steps));
  Engine& engine = Engine::Current();
  engine.routines_.push_back(state);
  engine.Resume(state);
  return Routine(state);
}

}  // namespace engine
