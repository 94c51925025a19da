// Attack skill effects that make targets flinch, kill them, swap HP, move battlers and cast another
// skill.

#include <algorithm>
#include <string>
#include <utility>

#include "battle/action.h"
#include "battle/actions/attack_effects.h"
#include "battle/actions/attack_elements.h"
#include "battle/actions/changes.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/isolation.h"
#include "battle/actions/learned_skills.h"
#include "battle/actions/living.h"
#include "battle/actions/poses.h"
#include "battle/actions/revival.h"
#include "battle/actions/skill_effect.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/rewards.h"
#include "battle/flow/targets.h"
#include "battle/formations.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "party/roster.h"
#include "party/worn.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

int enemy_number(const SkillEffect& it) { return it.target - it.app.btl_ply_max; }
int& shown_hp(const SkillEffect& it) { return it.app.btl_chr_hp_write[it.target]; }
int& shown_ep(const SkillEffect& it) { return it.app.btl_chr_sp_write[it.target]; }
bool is_hunted(const SkillEffect& it) { return it.app.btl_chr_flg2[it.target] & mark2::hunted; }

/// Rolls whether an effect succeeds. Always fails if the attack was evaded.
bool lands(const SkillEffect& it, int chance) {
    return it.by_luck(it.app.atk_kaihi_flg ? 0 : chance);
}

void flinch(SkillEffect& it) {
    HirumuSet(it.app, it.target, it.wait);
    it.hit();
}

void file(const SkillEffect& it, int amount, int kind) {
    BtlDamageReqCtrl_O(it.app, it.target, {.amount = amount, .kind = kind, .wait = it.base});
}

/// Reduces the target's HP to 1. Doesn't affect enemies in boss battles.
void leave_one_hp(SkillEffect& it) {
    it.missed = true;
    if (it.spares_target()) return;
    it.hit();
    if (shown_hp(it) > 1) file(it, 1 - shown_hp(it), damage_kind::silent_hp);
    it.tell(say::hp_is_one);
}

void leave_one_of_both(SkillEffect& it) {
    it.missed = true;
    if (it.spares_target()) return;
    it.hit();
    if (shown_hp(it) > 1) file(it, 1 - shown_hp(it), damage_kind::silent_hp);
    if (shown_ep(it) != 1) file(it, 1 - shown_ep(it), damage_kind::silent_ep);
    BtlMessageReq2(it.app, say::hp_and_mp_are_one, 90);
}

void lower_most_hp(SkillEffect& it) {
    GameLib& app = it.app;
    int& most = app.btl_chr_hp_max[it.target];
    most = std::max(1, most - BtlHpCalc(most, it.skill.param1));
    app.btl_chr_hp[it.target] = std::min(app.btl_chr_hp[it.target], most);
    shown_hp(it) = std::min(shown_hp(it), most);
    it.tell(say::most_hp_shrank, 90);
}

void drain_gauge(SkillEffect& it) {
    if (!IsBtlChr(it.app, it.target) || it.app.btl_chr_bp_gauge_write[it.target] < 1) {
        it.missed = true;
        return;
    }
    it.hit();
    BtlBpAdd(it.app, it.target, -it.skill.param1);
    it.tell(say::sp_shrank);
}

/// Sets the HP of a battler, limited to the range from 1 to its maximum.
void set_living_hp(const SkillEffect& it, int idx, int hp) {
    GameLib& app = it.app;
    if (soubi_kouka_chk(app, idx, WornEffect::frail)) hp = std::min(hp, kFrailHp);
    const int most = std::max(1, app.btl_chr_hp_max[idx]);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = std::clamp(hp, 1, most);
}
void set_ep(const SkillEffect& it, int idx, int ep) {
    GameLib& app = it.app;
    const int most = std::max(0, app.btl_chr_sp_max[idx]);
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = std::clamp(ep, 0, most);
}

void exchange_hp(SkillEffect& it) {
    it.missed = true;
    if (!it.app.normalBtlMode) return;
    const int own = it.app.btl_chr_hp[it.actor], other = it.app.btl_chr_hp[it.target];
    set_living_hp(it, it.actor, other);
    set_living_hp(it, it.target, own);
    it.hit();
    it.tell(say::hp_exchanged);
}

constexpr EffectRow kFirstSpecials[] = {
    {SkillCode::acts_again,
     [](SkillEffect& it) {
         const bool at_once = it.skill.param3 == 99;
         (at_once ? it.app.two_active_flg_renzoku : it.app.two_active_flg) = true;
         it.hit();
     }},
    {SkillCode::always_lands, [](SkillEffect& it) { it.hit(); }},
    {SkillCode::calls_companion,
     [](SkillEffect& it) { it.hit(); }},  // the companion has already been summoned
    {SkillCode::copies_companion, [](SkillEffect& it) { it.hit(); }},
    {SkillCode::leaves_one_hp, leave_one_hp},
    {SkillCode::leaves_one_hp_and_ep, leave_one_of_both},
    {SkillCode::turns_round,
     [](SkillEffect& it) {
         if (it.spares_target() || !lands(it, it.skill.param2)) return;
         turn_round(it.app, it.target);
         it.hit();
     }},
    {SkillCode::lowers_most_hp, lower_most_hp},
    {SkillCode::drains_gauge, drain_gauge},
    {SkillCode::exchanges_hp, exchange_hp},
    {SkillCode::delays,
     [](SkillEffect& it) {
         BtlSkillKouchokuSet(it.app, it.target, it.app.selectSkillIdx);
         it.hit();
     }},
};

void flinch_if(SkillEffect& it, bool lands) {
    if (lands) flinch(it);
}

void flinch_and_act(SkillEffect& it) {
    if (!lands(it, it.value)) return;
    flinch(it);
    if (it.skill.effect2 == SkillCode::acts_again_after_flinch) it.app.two_active_flg = true;
}

void lengthen_flinch(SkillEffect& it) {
    GameLib& app = it.app;
    const bool flinches = app.btl_chr_flg3[it.target] & mark3::flinched;
    if (!flinches || !it.by_luck(it.skill.param1)) return;
    ++app.btl_stat_chk_start_cnt[it.target][counter::flinched];
    ++app.btl_stat_chk_max_cnt[it.target][counter::flinched];
    it.tell(say::states_last_longer);
    it.hit();
}

void share_element(SkillEffect& it) {
    GameLib& app = it.app;
    if (!it.is_enemy()) return;
    const auto element = app.btl_emy_zoku[enemy_number(it)];
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (!is_summoned(app, idx)) app.btl_emy_zoku[idx - app.btl_ply_max] = element;
    }
    it.tell(say::enemies_share_weakness);
    it.hit();
}

void provoke(SkillEffect& it) {
    constexpr int kTurns = 4;
    it.give({counter::provoked, Word::marks3, mark3::provoked}, kTurns);
    if (it.is_enemy()) {
        it.app.btl_emy_atk_tag[enemy_number(it)] = static_cast<std::int8_t>(it.actor);
    }
}

/// Gives the target the state `less_damage`. If the target already has this state, the stronger one
/// is kept.
void weaken_damage(SkillEffect& it) {
    constexpr int kTurns = 3;
    auto& now = it.app.BtlDamDownValue[it.target];
    const bool weaker = it.app.btl_chr_flg3[it.target] & mark3::less_damage;
    it.hit();
    if (weaker && it.skill.param1 <= now) return;
    it.give({counter::less_damage, Word::marks3, mark3::less_damage}, kTurns);
    now = it.skill.param1;
}

void strip_guards(SkillEffect& it) {
    GameLib& app = it.app;
    BtlReflectAndMukouFlgReset(app, it.target);
    app.btl_chr_flg2[it.target] &= ~(mark2::blows_do_1 | mark2::energy_does_1);
    if (it.is_enemy())
        app.monster_dat_tbl[enemy_number(it)][enemy_row::flags] &= ~enemy_trait::no_blows;
    it.hit();
    it.tell(say::mirrors_and_guards_ended, 90);
}

/// Moves a party member to another row, unless that would leave the front row empty.
void move_to_row(SkillEffect& it, int row) {
    constexpr int kFrames = 16;
    GameLib& app = it.app;
    const int now = app.btl_chr_pos[it.target];
    const bool last = now == row::front && GetForwardChrValue(app) <= 1;
    if (it.is_enemy() || last || row == now) return;
    // Show a message, because the rows are so close together that a move to the next row is hardly
    // visible.
    if (!std::exchange(app.IsBtlSkillPosChange, true)) it.tell(say::line_disturbed, 90);
    const int cell = app.btl_chr_area[it.target] + (row - now) * kPartyColumns;
    move_to_cell(app, it.target, cell, kFrames);
}

void set_element(const SkillEffect& it, int element) {
    it.app.btl_emy_zoku[enemy_number(it)] = static_cast<std::int8_t>(element);
}

void give_own_element(SkillEffect& it) {
    constexpr const char* kNames[] = {"火属性", "水属性", "土属性", "風属性", "光属性", "闇属性"};
    const int element = GetBtlActChrZoku(it.app, GetCharaID(it.app, it.actor));
    if (element < 0 || element > 5 || !it.is_enemy()) return;
    set_element(it, element + 1);
    it.tell(say::element_of_enemy_changed(kNames[element]));
}

/// Prepares a second skill, which is cast right after the current one.
void cast_second(GameLib& app, int skill, AreaNo area) {
    app.doubleMagicFlg = true;
    app.doubleMagicIdx = skill;
    app.doubleMagicTargetIdx = static_cast<std::int16_t>(area);
}

void answer_dark_with_light(SkillEffect& it) {
    constexpr int kLightBlock = 4;
    GameLib& app = it.app;
    if (!it.is_enemy() || app.btl_emy_zoku[enemy_number(it)] != element::dark) return;
    const int skill = random_learned_attack(app, GetCharaID(app, it.actor), kLightBlock);
    if (skill == -1) return;
    app.Attack_Target = BtlChangeDeathTarget(app, app.Attack_Target, Instead::random);
    const int area = app.btl_chr_area[app.Attack_Target];
    cast_second(app, skill, area);
    app.area_check = static_cast<std::int8_t>(area);
}

/// Makes an enemy that has planned a skill use a normal attack instead, with a chance of `value`
/// percent.
void spoil_plan(SkillEffect& it) {
    it.hit();
    if (!it.is_enemy()) return;
    auto& plan = it.app.btl_emy_act_keep[enemy_number(it)];
    if (plan[enemy_plan::action] != action::skill || !it.by_luck(it.value)) return;
    plan[enemy_plan::action] = action::attack;
    plan[enemy_plan::skill] = 0;
    plan[enemy_plan::spoiled] = 1;
}

/// Shrinks the acting enemy back to its normal size after it has grown.
void shrink_back(SkillEffect& it) {
    constexpr int kFrames = 60, kWait = 20;
    GameLib& app = it.app;
    it.hit();
    if (!IsBtlEmyActionTurn(app) || std::exchange(app.oneChkKoukaFlg, true)) return;
    const auto& own = app.btl_chr_scale_kp[it.actor];
    app.sys->stage.resize(app, it.actor, {own[0], own[1], own[2]}, kFrames, kWait);
}

void rest_after_theft(SkillEffect& it) {
    GameLib& app = it.app;
    if (!std::exchange(app.StealHitFlg, false)) return;
    app.btl_damage_point =
        BtlDamageReqCtrl_O(app, it.actor,
                           {.amount = BtlHpCalc(app.btl_chr_sp_max[it.actor], it.value),
                            .kind = damage_kind::ep,
                            .wait = it.at()});
    app.isBtlDamageReq = true;
    it.hit();
}

void take_ep(SkillEffect& it) {
    const int ep = it.app.btl_chr_sp[it.target];
    if (!it.by_luck(it.skill.power)) return;
    const int loss = it.skill.param3 == 100 ? ep - 1 : BtlHpCalc(ep, it.skill.param1);
    if (loss <= 0) return;
    BtlDamageReqCtrl(it.app, it.target,
                     {.amount = -loss, .kind = damage_kind::ep, .wait = it.at()});
    it.app.isBtlDamageReq = true;
    it.tell(say::ep_shrank);
    it.hit();
}

void exchange_hp_and_ep(SkillEffect& it) {
    GameLib& app = it.app;
    if (is_summoned(app, it.target)) return;
    const int hp = app.btl_chr_hp[it.target], ep = app.btl_chr_sp[it.target];
    set_living_hp(it, it.target, ep);
    set_ep(it, it.target, hp);
    it.tell(say::hp_and_ep_exchanged, 90);
}

void shuffle_points(SkillEffect& it) {
    GameLib& app = it.app;
    const auto drawn = [&](int most) { return srnd(app) % std::max(1, most); };
    set_living_hp(it, it.target, drawn(app.btl_chr_hp_max[it.target]));
    set_ep(it, it.target, drawn(app.btl_chr_sp_max[it.target]));
    it.tell(say::hp_and_mp_changed, 90);
}

constexpr EffectRow kSecondSpecials[] = {
    {SkillCode::flinches, flinch_and_act},
    {SkillCode::flinches_one,
     [](SkillEffect& it) {
         const bool one = it.skill.hits > 0 && it.app.tag_set_idx_max / it.skill.hits == 1;
         flinch_if(it, one && it.by_luck(it.skill.param1));
     }},
    {SkillCode::flinches_on_first_turn,
     [](SkillEffect& it) { flinch_if(it, it.app.btl_chr_turn[it.actor] == 1); }},
    {SkillCode::flinches_and_lowers_def,
     [](SkillEffect& it) {
         flinch_if(it, it.by_luck(it.skill.param1));
         it.change(changing::def, -it.skill.param2, 16);
         it.hit();
     }},
    {SkillCode::lengthens_flinch, lengthen_flinch},
    {SkillCode::shorter_waits_by_use,
     [](SkillEffect& it) {
         it.app.BtlWaitDownSkillUseFlg = true;
         it.hit();
     }},
    {SkillCode::isolates,
     [](SkillEffect& it) {
         BtlChrKakuriSet(it.app, it.target);
         it.hit();
     }},
    {SkillCode::pushes,
     [](SkillEffect& it) {
         const bool several = IsBtlAtkNumRandomSkill(it.app.selectSkillIdx);
         const int way = several ? it.skill.param2 : it.skill.param3;
         BtlEmyPostionMove(it.app, it.target, static_cast<Push>(way));
         it.hit();
     }},
    {SkillCode::shares_element, share_element},
    {SkillCode::provokes, provoke},
    {SkillCode::exposes_user,
     [](SkillEffect& it) {
         it.app.btl_chr_flg3[it.actor] |= mark3::double_damage;
         BtlStatusCounterSet(it.app, it.actor, counter::double_damage, 1, 1);
         it.hit();
     }},
    {SkillCode::spends_charge,
     [](SkillEffect& it) {
         it.app.skl_count[it.actor] = 0;
         it.hit();
     }},
    {SkillCode::weakens_damage, weaken_damage},
    {SkillCode::strips_guards, strip_guards},
    {SkillCode::sends_to_back,
     [](SkillEffect& it) {
         if (it.app.btl_chr_pos[it.target] == row::front) move_to_row(it, row::back);
     }},
    {SkillCode::sends_to_any_row,
     [](SkillEffect& it) {
         move_to_row(it, srnd(it.app) % kAreaRows);
         it.hit();
     }},
    {SkillCode::changes_element,
     [](SkillEffect& it) {
         if (!it.is_enemy() || it.app.btl_emy_zoku[enemy_number(it)] == it.skill.param3) return;
         set_element(it, it.skill.param3);
         it.tell(say::element_of_target_changed, 90);
         it.hit();
     }},
    {SkillCode::gives_own_element, give_own_element},
    {SkillCode::answers_dark_with_light, answer_dark_with_light},
    {SkillCode::comes_sooner_after_paralysed,
     [](SkillEffect& it) {
         if (it.app.btl_chr_stat[it.target] & ailment::paralysis) it.app.tag_emy_mahi_flg = true;
     }},
    {SkillCode::halves_agl,
     [](SkillEffect& it) {
         it.give({counter::half_speed, Word::marks2, mark2::half_speed}, 3);
         it.tell(say::slowed_for_a_while);
     }},
    {SkillCode::lowers_most_hp_to_one,
     [](SkillEffect& it) {
         if (it.app.btl_chr_hp_max[it.target] == 1) return;
         it.app.btl_chr_hp_max[it.target] = 1;
         set_living_hp(it, it.target, 1);
         it.tell(say::most_hp_is_one);
         it.hit();
     }},
    {SkillCode::rare_drop,
     [](SkillEffect& it) {
         it.app.isRareDrop = true;
         it.hit();
     }},
    {SkillCode::wakes_nobody,
     [](SkillEffect& it) {
         it.app.other_flg |= action_mark::no_waking;
         it.hit();
     }},
    {SkillCode::casts_body_skill_on_hunted,
     [](SkillEffect& it) {
         if (it.is_enemy() && is_hunted(it)) it.app.BtlRanBsklUseFlg = true;
     }},
    {SkillCode::hastens_companions_on_hunted,
     [](SkillEffect& it) {
         if (is_hunted(it)) it.app.BtlTagBreakHitogataQuickFlg = true;
     }},
    {SkillCode::calls_companions_on_hunted,
     [](SkillEffect& it) {
         if (is_hunted(it) && it.by_luck(it.skill.param1)) it.app.PetShoukanChk = true;
     }},
    {SkillCode::shrinks_back, shrink_back},
    {SkillCode::ep_after_theft, rest_after_theft},
    {SkillCode::spoils_plan, spoil_plan},
    {SkillCode::drains_ep, take_ep},
    {SkillCode::swaps_hp_with_ep, exchange_hp_and_ep},
    {SkillCode::draws_hp_and_ep, shuffle_points},
    {SkillCode::own_agl_for_good,
     [](SkillEffect& it) {
         GameLib& app = it.app;
         app.btl_chr_agl2[it.actor] = static_cast<std::int16_t>(
             std::min(it.skill.param1 * app.btl_chr_agl[it.actor] / 100, 32'000));
         it.hit();
         it.tell(say::speed_rose_for_good, 90);
     }},
};

}  // namespace

const std::span<const EffectRow> kHarshEffects{kFirstSpecials};
const std::span<const EffectRow> kSpecialAttacks{kSecondSpecials};

bool is_instant_death(const SkillEffect& it) {
    switch (it.code) {
        case SkillCode::kills:
        case SkillCode::kills_weakened:
        case SkillCode::kills_marked:
            return true;
        case SkillCode::kills_by_element:
            return IsBtlSkillJakuten(it.app, action_now(it.app), it.target, it.skill.param3);
        default:
            return false;
    }
}

int instant_death_chance(const SkillEffect& it) {
    GameLib& app = it.app;
    const int most = app.btl_chr_hp_max[it.target], stat = app.btl_chr_stat[it.target];
    if (it.spares_target()) return 0;
    if (it.code == SkillCode::kills_marked) {
        if (stat & ailment::severe_target) return 100;
        return stat & ailment::target ? it.skill.param1 : 0;
    }
    int chance = it.value + it.worn(WornEffect::kills_more);
    if (it.skill.effect2 == SkillCode::likelier_kill_of_hurt && most > 0) {
        chance = static_cast<int>(std::int64_t{chance} * (most - shown_hp(it)) / most);
    }
    if (it.skill.effect1 == SkillCode::kills_weakened && shown_hp(it) <= most / 2) chance = 100;
    if (it.skill.effect2 == SkillCode::likelier_kill_when_brave &&
        (app.btl_chr_flg2[it.actor] & mark2::critical_up)) {
        chance += it.skill.param2;
    }
    const bool variant = app.btl_chr_flg2[it.target] & (mark2::large | mark2::rapid);
    return variant && chance != 100 ? chance / 2 : chance;
}

/// Adds gold to the battle's reward for hitting an enemy.
void add_gold(const SkillEffect& it) {
    GameLib& app = it.app;
    if (!it.is_enemy()) return;
    const auto levels = GetBtlEmyParamLvTbl(app, it.target, app.btl_chr_lv[it.target]);
    const int gold =
        BtlEmyDataGet(app.monster_dat_tbl[enemy_number(it)][enemy_row::gold], levels[7], 7);
    app.btl_get_gold_bonus += gold + BtlHpCalc(gold, BtlEmyExpRateGet(app, it.target));
}

void close_attack_effect(SkillEffect& it) {
    GameLib& app = it.app;
    const int skill = app.selectSkillIdx, area = app.btl_chr_skill_tag[it.actor];
    if (it.code == SkillCode::may_repeat) {
        const bool again = !std::exchange(app.oneChkKoukaFlg, true) && app.isRandSkillAtari &&
                           BtlLivingCountGet(app, Living::enemies) != 0;
        const bool can = IsBtlEmyActionTurn(app) || IsBtlSkillUseOK(app, it.actor, skill);
        if (again && can) cast_second(app, skill, area);
    }
    if (it.code == SkillCode::repeats_on_hunted && is_hunted(it) && !app.doubleMagicFlg &&
        it.by_luck(it.value + it.worn(WornEffect::repeats_on_hunted))) {
        cast_second(app, skill, area);
    }
    if (app.attack_hit_flg) {
        const bool gentle =
            it.skill.type > skill_type::combined && it.code != SkillCode::changes_atk_and_def;
        if (gentle && !it.is_enemy()) play_hurt(app, it.target);
    } else if (it.missed && it.code != SkillCode::none &&
               !IsSkillFlgSame(skill, SkillCode::steals)) {
        MissDrawRequest(app, it.target, it.at());
        it.wait = 16;
    }
    if (it.code == SkillCode::gold_by_hit) add_gold(it);
    if (it.code == SkillCode::hastens_neighbours && !std::exchange(app.oneChkKoukaFlg, true)) {
        for (int idx = 0; idx < app.btl_ply_max; ++idx) {
            const bool beside = idx != it.actor &&
                                IsBtlAreaRinsetu(app.btl_chr_area[it.actor], app.btl_chr_area[idx]);
            if (beside) BtlKasokuSet(app, idx, it.skill.param1);
        }
    }
}

}  // namespace seirinki
