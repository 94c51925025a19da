#pragma once

#include <bit>

#include "state/battler_marks.h"

namespace seirinki {
struct GameLib;

// Ailments: poison, darkness, paralysis, sleep and the like. Each is a bit of `btl_chr_stat` and
// lasts as long as its counter runs; some have a severe form. A battler that recovers from an
// ailment may resist it from then on.

/// The numbers of ailments in the data of skills and enemies. A number is also the position of the
/// ailment's bit in `btl_chr_stat`.
namespace ailment_no {
constexpr int of(int bit) { return std::countr_zero(static_cast<unsigned>(bit)); }
enum : int {
    target = of(ailment::target),
    poison = of(ailment::poison),
    paralysis = of(ailment::paralysis),
    seal = of(ailment::seal),
    sleep = of(ailment::sleep),
    slow_skills = of(ailment::slow_skills),
    rampage = of(ailment::rampage),
    confusion = of(ailment::confusion),
    darkness = of(ailment::darkness)
};
}  // namespace ailment_no

inline constexpr int kCertain = 200;  ///< a chance that neither equipment nor a boss battle lowers

/// How an ailment is inflicted.
struct Infliction {
    int chance = 100;  ///< in percent, or `kCertain`
    int wait = 0;      ///< frames until it shows
    int aside = 0;     ///< hundredths of a unit by which the effect is moved to the right
    bool strong = false;
};
/// Tries to inflict an ailment. Poison and the target mark become severe when they are inflicted a
/// second time. `attack_hit_flg` tells whether the ailment took hold.
void BtlBadStatusSet(GameLib& app, int idx, int ailment, const Infliction& how = {});
/// The chance that an ailment takes hold, in percent; 0 if the battler is immune.
int BtlStatusIjyouRandomValueGet(GameLib& app, int idx, int ailment, int chance);
/// Draws whether an ailment takes hold and sets its bit, but starts no counter and shows no effect.
bool BtlStatusIjyouSet(GameLib& app, int idx, int ailment, int chance);
/// Tries to inflict paralysis. If it takes hold, the battler is also poisoned and one of its values
/// is lowered.
void BtlAllStatusIjyouSet(GameLib& app, int idx, int chance, int wait);
/// Inflicts up to `most` random ailments that the battler doesn't have yet.
void BtlRandomStatusIjyouSet(GameLib& app, int idx, int most, int wait);
/// Marks a battler as a target for the whole battle.
void mark_for_good(GameLib& app, int idx);

/// Whether a battler has any of these bits of `btl_chr_stat`.
bool suffers(const GameLib& app, int idx, int bits);
/// Sets bits of `btl_chr_stat` and ends the battler's resistance to these ailments.
void BtlStatFlgSet(GameLib& app, int idx, int bits);
/// Clears bits of `btl_chr_stat`. The severe forms of these ailments, their counters and the raised
/// or lowered values that the bits stand for are reset as well.
void BtlStatusFlgOff(GameLib& app, int idx, int bits);
/// Cures all ailments. With `one_step`, only ailments with a severe form are treated: severe ones
/// become plain, and plain ones are cured. Some equipment keeps its wearer marked as a target.
void BtlIjouReset(GameLib& app, int idx, bool one_step);
/// Cures a random one of poison, darkness, sleep and paralysis. With `tells`, a message says so.
void BtlIjouRandamReset(GameLib& app, int idx, bool tells);
/// Removes a random resistance of the battler. Unless it is `certain`, this only works with the
/// chance that the current skill gives. Returns whether a resistance was removed.
bool BtlIjouTaiseiReset(GameLib& app, int idx, bool certain);

/// The bits of `btl_chr_flg3` for the resistances to these ailments (bits of `btl_chr_stat`).
int GetIjyouTaiseiFlg(int ailments);
/// How many of poison, darkness, sleep and paralysis a battler has; and how many of all its
/// ailments can still become severe.
int GetIjyouAllNum(const GameLib& app, int idx);
int GetIjouRankUpOkNum(const GameLib& app, int idx);
/// Whether an ailment has a severe form that the battler hasn't yet.
bool IjouRankUpChk(const GameLib& app, int idx, int ailment_bit);

/// Remembers whether a battler was given an ailment, so that a skill can pass it on; and whether
/// any ailment is remembered.
void BtlIjouFlgSet(GameLib& app, int idx, int ailment_bit, bool given);
bool BtlIjouFlgChk(const GameLib& app, int idx);

// Nobody calls these yet; each says what it is for.

/// Makes an ailment last longer when it becomes severe.
void SetIjouRankUpTurn(GameLib& app, int idx, int counter, bool by_skill);

}  // namespace seirinki
