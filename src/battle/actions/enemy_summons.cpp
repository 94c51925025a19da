#include "battle/actions/enemy_summons.h"

#include <algorithm>
#include <string>
#include <vector>

#include "battle/actions/permanent_effects.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_targets.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "data/tables/enemies.h"
#include "data/tables/skills.h"
#include "data/texts/names.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/gold_and_statistics.h"
#include "party/names.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/message_flags.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kArrivalMessageFrames = 90;
constexpr int kNoMonster = -1, kNoArea = -1;
constexpr int kSpareRow = -1;  ///< makes `BtlEmyDataCopy` read `monster_dat_tbl_uni`
constexpr int kVariantFlags = battler_flag2::large_variant | battler_flag2::rapid_variant |
                              battler_flag2::metal_body | battler_flag2::explodes_on_death;

/// The HP, strength and other stats of an enemy in percent of their normal values. In the arena,
/// they increase with the rank.
struct StatRates {
    int hp = 100, strength = 100, other_stats = 100;
};

/// In the arena, returns 108 for the first rank and 8 more for each further rank; otherwise 100.
int arena_rate(const GameLib& app) {
    return get(app, saved::arena_battle) ? 100 + 8 * get(app, saved::arena_rank) : 100;
}

StatRates copy_rates(const GameLib& app) {
    const int rate = arena_rate(app);
    return {rate, rate, rate};
}

StatRates monster_rates(const GameLib& app) {
    const int hp_rate = get(app, saved::arena_battle) ? 150 : 100;
    return {.hp = hp_rate, .strength = arena_rate(app)};
}

/// Fills the spare row (`monster_dat_tbl_uni`) with the data of a monster that isn't part of the
/// current group.
void load_spare_row(GameLib& app, int monster) {
    const MonsterKind kind = GDAT::monster_dat_tbl2[monster];
    auto& row = app.monster_dat_tbl_uni;
    row = {kind.appearance, kind.size, kind.scale, kind.level, kind.element, kind.unused};
    if (monster >= static_cast<int>(app.monster_dat_tbl_stat.size())) return;
    const auto& values = app.monster_dat_tbl_stat[monster];
    const std::size_t count = std::min(values.size(), row.size() - enemy_row::hp);
    std::copy_n(values.begin(), count, row.begin() + enemy_row::hp);
}

/// A new enemy: its monster, name, area and stat percentages.
struct NewEnemy {
    int monster;
    std::string name;
    int area;
    StatRates rates;
};

/// Returns the stats of a new enemy, from the data that is already stored for its slot.
NewBattler scaled_stats(const GameLib& app, int enemy_index, const NewEnemy& enemy) {
    const auto& row = app.monster_dat_tbl[enemy_index];
    const auto scaled_stat = [&](int column, int percent) {
        return static_cast<int>(std::int64_t{row[column]} * percent / 100);
    };
    const int defence_percent = row[enemy_row::def] == -1 ? 100 : enemy.rates.other_stats;
    return {.is_enemy = true,
            .max_hp = scaled_stat(enemy_row::hp, enemy.rates.hp),
            .hp = scaled_stat(enemy_row::hp, enemy.rates.hp),
            .max_ep = scaled_stat(enemy_row::ep, enemy.rates.other_stats),
            .ep = scaled_stat(enemy_row::ep, enemy.rates.other_stats),
            .atk = scaled_stat(enemy_row::atk, enemy.rates.strength),
            .def = scaled_stat(enemy_row::def, defence_percent),
            .mnd = scaled_stat(enemy_row::mnd, enemy.rates.strength),
            .mdef = scaled_stat(enemy_row::mdef, defence_percent),
            .agl = scaled_stat(enemy_row::agl, enemy.rates.other_stats),
            .appearance = row[enemy_row::appearance],
            .size = row[enemy_row::size],
            .area = enemy.area,
            .level = row[enemy_row::level]};
}

/// Creates a battler in a given slot. `BtlChrMake` itself uses the slot after the last battler.
void create_battler(GameLib& app, int idx, const NewBattler& stats) {
    const int end = std::max<int>(app.btl_chr_max, idx + 1);
    app.btl_chr_max = static_cast<std::int16_t>(idx);
    BtlChrMake(app, stats);
    app.btl_chr_max = static_cast<std::int16_t>(end);
}

/// Creates an enemy from the data that is already stored for its slot, and adds it to the end of
/// the turn order.
void add_enemy(GameLib& app, int idx, const NewEnemy& enemy) {
    const int enemy_index = idx - app.btl_ply_max;
    const auto& row = app.monster_dat_tbl[enemy_index];
    const bool replaces_defeated = idx < app.btl_chr_max;
    if (replaces_defeated) {
        --app.btl_chr_death;
        --app.btl_emy_all_max;  // `create_battler` increases it again
    }
    ++app.btl_emy_max;
    create_battler(app, idx, scaled_stats(app, enemy_index, enemy));
    BtlEmyAreaDataSet(app, enemy.area, idx, row[enemy_row::size]);
    app.btl_chr_pos[idx] =
        static_cast<std::int16_t>((enemy.area - kFirstEnemyArea) / kEnemyColumns);
    app.btl_chr_vector[idx] = 0;
    app.btl_chr_turn[idx] = 0;
    add_to_queue(app, idx);

    app.btl_emy_no[enemy_index] = static_cast<std::int16_t>(enemy.monster);
    app.btl_emy_name[enemy_index] = enemy.name;
    app.btl_emy_skl_tbl_no[enemy_index] = 0;
    reset_enemy_slot(app, idx);
    app.btl_emy_thk[enemy_index] = static_cast<std::int16_t>(row[enemy_row::script]);
    app.btl_emy_zoku[enemy_index] = static_cast<std::int8_t>(row[enemy_row::element]);
    choose_targeting_mode(app, enemy_index);
    if (row[enemy_row::skill_set]) BtlEmySkillSet(app, enemy_index, row[enemy_row::skill_set] - 1);
    mon_zukan_set(app, enemy.monster);
    BtlJyouchuuKoukaChk(app, idx);
}

/// Sets a monster's normal size. Used for enemies that aren't copies of another enemy.
void set_scale(GameLib& app, int idx) {
    constexpr float kUsualSize = 4;
    const auto& row = app.monster_dat_tbl[idx - app.btl_ply_max];
    const float scale = static_cast<float>(row[enemy_row::scale]) * kUsualSize / 100;
    const int model = row[enemy_row::appearance] & 0xff;
    const bool mirrored = IsBtlDefaultHantenEmy(model);
    app.btl_chr_scale[idx] = app.btl_chr_scale_kp[idx] = {mirrored ? -scale : scale, scale, 1};
}

void announce_arrival(GameLib& app, const std::string& text) {
    BtlMessageClear(app);
    BtlMessageReq(app, text, {}, kArrivalMessageFrames);
    app.btlCountTime = app.startBtlCountTime = kArrivalMessageFrames;
    app.btl_moji_flg |= message_flag::blocks_arrivals;
    app.other_flg |= action_flag::enemies_arrived;
}

/// Ends the action because there is no room for another enemy. `splits` is whether the skill splits
/// its user, as opposed to calling an enemy.
void fail_enemy_call(GameLib& app, bool splits) {
    constexpr int kMessageFrames = 60;
    if (splits) {
        app.attack_hit_flg = false;
        app.btl_pha = battle_phase::after_effects;
        BtlMessageReq(app, message::it_did_not_work, {}, kMessageFrames);
    } else {
        app.btl_moji_flg |= message_flag::blocks_action;
        BtlMessageReq(app, message::nobody_lured, {}, kMessageFrames);
    }
}

/// Returns the monster that a table assigns to `monster`, or -1 if there is none.
int linked_monster(const List<MonsterChange>& changes, int monster) {
    const auto change = std::ranges::find(changes, monster, &MonsterChange::from);
    return change == changes.end() ? kNoMonster : change->to;
}

/// Rolls whether a called enemy becomes a stronger variant.
void roll_variant(GameLib& app, int idx) {
    constexpr int kLargeChance = 20, kRapidChance = 30;
    const int roll = srnd(app) % 100;
    if (roll < kLargeChance) {
        app.btl_chr_flg2[idx] |= battler_flag2::large_variant;
    } else if (roll < kLargeChance + kRapidChance) {
        app.btl_chr_flg2[idx] |= battler_flag2::rapid_variant;
    }
}

/// Returns the own (first) area of the enemy of this size into which two enemies merge, or -1 if
/// there is no room. The merged enemy covers the area of the actor. The areas of both partners
/// count as free.
int merged_area(const GameLib& app, int actor, int partner, int size) {
    const int actor_area = app.btl_chr_area[actor];
    for (const int offset : {0, 1, kEnemyColumns, kEnemyColumns + 1}) {
        if (has_room_at(app, actor_area - offset, size, {actor, partner}))
            return actor_area - offset;
    }
    return kNoArea;
}

/// Returns the living enemies with which an enemy can merge: those of the same kind, if there is
/// room for the merged enemy.
std::vector<int> merge_partners(const GameLib& app, int actor) {
    const int kind = enemy_kind(app, actor);
    const int merged_monster = linked_monster(GDAT::uni_mon_idx_tbl, kind);
    std::vector<int> partners;
    if (merged_monster == kNoMonster) return partners;
    const int size = GDAT::monster_dat_tbl2[merged_monster].size;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (idx != actor && enemy_kind(app, idx) == kind && app.btl_chr_hp[idx] > 0 &&
            merged_area(app, actor, idx, size) != kNoArea)
            partners.push_back(idx);
    }
    return partners;
}

/// Adds a copy of the actor to the battle.
void add_copy(GameLib& app, int idx, int actor, int area) {
    const int actor_enemy_index = actor - app.btl_ply_max;
    BtlEmyDataCopy(app, idx - app.btl_ply_max, actor_enemy_index);
    add_enemy(app, idx,
              {app.btl_emy_no[actor_enemy_index], app.btl_emy_name[actor_enemy_index], area,
               copy_rates(app)});
    app.btl_chr_flg2[idx] &= ~kVariantFlags;
    app.btl_chr_flg2[idx] |= app.btl_chr_flg2[actor] & kVariantFlags;
    app.btl_chr_scale[idx] = app.btl_chr_scale_kp[idx] = app.btl_chr_scale[actor];
}

/// Adds the monster in the spare row to the battle. Returns its name.
std::string add_spare_monster(GameLib& app, int idx, int monster, int area) {
    BtlEmyDataCopy(app, idx - app.btl_ply_max, kSpareRow);
    const std::string name = get_pname_chg(app, MSTR::monster_name_tbl[monster]);
    add_enemy(app, idx, {monster, name, area, monster_rates(app)});
    app.btl_chr_flg2[idx] &= ~kVariantFlags;
    return name;
}

void add_called_monster(GameLib& app, int idx, int monster, int area) {
    add_spare_monster(app, idx, monster, area);
    set_scale(app, idx);
    roll_variant(app, idx);
}

/// Moves the partner of a merge into the area of the new enemy and fades it out, while the new
/// enemy appears in the actor's slot.
void animate_merge(GameLib& app, int actor, int partner, int area) {
    constexpr int kMergeFrames = 24;  // long enough to see the two enemies meet
    const auto& stage = app.sys->stage;
    stage.move_battler(app, partner, BtlEmyPositionDataGet(app, actor, area), kMergeFrames);
    stage.fade_opacity(app, partner, 0, kMergeFrames);
    app.btldeathTime = kMergeFrames;
    set_scale(app, actor);
    stage.raise_from_ground(app, actor, kMergeFrames);
    show_battler_effect(app, kEffectSummoned, actor);
}

/// Moves the enemy that was added last from the end of the turn order to its start, so that it
/// continues the current action.
void continue_action_with_new_enemy(GameLib& app) {
    const auto queue = app.btl_act_que_tbl.begin(), end = queue + queue_length(app);
    std::rotate(queue, end - 1, end);
}

}  // namespace

int free_enemy_slot(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < std::min(app.btl_ply_max + kEnemyBattlers, kBattlers);
         ++idx) {
        const bool used = idx < app.btl_chr_max;
        const bool will_revive =
            (app.btl_chr_flg[idx] & battler_flag::will_revive_partly) ||
            (app.btl_chr_flg3[idx] &
             (battler_flag3::isolated | battler_flag3::will_revive_with_full_hp_and_ep));
        if (!used || (app.btl_chr_hp[idx] < 1 && !will_revive)) return idx;
    }
    return kNoBattler;
}

BattleArea area_for_new_enemy(GameLib& app, int size) {
    // Not the first of all enemies, because a single enemy would be placed in the middle.
    constexpr int kEnemyIndex = 1, kEnemyCount = 2;
    return BtlEmySetAreaGet(app, size, kEnemyIndex, kEnemyCount);
}

void reset_enemy_slot(GameLib& app, int idx) {
    const int enemy_index = idx - app.btl_ply_max;
    app.steal_end_chk[enemy_index] = {};
    app.btl_emy_ev_cnt[enemy_index] = {};
    app.btl_emy_ev_chk[enemy_index] = {};
    app.btl_emy_act_keep[enemy_index] = {};
}

void BtlNakamaYobuCtrl(GameLib& app) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const int actor = acting_battler(app);
    const bool splits = skill.effect1 == SkillCode::split;
    if ((!splits && skill.effect1 != SkillCode::reinforcements) || !IsBtlEnemy(app, actor)) return;

    // Copy the actor if the skill has power 0, or if no other monster is defined for it to call.
    const int other_monster = linked_monster(GDAT::y_mon_idx_tbl, enemy_kind(app, actor));
    const bool copies_actor = skill.power == 0 || other_monster == kNoMonster;
    if (!copies_actor) load_spare_row(app, other_monster);
    const int size =
        copies_actor ? app.btl_chr_size[actor] : app.monster_dat_tbl_uni[enemy_row::size];
    const int idx = free_enemy_slot(app);
    if (idx == kNoBattler) return fail_enemy_call(app, splits);
    const int area = area_for_new_enemy(app, size);
    if (area == kNoArea) return fail_enemy_call(app, splits);
    if (copies_actor) {
        add_copy(app, idx, actor, area);
    } else {
        add_called_monster(app, idx, other_monster, area);
    }
    constexpr int kArrivalDelayFrames = 16;
    app.sys->stage.bring_in_enemy(app, idx, splits ? actor : kNoBattler, kArrivalDelayFrames);
    show_battler_effect(app, kEffectSummoned, idx, {.wait = kArrivalDelayFrames});
    const auto& sentence = splits ? message::enemy_split : message::enemy_lured;
    announce_arrival(app, sentence(BtlEmyNameGet(app, idx)));
}

bool can_merge(const GameLib& app, int idx) { return !merge_partners(app, idx).empty(); }

void BtlUnionSklCtrl(GameLib& app) {
    const int actor = acting_battler(app);
    if (skill_row(app.selectSkillIdx).effect1 != SkillCode::merge || !IsBtlEnemy(app, actor))
        return;
    const std::vector<int> partners = merge_partners(app, actor);
    if (partners.empty()) {
        app.btl_moji_flg |= message_flag::blocks_action;
        return BtlMessageReq(app, message::union_failed, {}, 60);
    }
    const int monster = linked_monster(GDAT::uni_mon_idx_tbl, enemy_kind(app, actor));
    const int partner = partners[srnd(app) % partners.size()];
    const int area = merged_area(app, actor, partner, GDAT::monster_dat_tbl2[monster].size);
    BtlDeathSet(app, actor, DefeatReason::merged);
    BtlDeathSet(app, partner, DefeatReason::merged);
    app.btl_union_target = {actor, partner};
    // The new enemy takes the actor's slot.
    load_spare_row(app, monster);
    const std::string name = add_spare_monster(app, actor, monster, area);
    app.btl_chr_flg[actor] &= ~battler_flag::fading_out;
    app.btl_chr_flg[partner] |= battler_flag::merged;
    animate_merge(app, actor, partner, area);
    continue_action_with_new_enemy(app);
    BtlTargetReset(app);
    BtlTargetSet(app, actor);
    announce_arrival(app, message::united_into(name));
}

}  // namespace seirinki
