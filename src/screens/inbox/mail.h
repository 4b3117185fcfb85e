#pragma once

#include "app/system_ui/paging_request.h"
#include "network/services/inbox.h"
#include "screens/inbox/letter.h"
#include "state/game/game_work.h"
#include "ui/roots/request_lock.h"

// The two boxes of the player, and how the server is asked about them.
namespace field {
struct Map;
}

namespace screens {

using Sort = network::services::MyPresentBoxes::Sort;
using OnLetters = std::function<void(const Letters& letters, int totalCount)>;

// The answer to a wish to read or to take something.
struct Answer {
  Letters changed;  // as they are now
  Letters taken;    // or refused
};
using OnAnswer = std::function<void(const Answer& answer)>;

// In what they differ.
struct Box {
  const char *tabTextId, *emptyTextId;
  int pageSize;   // letters that are asked for at once
  bool hasSorts;  // else they come as the server has them
  void (*get)(const masterdata::Database& tables, Sort sort, int limit, int offset, OnLetters onPage);
  // `isAll`: also those that have not come yet.
  void (*take)(const field::Map& map, const state::GameWork& work, const Letters& letters, bool isAll,
               const ui::RequestLock& request, OnAnswer then);
};
enum { kMessages, kPresents, kBoxes };
extern const Box kBox[kBoxes];

// How many letters wait in each box.
void CountLetters(const state::GameWork& work, std::function<void(int messages, int presents)> then);

// Marks a message as read.
void Read(const field::Map& map, const state::GameWork& work, const Letter& message,
          const ui::RequestLock& request, OnAnswer then);

// The letters of a box, page by page.
struct Mail : app::IPaging<Letters, Sort, const Box*> {
  explicit Mail(const masterdata::Database& tables) : tables(tables) {}
  void GetPaging(int limit, int offset, OnFinish onFinish) override {
    filter->get(tables, sort, limit, offset,
                [onFinish](const Letters& letters, int totalCount) { onFinish(&letters, totalCount); });
  }

  const masterdata::Database& tables;
};

}  // namespace screens
