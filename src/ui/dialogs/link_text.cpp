#include "ui/dialogs/link_text.h"

#include "engine/canvas/layout_group.h"
#include "engine/services/services.h"
#include "network/request/network_config.h"
#include "ui/dialogs/message_text.h"
#include "ui/dialogs/web_picture.h"
#include "ui/text/text_tag.h"
#include "ui/theme/building.h"
#include "ui/theme/parts.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

using namespace engine;
using TextTag::TagKind;

namespace {

using OnClick = std::function<void()>;

// Returns a function that opens a link. Links to the game's own server have no host.
OnClick OpenLink(const TextTag::Value& link) {
  return [address = link.value_or("")] {
    const bool isWhole = address.starts_with("http:") || address.starts_with("https:");
    if (address.empty()) return;
    Services::Current().device->OpenAddress(
        isWhole ? address : network::NetworkConfig::GetResourceEndpoint() + address);
  };
}

OnClick OpenArticle(const TextTag::Value& id) {
  return [id] {
    if (id) Services::Current().helpDesk->ShowArticle(*id);
  };
}

void AddText(Object& column, const std::string& text, TextAnchor anchor) {
  Text& label = theme::AddText(column, "Text", "", theme::kTextSize, theme::kInk, anchor);
  label.rect().SetSize(0, RectOf(column).size().x);
  label.object().Add<LayoutElement>().SetFlexible(0, 1);
  ShowMarkedUp(label, text);
}

void AddLink(Object& column, const std::string& label, OnClick onClick) {
  Colour back;
  const std::string words = TextTag::SplitColor(label, back);
  const bool isPaper = back == Colour(1);
  const auto link = theme::AddButton(column, "Link", "",
                                     isPaper ? theme::ButtonStyle::Secondary : theme::ButtonStyle::Primary);
  if (!isPaper) link.button.object().Get<Image>()->SetColour(back);
  link.rect.SetSize(0, RectOf(column).size().x);
  auto& size = link.button.object().Add<LayoutElement>();
  size.SetFlexible(0, 1);
  size.SetPreferred(1, theme::kButtonHeight);
  link.button.onClick.Add(std::move(onClick));
  link.button.object().Add<ButtonClickSound>();
  ShowMarkedUp(link.label, words);
}

void AddPicture(Object& column, const std::string& address, OnClick onClick = nullptr) {
  Object& object = Object::Create("Picture", &column);
  object.Add<WebPicture>().Show(address);
  if (onClick) theme::AddControl<Button>(object).onClick.Add(std::move(onClick));
}

void AddPiece(Object& column, const TextTag::SplitData& piece, TextAnchor anchor) {
  const std::string words = piece.message.value_or(""), argument = piece.tagData.value_or("");
  switch (piece.kind) {
    case TagKind::Message:
      return AddText(column, words, anchor);
    case TagKind::Image:
      return AddPicture(column, argument);
    case TagKind::Link:
      return AddLink(column, words.empty() ? argument : words, OpenLink(piece.tagData));
    case TagKind::HelpDesk:
      return AddLink(column, words.empty() ? argument : words, OpenArticle(piece.tagData));
    case TagKind::LinkImage: {
      TextTag::Value link;
      TextTag::SplitUrl(words, link);
      return AddPicture(column, argument, OpenLink(link));
    }
    default:
      return;
  }
}

}  // namespace

void AddLinkText(Object& column, const std::string& text, TextAnchor anchor) {
  for (const TextTag::SplitData& piece : TextTag::SplitLink(text)) AddPiece(column, piece, anchor);
}

}  // namespace ui
