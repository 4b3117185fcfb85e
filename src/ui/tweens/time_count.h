#pragma once

namespace ui {

// The clock of a tween. It runs from 0 up to its length, or from there down to 0. A ping-pong clock doesn't
// stop at its end, but runs on beyond it.
struct TimeCount {
  float currentTime = 0;
  float limitTime = 1;  // seconds; never 0
  bool isPingPong = false;
  bool isCountUp = true;
  bool hasEnded = false;  // stays true until the next reset

  // Starts the clock anew. Here and in the other functions, a length of 0 counts as 1.
  void SetUp(float length, bool pingPong, bool countUp);
  void Reset(float length);
  void Reset() { Reset(limitTime); }
  void Update(float delta);

  float GetTimeRate() const;  // 0 to 1
  // Returns the rate of a clock that turns back at both ends.
  float GetPingPongTimeRate() const { return GetPingPongTimeRate(currentTime); }
  float GetPingPongTimeRate(float time) const;
  float GetElapsedTime() const { return isCountUp ? currentTime : limitTime - currentTime; }
  float GetRemainingTime() const { return hasEnded ? 0 : isCountUp ? limitTime - currentTime : currentTime; }

  // Changes the length and keeps the ratio of the time that has passed.
  void SetLimitTime(float length);
  // Sets the direction and keeps the elapsed time.
  void CountUp(bool up);
};

}  // namespace ui
