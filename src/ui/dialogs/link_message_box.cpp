#include "ui/dialogs/link_message_box.h"

#include "engine/canvas/layout_group.h"
#include "engine/services/services.h"
#include "network/request/network_config.h"
#include "ui/dialogs/web_picture.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"

namespace App::UI {

using namespace engine;
using TextTag::TagKind;

const LinkMessageBox::Parameter LinkMessageBox::DEFAULT_PARAMETER{.windowSize = WindowType::XXLarge};

namespace {

// Places on our own server are written without it.
AnyMessageBox::OnClick OpenLink(const TextTag::Value& link) {
  return [address = link.value_or("")] {
    const bool isWhole = address.starts_with("http:") || address.starts_with("https:");
    if (address.empty()) return;
    Services::Current().device->OpenAddress(
        isWhole ? address : Network::NetworkConfig::GetResourceEndpoint() + address);
  };
}

AnyMessageBox::OnClick OpenArticle(const TextTag::Value& id) {
  return [id] {
    if (id) Services::Current().helpDesk->ShowArticle(*id);
  };
}

}  // namespace

void LinkMessageBox::ShowMessage(const std::string& message) {
  for (const TextTag::SplitData& piece : TextTag::SplitLink(message)) AddPiece(piece);
}

void LinkMessageBox::AddPiece(const TextTag::SplitData& piece) {
  const std::string words = piece.message.value_or(""), argument = piece.tagData.value_or("");
  switch (piece.kind) {
    case TagKind::Message:
      return AddText(words);
    case TagKind::Image:
      return AddPicture(argument);
    case TagKind::Link:
      return AddLink(words.empty() ? argument : words, OpenLink(piece.tagData));
    case TagKind::HelpDesk:
      return AddLink(words.empty() ? argument : words, OpenArticle(piece.tagData));
    case TagKind::LinkImage: {
      TextTag::Value link;
      TextTag::SplitUrl(words, link);
      return AddPicture(argument, OpenLink(link));
    }
    default:
      return;
  }
}

void LinkMessageBox::AddText(const std::string& text) {
  Text& label = Theme::AddText(*m_ContentBase, "Text", "");
  label.rect().SetSize(0, RectOf(*m_ContentBase).size().x);
  label.object().Add<LayoutElement>().SetFlexible(0, 1);
  ShowMarkedUp(label, text);
}

void LinkMessageBox::AddLink(const std::string& label, OnClick onClick) {
  Colour back;
  const std::string words = TextTag::SplitColor(label, back);
  const auto link = Theme::AddButton(*m_ContentBase, "Link", "");
  link.rect.SetSize(0, RectOf(*m_ContentBase).size().x);
  auto& size = link.button.object().Add<LayoutElement>();
  size.SetFlexible(0, 1);
  size.SetPreferred(1, Theme::kButtonHeight);
  Selectable::Colours colours = link.button.colours();
  colours.normal = back;
  link.button.SetColours(colours);
  link.button.onClick.Add(std::move(onClick));
  ShowMarkedUp(link.label, words);
}

void LinkMessageBox::AddPicture(const std::string& address, OnClick onClick) {
  Object& object = Object::Create("Picture", &*m_ContentBase);
  object.Add<WebPicture>().Show(address);
  if (onClick) Theme::AddControl<Button>(object).onClick.Add(std::move(onClick));
}

}  // namespace App::UI
