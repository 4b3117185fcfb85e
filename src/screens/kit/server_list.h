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

// Shows a long list from the server in the rows of a screen. Its pages are loaded when the player scrolls to
// them. Only this class knows the length and the items, so that no row shows an outdated one. Answers for an
// earlier filter or sort order are ignored; those for the current one are shown whenever they arrive.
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
      : screen_(screen),
        view_(view),
        source_(source),
        pages_(std::move(source)),
        listener_(ui::Waiting::onAnswer.Add(screen, [this] { Renew(); })) {}
  ~ServerList() { ui::Waiting::onAnswer.Remove(listener_); }
  ServerList(const ServerList&) = delete;
  ServerList& operator=(const ServerList&) = delete;

  const Question& question() const { return question_; }
  // Whether the items match the current filter and sort order.
  bool isLoaded() const { return isLoaded_; }
  // An item is empty until its page has been loaded.
  const std::vector<std::optional<Item>>& items() const { return items_; }
  int count() const { return static_cast<int>(items_.size()); }

  // Starts to load the list. Called before the screen opens, which waits for isLoaded.
  void Begin(const Question& question) {
    question_ = question;
    isLoaded_ = false;
    Ask(nullptr);
  }
  // Shows the list. `fill` gets null for an item that isn't loaded yet. `onChange` is called after every
  // change.
  template <class Row>
  void Show(std::function<void(Row& row, const Item* item)> fill, std::function<void()> onChange) {
    onChange_ = std::move(onChange);
    view_->template Show<Row>(0, [this, fill = std::move(fill)](Row& row, int index) {
      fill(row, items_.at(index) ? &*items_[index] : nullptr);
      AskAt(index);
    });
    ShowAll();
  }

  // Loads the list with another filter or sort order, while the player waits. The old list stays for a
  // moment, to avoid flickering, and is then cleared, so that it isn't mistaken for the new one.
  void Change(const Question& question) {
    constexpr float kMoment = .3f;  // seconds
    question_ = question;
    isLoaded_ = false;
    const auto clear = [this, change = ++changes_] {
      if (isLoaded_ || change != changes_) return;
      items_.clear();
      ShowAll();
    };
    screen_.Run(framework::CallAfterSeconds(kMoment, clear));
    const auto request = screen_.Request({.onLeft = framework::WhileAlive(screen_, clear)});
    Ask(request.Answer([this] { view_->m_ScrollRect->SetNormalizedPosition(1, 1); }));
  }
  // Replaces items in the list by their new versions.
  void Update(const Items& changed) {
    for (auto& item : items_) {
      const auto now = item ? std::ranges::find(changed, item->id, &Item::id) : changed.end();
      if (now != changed.end()) item = *now;
    }
    Refresh();
  }

 private:
  // Loads the list again, because any answer of the server may have changed it. The old items stay until
  // then.
  void Renew() {
    if (isLoaded_) Ask(nullptr);  // otherwise, the list is being loaded already
  }
  void Ask(std::function<void()> then) {
    source_->filter = question_.filter;
    source_->sort = question_.sort;
    pages_.Initialize(question_.pageSize, 1,
                      [this, then = std::move(then)](const Items* items, int totalCount) {
                        framework::Call(then);
                        if (items != nullptr) Set(*items, totalCount);
                      });
  }
  void Set(const Items& items, int totalCount) {
    // If the length is unchanged, items of later pages stay until their page arrives.
    if (!isLoaded_ || totalCount != count()) items_.assign(totalCount, std::nullopt);
    isLoaded_ = true;
    Put(items, 0);
    ShowAll();
  }
  void AskAt(int index) {
    pages_.PagingAt(index, [this](const Items* items, const app::PagingData& place) {
      if (items == nullptr) return;
      if (place.totalCount != count()) return Renew();  // the list has changed, so all items may have moved
      Put(*items, place.offset);
      Refresh();
    });
  }
  void Put(const Items& items, int offset) {
    for (int i = 0; i < static_cast<int>(items.size()) && offset + i < count(); ++i)
      items_[offset + i] = items[i];
  }
  void Refresh() {
    view_->Refresh();
    framework::Call(onChange_);
  }
  void ShowAll() {
    const char* emptyTextId = isLoaded_ ? question_.emptyTextId : "LIST_ON_ITS_WAY";
    view_->m_EmptyMessage->object().template Get<ui::Localize>()->SetId(emptyTextId);
    view_->SetCount(count());
    framework::Call(onChange_);
  }

  Screen& screen_;
  const engine::Wired<ui::ListView>& view_;
  std::shared_ptr<Source> source_;
  app::PagingRequest<Items, Sort, Filter> pages_;
  Question question_;
  std::vector<std::optional<Item>> items_;
  std::function<void()> onChange_;
  std::uint64_t listener_;
  int changes_ = 0;  // number of calls of Change
  bool isLoaded_ = false;
};

}  // namespace screens
