#pragma once

#include <bit>

#include "state/battler_flags.h"

namespace seirinki {
struct GameLib;

// Ailments are poison, darkness, paralysis, sleep and similar conditions. Each is a bit of
// `btl_chr_stat` and lasts until its counter runs out. Some have a severe form. A battler that
// recovers from an ailment may become resistant to it.

/// Ailment numbers as used in the item data. The number is also the position of the ailment's bit
/// in `btl_chr_stat`.
namespace ailment_id {
constexpr int of(int bit) { return std::countr_zero(static_cast<unsigned>(bit)); }
enum : int {
    mark = of(ailment::mark),
    poison = of(ailment::poison),
    paralysis = of(ailment::paralysis),
    seal = of(ailment::seal),
    sleep = of(ailment::sleep),
    slow_skills = of(ailment::slow_skills),
    rampage = of(ailment::rampage),
    confusion = of(ailment::confusion),
    darkness = of(ailment::darkness)
};
}  // namespace ailment_id

/// A chance that equipment and battles started by the story don't reduce.
inline constexpr int kGuaranteedChance = 200;

/// How an ailment is inflicted.
struct Infliction {
    int chance = 100;     ///< in percent, or `kGuaranteedChance`
    int wait = 0;         ///< frames until the effect is shown
    int left_offset = 0;  ///< how far the effect is shifted to the left, in hundredths of a unit
    bool strong = false;
    int poisoner = -1;  ///< the battler that inflicts poison, or -1 if it isn't known
};
/// Tries to inflict an ailment, and sets `attack_hit_flg` to whether it succeeded. Poison and
/// `ailment_id::mark` become severe when inflicted a second time.
void BtlBadStatusSet(GameLib& app, int idx, int ailment, const Infliction& infliction = {});
/// Returns the chance that an ailment is inflicted, in percent, or 0 if the battler is immune.
int BtlStatusIjyouRandomValueGet(GameLib& app, int idx, int ailment, int chance);
/// Rolls whether an ailment is inflicted, and sets its bit on success. Doesn't start the counter or
/// show an effect.
bool BtlStatusIjyouSet(GameLib& app, int idx, int ailment, int chance);
/// Tries to inflict paralysis. On success, also poisons the battler and lowers one of its stats.
void BtlAllStatusIjyouSet(GameLib& app, int idx, int chance, int wait);
/// Inflicts up to `max_count` random ailments that the battler doesn't have yet.
void BtlRandomStatusIjyouSet(GameLib& app, int idx, int max_count, int wait);
/// Marks a battler as a target for the rest of the battle, so that it is attacked more often and
/// takes more damage.
void mark_as_permanent_target(GameLib& app, int idx);

/// Whether a battler has any of the given bits of `btl_chr_stat` set.
bool has_status(const GameLib& app, int idx, int bits);
/// Sets bits of `btl_chr_stat` and removes the battler's resistance to these ailments.
void BtlStatFlgSet(GameLib& app, int idx, int bits);
/// Clears bits of `btl_chr_stat`, which stand for ailments and stat changes. Ailments also lose
/// their severe forms and counters, and changed stats return to normal.
void BtlStatusFlgOff(GameLib& app, int idx, int bits);
/// Cures all ailments. If `one_step` is true, only eases ailments that have a severe form: severe
/// ones become normal, and normal ones are cured. If equipment permanently marks the battler as a
/// target, this ailment returns immediately.
void BtlIjouReset(GameLib& app, int idx, bool one_step = false);
/// Cures one ailment, picked at random from poison, darkness, sleep and paralysis. Shows a message
/// if `shows_message` is true.
void BtlIjouRandamReset(GameLib& app, int idx, bool shows_message = true);
/// Removes a random resistance of the battler. Unless `always_succeeds` is true, the current skill
/// determines the chance of success, and a message is shown. Returns whether a resistance was
/// removed.
bool BtlIjouTaiseiReset(GameLib& app, int idx, bool always_succeeds = false);

/// Returns the `btl_chr_flg3` bits of the resistances to the given ailments (bits of
/// `btl_chr_stat`).
int GetIjyouTaiseiFlg(int ailments);
/// `GetIjyouAllNum` returns how many of the ailments poison, darkness, sleep and paralysis a
/// battler has. `GetIjouRankUpOkNum` returns how many of all its ailments can still become severe.
int GetIjyouAllNum(const GameLib& app, int idx);
int GetIjouRankUpOkNum(const GameLib& app, int idx);
/// Whether an ailment has a severe form that the battler doesn't have yet.
bool IjouRankUpChk(const GameLib& app, int idx, int ailment_bit);

/// `BtlIjouFlgSet` records whether a battler was given an ailment. The battler can later use a
/// skill that gives the recorded ailments to its target. `BtlIjouFlgChk` returns whether any
/// ailment is recorded.
void BtlIjouFlgSet(GameLib& app, int idx, int ailment_bit, bool given = true);
bool BtlIjouFlgChk(const GameLib& app, int idx);

// Not called yet: the function below.

/// Makes an ailment last longer when it becomes severe.
void SetIjouRankUpTurn(GameLib& app, int idx, int counter, bool by_skill);

}  // namespace seirinki
