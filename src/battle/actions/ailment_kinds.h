#pragma once

#include <algorithm>

#include "battle/actions/ailments.h"
#include "battle/actions/status_counters.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {

/// Describes an ailment: its bits, counter, resistance, icon and effect. In each of a battler's
/// turns, the counters of its ailments are advanced in the order of this table. The exceptions are
/// poison, paralysis and sleep: the code that applies their effects also advances their counters.
struct AilmentKind {
    int id;               ///< the ailment's bit in `btl_chr_stat` is `1 << id`
    int severe_flag = 0;  ///< bit of the severe form; 0 if there is none
    int counter;
    bool counts_down_automatically = true;
    int resistance_flag = 0;    ///< bit in `btl_chr_flg3` of a battler that resists the ailment
    int blocking_ailments = 0;  ///< ailments that prevent this one (bits of `btl_chr_stat`)
    /// Index in the icon sheet. 0 if the ailment has no icon, or if its icon is defined in
    /// `data/tables/ailments.h`.
    int icon = 0;
    /// The effect that is shown when the ailment is inflicted, or 0 if nothing inflicts it.
    int effect = 0, strong_effect = effect;
    /// Flag that is set once the effect has played its sound in this action. Later effects are then
    /// silent. Some ailments share a flag.
    bool GameLib::*sound_played = &GameLib::poisonEfeReqFlg;

    constexpr int bit() const { return 1 << id; }
    constexpr int all_bits() const { return bit() | severe_flag; }
};
inline constexpr AilmentKind kAilmentKinds[] = {
    {.id = ailment_id::poison,
     .severe_flag = ailment::severe_poison,
     .counter = counter::poison,
     .counts_down_automatically = false,
     .resistance_flag = battler_flag3::resists_poison,
     .blocking_ailments = ailment::severe_poison,
     .effect = 10,
     .strong_effect = 15},
    {.id = ailment_id::paralysis,
     .counter = counter::paralysis,
     .counts_down_automatically = false,
     .resistance_flag = battler_flag3::resists_paralysis,
     .blocking_ailments = ailment::paralysis,
     .effect = 12,
     .sound_played = &GameLib::mahiEfeReqFlg},
    {.id = ailment_id::sleep,
     .counter = counter::sleep,
     .counts_down_automatically = false,
     .resistance_flag = battler_flag3::resists_sleep,
     .blocking_ailments = ailment::sleep,
     .effect = 11,
     .sound_played = &GameLib::toushouEfeReqFlg},
    {.id = ailment_id::seal, .counter = counter::seal, .icon = 287, .effect = 15},
    {.id = ailment_id::confusion,
     .counter = counter::confusion,
     .resistance_flag = battler_flag3::resists_confusion,
     .icon = 290,
     .effect = 14,
     .sound_played = &GameLib::toushouEfeReqFlg},
    {.id = ailment_id::slow_skills,
     .counter = counter::slow_skills,
     .resistance_flag = battler_flag3::resists_slowness},
    {.id = ailment_id::darkness,
     .severe_flag = ailment::severe_darkness,
     .counter = counter::darkness,
     .resistance_flag = battler_flag3::resists_darkness,
     .blocking_ailments = ailment::darkness,
     .effect = 13,
     .sound_played = &GameLib::toushouEfeReqFlg},
    {.id = ailment_id::rampage,
     .severe_flag = ailment::severe_rampage,
     .counter = counter::rampage,
     .resistance_flag = battler_flag3::resists_rampage,
     .blocking_ailments = ailment::severe_rampage},
    {.id = ailment_id::mark,
     .severe_flag = ailment::severe_mark,
     .counter = counter::mark,
     .resistance_flag = battler_flag3::resists_mark,
     .blocking_ailments = ailment::severe_mark,
     .icon = 242,
     .effect = 483},
};
static_assert(std::ranges::all_of(kAilmentKinds,
                                  [](const AilmentKind& kind) {
                                      return ailment::curable & kind.bit();
                                  }),
              "an ailment is missing in `ailment::curable`, so no remedy would cure it");

}  // namespace seirinki
