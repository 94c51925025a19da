/*
 * Keeps track of the treasure boxes: which are open in the save, where they stand on the current
 * map, and which place counts them. box_layout translates a map and box number into a row of
 * tbox_data and a bit of the save, and the functions that read or change a box build on it. On
 * entering a map, tbox_chr_make turns its boxes into characters in consecutive slots from tboxIdx,
 * so that tbx_open_set can get a box number back from a slot. Opening a box takes two separate
 * steps: tbox_open records it in the save, and tbx_open_set changes the character.
 */
#include "field/actors/treasure_boxes.h"

#include <algorithm>
#include <array>

#include "data/engine/map_rules.h"
#include "data/engine/treasure.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_records.h"
#include "field/actors/collisions.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kMaxMaps = 100, kBitsPerVariable = 16, kMaxBoxesPerMap = 64;

/// For each map: the index of its first treasure box in `tbox_data`, the index of its first bit in
/// the save, and its number of boxes. The save has one bit for each box, which is set when the box
/// is opened. A map's bits start at a multiple of 8.
struct BoxLayout {
    std::array<int, kMaxMaps> first_row{}, first_bit{}, count{};

    // Walks through the table once, counting rows and bits in parallel. The boxes of a map must be
    // consecutive in tbox_data, because a box is found by adding its number to the map's first row
    // and first bit. Inserting a box can move the bits of later maps, and existing saves would
    // then no longer match.
    BoxLayout() {
        first_bit.fill(-1);
        int bit = 0, row = 0;
        for (const TreasureBox& box : SYSDAT::tbox_data) {
            if (box.map >= 0 && box.map < kMaxMaps) {
                if (first_bit[box.map] < 0) {
                    // Rounds up to a multiple of 8: after a first map with 3 boxes, in bits 0 to
                    // 2, the next map starts at (3 + 7) / 8 * 8 = 8.
                    bit = (bit + 7) / 8 * 8;
                    first_bit[box.map] = bit;
                    first_row[box.map] = row;
                }
                ++count[box.map];
            }
            ++bit;
            ++row;
        }
    }
};

const BoxLayout& box_layout() {
    // Built at the first call and shared from then on, as it depends on nothing but the constant
    // table.
    static const BoxLayout all;
    return all;
}

// `box` must exist on the map, because first_bit is -1 for a map without boxes. Callers check
// this.
SavedValue box_open_flag(MapId map, int box) {
    const int bit = box_layout().first_bit[map] + box;
    for (const BoxFlags& other : SYSDAT::tboxHensuChgTbl) {
        if (other.map == map && box >= other.first) {
            // From box `first` on, these maps keep their flags in a variable of their own. The bit
            // number still comes from the layout, so bit 37 of the save becomes bit 37 % 16 = 5 of
            // that variable.
            return saved::save_flag(other.variable, bit % kBitsPerVariable);
        }
    }
    return saved::opened_box_flags[bit];
}

void set_box_open(GameLib& app, MapId map, int box, int value) {
    if (box >= 0 && box < get_map_item_cnt(map)) set(app, box_open_flag(map, box), value);
}

const BoxImages* box_images(int content) {
    for (const BoxImages& row : SYSDAT::itemTbxPicChangeTbl) {
        // An `end` of 0 marks a row for a single content. Otherwise the row covers the contents
        // from `first` up to, but not including, `end`.
        const bool is_single = row.end == 0 && content == row.first;
        if (is_single || (content >= row.first && content < row.end)) return &row;
    }
    return nullptr;
}

/// Returns the rule that moves a map's boxes, or null if no rule applies at this point of the
/// story.
const SYSDAT::MovedBoxes* moved_boxes_rule(const GameLib& app, MapId map) {
    for (const SYSDAT::MovedBoxes& rule : SYSDAT::tbox_move_tbl) {
        // The first matching rule wins, so if a map has several rules, their order in the table
        // matters.
        if (rule.map == map && get(app, saved::save16(rule.variable)) >= rule.threshold)
            return &rule;
    }
    return nullptr;
}

// The edges in scr_stop are in pixels, and boxes are placed in cells.
Position corner_of_area(const GameLib& app, int area) {
    const auto& [left, top, right, bottom] = app.scr_stop[area];
    return {left / kCellSize, top / kCellSize};
}

bool is_in_area(const GameLib& app, int area, Position cell) {
    const auto& [left, top, right, bottom] = app.scr_stop[area];
    return cell.x >= left / kCellSize && cell.x < right / kCellSize && cell.y >= top / kCellSize &&
           cell.y < bottom / kCellSize;
}

/// Returns the area that contains a cell. Cells outside all areas also belong to area 0.
int area_at(const GameLib& app, Position cell) {
    for (int area = 0; area < app.scr_stop_cnt; ++area) {
        // Where areas overlap, the one with the lowest number is returned.
        if (is_in_area(app, area, cell)) return area;
    }
    return 0;
}

constexpr int kCountsWholeMap = 0, kNotCounted = -1;  ///< results of `GetTboxPosMapId`

}  // namespace

// Returns 0 for a map number out of range, so the box checks based on this count also reject
// invalid maps.
int get_map_item_cnt(MapId map) { return map >= 0 && map < kMaxMaps ? box_layout().count[map] : 0; }

int GetMapTboxIdx(MapId map, int box) {
    // Row 0 is also the row of a real box, so the result alone doesn't show that a box is missing.
    return box >= 0 && box < get_map_item_cnt(map) ? box_layout().first_row[map] + box : 0;
}

const TreasureBox& map_box(MapId map, int box) {
    // Static, so that the returned reference stays valid after the call.
    static constexpr TreasureBox none{-1, 0, 0};
    if (box < 0 || box >= get_map_item_cnt(map)) return none;
    return SYSDAT::tbox_data.begin()[GetMapTboxIdx(map, box)];
}

int get_box_data_cnt(const GameLib& app) {
    int count = SYSDAT::tbox_data.size();
    for (const SYSDAT::LaterBoxes& later : SYSDAT::takara_sousuu_minus_chk) {
        const SavedValue unlock_flag =
            later.is_flag ? saved::save_byte(later.variable) : saved::save16(later.variable);
        // Boxes that come later in the story are already in the table, so each group is subtracted
        // until its variable is no longer 0.
        if (!get(app, unlock_flag)) count -= later.count;
    }
    return count;
}

bool tbox_open_chk(GameLib& app, MapId map, int box) {
    if (box < 0 || box >= get_map_item_cnt(map)) return false;
    // The request stays pending until a valid box is queried, so a box opened before that is
    // closed again here. tbox_all_close doesn't call this function, so clearing the request
    // afterwards causes no recursion.
    if (get(app, saved::close_boxes_request)) {  // close all boxes first if a script requests that
        tbox_all_close(app);
        set(app, saved::close_boxes_request, 0);
    }
    return get(app, box_open_flag(map, box));
}

void tbox_open(GameLib& app, MapId map, int box) { set_box_open(app, map, box, 1); }
void tbox_close(GameLib& app, MapId map, int box) { set_box_open(app, map, box, 0); }

void tbox_all_close(GameLib& app) {
    for (int map = 0; map < kMaxMaps; ++map) {
        for (int box = 0; box < get_map_item_cnt(map); ++box) tbox_close(app, map, box);
    }
}

Position GetTboxPos(const GameLib& app, int box) {
    const auto& cells = app.sys->box_cells;
    // tbox_chr_make treats the cell (0, 0) as having no position.
    if (box < 0 || box >= static_cast<int>(cells.size())) return {0, 0};
    const auto& [x, y] = cells[box];
    const Position cell{x, y};
    const SYSDAT::MovedBoxes* rule = moved_boxes_rule(app, get(app, saved::map));
    if (!rule || !is_in_area(app, rule->area, cell)) return cell;
    const Position from = corner_of_area(app, rule->area),
                   to = corner_of_area(app, rule->other_area);
    // Keeps the box's offset from the corner of its area. With corners (10, 5) and (40, 20) and a
    // shift of (1, 0), a box at (12, 8) moves to (43, 23).
    return {cell.x - from.x + to.x + rule->shift.x, cell.y - from.y + to.y + rule->shift.y};
}

int GetTboxPosMapId(const GameLib& app, Position cell) {
    const int current_place = get(app, saved::location);
    bool has_own_areas = false;
    for (const SYSDAT::CountedArea& counted : SYSDAT::map_scroll_no_tbl) {
        if (counted.place != current_place) continue;
        // The 1 is added so that place 0 can't be confused with kCountsWholeMap. A place may have
        // several rows, so a mismatch doesn't end the search.
        if (counted.area == area_at(app, cell)) return current_place + 1;
        has_own_areas = true;
    }
    return has_own_areas ? kNotCounted : kCountsWholeMap;
}

void map_item_max_add(GameLib& app, LocationId place, int box) {
    constexpr int kCurrentPlace = -1, kUnused = 0;
    if (box < 0 || box >= kMaxBoxesPerMap) return;
    // The current place always uses the first row.
    auto& rows = app.map_item_max_keep_tbl;
    // Rows are filled from the front, so a place's existing row comes before the first unused one.
    // For the current place, the condition is already true for the first row.
    const auto row = std::ranges::find_if(rows, [&](const auto& candidate) {
        const auto& [counted_place, box_count] = candidate;
        return counted_place == kUnused || place == kCurrentPlace || counted_place == place;
    });
    // When all rows belong to other places, the box isn't counted.
    if (row == rows.end()) return;
    auto& [counted_place, box_count] = *row;
    counted_place =
        static_cast<std::int8_t>(place == kCurrentPlace ? get(app, saved::location) : int{place});
    ++box_count;
}

int map_item_max_get(const GameLib& app, LocationId place) {
    for (const auto& [counted_place, box_count] : app.map_item_max_keep_tbl) {
        if (counted_place == place) return box_count;
    }
    return 0;
}

// Box positions are those of the current map, so `map` must be the current map for the places to
// be right.
int tbx_open_num_get(GameLib& app, MapId map) {
    int open = 0;
    for (int box = 0; box < get_map_item_cnt(map); ++box) {
        if (!tbox_open_chk(app, map, box)) continue;
        const bool is_counted_here = GetTboxPosMapId(app, GetTboxPos(app, box)) != kNotCounted;
        if (is_counted_here) ++open;
    }
    return open;
}

int closed_box_image(int content) { return box_images(content) ? box_images(content)->closed : 0; }
int open_box_image(int content) { return box_images(content) ? box_images(content)->open : 0; }

namespace {

/// Returns the record of a treasure box on the current map.
CharacterRecord box_record(const GameLib& app, MapId map, int box, Position cell) {
    CharacterRecord record;
    record.x = cell.x;
    record.y = cell.y;
    record.image = image::plain_box;
    record.facing = facing::down;
    record.type = character_type::box;
    record.movement = movement::stationary;
    // The row in tbox_data identifies the box independently of its map.
    record.special = GetMapTboxIdx(map, box);
    record.box_location = GetTboxPosMapId(app, cell);
    return record;
}

}  // namespace

void tbox_chr_make(GameLib& app) {
    const int map = get(app, saved::map);
    const int count = std::min(get_map_item_cnt(map), kMaxBoxesPerMap);
    // Stops when the character slots run out, so the last boxes of a crowded map may be left out.
    for (int box = 0; box < count && app.eveChrCnt < kFieldCharacters; ++box) {
        // A box without a position takes a character slot too, because the slot of each box is
        // `tboxIdx` + its number.
        const int num = app.eveChrCnt;
        ++app.eveChrCnt;
        app.sys->itemNumTbxTbl[box] = map_box(map, box).content;
        app.itemNumTbxTblMax = box + 1;
        // Set by the first box alone. It must be -1 before the call, or the boxes would be
        // numbered from an old slot.
        if (app.tboxIdx == -1) app.tboxIdx = num;
        const Position cell = GetTboxPos(app, box);
        constexpr int kNone = 255;
        // A 0 or 255 in either coordinate means that the box has no position.
        const bool has_position = cell.x > 0 && cell.y > 0 && cell.x != kNone && cell.y != kNone;
        if (has_position) gchr_Chara(app, num, box_record(app, map, box, cell));
    }
}

void tbx_open_set(GameLib& app, int num) {
    // With tboxIdx 12, slot 14 is box 2. Slots before tboxIdx give a negative number and are
    // treated as having no content.
    const int box = num - app.tboxIdx;
    const bool is_valid = box >= 0 && box < app.itemNumTbxTblMax && box < kMaxBoxesPerMap;
    int image = is_valid ? open_box_image(app.sys->itemNumTbxTbl[box]) : 0;
    const int current_image = app.gchr_image_num[num];
    // Contents without an image of their own keep the style of the closed box, plain or fine.
    if (!image && (current_image == image::plain_box || current_image == image::fine_box))
        image = current_image == image::plain_box ? image::open_plain_box : image::open_fine_box;
    app.gchr_image_num[num] = static_cast<std::int16_t>(image);
    set_flags(app, num, character_flag::no_event);
}

void tbox_tmp_think(GameLib& app, int num) {
    constexpr int kBlinkingFrames = 5;
    std::int8_t& remaining_frames = app.gchr_think_cnt[num];
    if (has_flags(app, num, character_flag::off_map) || remaining_frames < 1) return;
    --remaining_frames;
    // Shown first and then hidden on even counts, which makes the blinking: with 5, 3 and 1 frames
    // left the box is visible, with 4 and 2 it is hidden. At 0 it is hidden and taken off the map,
    // and later calls return early.
    clear_flags(app, num, character_flag::hidden);
    if (remaining_frames <= kBlinkingFrames && remaining_frames % 2 == 0)
        set_flags(app, num, character_flag::hidden);
    if (remaining_frames == 0) set_flags(app, num, character_flag::off_map);
}

// Zeroed rows count as unused in map_item_max_add, so the next map can fill them from the front.
void reset_box_counts(GameLib& app) { app.map_item_max_keep_tbl = {}; }

}  // namespace seirinki
