#pragma once

#include <string_view>

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

// Tactics for characters who fight automatically. A tactic gives each kind of action a rating from
// 0 (most likely) to 3 (never). Four tactics are fixed; the player can edit the fifth for each
// character.

/// Kinds of action. Tactics only rate those listed in `SYSDAT::SakusenListNarabi`.
namespace tactic_action {
enum : int {
    attack = 0,
    break_attack = 1,
    break_support = 2,
    energy_attack = 3,
    energy_support = 4,
    item = 5
};
}
inline constexpr int kNeverRating = 3;

namespace tactic {
enum : int { balance, attack, support, economy, custom };
}
/// Returns a character's `tactic`.
int GetCharaSakusenType(const GameLib& app, CharacterId character);
/// Returns the rating of the action in row `entry` of the tactics list.
int GetCharaSakusen(const GameLib& app, CharacterId character, int entry);
std::string_view GetSakusenName(const GameLib& app, CharacterId character);
/// Moves a character's tactic forward by `step`, which may be negative. Wraps around.
void SetCharaSakusen(GameLib& app, CharacterId character, int step);
/// Changes a rating of a character's custom tactic by `step`. Wraps around from 3 to 0.
void SetSakusenCustomValue(GameLib& app, CharacterId character, int entry, int step);
/// Sets the same tactic for the whole party. Doesn't change the ratings of custom tactics.
void SetAllSakusen(GameLib& app, int type);
inline constexpr int kCustomTactic = tactic::custom, kTacticEntries = 4;
/// Returns the sum of the weights (3 - rating) of all actions, but at least 1.
int GetSakusenTypeTblTotalValue(const GameLib& app, CharacterId character);

}  // namespace seirinki
