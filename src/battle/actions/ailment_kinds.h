#pragma once

#include <algorithm>

#include "battle/actions/ailments.h"
#include "battle/actions/counters.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {

/// All that belongs to an ailment beside what it does. Poison, paralysis and sleep end where they
/// strike or hold somebody; the others run down with each turn, in this order.
struct AilmentKind {
    int number;      ///< that of its bit
    int severe = 0;  ///< bit of its severe form
    int counter;
    bool runs_down = true;
    int resistance = 0;  ///< `btl_chr_flg3`
    int blocked_by = 0;  ///< nobody with one of these bits gets it
    int icon = 0;  ///< in the sheet of icons; 0: `data/tables/ailments.h` has it, or nobody sees it
    int effect = 0, strong_effect = effect;  ///< how it shows; 0: nothing inflicts it
    /// One of its group has sounded in this turn.
    bool GameLib::*shown = &GameLib::poisonEfeReqFlg;

    constexpr int bit() const { return 1 << number; }
    constexpr int bits() const { return bit() | severe; }
};
inline constexpr AilmentKind kAilmentKinds[] = {
    {.number = ailment_no::poison,
     .severe = ailment::severe_poison,
     .counter = counter::poison,
     .runs_down = false,
     .resistance = mark3::resists_poison,
     .blocked_by = ailment::severe_poison,
     .effect = 10,
     .strong_effect = 15},
    {.number = ailment_no::paralysis,
     .counter = counter::paralysis,
     .runs_down = false,
     .resistance = mark3::resists_paralysis,
     .blocked_by = ailment::paralysis,
     .effect = 12,
     .shown = &GameLib::mahiEfeReqFlg},
    {.number = ailment_no::sleep,
     .counter = counter::sleep,
     .runs_down = false,
     .resistance = mark3::resists_sleep,
     .blocked_by = ailment::sleep,
     .effect = 11,
     .shown = &GameLib::toushouEfeReqFlg},
    {.number = ailment_no::seal, .counter = counter::seal, .icon = 287, .effect = 15},
    {.number = ailment_no::confusion,
     .counter = counter::confusion,
     .resistance = mark3::resists_confusion,
     .icon = 290,
     .effect = 14,
     .shown = &GameLib::toushouEfeReqFlg},
    {.number = ailment_no::slow_skills,
     .counter = counter::slow_skills,
     .resistance = mark3::resists_slowness},
    {.number = ailment_no::darkness,
     .severe = ailment::severe_darkness,
     .counter = counter::darkness,
     .resistance = mark3::resists_darkness,
     .blocked_by = ailment::darkness,
     .effect = 13,
     .shown = &GameLib::toushouEfeReqFlg},
    {.number = ailment_no::rampage,
     .severe = ailment::severe_rampage,
     .counter = counter::rampage,
     .resistance = mark3::resists_rampage,
     .blocked_by = ailment::severe_rampage},
    {.number = ailment_no::target,
     .severe = ailment::severe_target,
     .counter = counter::target,
     .resistance = mark3::resists_mark,
     .blocked_by = ailment::severe_target,
     .icon = 242,
     .effect = 483},
};
static_assert(std::ranges::all_of(kAilmentKinds,
                                  [](const AilmentKind& kind) {
                                      return ailment::curable & kind.bit();
                                  }),
              "`ailment::curable` lacks an ailment: no remedy would help against it");

}  // namespace seirinki
