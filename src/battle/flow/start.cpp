/*
 * Empties the tables of the last battle and fills in the party's battlers. Battlers share one
 * index across many parallel arrays: party slots come first, and enemies follow from btl_ply_max
 * on. BtlInit() has to run before PhaBtlInitPlyMake(), which either creates the members from the
 * save or, within a chain, carries them over with their HP and states. Both read the chain flag,
 * so it must stay set until they are done. BtlChrPosSet() comes after the enemies exist, because
 * it derives their rows from their areas.
 */
#include "battle/flow/start.h"

#include <algorithm>

#include "battle/actions/damage_requests.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/target_cursor.h"
#include "battle/formations.h"
#include "common/clear.h"
#include "data/tables/battle_backgrounds.h"
#include "effects/requests.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/battler_flags.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Whether this is the next battle of a chain, which the party starts in its current state.
bool continues_chain(const GameLib& app) { return app.btl_mayose_next_btl_flg; }

void reset_screen(GameLib& app) {
    gameSystem& sys = *app.sys;
    clear(sys.cam_shake_flg, sys.cam_shake_time);
    clear(app.efe_draw_flg, app.selBtl, app.worpWalk, app.mnuFlg, app.hitFadeTime);
    app.battle_flg = true;
    app.joy_wait = 4;
    app.draw_req_alpha = 100;
}

// Empties one battler's entry in the parallel arrays. In a chain, BtlInit() skips the party, so
// what is cleared here lasts from battle to battle for members but not for enemies. A new array of
// this sort has to be cleared here too, or the next battler with this index inherits the old
// value.
void reset_battler(GameLib& app, int i) {
    clear(app.btl_chr_hp[i], app.btl_chr_hp_max[i], app.btl_chr_hp_write[i], app.btl_chr_sp[i],
          app.btl_chr_sp_write[i], app.btl_chr_sp_max[i], app.btl_chr_atk_keep[i],
          app.btl_chr_def_keep[i], app.btl_chr_mnd_keep[i], app.btl_chr_mdef_keep[i],
          app.btl_chr_agl_keep[i]);
    BtlChangeParameterClear(app, i, PersistentStates::clear);
    clear(app.btl_chr_size[i], app.btl_chr_area[i], app.btl_chr_keep_area[i], app.btl_chr_pos[i],
          app.btl_act_que_time_cnt[i], app.btl_act_que_tbl[i], app.btl_chr_turn[i],
          app.btl_chr_act_cnt[i], app.btl_chr_vector[i], app.over_kill_num[i],
          app.renkei_atk_chr_idx[i], app.btl_chr_lv[i], app.skl_count[i], app.active_taiki[i],
          app.btl_chr_rerays_value[i], app.btl_chr_charge_add[i], app.dam_draw_position[i],
          app.btl_skill_use_powup[i], app.btl_skill_hit_powup[i], app.btl_chr_kisuu_turn_cnt[i],
          app.BtlWaitDownSkillUseCount[i]);
    clear(app.nor_atk_hit_flg[i], app.nor_atk_cri_flg[i], app.renkei_atk_clr_flg[i],
          app.action_two_flg[i], app.chr_act_two_chk_flg[i], app.dam_bar_write_flg[i],
          app.hajaUseFlg[i], app.btl_skill_use_cnt_tbl[i], app.btl_ply_enazi[i],
          app.turn_critical_up_flg[i], app.NextStatDeleteFlg[i], app.OtherDeathFlg[i],
          app.BtlNextDamUpFlg[i], app.btl_turn_dam_up[i], app.BtlDamDownValue[i],
          app.BtlNextDamUpValue[i], app.BtlOverHealDamUpValue[i],
          app.BtlSoubiOverHealDamUpValue[i]);
    app.btl_chr_col[i] = {1, 1, 1};
    // Zero is the index of the first member, so "nobody" has to be -1.
    app.BtlHpLinkIdx[i] = app.btl_poison_set_chr[i] = -1;
}

// Stores the order that put_party_in_order() writes back after the battle. Because BtlInit() skips
// this within a chain, the stored order is the one from before the chain's first battle.
void reset_members(GameLib& app) {
    app.BtlNotDeathFlg.fill(true);
    for (int i = 0; i < kPartyBattlers; ++i) {
        app.keep_chr_narabi[i] = static_cast<std::int16_t>(get(app, saved::line_up[i]));
        app.keep_chr_tairetu[i] = static_cast<std::int8_t>(GetCharaID(app, i));
    }
}

/// Clears the saved contents of chests. They are kept if the battle is fought again, except for
/// star stones, which can be found only once.
void reset_chests(GameLib& app) {
    for (int enemy_index = 0; enemy_index < kEnemyBattlers; ++enemy_index) {
        auto& saved_items = app.takara_item_idx_kp[enemy_index];
        // A retry is tested first and changes only star stones, which become 0 while other entries
        // stay. The next battle of a chain changes nothing, and any other battle sets all entries
        // to -1.
        if (is_retry(app)) {
            std::ranges::replace(saved_items, std::int16_t{item_id::one_star_stone},
                                 std::int16_t{0});
        } else if (!continues_chain(app)) {
            saved_items.fill(-1);
            clear(app.takara_non_kara_flg_kp[enemy_index]);
        }
    }
}

void reset_enemies(GameLib& app) {
    for (auto& skills : app.btl_emy_skill) skills.fill(kNoEnemySkill);
    clear(app.kibako_open_chr_flg, app.btl_emy_act_keep);
    for (auto& items : app.takara_item_idx) items.fill(-1);
    reset_chests(app);
    // Otherwise initial_enemy_target() would start on the enemy that was remembered in the last
    // battle.
    forget_target(app);
    BtlEmyAreaDataDeleteAll(app);
}

/// Clears everything that is still pending: damage, messages, effects and model changes.
void reset_requests(GameLib& app) {
    using namespace request_column;
    // A row without a request has -1 as its target and in both frame counts, since 0 would mean
    // the first member.
    for (auto& row : app.req_dam_tbl) {
        row[target] = row[remaining_frames] = row[total_frames] = -1;
        row[kind] = row[wait] = row[position] = row[elapsed_frames] = 0;
    }
    for (auto& digits : app.btl_dam_moji) {
        for (auto& digit : digits) digit = {-1, -1, 0};
    }
    app.sys->stage.cancel_animations(app);
    BtlMessageClear(app);
    efe_all_reset(app);
}

/// Resets the reward multipliers. This is skipped within a chain, because the rewards of its
/// battles add up.
void reset_rewards(GameLib& app) {
    // The neutral value of a multiplier is 1, so these can't simply be cleared to 0.
    app.get_exp_late = app.get_gold_late = app.get_exp_late2 = app.get_gold_late2 = 1;
    // Stored once, so the later battles of a chain keep the answer that the first one got.
    app.btl_drop_kakutei_flg = drop_item_use_time_chk(app);
}

void set_rules(GameLib& app) {
    // The opening of a chain's first battle (first strike or surprise) is kept for retries of the
    // chain, so only a new battle clears it.
    if (!app.btl_retry_flg && !continues_chain(app)) clear(app.sensei_flg, app.fuiuchi_flg);
    // Has to be set before is_story below reads it.
    app.normalBtlMode = IsNormalBtl(app);
    app.btl_auto_flg = false;
    // Story battles start by asking the player for commands, even if the party fought automatically
    // before.
    const bool is_story = !app.normalBtlMode && !app.mayose_btl_num && !app.btl_retry_flg;
    // A retry is excluded above, so a story battle that is fought again keeps the player's choice
    // of automatic fighting.
    if (is_story) app.btl_auto_flg_keep = false;
    JinkeiSet(app);
}

/// Moves members back onto the battle grid if a corrupted save has placed them outside of it.
void narabiErrChk(GameLib& app) {
    for (int i = 0; i < kPartyBattlers; ++i) {
        const int character = get(app, saved::line_up[i]);
        // Members fill the line-up from the front, so the first empty entry ends the check.
        if (character < 0) return;
        const SavedValue row = saved::battle_row[character],
                         column = saved::battle_column[character];
        const auto is_outside = [&](SavedValue value, int end) {
            return get(app, value) < 0 || get(app, value) >= end;
        };
        if (is_outside(row, kAreaRows)) set(app, row, kAreaRows - 1);
        // The slot number serves as the column, so two members who both lack a valid column don't
        // get the same one.
        if (is_outside(column, kPartyColumns)) set(app, column, i);
    }
}

/// Ends a battler's consecutive actions together with the battle, even if some are left. Otherwise,
/// the battler would lose two turns in the next battle, which is the price for these actions.
void end_consecutive_actions(GameLib& app, int idx) {
    clear(app.action_two_flg[idx], app.chr_act_two_chk_flg[idx]);
    int& flags = app.btl_chr_flg2[idx];
    // Without action_series, two_actions stays set, so two actions that have another cause are not
    // lost.
    if (flags & battler_flag2::action_series)
        flags &= ~(battler_flag2::action_series | battler_flag2::two_actions);
}

/// Prepares the members for the next battle of a chain, which they enter in their current state.
void carry_over_members(GameLib& app) {
    for (int idx = 0; idx < app.btl_ply_max; ++idx) end_consecutive_actions(app, idx);
    const auto hp = app.btl_chr_hp.begin();
    // Counts only the entries behind the first BtlPlayerMaxGet() ones. Fallen members among those
    // first ones get their BtlDeathSet() later, in PhaBtlInitData2(). create_members() likewise
    // starts its count with nothing but the empty slots.
    const auto defeated = std::count(hp + BtlPlayerMaxGet(app), hp + app.btl_ply_max, 0);
    app.btl_ply_death = app.btl_chr_death = static_cast<std::int16_t>(defeated);
    // Drops the enemies of the last battle, so that the list of battlers ends with the party
    // again.
    app.btl_chr_max = app.btl_ply_max;
}

void create_member(GameLib& app, int slot, CharacterId character) {
    const ChrParamData values = GetBtlChrParamData(app, slot, 0);
    app.btl_chr_tairetu[slot] = app.btl_chr_init_tairetu[slot] =
        static_cast<std::int16_t>(character);
    BtlChrMake(app, {.max_hp = values.hp_max,
                     .hp = values.hp,
                     .max_ep = values.ep_max,
                     .ep = values.ep,
                     .atk = values.atk,
                     .def = values.def,
                     .mnd = values.mnd,
                     .mdef = values.mvit,
                     .agl = values.spd,
                     .area = grid_cell(app, character),
                     .level = get(app, saved::level_index[character])});
    const Point2 scale = GDAT::btl_chr_scale_data[character];
    app.btl_chr_scale[slot] = app.btl_chr_scale_kp[slot] = {scale.x, scale.y, 1};
    app.btl_ply_zoku[slot] = static_cast<std::int8_t>(BtlChrInitZokuGet(app, slot));
}

// Creates members up to the first empty slot, so they always occupy the first indices without a
// gap.
void create_members(GameLib& app) {
    int member_count = 0;
    for (int slot = 0; slot < kPartyBattlers; ++slot) {
        const int character = GetCharaID(app, slot);
        if (character < 0) break;
        create_member(app, slot, character);
        ++member_count;
    }
    // btl_ply_max covers empty slots as well, so they start as defeated: with two of them, all
    // three counters below begin at 2.
    const auto empty_slots = static_cast<std::int16_t>(kPartyBattlers - member_count);
    app.btl_ply_max = app.btl_chr_max = kPartyBattlers;
    app.btl_ply_kara_num = app.btl_ply_death = app.btl_chr_death = empty_slots;
    // Only a party without an empty slot can use formations.
    app.IsBtlUseJinkei = member_count == kPartyBattlers;
    for (int slot = member_count; slot < kPartyBattlers; ++slot) {
        // reset_battler() has left 0 here, which is the first area of the grid. With -1 an empty
        // slot stands nowhere.
        app.btl_chr_area[slot] = -1;
    }
}

}  // namespace

// Builds a member's battle stats from the character's own values and the equipment of the given
// style. The cap applies to the character's own values alone, so equipment can lift a result above
// 9999, and HP and EP aren't capped here.
ChrParamData GetBtlChrParamData(GameLib& app, int slot, int style) {
    constexpr int kMaxStat = 9999;
    const int character = GetCharaID(app, slot);
    const auto value = [&](StatValue stat) { return chr_para_get(app, character, stat); };
    // The percentage is rounded down: a base of 55 with 10 percent gains 5 and becomes 60.
    const auto with_gear_bonus = [&](int base, GearEffect effect) {
        return base + base * soubi_kouka_chk(app, slot, effect, gear_sum::include_absent) / 100;
    };
    const auto capped = [&](StatValue stat) { return std::min(value(stat), kMaxStat); };
    int atk = capped(StatValue::strength), def = capped(StatValue::vitality);
    // The bonus raises the weapon's own attack and not the strength: strength 100, a weapon of 250
    // and 10 percent give 100 + 275 = 375. Without a weapon in this place, strength is all that
    // counts.
    if (IsWeapon(GetNowUseSoubiID(app, character, 0, style))) {
        atk += with_gear_bonus(get_equ_wep_atk(app, character, GearValue::piece, style),
                               GearEffect::weapon_attack_bonus);
    }
    if (IsArmor(GetNowUseSoubiID(app, character, 1, style))) {
        def += with_gear_bonus(get_equ_amr_def(app, character, GearValue::piece, style),
                               GearEffect::armour_defence_bonus);
    }
    // The same value serves as mnd and as mvit, and equipment adds nothing to it here.
    const int mind = capped(StatValue::mind);
    // Filled by position, so the order has to match the fields of ChrParamData. All of them are
    // int, and the compiler wouldn't notice two that were swapped.
    return {atk,
            def,
            mind,
            mind,
            with_gear_bonus(capped(StatValue::agility), GearEffect::agl_bonus),
            value(StatValue::hp),
            value(StatValue::max_hp),
            get(app, saved::ep[character]),
            value(StatValue::max_ep)};
}

bool is_story_battle(const GameLib& app, int kind) {
    // The requested feature counts only while a request is active.
    return get(app, saved::feature_request_state) && get(app, saved::requested_feature) == kind;
}

bool IsNormalBtl(const GameLib& app) {
    // A request for something other than a battle leaves the battle a normal one.
    return !get(app, saved::feature_request_state) ||
           !feature::is_battle(get(app, saved::requested_feature));
}

void BtlInit(GameLib& app) {
    reset_screen(app);
    // Within a chain, clearing starts behind the party, which keeps its HP, states and counters.
    const int first = continues_chain(app) ? app.btl_ply_max : 0;
    for (int idx = first; idx < kBattlers; ++idx) reset_battler(app, idx);
    if (!continues_chain(app)) {
        reset_state<BattleChain>(app);
        reset_members(app);
        reset_rewards(app);
    }
    // State that lives no longer than one battle is reset even within a chain, unlike BattleChain
    // above.
    reset_state<OneBattle>(app);
    reset_state<OneTurn>(app);
    reset_state<OneAction>(app);
    clear(app.skl_combo_num, app.skl_combo_draw_num, app.skl_combo_draw_num_sub);
    app.speak_tbl_idx = -1;
    reset_enemies(app);
    reset_requests(app);
    set_rules(app);
}

void PhaBtlInitPlyMake(GameLib& app) {
    // Comes first, because create_member() takes the area of a battler from the saved row and
    // column.
    narabiErrChk(app);
    if (continues_chain(app)) {
        carry_over_members(app);
    } else {
        create_members(app);
    }
    set_party_level(app);
    for (int idx = 0; idx < kPartyBattlers; ++idx)
        app.btl_chr_flg[idx] &= ~battler_flag::guard_command;
}

void set_party_level(GameLib& app) {
    int sum = 0;
    for (int slot = 0; slot < kPartyBattlers; ++slot) {
        const int character = GetCharaID(app, slot);
        // Saved levels count from 0. Indices 9, 10 and 12 mean levels 10, 11 and 13, whose sum of
        // 34 gives an average of 11 for three members.
        if (character >= 0) sum += get(app, saved::level_index[character]) + 1;
    }
    const int members = player_num_get(app);
    // An empty party gets 0 instead of a division by zero.
    app.btl_chr_lv_ave = members ? sum / members : 0;
}

void BtlChrPosSet(GameLib& app) {
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        const int row = get(app, saved::battle_row[GetCharaID(app, idx)]);
        app.btl_chr_pos[idx] = static_cast<std::int16_t>(row);
    }
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        // Enemy areas are numbered row by row after kFirstEnemyArea, so the division gives the
        // row, counted from 0. An enemy that covers several areas gets the row of the one stored
        // in btl_chr_area.
        const int row = (app.btl_chr_area[idx] - kFirstEnemyArea) / kEnemyColumns;
        app.btl_chr_pos[idx] = static_cast<std::int16_t>(row);
    }
}

}  // namespace seirinki
