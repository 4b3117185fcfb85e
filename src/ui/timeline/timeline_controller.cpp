/*
 * Keeps a time and calls functions as it moves into and out of clips and blocks. Playing, jumping
 * and skipping all go through SetTime, which first settles a change of block, with its pause and
 * finish callback, and then walks the tracks. OnUpdate adds the frame time while the timeline
 * plays.
 */
#include "ui/timeline/timeline_controller.h"

#include <algorithm>
#include <optional>

#include "framework/objects/call.h"

namespace ui {

namespace {

void MoveTo(std::vector<Track>& tracks, double time) {
  for (Track& track : tracks) {
    for (Clip& clip : track.clips) {
      // A clip from 1 to 2 is inside at 1 but no longer at 2. Muting a track makes its clips leave
      // at the next SetTime.
      const bool isInside = !track.muted && clip.start <= time && time < clip.end;
      if (isInside == std::exchange(clip.isInside, isInside)) continue;
      framework::Call(isInside ? clip.enter : clip.leave);
    }
    MoveTo(track.children, time);
  }
}

}  // namespace

void SetMute(Track& track, bool muted) {
  track.muted = muted;
  // MoveTo checks only a track's own flag, so the children need theirs set too.
  for (Track& child : track.children) SetMute(child, muted);
}

Track* FindTrack(std::vector<Track>& tracks, std::string_view path) {
  const std::size_t slash = path.find('/');
  const auto found = std::ranges::find(tracks, path.substr(0, slash), &Track::name);
  if (found == tracks.end()) return nullptr;
  return slash == path.npos ? &*found : FindTrack(found->children, path.substr(slash + 1));
}

void TimelineController::AddBlock(Block block) {
  std::erase_if(blocks_, [&](const Block& b) { return b.name == block.name; });
  blocks_.push_back(std::move(block));
  // Sorted so that GetCurrentBlock finds the block that starts first where blocks overlap.
  // Pointers to blocks from before this call are no longer valid.
  std::ranges::stable_sort(blocks_, {}, &Block::start);
}

void TimelineController::Stop() {
  Pause();
  SetTime(0);
}

void TimelineController::SetTime(double time) {
  time_ = time;
  const Block* block = GetCurrentBlock();
  const std::string name = block != nullptr ? block->name : "";
  if (name != currentBlock_) {
    currentBlock_ = name;
    if (block != nullptr && block->autoPause) Pause();
    // Emptied before the call, because the callback may call PlayBlock, which stores a new one and
    // moves time_.
    framework::Call(std::exchange(onFinish_, nullptr));
  }
  MoveTo(tracks, time_);
}

void TimelineController::PlayBlock(std::string_view name, std::function<void()> onFinish) {
  const Block* current = GetCurrentBlock();
  const Block* block = name.empty() ? current : GetBlock(name);
  // Copied, since the callback that SkipBlock runs may add blocks and invalidate the pointer.
  const std::optional<double> start = block != nullptr ? std::optional(block->start) : std::nullopt;
  if (current != nullptr && current != block) SkipBlock();
  if (!start) return;
  SetTime(*start);
  // Stored after SetTime, which would call it on entering the block. Play comes last because
  // autoPause pauses there.
  onFinish_ = std::move(onFinish);
  Play();
}

void TimelineController::SkipBlock(std::string_view name) {
  const Block* current = GetCurrentBlock();
  if (current != nullptr && (name.empty() || name == current->name)) SetTime(current->end);
}

const Block* TimelineController::GetBlock(std::string_view name) const {
  const auto found = std::ranges::find(blocks_, name, &Block::name);
  return found != blocks_.end() ? &*found : nullptr;
}

const Block* TimelineController::GetCurrentBlock() const {
  const auto found =
      std::ranges::find_if(blocks_, [this](const Block& b) { return b.start <= time_ && time_ < b.end; });
  return found != blocks_.end() ? &*found : nullptr;
}

void TimelineController::OnUpdate() {
  if (playing_) SetTime(time_ + engine::Engine::Current().clock().delta);
}

}  // namespace ui
