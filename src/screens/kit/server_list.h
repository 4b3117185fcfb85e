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
      : screen_(screen),
        view_(view),
        source_(source),
        pages_(std::move(source)),
        listener_(ui::Waiting::onAnswer.Add(screen, [this] { Renew(); })) {}
  ~ServerList() { ui::Waiting::onAnswer.Remove(listener_); }
  ServerList(const ServerList&) = delete;
  ServerList& operator=(const ServerList&) = delete;

  const Question& question() const { return question_; }
  // Whether the rows are the answer to that question.
  bool isLoaded() const { return isLoaded_; }
  // None where the page has not come.
  const std::vector<std::optional<Item>>& items() const { return items_; }
  int count() const { return static_cast<int>(items_.size()); }

  // Before the screen opens, which waits until the list is loaded.
  void Begin(const Question& question) {
    question_ = question;
    isLoaded_ = false;
    Ask(nullptr);
  }
  // `fill` gets null where the page has not come. `onChange`: something in the list has become another.
  template <class Row>
  void Show(std::function<void(Row& row, const Item* item)> fill, std::function<void()> onChange) {
    onChange_ = std::move(onChange);
    view_->template Show<Row>(0, [this, fill = std::move(fill)](Row& row, int index) {
      fill(row, items_.at(index) ? &*items_[index] : nullptr);
      AskAt(index);
    });
    ShowAll();
  }

  // The player asks for something else, and waits. The old list stays for a moment, so that nothing flickers,
  // and no longer, lest it looks like the answer.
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
  // What has become of some items, which may be among the rows.
  void Update(const Items& changed) {
    for (auto& item : items_) {
      const auto now = item ? std::ranges::find(changed, item->id, &Item::id) : changed.end();
      if (now != changed.end()) item = *now;
    }
    Refresh();
  }

 private:
  // Any answer of the server may have changed the list. What stands there stays until the new one comes.
  void Renew() {
    if (isLoaded_) Ask(nullptr);  // else it is on its way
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
    // Further down the same stays until its page comes.
    if (!isLoaded_ || totalCount != count()) items_.assign(totalCount, std::nullopt);
    isLoaded_ = true;
    Put(items, 0);
    ShowAll();
  }
  void AskAt(int index) {
    pages_.PagingAt(index, [this](const Items* items, const app::PagingData& place) {
      if (items == nullptr) return;
      if (place.totalCount != count()) return Renew();  // with one more or less, all others have moved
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
  int changes_ = 0;  // of the question
  bool isLoaded_ = false;
};

}  // namespace screens
