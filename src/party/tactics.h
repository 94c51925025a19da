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
/// The rating of the action at a place of the list.
int GetCharaSakusen(const GameLib& app, CharacterNo character, int entry);
std::string_view GetSakusenName(const GameLib& app, CharacterNo character);
/// Another tactic, or another own rating, by steps that go round.
void SetCharaSakusen(GameLib& app, CharacterNo character, int step);
void SetSakusenCustomValue(GameLib& app, CharacterNo character, int entry, int step);
/// One tactic for the whole party. Everybody's own ratings stay as they are.
void SetAllSakusen(GameLib& app, int type);
inline constexpr int kOwnTactic = 4, kTacticEntries = 4;
/// All weights (3 - rating) together, at least 1.
int GetSakusenTypeTblTotalValue(const GameLib& app, CharacterNo character);

}  // namespace seirinki
