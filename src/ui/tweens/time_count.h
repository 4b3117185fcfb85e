#pragma once

namespace ui {

// The clock of a tween: runs from 0 up to its length, or from there down to 0. A clock that ping-pongs is not
// held at its end and runs on past it.
struct TimeCount {
  float currentTime = 0;
  float limitTime = 1;  // seconds; never 0
  bool isPingPong = false;
  bool isCountUp = true;
  bool hasEnded = false;  // until the next reset

  // A length of 0 counts as 1 here and below.
  void SetUp(float length, bool pingPong, bool countUp);
  void Reset(float length);
  void Reset() { Reset(limitTime); }
  void Update(float delta);

  float GetTimeRate() const;  // 0 to 1
  // The rate of a clock that turns round at both ends.
  float GetPingPongTimeRate() const { return GetPingPongTimeRate(currentTime); }
  float GetPingPongTimeRate(float time) const;
  float GetElapsedTime() const { return isCountUp ? currentTime : limitTime - currentTime; }
  float GetRemainingTime() const { return hasEnded ? 0 : isCountUp ? limitTime - currentTime : currentTime; }

  // Keeps the ratio of the time that has passed.
  void SetLimitTime(float length);
  // A change of direction mirrors the position.
  void CountUp(bool up);
};

}  // namespace ui
