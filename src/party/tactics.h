#pragma once

#include <string_view>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// What the characters do when they fight by themselves. A tactic rates kinds of action from 0, the
// likeliest, to 3, which means never. Four tactics are fixed, the fifth is the player's own.

/// Kinds of action. Tactics rate only some of them (`SYSDAT::SakusenListNarabi`).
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
inline constexpr int kNeverDone = 3;

/// 0 balance, 1 attack, 2 support, 3 economy, 4 the player's own.
int GetCharaSakusenType(const GameLib& app, CharacterNo character);
/// The rating of the action in a row of the tactics list.
int GetCharaSakusen(const GameLib& app, CharacterNo character, int entry);
std::string_view GetSakusenName(const GameLib& app, CharacterNo character);
/// Changes a character's tactic by `step` places; the last one is followed by the first.
void SetCharaSakusen(GameLib& app, CharacterNo character, int step);
/// Changes a rating of the player's own tactic by `step`; 3 is followed by 0.
void SetSakusenCustomValue(GameLib& app, CharacterNo character, int entry, int step);
/// Gives the whole party one tactic. The ratings of the characters' own tactics stay as they are.
void SetAllSakusen(GameLib& app, int type);
inline constexpr int kOwnTactic = 4, kTacticEntries = 4;
/// The sum of the weights (3 - rating) of all actions, at least 1.
int GetSakusenTypeTblTotalValue(const GameLib& app, CharacterNo character);

}  // namespace seirinki
