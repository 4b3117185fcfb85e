#pragma once

#include "engine/scene/component.h"

namespace engine {

// The Wired parts made while a template is built, each with the component it belongs to. Templates within
// templates share the list of the outermost, which may wire into them.
class Wiring {
 public:
  Wiring();
  ~Wiring();
  Wiring(const Wiring&) = delete;
  Wiring& operator=(const Wiring&) = delete;

  // Throws UnwiredPart for the first part that the outermost template left empty.
  void Check(const std::string& templateName) const;

  static void Claim(Component& component);

 private:
  bool outermost_;
};

}  // namespace engine
