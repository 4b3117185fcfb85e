#pragma once

#include <vector>

#include "devtools/actors/attributes.h"
#include "ui/widgets/sprite_table.h"

namespace devtools {

const char* NameOf(AttributeType type);

// What an actor has more of than others, and less, in the order in which lists show it.
std::vector<AttributeType> StrongAttributes(const AttributeBuffer& buffer);
std::vector<AttributeType> WeakAttributes(const AttributeBuffer& buffer);

// The signs of attributes in a row, from the left edge.
class AttributeIconList : public engine::Component {
 public:
  float m_Size = 24, m_Space = 4;
  engine::Colour m_Colour{1};

  void SetupIcon(const std::vector<AttributeType>& types);

 private:
  void CreateIcon();
  std::vector<ui::ImageSpritesSetting> icons_;  // as many as were ever needed
};

}  // namespace devtools
