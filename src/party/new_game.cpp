/*
 * Sets up a new game inside the existing `GameLib`. `game_data_init` wipes the saved part first,
 * then builds it up again: characters, fixed starting values, formation and items.
 * `init_character` works in a similar way for one character, from level and elements through gear
 * and skills to stats, and fills HP and EP last. The steps write to the same saved values, so one
 * moved ahead of the wipe would lose its result. The callbacks in `after_new_game` run at the very
 * end and see the finished game.
 */
#include "party/new_game.h"

#include "common/notify.h"
#include "data/engine/battle.h"
#include "data/engine/world.h"
#include "data/tables/difficulty.h"
#include "data/tables/growth.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/party.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/tactics.h"
#include "platform/clock.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kSavedCharacters = 8;  ///< number of characters that the save format has room for

struct InitialValue {
    SavedValue saved;
    int value;
};
// Written after the characters are set up. Saved values that neither this table nor another step
// sets stay as the wipe left them.
constexpr InitialValue kInitialValues[] = {
    {saved::gold, 1'000},
    {saved::leader, 0},
    {saved::map, 1},
    {saved::location, 1},
    {saved::last_town, 1},
    {saved::last_warp, 1},
    {saved::music_request, 99},
    {saved::encounter_shoes, -1},
    {saved::map_entry_fill, 1},
    {saved::opening_flag, 99},
    {saved::log_key_plain, 1},
    {saved::next_step_starts_scene, -1},
    {saved::next_expression, -1},
    {saved::automatic_event, 9'999},
    {saved::next_section, 9'999},
    {saved::next_destination, -1},
};

struct StartingItem {
    int item, count;
};
constexpr StartingItem kStartingItems[] = {
    {0, 5},   // ヒールドロップ
    {5, 3},   // エナジドロップ
    {19, 3},  // ハイケーア
    {20, 1},  // エリクサー
};

void set_all_values(GameLib& app, const SavedList& list, int value) {
    for (int i = 0; i < list.count; ++i) set(app, list[i], value);
}

// An empty slot holds -1, not 0, in each outfit style. The helm has a value of its own outside
// these slots.
void clear_equipment(GameLib& app, CharacterId character) {
    for (int style = 0; style < kOutfitStyles; ++style)
        for (int slot = 0; slot < kEquipmentSlots; ++slot)
            set(app, GetSoubiIdxHensu(character, slot, style), -1);
    set(app, saved::equipped_helm[character], -1);
}

void equip_starting_gear(GameLib& app, CharacterId character, const StartingMember& start) {
    constexpr int kItemIdMask = 0xFFF;  // bits with the item's number; the higher bits aren't used
    // The sign is tested before the mask is applied: -1 means no item, but -1 & 0xFFF is 4095 and
    // would look like one.
    if (start.weapon >= 0)
        equip_new_item(app, equip_slot::weapon, start.weapon & kItemIdMask, character);
    if (start.armour >= 0)
        equip_new_item(app, equip_slot::armour, start.armour & kItemIdMask, character);
    int slot = equip_slot::accessory1;
    for (const int item : start.accessories) {
        if (item >= 0) equip_new_item(app, slot, item, character);
        // Moves on after a missing accessory too, so that the second entry still goes into the
        // second slot.
        ++slot;
    }
}

void set_starting_skills(GameLib& app, CharacterId character, const StartingMember& start) {
    for (const int skill : start.skills)
        if (skill >= 0) SetCharaSkill(app, character, skill, true);
    for (int element = 0; element < kElements; ++element) {
        const int rank = GDAT::init_zoku_data[character][element];
        SetCharaSkillLv(app, character, element, rank);
        const StatGain gain = SYSDAT::skill_add_stat_tbl[element];
        // The integer division drops the odd rank: rank 5 gives two gains, rank 1 none.
        for (int i = 0; i < rank / 2; ++i)  // every second rank raises the stat
            stat_add_set(app, character, static_cast<Stat>(gain.stat), gain.amount);
    }
    for (int tier = 0; tier < saved::break_skill_level.rows; ++tier) {
        // The experience table starts with level 1, so level 3 reads entry 2. Level 0 has no entry
        // and gets 0 experience.
        const int level = GDAT::init_sp_skill_data[character][tier];
        set(app, saved::break_skill_level(tier, character), level);
        set(app, saved::break_skill_experience(tier, character),
            level > 0 ? GDAT::break_skill_lv_tbl[level - 1] : 0);
    }
}

void init_character(GameLib& app, CharacterId character) {
    // `level_index` counts from 0, so level 1 is stored as 0.
    const StartingMember start = GDAT::init_ply_data[character];
    set(app, saved::level_index[character], start.level - 1);
    for (int i = 0; i < saved::own_elements.columns; ++i)
        set(app, saved::own_elements(character, i), start.elements[i]);
    set(app, saved::battle_row[character], GDAT::defaultTairetu[character]);
    set(app, saved::battle_column[character], character);
    set(app, saved::tactics_type[character], tactic::attack);

    lvup_dat_set(app, character, NextExp::set);
    equip_starting_gear(app, character, start);
    set_starting_skills(app, character, start);
    // Gear and skills are in place by now. HP and EP are filled afterwards, so that they start at
    // the finished maximum.
    all_stat_add(app, character);
    set(app, saved::hp[character], chr_para_get(app, character, StatValue::max_hp));
    set(app, saved::ep[character], chr_para_get(app, character, StatValue::max_ep));
}

/// Resets the values that aren't part of a save.
void reset_unsaved_values(GameLib& app) {
    // These values lie outside `SavedGame`, so the wipe in `game_data_init` doesn't reach them and
    // those of the previous game would stay.
    app.sys->m_MapInEveTyp = EMapInEveTyp::Null;
    app.sys->indexAutoSaveKakinShop = -1;
    app.startGameTime = currentTimeMillis(app);
    app.plyIdx = 0;
    app.encounter_init_flg = 1;
    app.ship_chk_cancel = 0;
    app.keep_data_chk_start = 1;
    app.gchr_talk_id = -1;
    app.quest_clear_num = app.quest_clear_num2 = 0;
}

/// Initialises all characters. Only the first one is in the party.
void init_all_characters(GameLib& app) {
    // Every place is emptied with -1 before character 0 gets the first one in `line_up` and
    // `party_slots`.
    for (const SavedList& character_slots :
         {saved::line_up, saved::party_slots, saved::unused_party_slots})
        set_all_values(app, character_slots, -1);
    for (const GearKind gear : {GearKind::weapon, GearKind::armour}) gear_work_init(app, gear);
    // Covers all eight places of the save format, whatever `kCharacters` is. It has to run before
    // `init_character`, which puts on the starting gear.
    for (int c = 0; c < kSavedCharacters; ++c) clear_equipment(app, c);
    set(app, saved::line_up[0], 0);
    set(app, saved::party_slots[0], 0);
    for (int c = 0; c < kCharacters; ++c) init_character(app, c);
    set_all_values(app, saved::break_gauge, kBreakBarValue);
}

}  // namespace

void game_data_init(GameLib& app) {
    // The cast limits the assignment to the `SavedGame` base, so the rest of `GameLib`, such as
    // `sys`, is kept.
    static_cast<SavedGame&>(app) = {};  // clears all saved values
    store_game_start_time(app);
    story_notify_init(app);
    reset_unsaved_values(app);
    init_all_characters(app);

    for (const InitialValue& start : kInitialValues) set(app, start.saved, start.value);
    constexpr int kNormalRate = 2, kHalfFullGauge = 50;
    set_all_values(app, saved::lure_encounter_rate, kNormalRate);
    set_all_values(app, saved::lure_gauge, kHalfFullGauge);
    // The table gives the point in cells, so both coordinates are multiplied by `kCellSize` for
    // the marker.
    const WorldPointData start_point = SYSDAT::world_point_table[0];
    set(app, saved::map_marker_x, start_point.PosX * kCellSize);
    set(app, saved::map_marker_y, start_point.PosY * kCellSize);
    // A new game has no duplicates for `merge_duplicate_gear`.
    set(app, saved::duplicate_gear_merged, 1);
    // All saves share `review_done`.
    set(app, saved::review_opened, get(app, saved::review_done) != 0);
    JinkeiDataInit(app);
    constexpr int kStandard = static_cast<int>(Formation::standard);
    for (int c = 0; c < kCharacters; ++c) SetJinkeiChrPos(app, kStandard, c, grid_cell(app, c));

    update_ticket_items(app);
    for (const StartingItem& gift : kStartingItems) AddItem(app, gift.item, gift.count);
    // Has to follow the gifts, since it rebuilds the list from the items held at this moment.
    have_item_list_init(app);
    store_system_record(app);
    for (const auto callback : app.sys->after_new_game) callback(app);
}

}  // namespace seirinki
