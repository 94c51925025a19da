#include "battle/flow/turn_end.h"

#include <algorithm>
#include <utility>

#include "battle/actions/skill_rows.h"
#include "battle/actions/turn_speed.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/end_of_action.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/enemy_behaviour.h"
#include "data/tables/skills.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

int worn_by_member(GameLib& app, int idx, WornEffect effect) {
    return IsBtlPlayer(app, idx) ? soubi_kouka_chk(app, idx, effect) : 0;
}

/// Clears the flags that last for only one action.
void BtlNextTernInit(GameLib& app) {
    constexpr int kOfAction = mark::was_turned | mark::just_asleep;
    for (int i = 0; i < app.btl_chr_max; ++i) {
        app.btl_chr_flg[app.btl_act_que_tbl[i]] &= ~kOfAction;
        app.dam_bar_write_flg[i] = false;
    }
}

/// Whether equipment lets the battler repeat its action, either at random or in its first turn.
bool IsBtlRepeat(GameLib& app, int idx) {
    constexpr int kBlocked = ailment::one_action | ailment::rock;
    if (app.repeat_flg || app.unableActFlg || app.non_act_flg) return false;
    if ((app.other_flg & action_mark::no_wait_change) || app.btl_com_dat == command::escape)
        return false;
    if (app.btl_act_que_time_cnt[idx] != 0) return false;
    const int stat = app.btl_chr_stat[idx];
    if (((stat & ailment::paralysis) && !app.IsBtlNotMahiKouka) || (stat & kBlocked)) return false;
    if (srnd(app) % 100 < worn_by_member(app, idx, WornEffect::acts_twice_by_luck)) return true;
    return worn_by_member(app, idx, WornEffect::acts_twice_at_first) && app.btl_chr_turn[idx] == 1;
}

/// Lets the battler act once more, and shows an effect for it.
void act_again(GameLib& app, int idx) {
    BtlNextTernInit(app);
    app.isJakutenTuigekiDamDown = false;
    app.other_flg &= ~action_mark::skill_wait;
    show_on_battler(app, kEffectActsAgain, idx, {.waits = false});
}

bool repeats_action(GameLib& app, int idx) {
    const bool done =
        app.skill_act_flg || !(app.btl_chr_flg[idx] & (mark::guards | mark::prepared));
    const bool wanted = done && (IsBtlRepeat(app, idx) || app.doubleMagicFlg);
    const bool twice = std::exchange(app.doubleMagicFlg, false);
    if (!wanted) return false;
    BtlTargetSetRange(app, app.area_check, GetSkillTargetType(app, app.btl_chr_skill[idx], idx));
    if (!app.tag_set_idx_max) return false;
    app.repeat_flg = true;
    if (twice) {
        app.btl_chr_flg[idx] |= mark::prepared;
        app.btl_chr_skill[idx] = static_cast<std::int16_t>(app.doubleMagicIdx);
        app.btl_chr_skill_tag[idx] = static_cast<std::int8_t>(app.doubleMagicTargetIdx);
    }
    act_again(app, idx);
    return true;
}

/// Forgets a prepared skill if it has to be chosen again for a second action.
void forget_single_skill(GameLib& app, int idx) {
    if (skill_row(app.btl_chr_skill[idx]).effect1 == SkillCode::announced) {
        app.btl_chr_flg[idx] &= ~mark::prepared;
    }
}

/// Starts the second action that the battler has gained through its first one. Returns false if
/// there is none.
bool takes_second_action(GameLib& app, int idx) {
    if (!app.two_active_flg || app.action_two_flg[idx]) return false;
    if (app.btl_chr_stat[idx] & ailment::one_action) return false;
    forget_single_skill(app, idx);
    act_again(app, idx);
    app.two_active_end_flg = true;
    app.two_active_flg = false;
    if (app.btl_chr_flg2[idx] & mark2::two_actions) app.action_two_flg[idx] = true;
    return true;
}

/// Starts the second action that equipment gives character 0 at the beginning of a battle. Returns
/// false if there is none.
bool takes_first_turn_twice(GameLib& app, int idx) {
    if (!app.soubi_first_turn_act_two_flg || !BtlChrChk(app, idx, 0)) return false;
    app.soubi_first_turn_act_two_flg = false;
    act_again(app, idx);
    app.btl_chr_flg[idx] &= ~mark::prepared;
    --app.btl_chr_turn[idx];
    return true;
}

/// Starts the next action of a battler that has two actions in every turn, or several in a row.
/// Returns false if there is none.
bool takes_usual_second_action(GameLib& app, int idx) {
    if (!(app.btl_chr_flg2[idx] & mark2::two_actions)) return false;
    const bool in_a_row = app.btl_chr_flg2[idx] & mark2::more_actions;
    if (in_a_row && app.renzoku_koudou_cnt >= 1) app.action_two_flg[idx] = false;
    if (app.action_two_flg[idx] || app.isActTwoCancel) return false;
    if (app.btl_chr_flg[idx] & mark::ends_turn) return false;
    if (app.btl_chr_stat[idx] & ailment::sleep) return false;  // it doesn't wake up within a turn
    forget_single_skill(app, idx);
    act_again(app, idx);
    app.action_two_flg[idx] = app.chr_act_two_chk_flg[idx] = true;
    return true;
}

/// Lets the neighbours of a battler act sooner, either because of the battler's equipment, or
/// because the battler is a companion and the party's equipment gives companions this effect.
void hasten_neighbours(GameLib& app, int idx) {
    const int by_gear = worn_by_member(app, idx, WornEffect::hastens_neighbours);
    const int by_companion =
        is_summoned(app, idx)
            ? soubi_kouka_chk(app, -1, WornEffect::companions_hasten_neighbours, 1)
            : 0;
    if (!by_gear && !by_companion) return;
    for (int near = 0; near < app.btl_ply_max; ++near) {
        if (near == idx || app.btl_chr_hp[near] < 1) continue;
        if (!IsBtlAreaRinsetu(app.btl_chr_area[idx], app.btl_chr_area[near])) continue;
        if (by_gear) {
            int& counter = app.btl_act_que_time_cnt[near];
            counter = std::max(counter - by_gear * turn_length(app) / 100, -turn_length(app) / 2);
            show_on_battler(app, kEffectSooner, near, {.silent = app.kasokuEfeReqFlg});
            app.kasokuEfeReqFlg = true;
        }
        if (by_companion) BtlKasokuSet(app, near, by_companion);
    }
}

/// Restores the chosen skill after a follow-up attack on a weak point, which has used a different
/// skill.
void end_follow_up(GameLib& app, int idx) {
    if (!std::exchange(app.isJakutenTuigekiEnd, false)) return;
    if (std::exchange(app.isJakutenTuigekiDamDown, false)) {
        app.btl_chr_skill[idx] = app.keepSkillIdx;
        app.selectSkillIdx = app.keepSkillIdx;
        app.main_koudou_data[app.actOverSetIdx][3] = app.keepSkillIdx;
    }
    app.jakutenKasokuValue =
        static_cast<std::int16_t>(worn_by_member(app, idx, WornEffect::sooner_after_follow_up));
}

void end_action(GameLib& app, int idx) {
    clear(app.repeat_flg, app.daishouFastTurnFlg);
    BtlNextTernInit(app);
    end_follow_up(app, idx);
    BtlActEndTimeSet(app, idx);
    if (!app.chr_hanten_reset_flg) app.btl_chr_flg[idx] &= ~mark::prepared;
    app.other_flg &= ~action_mark::skill_wait;
    hasten_neighbours(app, idx);
}

/// Records whether the second action of a turn has been used, for the actions and turns that
/// follow.
void count_second_action(GameLib& app, int idx, bool granted) {
    if (!granted) {
        if (std::exchange(app.two_active_end_flg, false)) app.action_two_flg[idx] = false;
        return;
    }
    if (app.renzoku_koudou_cnt) {
        if (app.btl_chr_flg2[idx] & mark2::more_actions) --app.renzoku_koudou_cnt;
        return;
    }
    const bool always = (app.btl_chr_flg2[idx] & mark2::two_actions) ||
                        (app.btl_ply_enazi[idx] >= 4 && !app.isActTwoCancel);
    if (always && !app.chr_act_two_chk_flg[idx]) return;
    app.action_two_flg[idx] = !app.action_two_flg[idx];
}

/// Starts another action after one that ended normally. If there is none, ends the battler's turn
/// and returns false.
bool finds_further_action(GameLib& app, int idx) {
    ++app.btl_chr_act_cnt[idx];
    bool again = false, repeated = false;
    if (std::exchange(app.two_active_flg_renzoku, false)) {
        act_again(app, idx);
        app.btl_chr_flg[idx] &= ~mark::prepared;
        app.daishouFastTurnFlg = true;
        --app.btl_chr_turn[idx];
        again = true;
    } else {
        again = repeated = repeats_action(app, idx);
    }
    bool granted = repeated || (app.two_active_flg && !app.isJakutenTuigekiAll);
    if (takes_second_action(app, idx)) {
        again = true;
    } else if (!again) {
        const bool first = takes_first_turn_twice(app, idx);
        const bool counts = (app.btl_chr_flg2[idx] & mark2::two_actions) &&
                            app.chr_act_two_chk_flg[idx] && !app.isJakutenTuigekiAll;
        granted = granted || counts;
        again = takes_usual_second_action(app, idx) || first;
        if (!again) end_action(app, idx);
    }
    BtlChrCommandKeepReset(app);
    count_second_action(app, idx, granted);
    return again;
}

/// Whether the acting battler's turn is over.
bool ends_turn(GameLib& app, int idx) {
    const bool no_more = app.other_flg & action_mark::no_wait_change;
    if ((app.btl_chr_flg[idx] & mark::prepared) && !app.unableActFlg && !no_more) {
        return app.btl_chr_flg[idx] & mark::ends_turn;  // otherwise, it uses its prepared skill now
    }
    if (!no_more) return !finds_further_action(app, idx);
    BtlNextTernInit(app);
    BtlChrCommandKeepReset(app);
    if (std::exchange(app.two_active_end_flg, false)) app.action_two_flg[idx] = false;
    return true;
}

/// Resets those enemy events that can happen several times, so that they can happen again.
void rearm_events(GameLib& app) {
    constexpr int kAlways = 100;
    for (int number = 0; number < app.btl_emy_all_max; ++number) {
        const auto entries = GDAT::btl_emy_thk_tbl[app.btl_emy_thk[number]].entries;
        auto& done = app.btl_emy_ev_chk[number];
        for (std::size_t i = 0; i < entries.size() && i < done.size(); ++i) {
            const int uses = entries.begin()[i].uses;
            if (uses == kAlways || app.btl_emy_ev_cnt[number][i] < uses) done[i] = false;
        }
    }
}

}  // namespace

void hand_over_turn(GameLib& app) {
    const int actor = acting_battler(app);
    app.moji_time = 0;
    app.atc_end_idx = static_cast<std::int16_t>(actor);
    app.btl_pha = battle_phase::turn_start;
    const bool over = ends_turn(app, actor);
    app.other_flg &= ~action_mark::no_wait_change;
    if (over) {
        if (!(app.btl_chr_flg[actor] & mark::ends_turn)) app.chr_act_two_chk_flg[actor] = false;
        clear(app.act_chr_flg, app.isActTwoCancel, app.two_active_end_flg, app.selectSkillIdx);
        app.TurnActChrIdx = -1;
    }
    BtlActQueCtrl(app, over, false);
    BtlActOrderTblSet(app);
    rearm_events(app);
}

}  // namespace seirinki
