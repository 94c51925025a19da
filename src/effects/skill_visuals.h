#pragma once

#include <span>

#include "effects/effect_book.h"

namespace seirinki {
struct GameLib;

// The effects of skills and items, and the timing of their damage. Skills and items share one
// number range. Items start at `kFirstItemIndex`, which leaves room for more skills.

inline constexpr int kFirstItemIndex = 1000;

/// Whether a harmful skill or item has effects that fill the whole stage.
bool fills_stage(const GameLib& app, int index);
/// Darkens the stage for a skill or item: fully if its effects fill the stage, otherwise slightly.
void darken_stage(GameLib& app, int index);
/// Shows the effects of a skill or item on all targets after `wait` frames. The delays in
/// `btl_req_wait_time` make them start one after the other. Effects of individual hits are shown by
/// `show_skill_hit` instead. Returns the index of the request for which the battle has to wait,
/// or -1 for none. This is the first effect that contains a hit or, if none does, the first effect.
int start_skill_effects(GameLib& app, int index, std::span<const int> targets, int wait = 0);
/// Shows the effects of a single hit on its target. They are timed so that the hit happens after
/// `hit_frame` frames. `is_last` is true for the last hit. For physical skills, also shows the
/// attacker's swing.
void show_skill_hit(GameLib& app, int index, int target, int hit_frame, bool is_last);

/// Returns the number of frames until an effect hits.
int frames_to_hit(const GameLib& app, int effect);
/// Returns the number of frames from the start of the effects to the damage of a hit. `hit` is the
/// index of the hit, starting at 0.
int frames_to_damage(const GameLib& app, int index, int hit);

}  // namespace seirinki
