#pragma once

#include <cstdint>
#include <optional>

namespace network::records {
struct Harvest;
}

namespace state {

// Walk stones that the player's fields have brought today. The server counts them, up to a maximum.
class HarvestOfDay {
 public:
  std::int64_t earned() const { return m_Earned; }
  std::int64_t earnedMax() const { return m_EarnedMax; }

  void Reflect(const std::optional<network::records::Harvest>& harvest);

 private:
  std::optional<std::int64_t> m_Updated;  // the first of the day; none before the first record
  std::int64_t m_Earned = 0, m_EarnedMax = 0;
};

}  // namespace state
