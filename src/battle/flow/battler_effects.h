#pragma once

namespace seirinki {
struct GameLib;

// Numbers of the effects that the battle rules show on a battler.
inline constexpr int kEffectWeakened = 471, kEffectLater = 472, kEffectSooner = 473,
                     kEffectActsAgain = 474, kEffectCounter = 564, kEffectRevival = 787,
                     kEffectCalled = 790;

struct BattlerEffect {
    int wait = 0;   ///< frames until the effect starts
    int aside = 0;  ///< offset to the left, in hundredths of a unit
    bool silent = false;
    bool waits = true;  ///< whether the battle waits until the effect ends
};
/// Shows an effect on a battler, unless the player has turned effects off. Returns its index in the
/// list of effects, or -1.
int show_on_battler(GameLib& app, int number, int idx, const BattlerEffect& how = {});

}  // namespace seirinki
