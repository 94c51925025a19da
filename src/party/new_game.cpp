#include "party/new_game.h"

#include "common/notify.h"
#include "data/engine/battle.h"
#include "data/engine/world.h"
#include "data/tables/difficulty.h"
#include "data/tables/growth.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/formations.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/party.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "party/worn.h"
#include "platform/clock.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "state/cell.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kPlaces = 8;  ///< number of characters that the save format has room for

struct Start {
    Place place;
    int value;
};
constexpr Start kStart[] = {
    {place::gold, 1'000},
    {place::leader, 0},
    {place::map, 1},
    {place::place_name, 1},
    {place::last_town, 1},
    {place::last_warp, 1},
    {place::music_request, 99},
    {place::encounter_shoes, -1},
    {place::enter_faded, 1},
    {place::opening_mark, 99},
    {place::log_key_plain, 1},
    {place::next_scene_underfoot, -1},
    {place::next_expression, -1},
    {place::automatic_event, 9'999},
    {place::next_section, 9'999},
    {place::next_destination, -1},
};

struct Gift {
    int item, count;
};
constexpr Gift kGifts[] = {{0, 5}, {5, 3}, {19, 3}, {20, 1}};

void fill(GameLib& app, const PlaceList& places, int value) {
    for (int i = 0; i < places.count; ++i) set(app, places[i], value);
}

void undress(GameLib& app, CharacterNo character) {
    for (int style = 0; style < kStyles; ++style)
        for (int slot = 0; slot < kWearSlots; ++slot)
            set(app, GetSoubiIdxHensu(character, slot, style), -1);
    set(app, place::worn_helm[character], -1);
}

void dress_at_start(GameLib& app, CharacterNo character, const StartingMember& start) {
    constexpr int kItemId = 0xFFF;  // bits with the item's number; the higher bits aren't used
    if (start.weapon >= 0) wear_new(app, 0, start.weapon & kItemId, character);
    if (start.armour >= 0) wear_new(app, 1, start.armour & kItemId, character);
    for (int i = 0; i < 3; ++i) {
        const int item = start.accessories[i];
        if (item >= 0) wear_new(app, 2 + i, item, character);
    }
}

void teach(GameLib& app, CharacterNo character, const StartingMember& start) {
    for (const int skill : start.skills)
        if (skill >= 0) SetCharaSkill(app, character, skill, true);
    for (int element = 0; element < kElements; ++element) {
        const int rank = GDAT::init_zoku_data[character][element];
        SetCharaSkillLv(app, character, element, rank);
        const StatGain gain = SYSDAT::skill_add_stat_tbl[element];
        for (int i = 0; i < rank / 2; ++i)
            stat_add_set(app, character, static_cast<Stat>(gain.stat), gain.amount);
    }
    for (int tier = 0; tier < place::break_skill_level.rows; ++tier) {
        const int level = GDAT::init_sp_skill_data[character][tier];
        set(app, place::break_skill_level(tier, character), level);
        set(app, place::break_skill_experience(tier, character),
            level > 0 ? GDAT::break_skill_lv_tbl[level - 1] : 0);
    }
}

void make_character(GameLib& app, CharacterNo character) {
    const StartingMember start = GDAT::init_ply_data[character];
    set(app, place::level_index[character], start.level - 1);
    for (int i = 0; i < place::own_elements.columns; ++i)
        set(app, place::own_elements(character, i), start.elements[i]);
    set(app, place::grid_row[character], GDAT::defaultTairetu[character]);
    set(app, place::grid_column[character], character);
    set(app, place::tactics_type[character], 1);

    lvup_dat_set(app, character, NextExp::set);
    dress_at_start(app, character, start);
    teach(app, character, start);
    all_stat_add(app, character);
    set(app, place::hp[character], chr_para_get(app, character, StatValue::max_hp));
    set(app, place::ep[character], chr_para_get(app, character, StatValue::max_ep));
}

}  // namespace

void game_data_init(GameLib& app) {
    static_cast<SavedGame&>(app) = {};
    note_beginning(app);
    story_notify_init(app);
    app.sys->m_MapInEveTyp = EMapInEveTyp::Null;
    app.sys->indexAutoSaveKakinShop = -1;
    app.startGameTime = currentTimeMillis(app);
    app.plyIdx = 0;
    app.encounter_init_flg = 1;
    app.ship_chk_cancel = 0;
    app.keep_data_chk_start = 1;
    app.gchr_talk_id = -1;
    app.quest_clear_num = app.quest_clear_num2 = 0;

    for (const PlaceList& nobody : {place::line_up, place::party_slots, place::unused_party_slots})
        fill(app, nobody, -1);
    for (const Gear gear : {Gear::weapon, Gear::armour}) gear_work_init(app, gear);
    for (int c = 0; c < kPlaces; ++c) undress(app, c);
    set(app, place::line_up[0], 0);
    set(app, place::party_slots[0], 0);
    for (int c = 0; c < kCharacters; ++c) make_character(app, c);
    fill(app, place::break_gauge, 14);

    for (const Start& start : kStart) set(app, start.place, start.value);
    fill(app, place::lure_level, 2);
    fill(app, place::lure_gauge, 50);
    const WorldPointData first = SYSDAT::world_point_table[0];
    set(app, place::map_marker_x, first.PosX * kCell);
    set(app, place::map_marker_y, first.PosY * kCell);
    set(app, place::draw_gear_checked, 1);  // a new game has no duplicates for `merge_drawn_gear`
    set(app, place::review_opened, get(app, place::review_done) != 0);
    JinkeiDataInit(app);
    for (int c = 0; c < kCharacters; ++c) SetJinkeiChrPos(app, 0, c, cell_of(app, c));

    show_tickets(app);
    for (const Gift& gift : kGifts) AddItem(app, gift.item, gift.count);
    have_item_list_init(app);
    store_system_record(app);
    for (const auto step : app.sys->game_begun) step(app);
}

}  // namespace seirinki
