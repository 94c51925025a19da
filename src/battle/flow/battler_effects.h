#pragma once

namespace seirinki {
struct GameLib;

// Numbers of the effects that the battle rules show on a battler.
inline constexpr int kEffectWeakened = 471, kEffectDelayed = 472, kEffectHastened = 473,
                     kEffectExtraAction = 474, kEffectCounterattack = 564, kEffectRevival = 787,
                     kEffectSummoned = 790;

struct BattlerEffectOptions {
    int wait = 0;               ///< frames until the effect starts
    int left_offset = 0;        ///< offset to the left, in hundredths of a unit
    bool is_secondary = false;  ///< has no sound, and doesn't change the camera or the light
    bool blocks_battle = true;  ///< whether the battle waits until the effect ends
};
/// Shows an effect on a battler, unless the player has turned effects off. Returns its index in the
/// list of effects, or -1.
int show_battler_effect(GameLib& app, int effect, int idx,
                        const BattlerEffectOptions& options = {});
/// Shows that a battler's next turn comes sooner. Only the first of these effects in an action has
/// a sound.
void show_haste_effect(GameLib& app, int idx, int wait = 0);

}  // namespace seirinki
