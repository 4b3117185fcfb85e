/*
 * Advances a clock in either direction and turns its time into a rate, folding the overrun of a
 * ping-pong clock back into range.
 */
#include "ui/tweens/time_count.h"

#include <algorithm>
#include <cmath>

namespace ui {

void TimeCount::SetUp(float length, bool pingPong, bool countUp) {
  isPingPong = pingPong;
  isCountUp = countUp;
  Reset(length);
}

void TimeCount::Reset(float length) {
  limitTime = length == 0 ? 1 : length;
  currentTime = isCountUp ? 0 : limitTime;
  hasEnded = false;
}

void TimeCount::Update(float delta) {
  currentTime += isCountUp ? delta : -delta;
  if (isCountUp ? currentTime < limitTime : currentTime > 0) return;
  hasEnded = true;
  if (!isPingPong) currentTime = isCountUp ? limitTime : 0;
}

float TimeCount::GetTimeRate() const { return std::clamp(currentTime / limitTime, 0.f, 1.f); }

float TimeCount::GetPingPongTimeRate(float time) const {
  const float both = 2 * limitTime;
  // With limitTime 2, a time of 3 stays 3 and gives (2 - 1) / 2 = .5. Because of floor, -1 also
  // becomes 3.
  const float folded = time - std::floor(time / both) * both;
  return (limitTime - std::abs(folded - limitTime)) / limitTime;
}

void TimeCount::SetLimitTime(float length) {
  if (length == 0) length = 1;
  // At 2 of 4 seconds, a new length of 8 gives 4.
  currentTime *= length / limitTime;
  limitTime = length;
  if (!isPingPong) hasEnded = isCountUp ? limitTime <= currentTime : currentTime <= 0;
}

void TimeCount::CountUp(bool up) {
  if (isCountUp == up) return;
  isCountUp = up;
  // At 3 of 10 counting up, the clock goes on from 7 counting down.
  currentTime = limitTime - currentTime;
}

}  // namespace ui
