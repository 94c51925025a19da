#include "battle/flow/defeat.h"

#include <algorithm>

#include "battle/actions/changes.h"
#include "battle/actions/counters.h"
#include "battle/actions/poses.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/rewards.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "battle/motions.h"
#include "battle/result/chests.h"
#include "battle/result/drops.h"
#include "common/clear.h"
#include "common/random.h"
#include "data/tables/encounters.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "party/counters.h"
#include "party/roster.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kDummy = 999;  ///< the enemy of the practice battle
constexpr int kHeart = 2;    ///< an enemy; when it falls, all others fall, too

bool will_rise(const GameLib& app, int idx) {
    return (app.btl_chr_flg[idx] & mark::revival_ready) ||
           (app.btl_chr_flg3[idx] & (mark3::revival_armed | mark3::reraise));
}

/// Cancels a battler's remaining actions if it falls during its own turn.
void end_own_action(GameLib& app, int idx) {
    if (!IsBtlActiveChr(app, idx)) return;
    app.other_flg |= action_mark::no_wait_change;
    clear(app.renzoku_koudou_cnt, app.active_taiki[idx], app.two_active_flg,
          app.two_active_flg_renzoku, app.isNorAtkTuigeki, app.daishouFastTurnFlg,
          app.isJakutenTuigeki, app.isJakutenTuigekiAll, app.isJakutenTuigekiEnd,
          app.isJakutenTuigekiDamDown);
}

/// Changes back the enemies that this battler had turned into variants.
void end_variants_of(GameLib& app, int idx) {
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (app.btl_chr_heni_use_idx[other] != idx || !(app.btl_chr_flg2[other] & mark2::mutated))
            continue;
        app.btl_chr_flg2[other] &= ~(mark2::mutated | mark2::large | mark2::rapid);
        clear(app.btl_chr_atk2[other], app.btl_chr_def2[other], app.btl_chr_mnd2[other],
              app.btl_chr_mdef2[other], app.btl_chr_agl2[other]);
        app.sys->stage.recolour(app, other);
        BtlMessageReq(app, say::change_ended, {}, 60);
    }
}

void forget_as_target(GameLib& app, int idx) {
    std::ranges::replace(app.tag_lock_idx, idx, std::int8_t{kNoBattler});
    for (int number = 0; number < kEnemyBattlers; ++number) {
        if (app.btl_emy_atk_tag[number] != idx) continue;
        app.btl_emy_atk_tag[number] = kNoBattler;
        app.btl_chr_flg3[app.btl_ply_max + number] &= ~mark3::provoked;
    }
}

void forget_cursor_on(GameLib& app, int idx) {
    if (app.com_set_selUse == idx - app.btl_ply_max) forget_aim(app);
}

/// Prepares a member's revival if its equipment grants one and the member has stored enough energy
/// (`btl_ply_enazi`). Otherwise, returns false.
bool rises_by_gear(GameLib& app, int idx) {
    constexpr int kHp = 30;
    if (!IsBtlPlayer(app, idx)) return false;
    const int needs = soubi_kouka_chk(app, idx, WornEffect::rises_by_charge);
    if (!needs || (app.btl_chr_flg[idx] & mark::revival_ready)) return false;
    if (app.btl_chr_rerays_value[idx] >= kHp || app.btl_ply_enazi[idx] < needs) return false;
    app.btl_chr_flg[idx] |= mark::revival_ready;
    app.btl_chr_rerays_value[idx] = kHp;
    return true;
}

/// Raises ATK and DEF of members whose equipment makes them stronger each time an ally falls.
void strengthen_avengers(GameLib& app) {
    constexpr int kMostFriends = 10;
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        const int gain = soubi_kouka_chk(app, idx, WornEffect::avenges_friends);
        if (!gain || app.btl_chr_hp[idx] < 1) continue;
        int& per_mille = app.AvengeParUp[idx];
        per_mille = std::min(per_mille + gain, kMostFriends * gain);
        app.btl_chr_atk2[idx] = static_cast<std::int16_t>(app.btl_chr_atk[idx] * per_mille / 1000);
        app.btl_chr_def2[idx] = static_cast<std::int16_t>(app.btl_chr_def[idx] * per_mille / 1000);
    }
}

/// Lets a companion's master act immediately when the companion falls, if the master's equipment
/// has that effect.
void hasten_master(GameLib& app, int idx) {
    const int master = app.btl_master_idx[idx];
    if (!IsBtlPlayer(app, master) || app.btl_chr_hp_write[master] < 1) return;
    if (!soubi_kouka_chk(app, master, WornEffect::acts_for_fallen_companion)) return;
    app.btl_act_que_time_cnt[master] = 0;
    BtlMessageReq(app, say::acts_sooner(BtlChrNameGet(app, master, false)), {}, 60);
    show_on_battler(app, kEffectSooner, master, {.waits = false});
}

void member_falls(GameLib& app, int idx, bool rises) {
    rises = rises_by_gear(app, idx) || rises;
    ++app.btl_ply_death;
    forget_as_target(app, idx);
    app.sys->stage.animate_party(app, idx, party_motion::death);
    if (is_summoned(app, idx)) hasten_master(app, idx);
    if (rises) return;
    if (!IsBtlPlayer(app, idx)) {
        app.btl_chr_area[idx] = kNoBattler;
        app.sys->stage.companion_goes(app, idx);
    }
    app.btl_ply_enazi[idx] = 0;
    NowBtlJinkeiTypeSet(app);
    strengthen_avengers(app);  // after the formation update, which overwrites these values
}

/// Applies the skills and equipment that reward a member for defeating an enemy.
void reward_winner(GameLib& app) {
    const int winner = acting_battler(app);
    if (!IsBtlPlayer(app, winner)) return;
    if (soubi_kouka_chk(app, winner, WornEffect::damage_by_kills, 1)) {
        app.btlKillEmyValue[winner] = std::min<std::int8_t>(100, app.btlKillEmyValue[winner] + 1);
    }
    app.killKasokuValue += soubi_kouka_chk(app, winner, WornEffect::sooner_after_kill);
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const auto carries = [&](SkillCode effect) {
        return IsSkillFlgSame(app.selectSkillIdx, effect);
    };
    if (skill.effect1 == SkillCode::acts_again_after_kill) app.two_active_flg_renzoku = true;
    if (carries(SkillCode::no_wait_after_kill)) app.use_skill_kill_flg = true;
    if (skill.effect1 == SkillCode::ep_after_kill) app.kill_ep_heel_flg = true;
    if (carries(SkillCode::energy_after_kill)) {
        app.btl_chr_flg2[winner] |= mark2::energy_up;
        BtlStatusCounterSet(app, winner, counter::energy_up, 2, 2);
    }
    if (!carries(SkillCode::repeats_after_kill) || srnd(app) % 100 >= skill.param1) return;
    const int next = BtlChangeDeathTarget(app, app.Attack_Target, Instead::random);
    if (next < app.btl_ply_max || app.btl_chr_hp[next] < 1) return;
    app.doubleMagicFlg = true;
    app.doubleMagicIdx = app.selectSkillIdx;
    app.doubleMagicTargetIdx = app.btl_chr_area[next];
    app.area_check = static_cast<std::int8_t>(app.btl_chr_area[next]);
}

/// Prepares the revival of an enemy whose life is linked to another one, as long as the other one
/// is alive. Returns false if both have fallen, or if there is no link.
bool rises_by_link(GameLib& app, int idx) {
    constexpr int kHp = 25;
    const int other = app.BtlHpLinkIdx[idx];
    if (app.normalBtlMode || !is_battler(other)) return false;
    if (app.btl_chr_hp_write[other] < 1) {
        for (const int one : {idx, other}) {
            app.btl_chr_flg[one] &= ~mark::revival_ready;
            app.btl_chr_rerays_value[one] = 0;
        }
        return false;
    }
    app.BtlLinkReraysFlg = true;
    app.btl_chr_flg[idx] |= mark::revival_ready;
    app.btl_chr_rerays_value[idx] = kHp;
    return true;
}

/// Removes the benefits that a helper gave to the boss, after the helper has fallen.
void end_help(GameLib& app, int enemy) {
    struct Help {
        int enemy, mark, mark2, mark3, counter;
    };
    constexpr Help kHelp[] = {{28, 0, 0, mark3::heals_by_turn, 14},
                              {29, 0, mark2::two_actions, 0, -1},
                              {201, mark::reflects_energy, 0, 0, 9}};
    const int boss = app.btl_ply_max;
    for (const Help& help : kHelp) {
        if (help.enemy != enemy) continue;
        app.btl_chr_flg[boss] &= ~help.mark;
        app.btl_chr_flg2[boss] &= ~help.mark2;
        app.btl_chr_flg3[boss] &= ~help.mark3;
        if (help.counter < 0) continue;
        clear(app.btl_chr_stat_counter[boss][help.counter],
              app.btl_stat_chk_start_cnt[boss][help.counter],
              app.btl_stat_chk_max_cnt[boss][help.counter]);
    }
}

void all_others_fall(GameLib& app, int idx) {
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (other == idx || app.btl_chr_hp[other] < 1) continue;
        app.btl_chr_flg[other] &= ~mark::revival_ready;
        app.btl_chr_flg3[other] &= ~mark3::reraise;
        BtlDeathSet(app, other, Defeat::fallen);
    }
}

void show_defeat(GameLib& app, int idx) {
    if (fallen_stay(app)) return;
    constexpr int kVanishes = 6, kHeartBreaks = 708;
    const bool all = falls_with_all(enemy_no(app, idx)), drawn = IsBtlEffectDrawOk(app);
    const int wait = all ? (drawn ? 10 : 6) : (drawn ? 36 : 12);
    show_on_battler(app, all ? kHeartBreaks : kVanishes, idx,
                    {.wait = wait, .silent = app.deathEfeReqFlg});
    app.deathEfeReqFlg = true;
}

/// Shows the coins that an enemy drops. Larger enemies drop more. Metal enemies have effects of
/// their own.
void show_pay(GameLib& app, int idx) {
    constexpr int kPays = 990, kMetalPays = 993;
    const auto& row = app.monster_dat_tbl[idx - app.btl_ply_max];
    const int group = get(app, place::monster_group);
    const bool pays = row[enemy_row::exp] > 0 || row[enemy_row::gold] > 0;
    if (!pays || is_quiet_battle(app) || NonResultBtlChk(group) || get(app, place::arena_battle))
        return;
    const int size = row[enemy_row::size];
    const bool whole = size == enemy_size::whole;
    const bool large = app.normalBtlMode && (app.btl_chr_flg2[idx] & mark2::large);
    int number = kPays + (whole ? 2 : (size == enemy_size::column) + large);
    if (app.btl_chr_def[idx] == -1 && !IsBtlEnemyTakarabako(app, idx)) {
        number = kMetalPays + 2 * (enemy_no(app, idx) % 2);
    }
    show_on_battler(app, number, idx,
                    {.wait = IsBtlEffectDrawOk(app) ? 36 : 12, .silent = true, .waits = false});
}

void enemy_falls(GameLib& app, int idx, Defeat how, bool rises) {
    constexpr int kFadeFrames = 80, kLongFadeFrames = 150;
    const int enemy = enemy_no(app, idx);
    if (how != Defeat::was_down) reward_winner(app);
    const bool linked = how != Defeat::was_down && rises_by_link(app, idx);
    forget_cursor_on(app, idx);
    app.btl_chr_flg[idx] |= mark::falls;
    app.btldeathTime = falls_with_all(enemy) ? kLongFadeFrames : kFadeFrames;
    --app.btl_emy_max;
    if (how != Defeat::in_union && !linked && !is_summoned(app, idx)) {
        earn_for(app, idx);
        show_pay(app, idx);
        BtlEmyDropItemSet(app, idx);
    }
    if (is_summoned(app, idx)) {
        app.sys->stage.companion_goes(app, idx);
    } else if (how != Defeat::in_union) {
        show_defeat(app, idx);
    }
    if (!rises && !linked) {
        BtlEmyAreaDataDelete(app, idx);
        if (!IsRrevivalSkillUseBtl(app)) app.btl_chr_area[idx] = kNoBattler;
        app.btl_ply_enazi[idx] = 0;
    }
    if (falls_with_all(enemy)) all_others_fall(app, idx);
    end_help(app, enemy);
}

/// Opens a chest, which then stays instead of falling. Returns false for other enemies, and for
/// chests that are already open.
bool opens(GameLib& app, int idx) {
    if (!IsBtlEnemyTakarabako(app, idx) || (app.btl_chr_flg[idx] & mark::opened)) return false;
    BtlEmyHakoOpen(app, idx);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 1;
    --app.takara_num;
    forget_cursor_on(app, idx);
    app.sys->stage.animate_enemy(app, idx - app.btl_ply_max, enemy_motion::death);
    return true;
}

/// Makes the companions of a fallen battler fall, too.
void companions_fall(GameLib& app, int master) {
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_chr_max; ++idx) {
        if (!is_summoned(app, idx) || app.btl_chr_hp[idx] < 1) continue;
        if (app.btl_master_idx[idx] != master) continue;
        app.btl_chr_flg2[idx] &= ~mark2::counter_on_death;
        BtlDeathSet(app, idx, Defeat::fallen);
    }
}

}  // namespace

bool falls_with_all(int enemy) { return enemy == kHeart || enemy == kDummy; }

void BtlDeathSet(GameLib& app, int idx, Defeat how) {
    if (!is_battler(idx)) return;
    const bool acts = how != Defeat::was_down;
    if (acts) {
        end_own_action(app, idx);
        if (how == Defeat::fallen && opens(app, idx)) return;
        if (IsBtlEmyMimikku(app, idx)) BtlEmyMimikkuOpen(app, idx);
        end_variants_of(app, idx);
        if (!app.countDownDeathFlg) app.btl_chr_flg2[idx] &= ~mark2::blast_on_death;
    }
    if (IsBtlChr(app, idx) && app.btl_chr_vector[idx]) turn_forward(app, idx);
    app.btl_chr_vector[idx] = 0;
    const bool rises = acts && will_rise(app, idx);
    // If a hit defeated the enemy, its death animation has already been played. Enemies that fall
    // without a hit play it now.
    if (how == Defeat::fallen && IsBtlEnemy(app, idx) && app.btl_chr_hp_write[idx] > 0)
        app.sys->stage.animate_enemy(app, idx - app.btl_ply_max, enemy_motion::death);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 0;
    BtlChangeParameterClear(app, idx, true);
    BtlActQueTblIdxDelete(app, idx);
    ++app.btl_chr_death;
    if (IsBtlChr(app, idx)) {
        if (acts) snd_req_sub(app, sound::companion_falls, kChannelEffect);
        member_falls(app, idx, rises);
    } else {
        enemy_falls(app, idx, how, rises);
    }
    companions_fall(app, idx);
    if (acts) {
        const int hits = app.over_kill_num[idx];
        if (IsBtlEnemy(app, idx) && hits >= 2) Update_Counter(app, place::best_overkill, hits - 1);
        app.over_kill_num[idx] = 0;
    }
    BtlActOrderTblSet(app);
    ActMoveChgChk(app);
}

bool BtlWinChk(GameLib& app) {
    constexpr int kPracticeTurns = 8;
    if (app.isBtlKyouseiEnd) return app.battle_kyousei_end_flg = true;
    const int group = get(app, place::monster_group);
    const bool only_chests = app.takara_num >= app.btl_emy_max;
    if (group == kPractice) {
        const bool prepares = app.btl_chr_flg[acting_battler(app)] & mark::prepared;
        const bool over = only_chests || (app.btl_all_trun >= kPracticeTurns && !prepares);
        if (over) app.battle_kyousei_end_flg = true;
        return over;
    }
    return (is_precious_lure(group) ? app.btl_emy_max < 1 : only_chests) ||
           app.battle_kyousei_end_flg;
}

bool IsRrevivalSkillUseBtl(const GameLib& app) {
    return GDAT::revivalSkillUseEmyGroup.contains(get(app, place::monster_group));
}
bool NonResultBtlChk(GroupNo group) { return GDAT::non_result_btl_tbl.contains(group); }
bool NonZenmetuBtlChk(GroupNo group) { return GDAT::non_zenmetu_btl_tbl.contains(group); }
bool is_quiet_battle(const GameLib& app) {
    return GDAT::quiet_battles.contains(get(app, place::monster_group));
}
bool fallen_stay(const GameLib& app) {
    return is_quiet_battle(app) && get(app, place::monster_group) != kLastBattle;
}

}  // namespace seirinki
