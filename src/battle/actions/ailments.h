#pragma once

#include <bit>

#include "state/battler_marks.h"

namespace seirinki {
struct GameLib;

// Ailments: poison, darkness, paralysis, sleep and the like. They are bits of `btl_chr_stat`, last
// as long as their counter, and some have a severe form. Whoever recovers may resist them.

/// Ailments by the number that skills and enemies use; it is also that of their bit.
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

inline constexpr int kCertain = 200;  ///< a chance that nothing lowers

/// How an ailment is inflicted.
struct Infliction {
    int chance = 100;  ///< in percent, or `kCertain`
    int wait = 0;      ///< frames until it shows
    int aside = 0;     ///< hundredths of a unit by which its effect is moved
    bool strong = false;
};
/// Tries to inflict an ailment; poison and mark get worse the second time. `attack_hit_flg` tells
/// whether it took hold.
void BtlBadStatusSet(GameLib& app, int idx, int ailment, const Infliction& how = {});
/// The chance in percent; 0 for whoever is immune.
int BtlStatusIjyouRandomValueGet(GameLib& app, int idx, int ailment, int chance);
/// Only the roll and the bit, without counter and effect.
bool BtlStatusIjyouSet(GameLib& app, int idx, int ailment, int chance);
/// Paralysis; with it comes poison and a lowered value.
void BtlAllStatusIjyouSet(GameLib& app, int idx, int chance, int wait);
/// Up to so many ailments that the battler doesn't have yet.
void BtlRandomStatusIjyouSet(GameLib& app, int idx, int most, int wait);
/// Makes somebody a target for the whole battle.
void mark_for_good(GameLib& app, int idx);

/// Whether somebody has one of these bits of `btl_chr_stat`.
bool suffers(const GameLib& app, int idx, int bits);
/// Sets bits of `btl_chr_stat`; whoever suffers from something no longer resists it.
void BtlStatFlgSet(GameLib& app, int idx, int bits);
/// Ends states of `btl_chr_stat` with their severe forms, counters and changed values.
void BtlStatusFlgOff(GameLib& app, int idx, int bits);
/// Cures whatever anybody can suffer from, or makes severe ailments plain ones and cures the plain
/// ones. Some equipment keeps its wearer a target.
void BtlIjouReset(GameLib& app, int idx, bool one_step);
/// Cures one ailment by luck.
void BtlIjouRandamReset(GameLib& app, int idx, bool tells);
/// Takes a resistance away, by luck unless it is `certain`. Whether one has gone.
bool BtlIjouTaiseiReset(GameLib& app, int idx, bool certain);

/// The resistances to some ailments.
int GetIjyouTaiseiFlg(int ailments);
/// How many ailments a battler has, and how many could still turn severe.
int GetIjyouAllNum(const GameLib& app, int idx);
int GetIjouRankUpOkNum(const GameLib& app, int idx);
/// Whether an ailment has a severe form that the battler hasn't yet.
bool IjouRankUpChk(const GameLib& app, int idx, int ailment_bit);

/// Remembers which ailments a battler was given, so that it can pass them on.
void BtlIjouFlgSet(GameLib& app, int idx, int ailment_bit, bool given);
bool BtlIjouFlgChk(const GameLib& app, int idx);

// Nobody calls these yet; each says what it is for.

/// Moves a counter back when an ailment gets worse.
void SetIjouRankUpTurn(GameLib& app, int idx, int counter, bool by_skill);

}  // namespace seirinki
