#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <utility>

// Plays a test that depends on chance until a round fails: as many rounds as usual, or those that the
// environment asks for. ROUNDS=300 means 300 rounds, and ROUNDS=17-17 only the 17th.
inline void PlayRounds(int usual, const auto& play) {
  int first = 1, last = usual;
  const char* wish = std::getenv("ROUNDS");
  if (wish != nullptr && std::sscanf(wish, "%d-%d", &first, &last) == 1) last = std::exchange(first, 1);
  for (int round = first; round <= last && !testing::Test::HasFailure(); ++round) {
    SCOPED_TRACE(testing::Message() << "round " << round);
    play(round);
  }
}
