#include "battle/actions/ailments.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/counters.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "data/tables/skills.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// The equipment effects that protect a party member against an ailment.
struct Guard {
    int ailment;
    WornEffect effects[3];
};
constexpr Guard kGuards[] = {
    {ailment_no::poison,
     {WornEffect::guards_poison, WornEffect::guards_poison_paralysis_seal,
      WornEffect::guards_most_ailments}},
    {ailment_no::paralysis,
     {WornEffect::guards_paralysis, WornEffect::guards_poison_paralysis_seal,
      WornEffect::guards_most_ailments}},
    {ailment_no::seal, {WornEffect::guards_seal, WornEffect::guards_poison_paralysis_seal}},
    {ailment_no::sleep, {WornEffect::guards_sleep, WornEffect::guards_most_ailments}},
    {ailment_no::confusion, {WornEffect::guards_confusion, WornEffect::guards_most_ailments}},
    {ailment_no::darkness, {WornEffect::guards_darkness, WornEffect::guards_most_ailments}},
};

constexpr int kSpecialEnemy = 999;

bool is_immune(GameLib& app, int idx, int number) {
    if (is_summoned(app, idx) && !app.BtlHitogataTaiseIgnore) return true;
    if (soubi_kouka_chk(app, idx, WornEffect::no_ailments) ||
        (app.btl_chr_flg[idx] & mark::no_ailments))
        return true;
    for (const AilmentKind& kind : kAilmentKinds) {
        if (kind.number == number && suffers(app, idx, kind.blocked_by)) return true;
    }
    const int marks3 = app.btl_chr_flg3[idx];
    const bool energy = app.btl_com_dat == command::energy_skill;
    if ((marks3 & mark3::skill_guard) || (energy && (marks3 & mark3::no_energy))) return true;
    if (app.atk_kaihi_flg || app.btl_kouka_mukou[idx]) return true;
    return IsBtlEnemy(app, idx) && (IsBtlEnemyTakarabako(app, idx) ||
                                    app.btl_emy_no[idx - app.btl_ply_max] == kSpecialEnemy);
}

/// Returns the chance of an ailment, reduced by the party member's protective equipment.
int guarded_chance(GameLib& app, int idx, int number, int chance) {
    const auto worn = [&](WornEffect effect) { return soubi_kouka_chk(app, idx, effect); };
    int less = worn(WornEffect::guards_ailments) +
               (worn(WornEffect::guards_friends_ailments)
                    ? 0
                    : soubi_kouka_chk(app, -1, WornEffect::guards_friends_ailments));
    for (const Guard& guard : kGuards) {
        if (guard.ailment != number) continue;
        for (const WornEffect effect : guard.effects) less += worn(effect);
    }
    if (worn(WornEffect::halves_ailments)) chance -= chance * 50 / 100;
    return less ? std::max(0, chance - less) : chance;
}

void show_ailment(GameLib& app, const AilmentKind& kind, int idx, const Infliction& how,
                  bool again) {
    const bool strong =
        how.strong || again ||
        (kind.number == ailment_no::poison &&
         soubi_kouka_chk(app, acting_battler(app), WornEffect::shows_severe_poison));
    show_on_battler(app, strong ? kind.strong_effect : kind.effect, idx,
                    {.wait = how.wait, .aside = how.aside, .silent = app.*kind.shown});
    app.*kind.shown = true;
}

/// Returns the number of turns that an ailment lasts. Paralysis that was inflicted with `kCertain`
/// is usually shorter.
int turns_of(const GameLib& app, int number, const Infliction& how) {
    const bool short_one = number == ailment_no::paralysis && how.chance == kCertain &&
                           !how.strong && app.btl_com_dat != command::enemy;
    return short_one ? 2 : 3;
}

void set_counter(GameLib& app, int idx, int counter, int turns) {
    BtlStatusCounterSet(app, idx, counter, turns, turns);
}

/// Returns the bit of an ailment's severe form, or 0 if it has none.
int severe_form(int bit) {
    const auto* kind = std::ranges::find(kAilmentKinds, bit, &AilmentKind::bit);
    return kind == std::end(kAilmentKinds) ? 0 : kind->severe;
}

/// Replaces an ailment of a battler with its severe form.
void make_severe(GameLib& app, int idx, int bit) {
    app.btl_chr_stat[idx] &= ~bit;
    app.btl_chr_stat[idx] |= severe_form(bit);
    app.isBtlTurnIjouRankUp = true;
    ++app.BtlTurnIjouRankUpCount;
}

}  // namespace

bool suffers(const GameLib& app, int idx, int bits) { return app.btl_chr_stat[idx] & bits; }

int BtlStatusIjyouRandomValueGet(GameLib& app, int idx, int number, int chance) {
    if (is_immune(app, idx, number)) return 0;
    if (skill_row(app.selectSkillIdx).effect2 == SkillCode::passes_resistance) return chance;
    const bool enemy = IsBtlEnemy(app, idx);
    int result = chance;
    if (chance != kCertain) {
        result = enemy ? chance + chance *
                                      soubi_kouka_chk(app, acting_battler(app),
                                                      WornEffect::likelier_ailments) /
                                      100
                       : guarded_chance(app, idx, number, chance);
    }
    if (enemy && chance != 100 && result != kCertain && !app.normalBtlMode) result /= 2;
    return app.btl_chr_flg3[idx] & GetIjyouTaiseiFlg(1 << number) ? 0 : result;
}

bool BtlStatusIjyouSet(GameLib& app, int idx, int number, int chance) {
    const int value = BtlStatusIjyouRandomValueGet(app, idx, number, chance);
    if (srnd(app) % 100 >= value) return false;
    BtlStatFlgSet(app, idx, 1 << number);
    app.attack_hit_flg = true;
    return true;
}

void BtlBadStatusSet(GameLib& app, int idx, int number, const Infliction& how) {
    app.attack_hit_flg = false;
    for (const AilmentKind& kind : kAilmentKinds) {
        if (kind.number != number || !kind.effect) continue;
        const bool again = suffers(app, idx, 1 << number);
        if (!BtlStatusIjyouSet(app, idx, number, how.chance)) return;
        if (again && IjouRankUpChk(app, idx, 1 << number)) make_severe(app, idx, 1 << number);
        if (number == ailment_no::poison || number == ailment_no::darkness) {
            BtlIjouFlgSet(app, idx, 1 << number, true);
        }
        set_counter(app, idx, kind.counter, turns_of(app, number, how));
        if (number == ailment_no::sleep) app.btl_chr_flg[idx] |= mark::just_asleep;
        show_ailment(app, kind, idx, how, again);
        if (IsBtlEnemy(app, idx)) app.ijyou_huyo_flg = true;
        return;
    }
}

void BtlAllStatusIjyouSet(GameLib& app, int idx, int chance, int wait) {
    constexpr int kTurns = 5, kStrong = 300;
    app.attack_hit_flg = false;
    if (!BtlStatusIjyouSet(app, idx, ailment_no::paralysis, chance)) return;
    set_counter(app, idx, counter::paralysis, kTurns);
    BtlStatusIjyouSet(app, idx, ailment_no::poison, kStrong);
    set_counter(app, idx, counter::poison, kTurns);
    const int down = soubi_kouka_chk(app, acting_battler(app), WornEffect::lowers_more) ? -30 : -15;
    BtlRandParameterDownSet(app, idx, down, 100, wait, false);
}

void BtlRandomStatusIjyouSet(GameLib& app, int idx, int most, int wait) {
    struct Candidate {
        int bit, number;
    };
    // Poisoning a poisoned battler again makes the poison severe.
    constexpr Candidate kCandidates[] = {{ailment::poison, ailment_no::poison},
                                         {ailment::severe_poison, ailment_no::poison},
                                         {ailment::darkness, ailment_no::darkness},
                                         {ailment::sleep, ailment_no::sleep},
                                         {ailment::paralysis, ailment_no::paralysis}};
    constexpr int kAll = std::size(kCandidates), kNextWait = 8;
    bool taken[kAll];
    for (int i = 0; i < kAll; ++i) taken[i] = suffers(app, idx, kCandidates[i].bit);
    if (!taken[0]) taken[1] = true;
    for (int given = 0; given < most && std::ranges::count(taken, false) > 0; ++given) {
        int drawn = srnd(app) % kAll;
        while (taken[drawn]) drawn = srnd(app) % kAll;
        const int number = kCandidates[drawn].number;
        BtlBadStatusSet(app, idx, number, {.wait = wait});
        if (number == ailment_no::poison) {
            app.btl_poison_set_chr[idx] = static_cast<std::int16_t>(acting_battler(app));
        }
        wait += kNextWait;
        taken[drawn] = true;
    }
}

void mark_for_good(GameLib& app, int idx) {
    BtlStatFlgSet(app, idx, ailment::target);
    set_counter(app, idx, counter::target, kForGood);
}

void BtlStatFlgSet(GameLib& app, int idx, int bits) {
    app.btl_chr_stat[idx] |= bits;
    app.btl_chr_flg3[idx] &= ~GetIjyouTaiseiFlg(bits);
}

void BtlStatusFlgOff(GameLib& app, int idx, int bits) {
    app.btl_chr_stat[idx] &= ~bits;
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!(bits & kind.bit())) continue;
        app.btl_chr_stat[idx] &= ~kind.severe;
        set_counter(app, idx, kind.counter, 0);
    }
    if (bits & ailment::rock) set_counter(app, idx, counter::rock, 0);
    reset_changes(app, idx, bits);
}

void BtlIjouReset(GameLib& app, int idx, bool one_step) {
    if (!one_step) BtlStatusFlgOff(app, idx, ailment::curable);
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!kind.severe) continue;
        const bool severe = suffers(app, idx, kind.severe);
        BtlStatusFlgOff(app, idx, severe ? kind.severe : kind.bit());
        if (severe) app.btl_chr_stat[idx] |= kind.bit();
    }
    if (soubi_kouka_chk(app, idx, WornEffect::stays_marked)) mark_for_good(app, idx);
}

void BtlIjouRandamReset(GameLib& app, int idx, bool tells) {
    constexpr int kDrawn[] = {ailment::poison | ailment::severe_poison, ailment::darkness,
                              ailment::sleep, ailment::paralysis};
    if (!suffers(app, idx, ailment::weak_pose)) return;
    int bits = 0;
    while (!suffers(app, idx, bits)) bits = kDrawn[srnd(app) % 4];
    BtlStatusFlgOff(app, idx, bits);
    if (tells) BtlMessageReq(app, say::one_ailment_healed, {}, 60);
}

bool BtlIjouTaiseiReset(GameLib& app, int idx, bool certain) {
    struct Resistance {
        int bit;
        std::string_view name;
    };
    constexpr Resistance kDrawn[] = {{mark3::resists_poison, "毒"},
                                     {mark3::resists_mark, "目印"},
                                     {mark3::resists_rampage, "暴走"},
                                     {mark3::resists_darkness, "煙幕"}};
    int held = 0;
    for (const Resistance& resistance : kDrawn) held |= app.btl_chr_flg3[idx] & resistance.bit;
    if (!held) return false;
    if (!certain && srnd(app) % 100 >= skill_row(app.selectSkillIdx).param1) return false;
    int drawn = srnd(app) % 6;
    while (drawn > 3 || !(held & kDrawn[drawn].bit)) drawn = srnd(app) % 6;
    app.btl_chr_flg3[idx] &= ~kDrawn[drawn].bit;
    if (!certain) BtlMessageReq(app, say::resistance_lost(kDrawn[drawn].name), {}, 90);
    return true;
}

int GetIjyouTaiseiFlg(int ailments) {
    int resistances = 0;
    for (const AilmentKind& kind : kAilmentKinds) {
        if (ailments & kind.bits()) resistances |= kind.resistance;
    }
    return resistances;
}

int GetIjyouAllNum(const GameLib& app, int idx) {
    int count = 0;
    for (const int bit : {ailment::poison, ailment::darkness, ailment::sleep, ailment::paralysis}) {
        count += suffers(app, idx, bit);
    }
    return count;
}

int GetIjouRankUpOkNum(const GameLib& app, int idx) {
    int count = 0;
    for (const AilmentKind& kind : kAilmentKinds) {
        count += suffers(app, idx, kind.bit()) && IjouRankUpChk(app, idx, kind.bit());
    }
    return count;
}

bool IjouRankUpChk(const GameLib& app, int idx, int bit) {
    const int severe = severe_form(bit);
    return severe && !suffers(app, idx, severe);
}

void SetIjouRankUpTurn(GameLib& app, int idx, int counter, bool by_skill) {
    const auto worn = [&](WornEffect effect) {
        return soubi_kouka_chk(app, acting_battler(app), effect);
    };
    const int back = 3 + (by_skill && IsBtlEnemy(app, idx)
                              ? worn(WornEffect::longer_harm) - worn(WornEffect::short_ailments)
                              : 0);
    const int most = app.normalBtlMode ? 5 : 3;
    auto& count = app.btl_chr_stat_counter[idx][counter];
    auto& start = app.btl_stat_chk_start_cnt[idx][counter];
    auto& end = app.btl_stat_chk_max_cnt[idx][counter];
    const int longer = back - count;
    count = static_cast<std::int8_t>(std::max(0, -longer));
    if (longer <= 0) return;
    start = static_cast<std::int8_t>(std::min(127, start + longer));
    end = static_cast<std::int8_t>(std::min(127, end + longer));
    if (start > most) start = end = static_cast<std::int8_t>(most);
}

void BtlIjouFlgSet(GameLib& app, int idx, int bit, bool given) {
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        if (GDAT::stat_darw_list[i] == bit) app.btl_ijou_huyo_chk[idx][i] = given;
    }
}

bool BtlIjouFlgChk(const GameLib& app, int idx) {
    return std::ranges::count(app.btl_ijou_huyo_chk[idx], true) > 0;
}

}  // namespace seirinki
