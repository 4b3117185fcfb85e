#pragma once

#include <vector>

#include "devtools/actors/attributes.h"
#include "ui/widgets/sprite_table.h"

namespace devtools {

const char* NameOf(AttributeType type);

// Return the attributes that have more bonuses than penalties, or the reverse, in the order of their icons.
std::vector<AttributeType> StrongAttributes(const AttributeBuffer& buffer);
std::vector<AttributeType> WeakAttributes(const AttributeBuffer& buffer);

// A row of attribute icons, aligned to the left.
class AttributeIconList : public engine::Component {
 public:
  float m_Size = 24, m_Space = 4;
  engine::Colour m_Colour{1};

  void SetupIcon(const std::vector<AttributeType>& types);

 private:
  void CreateIcon();
  std::vector<ui::ImageSpritesSetting> icons_;  // reused: there are as many as were ever needed together
};

}  // namespace devtools
