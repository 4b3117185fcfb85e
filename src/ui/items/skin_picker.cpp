#include "ui/items/skin_picker.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "ui/theme/look.h"

namespace ui {

using state::SkinWork;

void SkinPicker::Setup(Skins skins, const std::function<bool(const SkinWork&)>& isBody, SkinRef selected) {
  m_Skins = std::move(skins);
  m_Bodies.clear();
  std::ranges::copy_if(m_Skins, std::back_inserter(m_Bodies),
                       [&](const SkinRef& skin) { return isBody(*skin); });
  std::ranges::stable_sort(m_Bodies, {}, [](const SkinRef& skin) { return skin->sortNum; });
  m_Selected = selected != nullptr ? std::move(selected) : m_Bodies.at(0);
  const auto choose = [this](const auto& isChosen) {
    return [this, isChosen](const SkinWork& skin) {
      if (isChosen(skin)) return false;
      Select(skin);
      return true;
    };
  };
  const auto isBodyChosen = [this](const SkinWork& skin) {
    return skin.colorGroupId == m_Selected->colorGroupId;
  };
  const auto isChosen = [this](const SkinWork& skin) { return skin == *m_Selected; };
  m_ScrollListBody->onSkinEquipped = isBodyChosen;
  m_ScrollListBody->onSkinSelected =
      choose([=, this](const SkinWork& skin) { return m_KeepsColour ? isBodyChosen(skin) : isChosen(skin); });
  m_ScrollListColor->onSkinEquipped = isChosen;
  m_ScrollListColor->onSkinSelected = choose(isChosen);
}

void SkinPicker::ShowBodies() {
  m_ScrollListColor->Teardown();
  m_ScrollListBody->Setup(m_Bodies);
}

void SkinPicker::ShowColours() {
  Skins colours;
  std::ranges::copy_if(m_Skins, std::back_inserter(colours), [this](const SkinRef& skin) {
    return skin->colorGroupId == m_Selected->colorGroupId;
  });
  m_ScrollListBody->Teardown();
  m_ScrollListColor->Setup(std::move(colours));
}

void SkinPicker::Hide() {
  m_ScrollListBody->Teardown();
  m_ScrollListColor->Teardown();
}

void SkinPicker::Select(const SkinWork& skin) {
  m_Selected = std::make_shared<SkinWork>(skin);
  framework::Call(onSelect);
}

SkinPicker& AddSkinPicker(engine::Object& parent) {
  engine::Object& object = engine::Object::Create("SkinPicker", &parent);
  engine::RectOf(object).SetSizeDelta({theme::kColumnWidth, kSkinListHeight});
  auto& picker = object.Add<SkinPicker>();
  picker.m_ScrollListBody = AddSkinScrollList(object, SkinFace::Body);
  picker.m_ScrollListColor = AddSkinScrollList(object, SkinFace::Colour);
  return picker;
}

}  // namespace ui
