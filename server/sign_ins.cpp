#include "server/sign_ins.h"

#include "framework/text/sha256.h"
#include "server/call.h"

namespace server {

// Numbers the sign-in that ends. Its id is a hash of the player's secret, so that the client can compute it,
// too.
void EndSignIn(Call& call) {
  auto row = call.store.Query("SELECT secret FROM players WHERE id = ?", call.playerId);
  if (row.Next())
    call.Put(kinds::kSignIn, framework::Sha256("sign-in " + row.Text(0)), call.All(kinds::kSignIn).size());
}

void Overwrite(Call& call, const std::string& thing) {
  const auto ended = call.Find(kinds::kSignIn, call.signIn);
  const int64_t own = ended ? ended->get<int64_t>() : int64_t(call.All(kinds::kSignIn).size()),
                last = call.Find(kinds::kChange, thing).value_or(json(0)).get<int64_t>();
  if (own < last)
    throw Refusal{
        409,
        NetworkError::CONFLICT,
        {"別のフォルダーで、あとから変更されています。", "It has been changed in another folder since."}};
  if (own > last) call.Put(kinds::kChange, thing, own);
}

}  // namespace server
