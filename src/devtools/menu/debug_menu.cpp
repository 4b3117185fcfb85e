#include "devtools/menu/debug_menu.h"

#include <algorithm>

#include "devtools/console/log_keeper.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/input_field.h"
#include "engine/input/input.h"
#include "engine/scene/catalogue.h"
#include "ui/roots/back_key.h"
#include "ui/roots/layers.h"
#include "ui/theme/night.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
using ui::BackKey;
namespace theme = ui::theme;

namespace {

constexpr int kOverEverything = 70;
constexpr float kSlideSeconds = .2f;
constexpr float kFoot = 64;
constexpr const char* kContents = "Tools";  // name of the first page

// Whether the key was pressed, even while a text field has the focus.
bool IsKeyPressed() {
  return std::ranges::any_of(Input::Current().events(), [](const InputEvent& event) {
    const auto* key = std::get_if<KeyEvent>(&event);
    return key != nullptr && key->key == DebugMenu::kKey && key->down && !key->repeat;
  });
}

}  // namespace

Page& DebugMenu::page(const std::string& name) {
  const auto found = std::ranges::find_if(pages_, [&](const auto& p) { return p->object().name == name; });
  if (found != pages_.end()) return **found;
  pages_.emplace_back(AddPage(m_Room->object(), name));
  m_Room->m_Targets.emplace_back(pages_.back()->object());
  m_Room->SetIndex(m_Room->index());
  const int index = static_cast<int>(pages_.size()) - 1;
  if (index > 0) pages_.front()->AddButton(name, [this, index] { ShowPage(index); });
  return *pages_.back();
}

void DebugMenu::Open() {
  if (isOpen_) return;
  isOpen_ = true;
  EventSystem::Current().Select(nullptr);  // ends text input in the game behind the menu
  m_Sheet->object().SetActive(true);
  if (auto* backKey = BackKey::instance()) backKey->Push(&object(), [this] { OnBackKey(); }, true);
}

// Ends text input first, if a field has the focus, and otherwise closes the menu.
void DebugMenu::OnBackKey() {
  const Object* selected = EventSystem::Current().selected();
  auto* field = selected != nullptr ? selected->Get<InputField>() : nullptr;
  if (field != nullptr && field->isFocused()) return field->EndEdit(true);
  Close();
}

void DebugMenu::Close() {
  if (!isOpen_) return;
  isOpen_ = false;
  if (auto* backKey = BackKey::instance()) backKey->Pop(&object(), true);
}

void DebugMenu::OnUpdate() {
  const bool isPressed = IsKeyPressed(), wasOpen = isOpen_;
  if (isPressed && wasOpen) Close();
  if (isPressed && !wasOpen) Open();
  if (isOpen_) ShowLastWords();
  const float step = Engine::Current().clock().unscaledDelta / kSlideSeconds;
  const float shown = std::clamp(shown_ + (isOpen_ ? step : -step), 0.f, 1.f);
  if (shown == shown_) return;
  shown_ = shown;
  m_Sheet->SetAnchoredPosition(glm::vec2((shown - 1) * m_Sheet->size().x, 0));
  m_Sheet->object().SetActive(shown > 0);
}

void DebugMenu::ShowLastWords() {
  LogKeeper& log = LogKeeper::instance();
  const int edition = log.edition();
  if (std::exchange(edition_, edition) == edition) return;
  const auto line = log.Last();
  m_LastWords->SetText(line ? line->text.substr(0, line->text.find('\n')) : "");
}

DebugMenu& CreateDebugMenu() {
  Object& root = Instantiate("DebugMenu", nullptr, [](Object& object) {
    ui::AddScreenCanvas(object, kOverEverything);
    object.Add<CanvasGroup>().recolouring = &theme::night;
    DebugMenu& menu = object.Add<DebugMenu>();
    Image& sheet = theme::AddArea(object, "Sheet", {}, theme::kGlass, 0);
    sheet.rect().SetPivot({0, .5f});
    sheet.rect().SetAnchors({0, 0}, {0, 1});
    sheet.rect().SetSizeDelta({ui::kScreenSize.x, 0});
    sheet.rect().SetAnchoredPosition(glm::vec2(-ui::kScreenSize.x, 0));
    sheet.object().SetActive(false);
    menu.m_Sheet = sheet.rect();
    Object& room = Object::Create("Room", &sheet.object());
    RectOf(room).Fill(0, kFoot, 0, theme::kBarHeight);
    auto& pages = room.Add<ui::ObjectSwitcher>();
    menu.m_Room = pages;
    Text& lastWords = theme::AddText(sheet.object(), "LastWords", "", theme::kSmallSize, theme::kInkSoft,
                                     TextAnchor::MiddleLeft);
    lastWords.rect().SetAnchors({0, 0}, {1, 0});
    lastWords.rect().SetAnchoredPosition(glm::vec2(0, kFoot / 2));
    lastWords.rect().SetSizeDelta({-2 * theme::kGap, kFoot});
    menu.m_LastWords = lastWords;

    Text& title = theme::AddTitle(sheet.object(), "Title", kContents);
    title.rect().Place({.5f, 1}, {0, -theme::kBarHeight / 2}, {220, 60});
    pages.onValueChanged.AddFixed(
        [&menu, &title](int index) { title.SetText(menu.pages()[index]->object().name); });
    const auto addButton = [&](const char* name, theme::Icon icon, float x, std::function<void()> onClick) {
      Button& button = theme::AddIconButton(sheet.object(), name, icon);
      RectOf(button.object()).Place({0, 1}, {x, -theme::kBarHeight / 2}, glm::vec2(60));
      button.onClick.AddFixed(std::move(onClick));
    };
    addButton("ButtonContents", theme::Icon::Menu, 50, [&menu] { menu.ShowPage(0); });
    addButton("ButtonPrevious", theme::Icon::Back, 120, [&pages] { pages.Prev(); });
    addButton("ButtonNext", theme::Icon::Next, 420, [&pages] { pages.Next(); });
    addButton("ButtonClose", theme::Icon::Close, 490, [&menu] { menu.Close(); });
  });
  root.KeepAlive();
  DebugMenu& menu = *root.Get<DebugMenu>();
  menu.page(kContents);
  return menu;
}

}  // namespace devtools
