#pragma once

#include <span>

#include "effects/effect_book.h"

namespace seirinki {
struct GameLib;

// The effects of skills and items, and the time at which their damage comes. Skills and items share
// one numbering: items begin at `kSkillWorks`, behind all skills that there may ever be.

inline constexpr int kSkillWorks = 1000;

/// Whether the effects of a harmful skill or item fill the whole stage.
bool fills_stage(const GameLib& app, int index);
/// Darkens the stage for a skill or item: fully if its effects fill the stage, or else only a
/// little.
void darken_for(GameLib& app, int index);
/// Shows the effects of a skill or item on all targets, `wait` frames from now, and one after the
/// other as `btl_req_wait_time` says. Effects of single hits are left to `show_hit`. Returns the
/// entry of the first effect that hits, or else of the first effect; -1 if there is nothing to wait
/// for.
int show_skill(GameLib& app, int index, std::span<const int> targets, int wait = 0);
/// Shows the effects of a single hit on its target, so that it lands after `lands` frames. `last`
/// is true for the last hit.
void show_hit(GameLib& app, int index, int target, int lands, bool last);

/// Frames until the blow of an effect lands.
int frames_to_hit(const GameLib& app, int effect);
/// Frames from the beginning of the effects to the damage of a hit. The first hit is 0.
int work_damage_wait(const GameLib& app, int index, int hit);

}  // namespace seirinki
