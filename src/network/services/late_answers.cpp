#include "network/services/late_answers.h"

#include "network/services/blocks.h"
#include "network/services/game_hooks.h"
#include "network/services/notes.h"
#include "network/services/shops.h"

namespace network::services {

namespace {

template <class T>
std::optional<T> DataOf(const std::string& answer) {
  const auto reply = framework::Json<records::Responses::Resource<T>>::Deserialize(answer);
  return reply ? reply->data : std::nullopt;
}

}  // namespace

std::string ReadLateAnswer(framework::Method method, const std::string& path, const std::string& answer) {
  if (path.starts_with(MyNotes::kPath)) {
    const auto result = DataOf<records::Notes::NoteEditResult>(answer);
    const bool isDeleted = method == framework::Method::Delete;
    if (result && result->note)  // the answer to a picture has no note
      framework::Call(isDeleted ? gameHooks.onNoteDeleted : gameHooks.onNoteSaved, *result->note);
  } else if (path == Block::StatesRandom::kPath) {
    const auto result = DataOf<records::Block::StateRandomResponse>(answer);
    if (result && result->random)
      return framework::CallOr(gameHooks.placeOfBlock, std::string(), result->random->name);
  } else if (path == MyBillingItemsShop::kPath) {
    framework::Call(gameHooks.onThingBought);
  }
  return "";
}

}  // namespace network::services
