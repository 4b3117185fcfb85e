#include "network/services/resource.h"

#include "network/services/game_hooks.h"

namespace network::services {

bool Refused(const ErrorInfo& error, const Refusal& refusal) {
  if (!error.Is(refusal.code) || (refusal.status != 0 && refusal.status != error.status)) return false;
  if (refusal.shown) framework::Call(gameHooks.showMessage, error.message);
  return true;
}

std::string Escape(std::string_view text) {
  constexpr std::string_view kSpecial = "@&;:<>=?\"'/\\!#%+$,{}|^[]` ";
  std::string escaped;
  for (const char c : text) {
    if (c < ' ' || c > '~' || kSpecial.find(c) != std::string_view::npos) {
      escaped += fmt::format("%{:02x}", static_cast<unsigned char>(c));
    } else {
      escaped += c;
    }
  }
  return escaped;
}

}  // namespace network::services
