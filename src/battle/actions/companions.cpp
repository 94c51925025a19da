#include "battle/actions/companions.h"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <vector>

#include "battle/actions/enemy_summons.h"
#include "battle/actions/permanent_effects.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "battle/flow/timeline.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_cast.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"
#include "data/texts/names.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using namespace companion_column;

constexpr int kMaxStat = 32'000;

/// A free slot and area for a new companion.
struct Placement {
    int slot = kNoBattler, area = kNoBattler;
};

/// Whether the summoned companion joins the party's side. For skills 360 and 367 it always does,
/// even if an enemy uses them.
bool joins_party(const GameLib& app, int master) {
    constexpr int kPartySideSkills[] = {360, 367};
    return IsBtlChr(app, master) || std::ranges::count(kPartySideSkills, app.selectSkillIdx) > 0;
}

/// Whether a skill chooses an area for its companion automatically, instead of using the area at
/// which it is aimed.
bool IsBtlRandomHaichiSkill(const GameLib& app) {
    if (app.btl_com_dat == command::item) return false;
    constexpr int kFirstAutomaticVariant = 98;
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const bool is_aimed_at_enemies = !IsSupportTypeSkill(app.selectSkillIdx);
    const bool is_automatic_variant = skill.param3 >= kFirstAutomaticVariant;
    return is_aimed_at_enemies || is_automatic_variant ||
           skill.effect1 == SkillCode::companion_copy;
}

/// Returns a random free area on the party's side, at most one column beyond the last party member.
/// Prefers columns without other battlers, so that the companion isn't hidden behind one.
int random_party_area(GameLib& app) {
    const int last_column = app.player_max;
    const auto is_occupied = [&](int area) {  // party members keep their areas when they fall
        const int occupant = BtlAreaChrGet(app, area);
        return occupant >= 0 && (IsBtlPlayer(app, occupant) || app.btl_chr_hp[occupant] > 0);
    };
    const auto is_column_free = [&](int column) {
        for (int area = column; area < kPartyAreas; area += kPartyColumns) {
            if (is_occupied(area)) return false;
        }
        return true;
    };
    std::vector<int> free_areas, areas_in_free_columns;
    for (int area = 0; area < kPartyAreas; ++area) {
        const int column = area % kPartyColumns;
        if (column > last_column || is_occupied(area)) continue;
        free_areas.push_back(area);
        if (is_column_free(column)) areas_in_free_columns.push_back(area);
    }
    if (free_areas.empty()) return kNoBattler;
    const std::vector<int>& preferred_areas =
        areas_in_free_columns.empty() ? free_areas : areas_in_free_columns;
    return preferred_areas[static_cast<std::size_t>(srnd(app)) % preferred_areas.size()];
}

Placement make_room_in_party(GameLib& app, int master) {
    const bool picks_random_area = !IsBtlChr(app, master) || IsBtlRandomHaichiSkill(app);
    if (!picks_random_area) {
        const int occupant = BtlAreaChrGet(app, app.area_check);
        const bool is_living_companion = is_summoned(app, occupant) && app.btl_chr_hp[occupant] > 0;
        if (is_living_companion) {  // replace it
            BtlDeathSet(app, occupant, DefeatReason::defeated);
            return {occupant, app.area_check};
        }
    }
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0) continue;
        return {idx, picks_random_area ? random_party_area(app) : int{app.area_check}};
    }
    return {};
}

Placement find_room_among_enemies(GameLib& app) {
    const int idx = free_enemy_slot(app);
    if (idx == kNoBattler) return {};
    return {idx, area_for_new_enemy(app, enemy_size::single)};
}

/// Returns the strength of an effect of フォルク's equipment, which makes companions stronger.
int companion_gear_bonus(const GameLib& app, GearEffect effect) {
    constexpr CharacterId kFolk = 2;
    const int slot = hen_tairetu_idx_get(app, kFolk);
    return slot < 0 ? 0 : soubi_kouka_chk(app, slot, effect);
}

/// The table contains the HP of a companion in percent of its master's HP. 1 and numbers from 1000
/// are the HP themselves.
int companion_max_hp(GameLib& app, int master, int kind) {
    constexpr int kOneHp = 1, kMinFixedHp = 1000;
    const int table_hp = GDAT::hitogataStatusTbl[kind][hp_percent];
    if (table_hp == kOneHp) return 1;
    if (table_hp >= kMinFixedHp)
        return BtlHpCalc(table_hp, GDAT::game_lv_late[get(app, saved::difficulty)]);
    const int max_hp = std::max(1, BtlHpCalc(app.btl_chr_hp_max[master], table_hp));
    return max_hp + BtlHpCalc(max_hp, companion_gear_bonus(app, GearEffect::companion_stats) +
                                          companion_gear_bonus(app, GearEffect::companion_hp));
}

void set_companion_stats(GameLib& app, int idx, int master, int kind) {
    const int bonus =
        IsBtlChr(app, master) ? companion_gear_bonus(app, GearEffect::companion_stats) : 0;
    const auto scaled_stat = [&](int base, int column) {
        const int scaled_value = base * GDAT::hitogataStatusTbl[kind][column] / 100;
        const bool is_immobile = column == agl && scaled_value == 0;
        const int gear_bonus = is_immobile ? 0 : base * bonus / 100;
        return static_cast<std::int16_t>(std::clamp(scaled_value + gear_bonus, 0, kMaxStat));
    };
    app.btl_chr_atk_keep[idx] = scaled_stat(app.btl_chr_atk[master], atk);
    app.btl_chr_def_keep[idx] =
        std::max<std::int16_t>(1, scaled_stat(app.btl_chr_def[master], def));
    app.btl_chr_mnd_keep[idx] = scaled_stat(app.btl_chr_mnd[master], mnd);
    app.btl_chr_mdef_keep[idx] = scaled_stat(app.btl_chr_mdef[master], mdef);
    app.btl_chr_agl_keep[idx] = scaled_stat(app.btl_chr_agl[master], agl);
    BtlChangeParameterClear(app, idx, PersistentStates::clear);
    const int max_hp = companion_max_hp(app, master, kind), max_ep = app.btl_chr_sp_write[master];
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx] = max_hp;
    app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = app.btl_chr_sp_max[idx] = max_ep;
}

/// Empty slots count as fallen battlers, so a new companion reduces these counts.
void count_as_party_member(GameLib& app) {
    --app.btl_chr_death;
    --app.btl_ply_death;
}

void register_as_enemy(GameLib& app, int idx, int kind) {
    const int enemy_index = idx - app.btl_ply_max;
    const bool replaces_defeated = idx < app.btl_chr_max;
    if (replaces_defeated) {
        --app.btl_chr_death;
    } else {
        ++app.btl_emy_all_max;
        app.btl_chr_max = static_cast<std::int16_t>(idx + 1);
    }
    ++app.btl_emy_max;
    app.monster_dat_tbl[enemy_index] = {};
    app.monster_dat_tbl[enemy_index][enemy_row::scale] = 100;
    app.btl_emy_no[enemy_index] = 0;
    app.btl_emy_name[enemy_index] = MSTR::hitogataNameTbl[kind];
    app.btl_emy_zoku[enemy_index] =
        static_cast<std::int8_t>(GDAT::hitogataStatusTbl[kind][element]);
    app.btl_emy_thk[enemy_index] = 0;
    reset_enemy_slot(app, idx);
}

/// Places a companion on the party's side. Its master's equipment may let it act twice per turn.
void place_on_party_side(GameLib& app, int idx, int area, int master) {
    constexpr int kAxes = 3;
    const Vec3 position = GetBtlchrPosData(app, area);
    // A row contains the position, followed by the rotation, which is the same for the whole party.
    auto& row = app.btl_chr_pos_dat[idx];
    std::copy_n(&position.x, kAxes, row.begin());
    std::copy_n(app.btl_chr_pos_dat[0].begin() + kAxes, kAxes, row.begin() + kAxes);
    app.btl_chr_pos[idx] = static_cast<std::int16_t>(area / kPartyColumns);
    app.btl_ply_zoku[idx] = static_cast<std::int8_t>(BtlChrInitZokuGet(app, idx));
    if (soubi_kouka_chk(app, master, GearEffect::companion_double_action))
        app.btl_chr_flg2[idx] |= battler_flag2::two_actions;
}

/// Adds one companion to the battle. Returns false if there is no room.
bool HitogataSet(GameLib& app, int master, int kind) {
    const bool party = joins_party(app, master);
    const auto [idx, area] = party ? make_room_in_party(app, master) : find_room_among_enemies(app);
    if (idx == kNoBattler || area == kNoBattler) return false;
    if (party) {
        count_as_party_member(app);
    } else {
        register_as_enemy(app, idx, kind);
    }

    app.btl_hitogata_idx[idx] = app.btl_chr_img_no[idx] = static_cast<std::int16_t>(kind);
    app.btl_master_idx[idx] = static_cast<std::int16_t>(master);
    app.btl_chr_col_no[idx] = app.btl_chr_size[idx] = app.btl_chr_turn[idx] = 0;
    app.btl_chr_vector[idx] = 0;
    app.btl_chr_lv[idx] = app.btl_chr_lv[master];
    app.btl_chr_area[idx] = static_cast<std::int16_t>(area);
    set_companion_stats(app, idx, master, kind);
    app.btl_chr_flg2[idx] = battler_flag2::summoned;
    if (party) {
        place_on_party_side(app, idx, area, master);
    } else {
        BtlEmyAreaDataSet(app, area, idx, enemy_size::single);
        app.btl_chr_pos[idx] = static_cast<std::int16_t>((area - kFirstEnemyArea) / kEnemyColumns);
    }
    app.isHitogataShoukan[kind] = true;
    add_to_queue(app, idx);
    show_battler_effect(app, kEffectSummoned, idx);
    app.sys->stage.show_companion(app, idx, kind, GDAT::hitogataStatusTbl[kind][height]);
    return true;
}

/// Returns the kind of companion that a skill summons. Skills that copy a companion use the kind
/// that is stored for battler 0.
int summoned_kind(const GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    return row.effect1 == SkillCode::companion_copy ? app.btl_hitogata_idx[0] : row.param1;
}

/// Picks the target of a companion's skill at random. A helpful skill targets the companion's own
/// side, any other skill the opposing side.
int random_companion_target(GameLib& app, int companion, int skill) {
    if (is_centred_on_actor(skill_row(skill).range)) return companion;
    const bool targets_party = IsSupportTypeSkill(skill) == IsBtlChr(app, companion);
    const int first = targets_party ? 0 : app.btl_ply_max;
    const int count = targets_party ? BtlPlayerMaxGet(app) : app.btl_chr_max - app.btl_ply_max;
    const int target = first + srnd(app) % std::max(1, count);
    return BtlChangeDeathTarget(app, target, TargetReplacement::random);
}

/// Returns the area at which a companion aims its skill to hit a target. For large enemies, this is
/// the area beside the target's own one, because the skill reaches more of their neighbours from
/// there.
int companion_target_area(GameLib& app, int target, int skill) {
    const int size = IsBtlEnemy(app, target) ? int{app.btl_chr_size[target]} : enemy_size::single;
    const bool is_wide =
        size == enemy_size::block || size == enemy_size::all_areas || size == enemy_size::row;
    const bool aims_beside = is_wide && !IsTargetAreaTate(app, skill_row(skill).range);
    const int area = app.btl_chr_area[target];
    return aims_beside ? area + 1 : area;
}

}  // namespace

void show_earlier_companions(GameLib& app) {
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_ply_max; ++idx) {
        if (!is_summoned(app, idx) || app.btl_chr_hp[idx] < 1) continue;
        const int kind = app.btl_hitogata_idx[idx];
        app.sys->stage.show_companion(app, idx, kind, GDAT::hitogataStatusTbl[kind][height]);
    }
}

void add_lent_companion(GameLib& app) {
    const int kind = get(app, lent_companion) - 1;  // -1 if no companion is lent
    if (kind < 0 || is_instant_win(app)) return;
    set(app, lent_companion, 0);  // restored if the player retries the battle
    for (int master = 0; master < BtlPlayerMaxGet(app); ++master) {
        if (app.btl_chr_hp[master] < 1) continue;
        HitogataSet(app, master, kind);
        return;
    }
}

void BtlHitogataShoukan(GameLib& app) {
    constexpr int kDifferentCompanionSkills[] = {361, 362, 363, 365};
    constexpr int kSummonsFour = 99;
    const int skill = app.selectSkillIdx, master = acting_battler(app);
    const bool summons_different_ones = skill == kFourCompanionsSkill;
    const SkillRow row = skill_row(skill);
    if (row.effect1 != SkillCode::companion_summon && row.effect1 != SkillCode::companion_copy)
        return;
    const bool summons_four = summons_different_ones || row.param3 == kSummonsFour;
    const int count = summons_four ? 4 : 1;
    bool has_summoned = false;
    for (int i = 0; i < count; ++i) {
        const int kind =
            summoned_kind(app, summons_different_ones ? kDifferentCompanionSkills[i] : skill);
        if (!HitogataSet(app, master, kind)) break;
        has_summoned = true;
    }
    BtlActOrderTblSet(app);
    if (!has_summoned) return BtlMessageReq2(app, message::no_room_for_companion, 60);
    const bool is_copy = row.effect1 == SkillCode::companion_copy;
    BtlMessageReq2(app, is_copy ? message::companion_copied : message::companion_called, 60);
}

int companion_skill(const GameLib& app, int idx) {
    if (!is_summoned(app, idx)) return -1;
    const auto row = GDAT::hitogataStatusTbl[app.btl_hitogata_idx[idx]];
    return row[uses_skill] ? row[own_skill] : -1;
}

void BtlHitogataSkillSet(GameLib& app) {
    const int actor = acting_battler(app), skill = companion_skill(app, actor);
    if (skill < 0 || (app.btl_chr_flg[actor] & battler_flag::skill_prepared)) return;
    app.btl_chr_flg[actor] |= battler_flag::skill_prepared;
    app.btl_chr_skill[actor] = static_cast<std::int16_t>(skill);
    app.selectSkillIdx = skill;

    const int target = random_companion_target(app, actor, skill);
    const int area = companion_target_area(app, target, skill);
    app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(BtlSkillTargetChk(app, area));
}

}  // namespace seirinki
