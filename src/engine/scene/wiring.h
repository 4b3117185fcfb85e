#pragma once

#include "engine/scene/component.h"

namespace engine {

// Wiring lists the Wired parts that are created while a template is built, each with its component. Nested
// templates share the list of the outermost one, which may fill their parts.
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
