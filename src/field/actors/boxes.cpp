/*
 * Numbers treasure boxes by map, keeps their open state in the save, and puts the current map's
 * boxes on the field as characters. A static index built from `tbox_data` turns a map and a box
 * into a table row and a save bit, and the functions that read or write open state go through it.
 * Positions come from the current map's cells, shifted when a story rule applies. `tbox_chr_make`
 * has to run before `tbx_open_set`, which uses the slot and content numbers that it stores.
 */
#include "field/actors/boxes.h"

#include <algorithm>
#include <array>

#include "data/engine/map_rules.h"
#include "data/engine/treasure.h"
#include "field/actors/behaviour.h"
#include "field/actors/hits.h"
#include "field/actors/making.h"
#include "render/sprite_tables.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kMaps = 100, kBits = 16, kMapBoxes = 64;

/// For each map: the index of its first treasure box in `tbox_data`, the index of its first bit in
/// the save, and its number of boxes. The save has one bit for each box, which is set when the box
/// is opened. A map's bits start at a multiple of 8.
struct Numbering {
    std::array<int, kMaps> first_row{}, first_bit{}, count{};

    // The boxes of one map have to be consecutive rows of the table, because only the first row
    // and bit are stored and the box index is added to them.
    Numbering() {
        first_bit.fill(-1);
        int bit = 0, row = 0;
        for (const TreasureBox& box : SYSDAT::tbox_data) {
            if (box.map >= 0 && box.map < kMaps) {
                if (first_bit[box.map] < 0) {
                    // Rounds up to a multiple of 8: after a first map with 3 boxes in bits 0 to 2,
                    // the next one starts at (3 + 7) / 8 * 8 = 8.
                    bit = (bit + 7) / 8 * 8;
                    first_bit[box.map] = bit;
                    first_row[box.map] = row;
                }
                ++count[box.map];
            }
            // Both counters also advance for rows whose map is out of range, so that `row` stays
            // equal to the index in the table.
            ++bit;
            ++row;
        }
    }
};

const Numbering& numbering() {
    static const Numbering all;
    return all;
}

// Callers must have checked the box index, since `first_bit` is -1 for a map without boxes.
Place open_bit(MapNo map, int box) {
    const int bit = numbering().first_bit[map] + box;
    for (const BoxFlags& other : SYSDAT::tboxHensuChgTbl) {
        // From `first` onwards, the boxes of such a map have their bits in another variable. The
        // position still comes from the map's own numbering: bit 43 becomes bit 43 % 16 = 11.
        if (other.map == map && box >= other.first) {
            return place::save_flag(other.variable, bit % kBits);
        }
    }
    return place::boxes_open[bit];
}

void mark(GameLib& app, MapNo map, int box, int value) {
    if (box >= 0 && box < get_map_item_cnt(map)) set(app, open_bit(map, box), value);
}

const BoxPicture* picture(int content) {
    for (const BoxPicture& row : SYSDAT::itemTbxPicChangeTbl) {
        // An `end` of 0 marks a row for a single content. Otherwise `end` is exclusive: 10 and 13
        // cover 10, 11 and 12.
        const bool one = row.end == 0 && content == row.first;
        if (one || (content >= row.first && content < row.end)) return &row;
    }
    return nullptr;
}

/// Returns the rule that moves a map's boxes, or null if no rule applies at this point of the
/// story.
const SYSDAT::MovedBoxes* moved(const GameLib& app, MapNo map) {
    for (const SYSDAT::MovedBoxes& rule : SYSDAT::tbox_move_tbl) {
        if (rule.map == map && get(app, place::save16(rule.value)) >= rule.least) return &rule;
    }
    return nullptr;
}

Spot corner_of_area(const GameLib& app, int area) {
    return {app.scr_stop[area][0] / kCell, app.scr_stop[area][1] / kCell};
}

bool in_area(const GameLib& app, int area, Spot cell) {
    const auto& stop = app.scr_stop[area];
    // The right and bottom edges are exclusive, so areas that share an edge don't both claim a
    // cell.
    return cell.x >= stop[0] / kCell && cell.x < stop[2] / kCell && cell.y >= stop[1] / kCell &&
           cell.y < stop[3] / kCell;
}

int area_at(const GameLib& app, Spot cell) {
    for (int area = 0; area < app.scr_stop_cnt; ++area) {
        if (in_area(app, area, cell)) return area;
    }
    // A cell outside all areas counts as part of area 0.
    return 0;
}

}  // namespace

int get_map_item_cnt(MapNo map) { return map >= 0 && map < kMaps ? numbering().count[map] : 0; }

// Returns 0 for a box that doesn't exist, which is also the index of the first row; check the box
// first if the difference matters.
int GetMapTboxIdx(MapNo map, int box) {
    return box >= 0 && box < get_map_item_cnt(map) ? numbering().first_row[map] + box : 0;
}

const TreasureBox& map_box(MapNo map, int box) {
    static constexpr TreasureBox none{-1, 0, 0};
    if (box < 0 || box >= get_map_item_cnt(map)) return none;
    return SYSDAT::tbox_data.begin()[GetMapTboxIdx(map, box)];
}

int get_box_data_cnt(const GameLib& app) {
    int count = SYSDAT::tbox_data.size();
    for (const SYSDAT::LaterBoxes& later : SYSDAT::takara_sousuu_minus_chk) {
        const Place mark = later.is_flag ? place::save_byte(later.mark) : place::save16(later.mark);
        if (!get(app, mark)) count -= later.count;
    }
    return count;
}

bool tbox_open_chk(GameLib& app, MapNo map, int box) {
    if (box < 0 || box >= get_map_item_cnt(map)) return false;
    // A request to close all boxes is carried out here, at the next query for an existing box, so
    // this query can change the save.
    if (get(app, place::close_boxes)) {
        tbox_all_close(app);
        set(app, place::close_boxes, 0);
    }
    return get(app, open_bit(map, box));
}

void tbox_open(GameLib& app, MapNo map, int box) { mark(app, map, box, 1); }
void tbox_close(GameLib& app, MapNo map, int box) { mark(app, map, box, 0); }

void tbox_all_close(GameLib& app) {
    for (int map = 0; map < kMaps; ++map) {
        for (int box = 0; box < get_map_item_cnt(map); ++box) tbox_close(app, map, box);
    }
}

Spot GetTboxPos(const GameLib& app, int box) {
    const auto& cells = app.sys->box_cells;
    if (box < 0 || box >= static_cast<int>(cells.size())) return {0, 0};
    const Spot cell{cells[box][0], cells[box][1]};
    const SYSDAT::MovedBoxes* rule = moved(app, get(app, place::map));
    if (!rule || !in_area(app, rule->area, cell)) return cell;
    const Spot from = corner_of_area(app, rule->area), to = corner_of_area(app, rule->other_area);
    // Keeps the box's place relative to the area's corner. With corners (10, 5) and (30, 5) and a
    // shift of (0, 1), cell (12, 7) becomes (32, 8).
    return {cell.x - from.x + to.x + rule->shift.x, cell.y - from.y + to.y + rule->shift.y};
}

int GetTboxPosMapId(const GameLib& app, Spot cell) {
    const int here = get(app, place::place_name);
    bool some_count = false;
    for (const SYSDAT::CountedArea& counted : SYSDAT::map_scroll_no_tbl) {
        if (counted.place != here) continue;
        if (counted.area == area_at(app, cell)) return here + 1;
        some_count = true;
    }
    return some_count ? -1 : 0;
}

void map_item_max_add(GameLib& app, PlaceNo place, int box) {
    if (box < 0 || box >= kMapBoxes) return;
    auto& rows = app.map_item_max_keep_tbl;
    // Rows fill from the front and a 0 marks a free one, so a place finds its own row before the
    // first free row. When the table is full, the box isn't counted.
    const auto row = std::ranges::find_if(
        rows, [&](const auto& r) { return r[0] == 0 || place == -1 || r[0] == place; });
    if (row == rows.end()) return;
    const int group = place == -1 ? get(app, place::place_name) : int{place};
    (*row)[0] = static_cast<std::int8_t>(group);
    // Nothing records which box was added, so a second call for the same box counts it twice.
    ++(*row)[1];
}

int map_item_max_get(const GameLib& app, PlaceNo place) {
    for (const auto& row : app.map_item_max_keep_tbl) {
        if (row[0] == place) return row[1];
    }
    return 0;
}

// Pass the current map: the positions that decide whether a box counts are those of the current
// map's cells.
int tbx_open_num_get(GameLib& app, MapNo map) {
    int open = 0;
    for (int box = 0; box < get_map_item_cnt(map); ++box) {
        if (!tbox_open_chk(app, map, box)) continue;
        open += GetTboxPosMapId(app, GetTboxPos(app, box)) != -1;
    }
    return open;
}

int closed_picture(int content) { return picture(content) ? picture(content)->closed : 0; }
int open_picture(int content) { return picture(content) ? picture(content)->open : 0; }

void tbox_chr_make(GameLib& app) {
    const int map = get(app, place::map);
    const int count = std::min(get_map_item_cnt(map), kMapBoxes);
    for (int box = 0; box < count && app.eveChrCnt < kFieldCharacters; ++box) {
        const TreasureBox& data = map_box(map, box);
        // A box takes its slot even if it isn't placed below. This keeps `num - tboxIdx` equal to
        // the box index, on which `tbx_open_set` relies.
        const int num = app.eveChrCnt++;
        app.sys->itemNumTbxTbl[box] = data.content;
        app.itemNumTbxTblMax = box + 1;
        // `tboxIdx` must be -1 before the first box of a visit, or it would keep pointing at an
        // old slot.
        if (app.tboxIdx == -1) app.tboxIdx = num;
        const Spot cell = GetTboxPos(app, box);
        // A coordinate of 0 or 255 means that the box has no position; `GetTboxPos` also returns
        // (0, 0) for a box without a cell.
        const bool placed = cell.x > 0 && cell.y > 0 && cell.x != 255 && cell.y != 255;
        if (!placed) continue;
        CharacterRecord record;
        record.x = cell.x;
        record.y = cell.y;
        record.image = image::plain_box;
        record.facing = 3;
        record.type = kind::box;
        record.movement = movement::stands;
        record.special = GetMapTboxIdx(map, box);
        record.box_place = GetTboxPosMapId(app, cell);
        gchr_Chara(app, num, record);
    }
}

void tbx_open_set(GameLib& app, int num) {
    const int box = num - app.tboxIdx;
    const bool known = box >= 0 && box < app.itemNumTbxTblMax && box < kMapBoxes;
    int image = known ? open_picture(app.sys->itemNumTbxTbl[box]) : 0;
    const int now = app.gchr_image_num[num];
    // Without a picture for the content, the two standard boxes switch to the next image number,
    // which shows them open. Any other image becomes 0.
    if (!image && (now == image::plain_box || now == image::fine_box)) image = now + 1;
    app.gchr_image_num[num] = static_cast<std::int16_t>(image);
    raise(app, num, flag::no_event);
}

// The frame count has to be set beforehand; a box whose count is 0 is left alone and stays.
void tbox_tmp_think(GameLib& app, int num) {
    constexpr int kBlinkingFrames = 5;
    std::int8_t& left = app.gchr_think_cnt[num];
    if (has(app, num, flag::off) || left < 1) return;
    --left;
    lower(app, num, flag::hidden);
    // Hides the box at 4, 2 and 0 and shows it at 5, 3 and 1. At 0 it is also switched off, so
    // later calls return early.
    if (left <= kBlinkingFrames && left % 2 == 0) raise(app, num, flag::hidden);
    if (left == 0) raise(app, num, flag::off);
}

void forget_map_boxes(GameLib& app) { app.map_item_max_keep_tbl = {}; }

}  // namespace seirinki
