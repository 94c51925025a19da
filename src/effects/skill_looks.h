#pragma once

#include <span>

#include "effects/effect_book.h"

namespace seirinki {
struct GameLib;

// What is seen of skills and items, and when it hurts. Both are numbered through: items begin
// behind all skills that there may ever be.

inline constexpr int kSkillWorks = 1000;

/// Whether a skill or item that harms is seen all over the stage.
bool fills_stage(const GameLib& app, int index);
/// The stage makes room for it: it gets dark for what will fill it, and hardly for the rest.
void darken_for(GameLib& app, int index);
/// Shows it on all targets, one after the other as `btl_req_wait_time` says, `wait` frames from
/// now. What belongs to single hits is left to `show_hit`. The result is the entry of the
/// effect that hits, or of any, or -1.
int show_skill(GameLib& app, int index, std::span<const int> targets, int wait = 0);
/// Shows a hit on whoever it strikes, so that it lands after `lands` frames.
void show_hit(GameLib& app, int index, int target, int lands, bool last);

/// Frames until the blow of an effect lands.
int frames_to_hit(const GameLib& app, int effect);
/// Frames from the beginning of the effects to the damage of a hit, from 0.
int work_damage_wait(const GameLib& app, int index, int hit);

}  // namespace seirinki
