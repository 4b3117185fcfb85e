#pragma once

#include "app/system_ui/paging_request.h"
#include "network/services/inbox.h"
#include "screens/inbox/letter.h"
#include "state/game/game_work.h"
#include "ui/roots/request_lock.h"

namespace field {
struct Map;
}

// The player's two boxes, for messages and presents, and the requests to the server about them.
namespace screens {

using Sort = network::services::MyPresentBoxes::Sort;
using OnLetters = std::function<void(const Letters& letters, int totalCount)>;

// The answer to a request to read or take letters.
struct Answer {
  Letters changed;  // letters in their new state
  Letters taken;    // letters that were taken or refused
};
using OnAnswer = std::function<void(const Answer& answer)>;

// The properties in which the two boxes differ.
struct Box {
  const char *tabTextId, *emptyTextId;
  int pageSize;   // letters per request
  bool hasSorts;  // false: the letters are in the server's order
  void (*get)(const masterdata::Database& tables, Sort sort, int limit, int offset, OnLetters onPage);
  // `isAll`: takes all letters of the box, even those that aren't loaded yet.
  void (*take)(const field::Map& map, const state::GameWork& work, const Letters& letters, bool isAll,
               const ui::RequestLock& request, OnAnswer then);
};
enum { kMessages, kPresents, kBoxes };
extern const Box kBox[kBoxes];

// Counts the letters that wait in each box.
void CountLetters(const state::GameWork& work, std::function<void(int messages, int presents)> then);

// Marks a message as read.
void Read(const field::Map& map, const state::GameWork& work, const Letter& message,
          const ui::RequestLock& request, OnAnswer then);

// Loads the letters of a box, page by page.
struct Mail : app::IPaging<Letters, Sort, const Box*> {
  explicit Mail(const masterdata::Database& tables) : tables(tables) {}
  void GetPaging(int limit, int offset, OnFinish onFinish) override {
    filter->get(tables, sort, limit, offset,
                [onFinish](const Letters& letters, int totalCount) { onFinish(&letters, totalCount); });
  }

  const masterdata::Database& tables;
};

}  // namespace screens
