#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "app/system_ui/paging_request.h"
#include "framework/objects/call.h"
#include "screens/kit/screen.h"
#include "ui/lists/list_view.h"
#include "ui/text/localize.h"

namespace screens {

// A long list that lies on the server, in the rows of a screen. Its pages come as the player scrolls to them.
// It alone knows how many there are and what stands where, so that no row ever tells of anything else. An
// answer counts only for the question that is open, and is shown whenever it comes.
template <class Item, class Sort, class Filter>
class ServerList {
 public:
  using Items = std::vector<Item>;
  using Source = app::IPaging<Items, Sort, Filter>;
  struct Question {
    Filter filter{};
    Sort sort{};
    int pageSize = 30;
    const char* emptyTextId = nullptr;  // client text for an empty list
  };

  // `view`: part of the screen's template.
  ServerList(Screen& screen, const engine::Wired<ui::ListView>& view, std::shared_ptr<Source> source)
      : m_Screen(screen),
        m_View(view),
        m_Source(source),
        m_Pages(std::move(source)),
        m_Listener(ui::Waiting::onAnswer.Add(screen, [this] { Renew(); })) {}
  ~ServerList() { ui::Waiting::onAnswer.Remove(m_Listener); }
  ServerList(const ServerList&) = delete;
  ServerList& operator=(const ServerList&) = delete;

  const Question& question() const { return m_Question; }
  // Whether the rows are the answer to it.
  bool isLoaded() const { return m_IsLoaded; }
  // None where the page has not come.
  const std::vector<std::optional<Item>>& items() const { return m_Items; }
  int count() const { return static_cast<int>(m_Items.size()); }

  // Before the screen opens, which waits until the list is loaded.
  void Begin(const Question& question) {
    m_Question = question;
    m_IsLoaded = false;
    Ask(nullptr);
  }
  // `fill` gets null where the page has not come. `onChange`: something in the list has become another.
  template <class Row>
  void Show(std::function<void(Row& row, const Item* item)> fill, std::function<void()> onChange) {
    m_OnChange = std::move(onChange);
    m_View->template Show<Row>(0, [this, fill = std::move(fill)](Row& row, int index) {
      fill(row, m_Items.at(index) ? &*m_Items[index] : nullptr);
      AskAt(index);
    });
    ShowAll();
  }

  // The player asks for something else, and waits. The old list stays for a moment, so that nothing flickers,
  // and no longer, lest it looks like the answer.
  void Change(const Question& question) {
    constexpr float kMoment = .3f;  // seconds
    m_Question = question;
    m_IsLoaded = false;
    const auto clear = [this, change = ++m_Changes] {
      if (m_IsLoaded || change != m_Changes) return;
      m_Items.clear();
      ShowAll();
    };
    m_Screen.Run(framework::CallAfterSeconds(kMoment, clear));
    const auto request = m_Screen.Request({.onLeft = framework::WhileAlive(m_Screen, clear)});
    Ask(request.Answer([this] { m_View->m_ScrollRect->SetNormalizedPosition(1, 1); }));
  }
  // What has become of some that may be among them.
  void Update(const Items& changed) {
    for (auto& item : m_Items) {
      const auto now = item ? std::ranges::find(changed, item->id, &Item::id) : changed.end();
      if (now != changed.end()) item = *now;
    }
    Refresh();
  }

 private:
  // Any answer of the server may have changed it. What stands there stays until the new one comes.
  void Renew() {
    if (m_IsLoaded) Ask(nullptr);  // else it is on its way
  }
  void Ask(std::function<void()> then) {
    m_Source->filter = m_Question.filter;
    m_Source->sort = m_Question.sort;
    m_Pages.Initialize(m_Question.pageSize, 1,
                       [this, then = std::move(then)](const Items* items, int totalCount) {
                         framework::Call(then);
                         if (items != nullptr) Set(*items, totalCount);
                       });
  }
  void Set(const Items& items, int totalCount) {
    // Further down the same stays until its page comes.
    if (!m_IsLoaded || totalCount != count()) m_Items.assign(totalCount, std::nullopt);
    m_IsLoaded = true;
    Put(items, 0);
    ShowAll();
  }
  void AskAt(int index) {
    m_Pages.PagingAt(index, [this](const Items* items, const app::PagingData& place) {
      if (items == nullptr) return;
      if (place.totalCount != count()) return Renew();  // with one more or less, all others have moved
      Put(*items, place.offset);
      Refresh();
    });
  }
  void Put(const Items& items, int offset) {
    for (int i = 0; i < static_cast<int>(items.size()) && offset + i < count(); ++i)
      m_Items[offset + i] = items[i];
  }
  void Refresh() {
    m_View->Refresh();
    framework::Call(m_OnChange);
  }
  void ShowAll() {
    const char* emptyTextId = m_IsLoaded ? m_Question.emptyTextId : "LIST_ON_ITS_WAY";
    m_View->m_EmptyMessage->object().template Get<ui::Localize>()->SetId(emptyTextId);
    m_View->SetCount(count());
    framework::Call(m_OnChange);
  }

  Screen& m_Screen;
  const engine::Wired<ui::ListView>& m_View;
  std::shared_ptr<Source> m_Source;
  app::PagingRequest<Items, Sort, Filter> m_Pages;
  Question m_Question;
  std::vector<std::optional<Item>> m_Items;
  std::function<void()> m_OnChange;
  std::uint64_t m_Listener;
  int m_Changes = 0;  // of the question
  bool m_IsLoaded = false;
};

}  // namespace screens
