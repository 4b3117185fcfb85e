#pragma once

#include <cstddef>
#include <list>
#include <memory>

#include "engine/render/material.h"

namespace field {

// The meshes of one model, for near and far, as all things of that model share them.
struct ThingForms {
  explicit ThingForms(int modelId);

  std::shared_ptr<const engine::Mesh> fine, plain;
  std::shared_ptr<const engine::Mesh> distant;  // a picture, for StickerSheet::Distant
  std::shared_ptr<const engine::Mesh> shadow;
  float height = 0, radius = 0;
  std::size_t size = 0;  // bytes
};

// Keeps the models that were shown last, also while nobody shows them, within a budget. The oldest go first.
class ThingFormsCache {
 public:
  explicit ThingFormsCache(std::size_t budget = 8 << 20) : budget_(budget) {}
  static ThingFormsCache& Current();

  std::shared_ptr<const ThingForms> Get(int modelId);
  std::size_t size() const;  // bytes

 private:
  struct Entry {
    int modelId;
    std::shared_ptr<const ThingForms> forms;
  };
  std::size_t budget_;
  std::list<Entry> entries_;  // the one asked for last stands in front
};

}  // namespace field
