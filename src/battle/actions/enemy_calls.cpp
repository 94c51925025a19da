/*
 * Brings new enemies into a running battle, either by calling or splitting (`BtlNakamaYobuCtrl`)
 * or by merging two enemies into one (`BtlUnionSklCtrl`). Both first look for a monster and a free
 * area, and give up with a message if there is none. Then they fill the data row of the slot with
 * `BtlEmyDataCopy`, and `add_enemy` builds the battler from that row, so this order matters.
 * Monsters from outside the current group pass through the spare row that `prepare_row` fills.
 * Size, variants and animations are set last, on top of the finished battler.
 */
#include "battle/actions/enemy_calls.h"

#include <algorithm>
#include <string>

#include "battle/actions/standing_effects.h"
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
#include "party/counters.h"
#include "party/names.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/message_marks.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kArrivalTold = 90;
// The variants that a new enemy either inherits from the enemy it copies or loses. `draw_variant`
// may then give it one of the first two.
constexpr int kVariants = mark2::large | mark2::rapid | mark2::metal_like | mark2::blast_on_death;

/// The HP, strength and other stats of enemies in the arena, in percent of their normal values.
struct Rates {
    int hp = 100, strength = 100, rest = 100;
};

Rates arena_rates(const GameLib& app, bool own_kind) {
    if (!get(app, place::arena_battle)) return {};
    // At rank 5 the rate is 140. A copy then gets 140 percent of everything, while any other
    // newcomer gets 150 percent HP, 140 percent strength and its normal remaining stats.
    const int rate = 100 + 8 * get(app, place::arena_rank);
    return own_kind ? Rates{rate, rate, rate} : Rates{150, rate, 100};
}

/// Fills the spare row (`monster_dat_tbl_uni`) with the data of a monster that isn't part of the
/// current group.
void prepare_row(GameLib& app, int monster) {
    const MonsterKind kind = GDAT::monster_dat_tbl2[monster];
    auto& row = app.monster_dat_tbl_uni;
    row = {kind.look, kind.size, kind.scale, kind.level, kind.element, kind.spare};
    // A monster without an entry in the stat table gets only the basic columns above. `monster`
    // must still be a valid index of `monster_dat_tbl2`, which isn't checked.
    if (monster >= static_cast<int>(app.monster_dat_tbl_stat.size())) return;
    const auto& values = app.monster_dat_tbl_stat[monster];
    // The stat columns start at `enemy_row::hp`. The smaller of the two sizes prevents copying
    // past the end of either list.
    const std::size_t count = std::min(values.size(), row.size() - enemy_row::hp);
    std::copy_n(values.begin(), count, row.begin() + enemy_row::hp);
}

/// A new enemy: its monster, name, area and stat percentages.
struct Newcomer {
    int monster;
    std::string name;
    int area;
    Rates rates;
};

/// Creates an enemy from the data that is already stored for its slot, and adds it to the end of
/// the turn order.
void add_enemy(GameLib& app, int idx, const Newcomer& who) {
    const int number = idx - app.btl_ply_max, end = std::max<int>(app.btl_chr_max, idx + 1);
    const auto& row = app.monster_dat_tbl[number];
    const auto value = [&](int column, int percent) {
        // Multiplies in 64 bits: 40,000,000 HP at 140 percent pass through 5,600,000,000, which
        // doesn't fit into an int.
        return static_cast<int>(std::int64_t{row[column]} * percent / 100);
    };
    // A defense of -1 is a special value that must not be scaled. At arena rank 13, the rate of
    // 204 would turn it into -2. This also leaves the magic defense of such an enemy at its normal
    // value.
    const int guard = row[enemy_row::def] == -1 ? 100 : who.rates.rest;
    // A slot below `btl_chr_max` belonged to a defeated enemy that was already counted, so it is
    // taken out of both counts before its successor is created.
    if (idx < app.btl_chr_max) {
        --app.btl_chr_death;
        --app.btl_emy_all_max;
    }
    ++app.btl_emy_max;
    // `BtlChrMake` isn't given a slot. `btl_chr_max` is therefore set to the slot for the call and
    // to `end` afterwards. When slot 5 of 8 is reused, it is 5 during the call and then 8 again;
    // for a new slot 8, it ends at 9.
    app.btl_chr_max = static_cast<std::int16_t>(idx);
    BtlChrMake(app, {.enemy = true,
                     .max_hp = value(enemy_row::hp, who.rates.hp),
                     .hp = value(enemy_row::hp, who.rates.hp),
                     .max_ep = value(enemy_row::ep, who.rates.rest),
                     .ep = value(enemy_row::ep, who.rates.rest),
                     .atk = value(enemy_row::atk, who.rates.strength),
                     .def = value(enemy_row::def, guard),
                     .mnd = value(enemy_row::mnd, who.rates.strength),
                     .mdef = value(enemy_row::mdef, guard),
                     .agl = value(enemy_row::agl, who.rates.rest),
                     .look = row[enemy_row::look],
                     .size = row[enemy_row::size],
                     .area = who.area,
                     .level = row[enemy_row::level]});
    app.btl_chr_max = static_cast<std::int16_t>(end);
    BtlEmyAreaDataSet(app, who.area, idx, row[enemy_row::size]);
    app.btl_chr_pos[idx] = static_cast<std::int16_t>((who.area - kPartyAreas) / kEnemyColumns);
    app.btl_chr_vector[idx] = 0;
    app.btl_chr_turn[idx] = 0;
    app.btl_act_que_time_cnt[idx] = turn_length(app);
    // `BtlUnionSklCtrl` relies on the newcomer being the last entry of the queue.
    app.btl_act_que_tbl[queue_length(app) - 1] = static_cast<std::int16_t>(idx);

    app.btl_emy_no[number] = static_cast<std::int16_t>(who.monster);
    app.btl_emy_name[number] = who.name;
    app.btl_emy_skl_tbl_no[number] = 0;
    forget_predecessor(app, idx);
    app.btl_emy_thk[number] = static_cast<std::int16_t>(row[enemy_row::script]);
    app.btl_emy_zoku[number] = static_cast<std::int8_t>(row[enemy_row::element]);
    choose_targeting(app, number);
    // The column counts skill sets from 1, and 0 means none: a value of 3 selects set 2.
    if (row[enemy_row::skills]) BtlEmySkillSet(app, number, row[enemy_row::skills] - 1);
    mon_zukan_set(app, who.monster);
    BtlJyouchuuKoukaChk(app, idx, false);
}

/// Sets a monster's normal size. Used for enemies that aren't copies of another enemy.
void set_scale(GameLib& app, int idx) {
    constexpr float kUsualSize = 4;
    const auto& row = app.monster_dat_tbl[idx - app.btl_ply_max];
    // A scale of 100 in the data gives 4, and 50 gives 2. Mirrored monsters get a negative width,
    // which flips the picture. The row must already hold the new monster's data.
    const float scale = static_cast<float>(row[enemy_row::scale]) * kUsualSize / 100;
    const bool mirrored = IsBtlDefaultHantenEmy(row[enemy_row::look] & 0xff);
    app.btl_chr_scale[idx] = app.btl_chr_scale_kp[idx] = {mirrored ? -scale : scale, scale, 1};
}

void tell_arrival(GameLib& app, const std::string& text) {
    BtlMessageClear(app);
    BtlMessageReq(app, text, {}, kArrivalTold);
    // The countdown is as long as the message is shown.
    app.btlCountTime = app.startBtlCountTime = kArrivalTold;
    app.btl_moji_flg |= message_mark::holds;
    app.other_flg |= action_mark::enemies_came;
}

void fail_call(GameLib& app, bool splits) {
    // A failed call only shows its message, while a failed split also counts as a miss and ends
    // the action.
    if (!splits) {
        app.btl_moji_flg |= message_mark::runs;
        return BtlMessageReq(app, say::nobody_lured, {}, 60);
    }
    app.attack_hit_flg = false;
    app.btl_pha = battle_phase::action_over;
    BtlMessageReq(app, say::it_did_not_work, {}, 60);
}

int changed_into(const List<MonsterChange>& changes, int monster) {
    // The first matching entry counts. `kNoBattler` also serves as the answer that no monster is
    // defined.
    const auto change = std::ranges::find(changes, monster, &MonsterChange::from);
    return change == changes.end() ? kNoBattler : change->to;
}

/// Rolls whether a called enemy becomes a stronger variant.
void draw_variant(GameLib& app, int idx) {
    const int luck = srnd(app) % 100;
    // A roll of 12 makes the enemy large, 37 makes it rapid, and 80 leaves it normal.
    if (luck < 20) app.btl_chr_flg2[idx] |= mark2::large;
    if (luck >= 20 && luck < 50) app.btl_chr_flg2[idx] |= mark2::rapid;
}

/// Returns a random living enemy of the actor's kind, or -1 if there is none.
int draw_partner(GameLib& app, int actor) {
    int found[kEnemyBattlers], count = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const bool same =
            app.btl_emy_no[idx - app.btl_ply_max] == app.btl_emy_no[actor - app.btl_ply_max];
        if (idx != actor && same && app.btl_chr_hp[idx] > 0) found[count++] = idx;
    }
    // Without a candidate, no random number is drawn, which also avoids a division by zero.
    return count ? found[srnd(app) % count] : kNoBattler;
}

/// Returns the own (first) area of the enemy of this size into which two enemies merge, or -1 if
/// there is no room. The merged enemy covers the area of the actor. The areas of both partners
/// count as free.
int union_area(const GameLib& app, int actor, int partner, int size) {
    const int own = app.btl_chr_area[actor];
    // Tries the actor's own area first, then one column back, one row back, and both. Starting
    // further back lets a larger enemy still cover the actor's area. The first position with
    // enough room is used.
    for (const int back : {0, 1, kEnemyColumns, kEnemyColumns + 1}) {
        if (has_room_at(app, own - back, size, {actor, partner})) return own - back;
    }
    return kNoBattler;
}

}  // namespace

// Returns the lowest free slot, so a new one is at most `btl_chr_max` itself and leaves no gap.
// Defeated enemies that can still come back keep their slots.
int free_enemy_slot(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < std::min(app.btl_ply_max + kEnemyBattlers, kBattlers);
         ++idx) {
        const bool used = idx < app.btl_chr_max;
        const bool returns = (app.btl_chr_flg[idx] & mark::revival_ready) ||
                             (app.btl_chr_flg3[idx] & (mark3::isolated | mark3::reraise));
        if (!used || (app.btl_chr_hp[idx] < 1 && !returns)) return idx;
    }
    return kNoBattler;
}

// A reused slot still holds what was stolen from the earlier enemy, and its event and action
// records. Without this, the newcomer would inherit them.
void forget_predecessor(GameLib& app, int idx) {
    const int number = idx - app.btl_ply_max;
    app.steal_end_chk[number] = {};
    app.btl_emy_ev_cnt[number] = {};
    app.btl_emy_ev_chk[number] = {};
    app.btl_emy_act_keep[number] = {};
}

void BtlNakamaYobuCtrl(GameLib& app) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const int actor = acting_battler(app), own = actor - app.btl_ply_max;
    const bool splits = skill.effect1 == SkillCode::splits;
    if ((!splits && skill.effect1 != SkillCode::calls_friends) || !IsBtlEnemy(app, actor)) return;

    // Copy the actor if the skill has power 0, or if no other monster is defined for it to call.
    const int friends = changed_into(GDAT::y_mon_idx_tbl, app.btl_emy_no[own]);
    const bool copies = skill.power == 0 || friends == kNoBattler;
    const int called = copies ? int{app.btl_emy_no[own]} : friends;
    // Has to run before the size is read from the spare row in the next line.
    if (!copies) prepare_row(app, called);
    const int size = copies ? app.btl_chr_size[actor] : app.monster_dat_tbl_uni[enemy_row::size];
    const int idx = free_enemy_slot(app);
    // The area is only searched for if a slot is free, so `kNoBattler` stands for either kind of
    // failure. Nothing has been added to the battle up to this point.
    const int area = idx != kNoBattler && IsBtlEmyCanPlaced(app, size, 1, false)
                         ? int{BtlEmySetAreaGet(app, size, 1, std::max<int>(2, app.btl_emy_max))}
                         : kNoBattler;
    if (area == kNoBattler) return fail_call(app, splits);

    const int number = idx - app.btl_ply_max;
    // A copy takes the actor's row. Otherwise, -1 is passed, and the data was prepared in the
    // spare row above.
    BtlEmyDataCopy(app, number, copies ? own : -1);
    add_enemy(app, idx,
              {called,
               copies ? app.btl_emy_name[own] : get_pname_chg(app, MSTR::monster_name_tbl[called]),
               area, arena_rates(app, copies)});
    // Starts without variants, so that a copy has exactly those of the actor and any other enemy
    // has just what its roll gives.
    app.btl_chr_flg2[idx] &= ~kVariants;
    if (copies) {
        app.btl_chr_flg2[idx] |= app.btl_chr_flg2[actor] & kVariants;
        // Copies the actor's current scale rather than the normal one from the data, so both
        // halves of a split look equally large.
        app.btl_chr_scale[idx] = app.btl_chr_scale_kp[idx] = app.btl_chr_scale[actor];
    } else {
        set_scale(app, idx);
        draw_variant(app, idx);
    }
    constexpr int kArrives = 16;
    app.sys->stage.arrive(app, idx, splits ? actor : kNoBattler, kArrives);
    show_on_battler(app, kEffectCalled, idx, {.wait = kArrives});
    tell_arrival(app, (splits ? say::enemy_split : say::enemy_lured)(app.btl_emy_name[number]));
}

void BtlUnionSklCtrl(GameLib& app) {
    constexpr int kShown = 24;  // long enough to see the two enemies meet
    const int actor = acting_battler(app), number = actor - app.btl_ply_max;
    if (skill_row(app.selectSkillIdx).effect1 != SkillCode::unites || !IsBtlEnemy(app, actor))
        return;
    const int monster = changed_into(GDAT::uni_mon_idx_tbl, app.btl_emy_no[number]);
    const int partner = draw_partner(app, actor);
    // Without a monster or a partner, this skips the table access, as -1 isn't a valid index. All
    // conditions are checked before the first enemy is removed, so a failed union leaves both in
    // the battle.
    const int area = monster == kNoBattler || partner == kNoBattler
                         ? kNoBattler
                         : union_area(app, actor, partner, GDAT::monster_dat_tbl2[monster].size);
    if (area == kNoBattler) {
        app.btl_moji_flg |= message_mark::runs;
        return BtlMessageReq(app, say::union_failed, {}, 60);
    }
    // Both have to be defeated before `add_enemy` runs. It reuses the actor's slot and takes one
    // defeat back out of the count, so only the partner stays counted as defeated.
    BtlDeathSet(app, actor, Defeat::in_union);
    BtlDeathSet(app, partner, Defeat::in_union);
    app.btl_union_target = {actor, partner};
    prepare_row(app, monster);
    BtlEmyDataCopy(app, number, -1);
    const std::string name = get_pname_chg(app, MSTR::monster_name_tbl[monster]);
    add_enemy(app, actor, {monster, name, area, arena_rates(app, false)});
    // The actor's slot now holds a living enemy, so the marks of its defeat and its old variants
    // have to go. The partner remains defeated and is marked as merged.
    app.btl_chr_flg[actor] &= ~mark::falls;
    app.btl_chr_flg2[actor] &= ~kVariants;
    app.btl_chr_flg[partner] |= mark::merged;
    const auto& stage = app.sys->stage;
    // The partner moves to the merged enemy's place and fades out while the new enemy rises, all
    // within the same 24 frames.
    stage.move(app, partner, BtlEmyPositionDataGet(app, actor, area), kShown);
    stage.fade(app, partner, 0, kShown);
    app.btldeathTime = kShown;
    set_scale(app, actor);
    app.sys->stage.rise(app, actor, kShown);
    show_on_battler(app, kEffectCalled, actor);
    // Move the new enemy from the end of the turn order to its start, so that it continues the
    // action.
    const auto queue = app.btl_act_que_tbl.begin(), end = queue + queue_length(app);
    // For example, the order 3, 1, 4, 2 with the new enemy 2 at its end becomes 2, 3, 1, 4. The
    // others keep their order.
    std::rotate(queue, end - 1, end);
    // The earlier targets may include an enemy that has just merged, so the new enemy becomes the
    // only target.
    BtlTargetReset(app);
    BtlTargetSet(app, actor);
    tell_arrival(app, say::united_into(name));
}

}  // namespace seirinki
