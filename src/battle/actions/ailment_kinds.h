#pragma once

#include <algorithm>

#include "battle/actions/ailments.h"
#include "battle/actions/counters.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {

/// Describes an ailment: its bits, counter, resistance, icon and effect. In each of a battler's
/// turns, the counters of its ailments are advanced in the order of this table. The exceptions are
/// poison, paralysis and sleep: the code that applies their effects also advances their counters.
struct AilmentKind {
    int number;      ///< the ailment's bit in `btl_chr_stat` is `1 << number`
    int severe = 0;  ///< bit of the severe form; 0 if there is none
    int counter;
    bool runs_down = true;
    int resistance = 0;  ///< bit in `btl_chr_flg3` of a battler that resists the ailment
    int blocked_by = 0;  ///< ailments that prevent this one (bits of `btl_chr_stat`)
    /// Index in the icon sheet. 0 if the ailment has no icon, or if its icon is defined in
    /// `data/tables/ailments.h`.
    int icon = 0;
    /// The effect that is shown when the ailment is inflicted, or 0 if nothing inflicts it.
    int effect = 0, strong_effect = effect;
    /// Flag that is set once the effect has played its sound in this action. Later effects are then
    /// silent. Some ailments share a flag.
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
              "an ailment is missing in `ailment::curable`, so no remedy would cure it");

}  // namespace seirinki
