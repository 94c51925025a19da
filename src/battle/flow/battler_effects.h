#pragma once

namespace seirinki {
struct GameLib;

// Numbers of the effects that the rules of a battle show on a battler.
inline constexpr int kEffectWeakened = 471, kEffectLater = 472, kEffectSooner = 473,
                     kEffectActsAgain = 474, kEffectCounter = 564, kEffectRevival = 787,
                     kEffectCalled = 790;

struct BattlerEffect {
    int wait = 0;   ///< frames until the effect starts
    int aside = 0;  ///< hundredths of a unit to the right
    bool silent = false;
    bool waits = true;  ///< the battle waits for its end
};
/// Shows an effect on a battler unless the player has switched effects off. Returns its entry in
/// the list of effects, or -1.
int show_on_battler(GameLib& app, int number, int idx, const BattlerEffect& how = {});

}  // namespace seirinki
