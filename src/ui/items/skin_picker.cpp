#include "ui/items/skin_picker.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "ui/theme/look.h"

namespace ui {

using state::SkinWork;

void SkinPicker::Setup(Skins skins, const std::function<bool(const SkinWork&)>& isBody, SkinRef selected) {
  skins_ = std::move(skins);
  bodies_.clear();
  std::ranges::copy_if(skins_, std::back_inserter(bodies_),
                       [&](const SkinRef& skin) { return isBody(*skin); });
  std::ranges::stable_sort(bodies_, {}, [](const SkinRef& skin) { return skin->sortNum; });
  selected_ = selected != nullptr ? std::move(selected) : bodies_.at(0);
  const auto choose = [this](const auto& isChosen) {
    return [this, isChosen](const SkinWork& skin) {
      if (isChosen(skin)) return false;
      Select(skin);
      return true;
    };
  };
  const auto isBodyChosen = [this](const SkinWork& skin) {
    return skin.colorGroupId == selected_->colorGroupId;
  };
  const auto isChosen = [this](const SkinWork& skin) { return skin == *selected_; };
  m_ScrollListBody->onSkinEquipped = isBodyChosen;
  m_ScrollListBody->onSkinSelected =
      choose([=, this](const SkinWork& skin) { return m_KeepsColour ? isBodyChosen(skin) : isChosen(skin); });
  m_ScrollListColor->onSkinEquipped = isChosen;
  m_ScrollListColor->onSkinSelected = choose(isChosen);
}

void SkinPicker::ShowBodies() {
  m_ScrollListColor->Teardown();
  m_ScrollListBody->Setup(bodies_);
}

void SkinPicker::ShowColours() {
  Skins colours;
  std::ranges::copy_if(skins_, std::back_inserter(colours),
                       [this](const SkinRef& skin) { return skin->colorGroupId == selected_->colorGroupId; });
  m_ScrollListBody->Teardown();
  m_ScrollListColor->Setup(std::move(colours));
}

void SkinPicker::Hide() {
  m_ScrollListBody->Teardown();
  m_ScrollListColor->Teardown();
}

void SkinPicker::Select(const SkinWork& skin) {
  selected_ = std::make_shared<SkinWork>(skin);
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
