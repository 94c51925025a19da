#include "battle/flow/next_action.h"

#include <algorithm>
#include <span>
#include <utility>

#include "battle/actions/skill_properties.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Clears the flags that last for only one action.
void BtlNextTernInit(GameLib& app) {
    constexpr int kSingleActionFlags = battler_flag::turned_round | battler_flag::just_asleep;
    for (const int idx : std::span(app.btl_act_que_tbl).first(app.btl_chr_max))
        app.btl_chr_flg[idx] &= ~kSingleActionFlags;
    std::fill_n(app.dam_bar_write_flg.begin(), app.btl_chr_max, false);
}

/// Whether equipment lets the battler repeat its action, either at random or in its first turn.
bool IsBtlRepeat(GameLib& app, int idx) {
    constexpr int kBlockingAilments = ailment::one_action | ailment::petrified;
    if (app.repeat_flg || app.unableActFlg || app.non_act_flg) return false;
    if ((app.other_flg & action_flag::actor_is_gone) || app.btl_com_dat == command::escape)
        return false;
    if (app.btl_act_que_time_cnt[idx] != 0) return false;
    const int stat = app.btl_chr_stat[idx];
    if (((stat & ailment::paralysis) && !app.IsBtlNotMahiKouka) || (stat & kBlockingAilments))
        return false;
    if (srnd(app) % 100 < soubi_kouka_chk(app, idx, GearEffect::extra_action_chance)) return true;
    return soubi_kouka_chk(app, idx, GearEffect::extra_action_on_first_turn) &&
           app.btl_chr_turn[idx] == 1;
}

/// Lets the battler act once more, and shows an effect for it.
void act_again(GameLib& app, int idx) {
    BtlNextTernInit(app);
    app.isJakutenTuigekiDamDown = false;
    app.other_flg &= ~action_flag::skill_wait;
    show_battler_effect(app, kEffectExtraAction, idx, {.blocks_battle = false});
}

bool try_repeat_action(GameLib& app, int idx) {
    const bool has_acted =
        app.skill_act_flg ||
        !(app.btl_chr_flg[idx] & (battler_flag::guarding | battler_flag::skill_prepared));
    const bool should_repeat = has_acted && (IsBtlRepeat(app, idx) || app.doubleMagicFlg);
    const bool is_double_cast = std::exchange(app.doubleMagicFlg, false);
    if (!should_repeat) return false;
    BtlTargetSetRange(app, app.area_check, GetSkillTargetType(app, app.btl_chr_skill[idx], idx));
    if (!app.tag_set_idx_max) return false;
    app.repeat_flg = true;
    if (is_double_cast) {
        app.btl_chr_flg[idx] |= battler_flag::skill_prepared;
        app.btl_chr_skill[idx] = static_cast<std::int16_t>(app.doubleMagicIdx);
        app.btl_chr_skill_tag[idx] = static_cast<std::int8_t>(app.doubleMagicTargetIdx);
    }
    act_again(app, idx);
    return true;
}

/// Forgets the prepared skill if it is one that takes effect later. The battler chooses a new skill
/// for its second action.
void clear_delayed_skill(GameLib& app, int idx) {
    if (skill_row(app.btl_chr_skill[idx]).effect1 == SkillCode::delayed_cast) {
        app.btl_chr_flg[idx] &= ~battler_flag::skill_prepared;
    }
}

/// Starts the second action that the battler has gained through its first one. Returns false if
/// there is none.
bool try_gained_action(GameLib& app, int idx) {
    if (!app.two_active_flg || app.action_two_flg[idx]) return false;
    if (app.btl_chr_stat[idx] & ailment::one_action) return false;
    clear_delayed_skill(app, idx);
    act_again(app, idx);
    app.two_active_end_flg = true;
    app.two_active_flg = false;
    if (app.btl_chr_flg2[idx] & battler_flag2::two_actions) app.action_two_flg[idx] = true;
    return true;
}

/// Starts the action that a skill or an attack has given the battler immediately after the current
/// one. Returns false if there is none.
bool try_immediate_action(GameLib& app, int idx) {
    if (!std::exchange(app.two_active_flg_renzoku, false)) return false;
    act_again(app, idx);
    app.btl_chr_flg[idx] &= ~battler_flag::skill_prepared;
    app.daishouFastTurnFlg = true;
    --app.btl_chr_turn[idx];  // the next action counts the same turn again
    return true;
}

/// Starts the second action that equipment gives the hero at the beginning of a battle. Returns
/// false if there is none.
bool try_first_turn_action(GameLib& app, int idx) {
    constexpr int kHero = 0;
    if (!app.soubi_first_turn_act_two_flg || !BtlChrChk(app, idx, kHero)) return false;
    app.soubi_first_turn_act_two_flg = false;
    act_again(app, idx);
    app.btl_chr_flg[idx] &= ~battler_flag::skill_prepared;
    --app.btl_chr_turn[idx];  // the next action counts the same turn again
    return true;
}

/// Starts the next action of a battler that has two actions in every turn, or several in a row.
/// Returns false if there is none.
bool try_regular_second_action(GameLib& app, int idx) {
    if (!(app.btl_chr_flg2[idx] & battler_flag2::two_actions)) return false;
    const bool is_consecutive = app.btl_chr_flg2[idx] & battler_flag2::action_series;
    if (is_consecutive && app.renzoku_koudou_cnt >= 1) app.action_two_flg[idx] = false;
    if (app.action_two_flg[idx] || app.isActTwoCancel) return false;
    if (app.btl_chr_flg[idx] & battler_flag::ends_turn) return false;
    if (app.btl_chr_stat[idx] & ailment::sleep) return false;  // it doesn't wake up within a turn
    clear_delayed_skill(app, idx);
    act_again(app, idx);
    app.action_two_flg[idx] = app.chr_act_two_chk_flg[idx] = true;
    return true;
}

/// Lets the neighbours of a battler act sooner, either because of the battler's equipment, or
/// because the battler is a companion and the party's equipment gives companions this effect.
void hasten_neighbours(GameLib& app, int idx) {
    const int gear_percent = soubi_kouka_chk(app, idx, GearEffect::neighbour_haste);
    const int companion_percent =
        is_summoned(app, idx)
            ? soubi_kouka_chk(app, kAllMembers, GearEffect::neighbour_haste_by_companions)
            : 0;
    if (!gear_percent && !companion_percent) return;
    const int turn_length = average_turn_length(app);
    for (int neighbour = 0; neighbour < app.btl_ply_max; ++neighbour) {
        if (app.btl_chr_hp[neighbour] < 1 || !are_neighbours(app, idx, neighbour)) continue;
        if (gear_percent) {
            // Unlike `BtlKasokuSet`, this can make the waiting time negative and shows no message.
            int& waiting_time = app.btl_act_que_time_cnt[neighbour];
            waiting_time =
                std::max(waiting_time - gear_percent * turn_length / 100, -turn_length / 2);
            show_haste_effect(app, neighbour);
        }
        if (companion_percent) BtlKasokuSet(app, neighbour, companion_percent);
    }
}

/// Restores the chosen skill after a follow-up attack on a weak point, which has used a different
/// skill.
void end_follow_up(GameLib& app, int idx) {
    if (!std::exchange(app.isJakutenTuigekiEnd, false)) return;
    if (std::exchange(app.isJakutenTuigekiDamDown, false)) {
        app.btl_chr_skill[idx] = app.keepSkillIdx;
        app.selectSkillIdx = app.keepSkillIdx;
        app.main_koudou_data[app.actOverSetIdx][kept_command::choice] = app.keepSkillIdx;
    }
    app.jakutenKasokuValue =
        static_cast<std::int16_t>(soubi_kouka_chk(app, idx, GearEffect::haste_after_follow_up));
}

void end_action(GameLib& app, int idx) {
    clear(app.repeat_flg, app.daishouFastTurnFlg);
    BtlNextTernInit(app);
    end_follow_up(app, idx);
    BtlActEndTimeSet(app, idx);
    if (!app.chr_hanten_reset_flg) app.btl_chr_flg[idx] &= ~battler_flag::skill_prepared;
    app.other_flg &= ~action_flag::skill_wait;
    hasten_neighbours(app, idx);
}

/// Updates `action_two_flg`, which is set once a battler has used the second action of its turn.
/// `has_extra_action` is true if the turn contains more than one action.
void count_second_action(GameLib& app, int idx, bool has_extra_action) {
    if (!has_extra_action) {
        if (std::exchange(app.two_active_end_flg, false)) app.action_two_flg[idx] = false;
        return;
    }
    if (app.renzoku_koudou_cnt) {
        if (app.btl_chr_flg2[idx] & battler_flag2::action_series) --app.renzoku_koudou_cnt;
        return;
    }
    constexpr int kEnergyForTwoActions = 4;
    const bool always_acts_twice =
        (app.btl_chr_flg2[idx] & battler_flag2::two_actions) ||
        (app.btl_ply_enazi[idx] >= kEnergyForTwoActions && !app.isActTwoCancel);
    if (always_acts_twice && !app.chr_act_two_chk_flg[idx]) return;
    app.action_two_flg[idx] = !app.action_two_flg[idx];
}

/// Starts another action after one that ended normally. If there is none, ends the battler's turn
/// and returns false.
bool try_further_action(GameLib& app, int idx) {
    ++app.btl_chr_act_cnt[idx];
    const bool is_immediate = try_immediate_action(app, idx);
    const bool is_repeated = !is_immediate && try_repeat_action(app, idx);
    const bool has_gained_action = app.two_active_flg && !app.isJakutenTuigekiAll;
    // A gained action is used up now, even if the battler acts again for another reason.
    const bool uses_gained_action = try_gained_action(app, idx);
    bool acts_again = is_immediate || is_repeated || uses_gained_action;
    const bool was_second_action = !acts_again &&
                                   (app.btl_chr_flg2[idx] & battler_flag2::two_actions) &&
                                   app.chr_act_two_chk_flg[idx] && !app.isJakutenTuigekiAll;
    if (!acts_again) {
        // Both are used up together, too.
        const bool is_first_turn_action = try_first_turn_action(app, idx);
        const bool is_regular = try_regular_second_action(app, idx);
        acts_again = is_first_turn_action || is_regular;
    }
    if (!acts_again) end_action(app, idx);
    BtlChrCommandKeepReset(app);
    count_second_action(app, idx, is_repeated || has_gained_action || was_second_action);
    return acts_again;
}

/// Starts the acting battler's next action or ends its turn. Returns true if the turn is over.
bool try_end_turn(GameLib& app, int idx) {
    const bool must_end = app.other_flg & action_flag::actor_is_gone;
    if (must_end) {
        BtlNextTernInit(app);
        BtlChrCommandKeepReset(app);
        if (std::exchange(app.two_active_end_flg, false)) app.action_two_flg[idx] = false;
        return true;
    }
    const bool has_prepared_skill = app.btl_chr_flg[idx] & battler_flag::skill_prepared;
    if (!has_prepared_skill || app.unableActFlg) return !try_further_action(app, idx);
    // The battler uses its skill now, unless its turn ends first.
    return app.btl_chr_flg[idx] & battler_flag::ends_turn;
}

/// Resets those enemy events that can happen several times, so that they can happen again.
void reset_repeatable_events(GameLib& app) {
    constexpr int kUnlimitedUses = 100;
    for (int enemy_index = 0; enemy_index < app.btl_emy_all_max; ++enemy_index) {
        const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[enemy_index]].entries;
        auto& finished_events = app.btl_emy_ev_chk[enemy_index];
        for (std::size_t i = 0; i < entries.size() && i < finished_events.size(); ++i) {
            const int uses = entries.begin()[i].uses;
            if (uses == kUnlimitedUses || app.btl_emy_ev_cnt[enemy_index][i] < uses)
                finished_events[i] = false;
        }
    }
}

}  // namespace

void start_next_action(GameLib& app) {
    const int actor = acting_battler(app);
    app.moji_time = 0;
    app.atc_end_idx = static_cast<std::int16_t>(actor);
    app.btl_pha = battle_phase::turn_start;
    const bool has_turn_ended = try_end_turn(app, actor);
    app.other_flg &= ~action_flag::actor_is_gone;
    if (has_turn_ended) {
        if (!(app.btl_chr_flg[actor] & battler_flag::ends_turn))
            app.chr_act_two_chk_flg[actor] = false;
        clear(app.act_chr_flg, app.isActTwoCancel, app.two_active_end_flg, app.selectSkillIdx);
        app.TurnActChrIdx = -1;
        BtlActQueCtrl(app);
    }
    BtlActOrderTblSet(app);
    reset_repeatable_events(app);
}

}  // namespace seirinki
