/*
 * Turns rows of text into a field map and steps the field one frame at a time. The constructor
 * starts a game, sets up the terrain table and an empty map, and then places ground and characters
 * cell by cell. Doors and events can be added afterwards, before frames are run. Each frame goes
 * through the same order of update calls, and keys and touches are handed over in the game state
 * that those calls share.
 */
#include "support/small_map.h"

#include "field/actors/character_records.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/floors.h"
#include "field/actors/frame.h"
#include "field/actors/script_interface.h"
#include "field/actors/terrain.h"
#include "field/map/ground.h"
#include "script/transitions.h"
#include "state/save_layout.h"

using namespace seirinki;

namespace {
constexpr int kStairsTerrain = 0, kGroundTerrain = 1, kHoleTerrain = 2, kWallTerrain = 3,
              kFirstEdgeTerrain = 5;
// The order must match the partial wall kinds from kFirstPartialWall on, because both count up
// from kFirstEdgeTerrain: `<` has index 2 and so becomes terrain 5 + 2 = 7.
constexpr std::string_view kHedgeSymbols = "^_<>";
constexpr int kPartyImage = 1, kPersonImage = 25, kBlockImage = 57;

int terrain_of(char symbol) {
    const std::size_t hedge_index = kHedgeSymbols.find(symbol);
    if (hedge_index != std::string_view::npos)
        return kFirstEdgeTerrain + static_cast<int>(hedge_index);
    switch (symbol) {
        case '#':
            return kWallTerrain;
        case '=':
            return kStairsTerrain;
        case '%':
            return kHoleTerrain;
        default:
            return kGroundTerrain;
    }
}

}  // namespace

// `rows` must not be empty, and no row may be shorter than the first, which sets the width: the
// cells are read without a bounds check.
SmallMap::SmallMap(const std::vector<std::string_view>& rows, int members) {
    game.start_game(members);
    register_actor_callbacks(game.sys);
    define_terrain();
    app.map_size_x = static_cast<std::int16_t>(rows[0].size());
    app.map_size_y = static_cast<std::int16_t>(rows.size());
    for (auto* layer : {&app.map_ex_data, &app.map_ex_data2}) {
        for (auto& column : *layer) column.fill(-1);
    }
    for (auto& column : app.map_dat_heightMLC) column.fill(kNoCrossing);
    const int width = app.map_size_x * kCellSize, height = app.map_size_y * kCellSize;
    app.v2_scr_max_x[0] = app.v2_scr_put_dot_size_x[0] = width;
    app.v2_scr_max_y[0] = app.v2_scr_put_dot_size_y[0] = height;
    game.sys.layer_zoom.fill(1);
    game.sys.cel_move_cnt = 10;
    set(app, saved::map, 1);
    gctrl_gchr_init(app);
    // Number 0 is kept for the party, so people and blocks are numbered from 1, row by row.
    app.eveChrCnt = 1;
    for (int my = 0; my < app.map_size_y; ++my) {
        for (int mx = 0; mx < app.map_size_x; ++mx) fill_cell(mx, my, rows[my][mx]);
    }
    // Runs after the loop above, when the levels of all cells are filled in and eveChrCnt has
    // counted every character.
    for (int num = 0; num < app.eveChrCnt; ++num) chr_height_set(app, num);
    app.scr_x = app.scr_y = 0;
    app.scr_msg_idx = -1;
}

void SmallMap::define_terrain() {
    app.atrWlk.fill(0);
    app.atrWlkCnt.fill(0);
    app.atrWlk[kStairs] = 1;
    app.atrWlkCnt[kStairs] = 1;
    app.atrWlk[kGround] = app.atrWlk[kPassable] = app.atrWlk[kWall] = kWallTerrain;
    app.atrWlk[kSea] = app.atrWlkSta[kSea] = kHoleTerrain;
    app.atrWlkCnt[kSea] = 1;
    app.atrWlk[kWater] = 4999;
    app.atrWlk[kUnshapedTerrain] = 4;
    for (int kind = kFirstPartialWall; kind <= kLastPartialWall; ++kind) {
        const auto terrain =
            static_cast<std::int16_t>(kFirstEdgeTerrain + kind - kFirstPartialWall);
        app.atrWlk[kind] = app.atrWlkSta[kind] = terrain;
        app.atrWlkCnt[kind] = 1;
    }
    app.atrCnt_hedge_hit = app.atrCnt_L_hit = app.atrCnt_blk_hit = 4;
}

void SmallMap::fill_cell(int mx, int my, char symbol) {
    // The map arrays are indexed by column first, whereas the text is indexed by row first.
    app.map_data[mx][my] = terrain_of(symbol);
    app.map_dat_height[mx][my] = symbol >= '0' && symbol <= '9' ? symbol - '0' : 1;

    CharacterRecord record;
    record.x = mx;
    record.y = my;
    switch (symbol) {
        case '@':
            record.image = kPartyImage;
            record.type = character_type::person;
            record.movement = movement::player;
            gchr_Chara(app, 0, record);
            break;
        case 'o':
            record.image = kPersonImage;
            record.type = character_type::solid;
            gchr_Chara(app, app.eveChrCnt++, record);
            break;
        case 'B':
            record.image = kBlockImage;
            record.type = character_type::push_block;
            gchr_Chara(app, app.eveChrCnt++, record);
            break;
        default:
            break;
    }
}

void SmallMap::add_warp(int mx, int my, int to_x, int to_y) {
    if (app.worp_chr_idx < 0) {
        CharacterRecord placeholder;
        placeholder.type = character_type::placeholder;
        placeholder.movement = movement::player;
        gchr_Chara(app, app.eveChrCnt++, placeholder);
    }
    // Positions are stored in pixels, so cell numbers are multiplied by kCellSize. The height 1 is
    // the level that fill_cell gives to cells without a digit.
    const int i = app.worp_chr_cnt++;
    app.worp_flg[i] = 1;
    app.worp_x[i] = static_cast<std::int16_t>(mx * kCellSize);
    app.worp_y[i] = static_cast<std::int16_t>(my * kCellSize);
    app.worp_atr_size_x[i] = app.worp_atr_size_y[i] = kCellSize;
    app.worp_height[i] = 1;
    app.worp_para_cnt[i] = 3;
    app.worp_para[i] = {to_x * kCellSize, to_y * kCellSize, 0, 0};
}

void SmallMap::give_everybody_event(int event_kind) {
    // An event table: two bytes of which the second is the kind of event, and then the characters
    // that may cause it.
    constexpr int kInitiatorList = 238, kEndMarker = 254;
    // The table starts at byte 1 and has ten bytes, so `offset` ends at 11, which becomes the
    // script size. Bytes above 127 wrap to negative values: 238 is stored as -18. A second call
    // overwrites the first table.
    int offset = 1;
    set(app, saved::event_kind_table_offset, offset);
    for (const int byte : {0, event_kind, kInitiatorList, 0, 1, 2, 3, 4, 5, kEndMarker})
        app.scr_data[offset++] = static_cast<std::int8_t>(byte);
    app.all_scr_size = offset;
}

void SmallMap::run_frame(std::int64_t keys) {
    // Only keys that weren't down in the previous frame count as newly pressed: with 1 held before
    // and 3 now, the result is 2. This must come before `joy` is replaced.
    app.joyNowTrg = app.joyTrg = keys & ~app.joy;
    app.joy = keys;
    run_scr_work_clr(app);
    if (app.efe_wait_pha) disp_efe_ctrl(app);
    update_floors(app);
    jidou_yuka_mov_chk(app);
    update_party(app);
    update_characters(app, false);
    // Lifts the finger, so that a tap lasts for one frame.
    game.sys.touch_pos_x[0] = game.sys.first_touch_pos_x[0] = game.sys.all_touch_pos_x = -1;
    ++app.sysTim;
}

void SmallMap::run_frames(int count, std::int64_t keys) {
    for (int i = 0; i < count; ++i) run_frame(keys);
}

void SmallMap::tap(int x, int y) {
    game.sys.touch_pos_x[0] = game.sys.first_touch_pos_x[0] = game.sys.all_touch_pos_x = x;
    game.sys.touch_pos_y[0] = game.sys.first_touch_pos_y[0] = game.sys.all_touch_pos_y = y;
    game.sys.last_tap_x = x;
    game.sys.last_tap_y = y;
    // Must be set before run_frame, which advances sysTim at its end.
    game.sys.tracked_since_frame[0] = app.sysTim;
    run_frame();
}
