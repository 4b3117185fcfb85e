#pragma once

#include <cstddef>
#include <list>
#include <memory>

#include "engine/render/material.h"

namespace field {

// The meshes of one model for several distances. All things with this model share them.
struct ThingForms {
  explicit ThingForms(int modelId);

  std::shared_ptr<const engine::Mesh> fine, plain;
  std::shared_ptr<const engine::Mesh> distant;  // a flat picture from StickerSheet::Distant
  std::shared_ptr<const engine::Mesh> shadow;
  float height = 0, radius = 0;
  std::size_t size = 0;  // bytes
};

// Keeps models in memory even while they aren't shown, up to a budget. The one that was requested least
// recently is removed first.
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
  std::list<Entry> entries_;  // most recently requested first
};

}  // namespace field
