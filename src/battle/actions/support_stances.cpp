// States that supporting skills give: guards, mirrors, covers and the like.

#include <algorithm>

#include "battle/actions/isolation.h"
#include "battle/actions/skill_effect.h"
#include "battle/flow/battlers.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kByValue = 0;  ///< as many turns as the skill says
constexpr int kNone = -1;

/// A state that a code gives as it stands. Some take the place of other guards.
struct Stance {
    SkillCode code;
    bool replaces;
    TimedState state;
    int turns;
    const char* text = nullptr;
    int time = 90;
};
constexpr int kSingleGuards = mark3::no_energy_once | mark3::blow_guard_once;
constexpr Stance kStances[] = {
    {SkillCode::ignores_energy_skills,
     true,
     {counter::blocks_energy, Word::marks, mark::blocks_energy},
     kByValue,
     "しばらくの間エナジ技・支援系SPスキルを無効化するようになった！"},
    {SkillCode::ignores_blows,
     true,
     {counter::no_blows, Word::marks3, mark3::no_blows},
     kByValue,
     "しばらくの間物理攻撃を無効化するようになった！"},
    {SkillCode::dulls_blows,
     true,
     {counter::does_1, Word::marks2, mark2::blows_do_1},
     5,
     "しばらくの間物理攻撃ダメージを無力化するようになった"},
    {SkillCode::ignores_energy,
     false,
     {counter::no_energy, Word::marks3, mark3::no_energy},
     kByValue,
     "エナジをしばらく無効化するようになった！",
     60},
    {SkillCode::mirrors_blow_once,
     true,
     {counter::guard, Word::marks, mark::reflects_blow},
     kForGood},
    {SkillCode::guards_user_once, true, {counter::guard, Word::marks3, kSingleGuards}, kForGood},
    {SkillCode::ignores_energy_once,
     true,
     {counter::guard, Word::marks3, mark3::no_energy_once},
     kForGood},
    {SkillCode::guards_blow_once,
     true,
     {counter::guard, Word::marks3, mark3::blow_guard_once},
     kForGood},
    {SkillCode::absorbs_fire, true, {counter::guard, Word::marks3, mark3::absorbs_fire}, kForGood},
    {SkillCode::absorbs_water,
     true,
     {counter::guard, Word::marks3, mark3::absorbs_water},
     kForGood},
    {SkillCode::absorbs_wind, true, {counter::guard, Word::marks3, mark3::absorbs_wind}, kForGood},
    {SkillCode::ignores_skill_once, true, {kNone, Word::marks3, mark3::skill_guard}, 0},
    {SkillCode::rises_next_turn, false, {kNone, Word::marks2, mark2::rises_next_turn}, 0},
    {SkillCode::sure_critical_next, false, {counter::critical, Word::marks2, mark2::critical}, 2},
    {SkillCode::counters,
     false,
     {counter::counters, Word::marks, mark::counters},
     kByValue,
     "攻撃を受けた際に反撃する状態になった！"},
    {SkillCode::ignores_ailments,
     false,
     {counter::no_ailments, Word::marks, mark::no_ailments},
     kByValue,
     "状態異常にならなくなった！",
     60},
    {SkillCode::damage_heals_once,
     false,
     {kNone, Word::marks2, mark2::damage_heals},
     0,
     "１回だけ受けるダメージをＨＰに変換するようになった！"},
    {SkillCode::damage_gives_ep_once,
     false,
     {kNone, Word::marks2, mark2::damage_gives_ep},
     0,
     "１回だけ受けるダメージをＥＰに変換するようになった！"},
    {SkillCode::thorns,
     false,
     {counter::thorns, Word::marks, mark::thorns},
     kByValue,
     "物理被ダメージの半分を相手に与えるようになった！"},
    {SkillCode::reckless,
     false,
     {counter::reckless, Word::marks, mark::reckless},
     kByValue,
     "被ダメージ・与ダメージがアップするようになった！"},
    {SkillCode::cautious,
     false,
     {counter::cautious, Word::marks3, mark3::cautious},
     kByValue,
     "被ダメージ・与ダメージがダウンするようになった！"},
    {SkillCode::heals_by_turn,
     false,
     {counter::heals_by_turn, Word::marks3, mark3::heals_by_turn},
     kByValue,
     "ＨＰが少量回復する状態になった！",
     60},
    {SkillCode::next_damage,
     false,
     {counter::next_damage_up, Word::marks3, mark3::next_damage_up},
     kForGood},
    {SkillCode::hurts_at_turn,
     false,
     {counter::hurt_at_turn, Word::marks, mark::hurt_at_turn},
     kForGood,
     "ターン開始時にダメージを受けるようになった！"},
};

constexpr TimedState kOneMirror{counter::guard, Word::marks, mark::reflects_energy};

/// Throws energy back for a while, or takes its sting.
void give_mirror(SkillEffect& it) {
    BtlReflectAndMukouFlgReset(it.app, it.target);
    if (it.skill.param3 == 100) {
        it.give({counter::mirror, Word::marks2, mark2::mirror}, it.value);
        it.tell("しばらくの間エナジ技・支援系SPスキルを反射するようになった！", 90);
    } else {
        it.give({counter::does_1, Word::marks2, mark2::energy_does_1}, it.value);
        it.tell("しばらくの間エナジ攻撃ダメージを無力化するようになった", 90);
    }
}

/// Takes the sting of energy, of blows, or of both.
void dull_attacks(SkillEffect& it) {
    constexpr int kBoth = 100, kEnergy = 98, kBlows = 99;
    int& marks = it.app.btl_chr_flg2[it.target];
    if (it.skill.param3 == kBoth) {
        it.give({counter::does_1, Word::marks2, mark2::blows_do_1 | mark2::energy_does_1}, 2);
        return it.tell("しばらくの間、受けるダメージが１になる状態になった！", 90);
    }
    bool energy = it.skill.param3 == kEnergy;
    if (it.skill.param3 != kEnergy && it.skill.param3 != kBlows) {
        energy = it.by_luck(50);
        const bool varies = it.skill.param3 == 0 && it.by_luck(50);
        if (varies && (marks & mark2::blows_do_1)) energy = true;
        if (varies && (marks & mark2::energy_does_1)) energy = false;
    }
    marks &= ~(mark2::blows_do_1 | mark2::energy_does_1);
    it.give({counter::does_1, Word::marks2, energy ? mark2::energy_does_1 : mark2::blows_do_1}, 5);
    it.tell(energy ? "エナジ攻撃ダメージをしばらく無力化するようになった"
                   : "物理攻撃ダメージをしばらく無力化するようになった",
            90);
    it.app.moji_time = 60;
}

/// Lets the target take hits for others. The time runs with whoever gave the word.
void cover(SkillEffect& it) {
    struct Cover {
        int mark, counter;
        const char* text;
    };
    constexpr Cover kFront{mark::covers_front, counter::covers_front,
                           "少しのあいだ、前列のキャラのダメージをかばう状態になった。"};
    constexpr Cover kAll{mark::covers_all, counter::covers_all,
                         "少しのあいだ、ダメージをかばう状態になった。"};
    constexpr Cover kTwoRows{mark::covers_two_rows, counter::covers_two_rows,
                             "少しのあいだ、前列と中列のキャラのダメージをかばう状態になった。"};
    const Cover& cover = it.skill.param3 == 1 ? kAll : it.skill.param3 == 2 ? kTwoRows : kFront;
    it.give({-1, Word::marks, cover.mark}, 0);
    BtlStatusCounterSet(it.app, it.actor, cover.counter, it.value, it.value);
    it.tell(cover.text, 120);
}

/// The actor stands before everybody, harder than before.
void stand_firm(SkillEffect& it) {
    GameLib& app = it.app;
    const auto share = [&](int value) {
        return static_cast<std::int16_t>(std::clamp(value * it.skill.param1 / 100, 0, 32'000));
    };
    app.btl_chr_flg[it.actor] |= mark::fortress;
    app.btl_chr_def2[it.actor] = share(app.btl_chr_def[it.actor]);
    app.btl_chr_mdef2[it.actor] = share(app.btl_chr_mdef[it.actor]);
    it.hit();
    it.tell("基礎ＤＥＦ・ＭＮＤが永続的に上昇し、味方が受けるダメージをかばう状態になった。", 120);
}

/// Readies a revival; the stronger one stays.
void ready_revival(SkillEffect& it) {
    int& strength = it.app.btl_chr_rerays_value[it.target];
    if (is_summoned(it.app, it.target)) {
        it.app.attack_hit_flg = false;
        return;
    }
    it.hit();
    if (strength >= it.skill.param1) return;
    it.app.btl_chr_flg3[it.target] &= ~mark3::revival_armed;
    it.app.btl_chr_flg[it.target] |= mark::revival_ready;
    strength = it.skill.param1;
}

constexpr EffectRow kOthers[] = {
    {SkillCode::mirrors_energy, give_mirror},
    {SkillCode::dulls_attacks, dull_attacks},
    {SkillCode::mirrors_once,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         TimedState state = kOneMirror;
         if (it.skill.power) state.bits |= mark::reflects_blow;
         it.give(state, kForGood);
     }},
    {SkillCode::guards_once,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         it.hit();
         if (it.skill.power == 0) it.give({counter::guard, Word::marks3, kSingleGuards}, kForGood);
         if (it.skill.power == 1) it.give({counter::guard, Word::marks3, mark3::no_hits}, it.value);
     }},
    {SkillCode::ignores_damage,
     [](SkillEffect& it) {
         BtlReflectAndMukouFlgReset(it.app, it.target);
         it.give({counter::blocks_damage, Word::marks, mark::blocks_damage},
                 it.skill.power ? 2 : 1);
     }},
    {SkillCode::sure_critical,
     [](SkillEffect& it) {
         if (it.skill.power) {
             it.give({counter::always_critical, Word::marks2, mark2::always_critical}, 2);
         } else {
             it.give({-1, Word::marks2, mark2::next_critical}, 0);
         }
     }},
    {SkillCode::covers_friends, cover},
    {SkillCode::substitutes,
     [](SkillEffect& it) {
         it.app.isMigawariUse = true;
         it.app.btl_chr_flg[it.actor] |= mark::substitute;
         it.hit();
     }},
    {SkillCode::stands_firm, stand_firm},
    {SkillCode::readies_revival, ready_revival},
};

}  // namespace

bool give_stance(SkillEffect& it) {
    const auto other = std::ranges::find(kOthers, it.code, &EffectRow::code);
    if (other != std::end(kOthers)) {
        other->apply(it);
        return true;
    }
    const auto stance = std::ranges::find(kStances, it.code, &Stance::code);
    if (stance == std::end(kStances)) return false;
    if (stance->replaces) BtlReflectAndMukouFlgReset(it.app, it.target);
    it.give(stance->state, stance->turns == kByValue ? it.value : stance->turns);
    if (it.code == SkillCode::next_damage) it.app.BtlNextDamUpValue[it.target] = it.skill.param1;
    if (it.code == SkillCode::hurts_at_turn) {
        it.app.HpTurnDamNum[it.target] = it.value;
        it.app.hinsiHpFlg = false;
    }
    if (stance->text) it.tell(stance->text, stance->time);
    return true;
}

}  // namespace seirinki
