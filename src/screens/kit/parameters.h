#pragma once

#include <any>

#include "framework/objects/state_machine.h"

namespace screens {

// A value among those that a screen was opened with, in its Bootstrap; none where it is missing.
template <class T>
const T* Find(const framework::Parameters& parameters, const std::string& key) {
  if (parameters == nullptr) return nullptr;
  const auto found = parameters->find(key);
  return found != parameters->end() ? std::any_cast<T>(&found->second) : nullptr;
}

// Keeps a value for the time when the screen is come back to, in its Backup.
template <class T>
void Keep(framework::Parameters& parameters, const std::string& key, T value) {
  if (parameters == nullptr) parameters = std::make_shared<framework::Parameters::element_type>();
  (*parameters)[key] = std::move(value);
}

}  // namespace screens
