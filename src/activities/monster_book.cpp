/*
 * Builds the list and the pages of the monster book. One table gives the order of the rows:
 * negative entries are headings for habitats, and the entries after a heading are its monsters.
 * Names stay hidden until the monster is met or the habitat is known. A page takes its numbers
 * from the battle code, by loading the monster as if for a fight and scaling its values by level.
 */
#include "activities/monster_book.h"

#include <algorithm>
#include <utility>

#include "battle/flow/enemies.h"
#include "common/clear.h"
#include "data/tables/enemies.h"
#include "data/tables/monster_book.h"
#include "data/texts/names.h"
#include "party/gold_and_statistics.h"
#include "party/names.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// The kind decides where `index` points: to a 16-bit value or a byte in the save, or to a warp
// point. Any other kind has no condition and counts as unlocked.
bool is_habitat_unlocked(const GameLib& app, int habitat) {
    const BookUnlock unlock = GDAT::mon_zukan_kaihou_tbl[habitat];
    switch (unlock.kind) {
        case BookUnlock::saved_short:
            return get(app, saved::save16(unlock.index)) >= unlock.value;
        case BookUnlock::saved_byte:
            return get(app, saved::save_byte(unlock.index)) >= unlock.value;
        case BookUnlock::warp_point:
            return get(app, saved::open_warp_points[unlock.index]) != 0;
        default:
            return true;
    }
}

/// Loads a monster into the first row of `monster_dat_tbl`, as for a battle against this monster
/// alone.
void load_single_enemy(GameLib& app, int monster) {
    const FieldRestorer kept(app.now_monster_group_tbl);
    std::ranges::fill(app.now_monster_group_tbl, -1);
    // Must come after the fill, which would erase it, and before `BtlEmySet`, so that the group
    // holds only this monster.
    app.now_monster_group_tbl[0] = static_cast<std::int16_t>(monster);
    BtlEmySet(app);
}

/// `row` is the row of the heading in the monster book, `heading` the table's entry for it.
BookRow heading_row(const GameLib& app, int row, int heading) {
    // Passes the row instead of the heading's own value, because the check has to look at the rows
    // that follow.
    const bool is_known = IsZuaknMapNameDraw(app, row);
    const std::string_view name = MSTR::seisoku_point_name[GDAT::habitat_of_heading(heading)];
    return {.monster = heading,
            .name = std::string(is_known ? name : "未発見のエリア"),
            .is_met = is_known};
}

BookRow monster_row(const GameLib& app, int monster) {
    const bool met = IsEmyZukanTouroku(app, monster);
    return {.monster = monster,
            .name = met ? get_pname_chg(app, MSTR::monster_name_tbl[monster])
                        : "？？？？？？？？？？？",
            .element = GDAT::monster_dat_tbl2[monster].element,
            .is_met = met,
            .is_unread = met && !get(app, saved::monster_page_read[monster])};
}

}  // namespace

// `heading` is a row number in the table. A heading is shown only if its habitat is unlocked and
// at least one monster below it has been met.
bool IsZuaknMapNameDraw(const GameLib& app, int heading) {
    const auto& rows = GDAT::mon_zukan_narabi_tbl2;
    if (!is_habitat_unlocked(app, GDAT::habitat_of_heading(rows[heading]))) return false;
    // The bound is tested before the table is read, so the last habitat ends at the end of the
    // table and the others end at the next heading.
    const auto is_monster = [&](int row) { return row < rows.size() && rows[row] >= 0; };
    for (int row = heading + 1; is_monster(row); ++row)
        if (IsEmyZukanTouroku(app, rows[row])) return true;
    return false;
}

std::vector<BookRow> GetZukanList(const GameLib& app) {
    std::vector<BookRow> rows;
    for (const int entry : GDAT::mon_zukan_narabi_tbl2) {
        const bool is_heading = entry < 0;
        // Before the row is added, the size of `rows` equals the position of `entry` in the table.
        // This holds only as long as every entry adds exactly one row.
        rows.push_back(is_heading ? heading_row(app, static_cast<int>(rows.size()), entry)
                                  : monster_row(app, entry));
    }
    return rows;
}

int GetZukanNum(const GameLib& app) {
    // Headings are excluded first, because their negative values aren't monster numbers.
    return static_cast<int>(std::ranges::count_if(GDAT::mon_zukan_narabi_tbl2, [&](int monster) {
        return monster >= 0 && IsEmyZukanTouroku(app, monster);
    }));
}

void SetZukanNewFlag(GameLib& app, int monster, bool is_new) {
    set(app, saved::monster_page_read[monster], !is_new);
}

BookPage book_page(GameLib& app, int monster) {
    constexpr int kMetalBody = -1, kMaxHp = 99'999'999;
    // Must run before `row` is used, since it fills the first row of `monster_dat_tbl`. That row
    // isn't put back afterwards.
    load_single_enemy(app, monster);
    const auto& row = app.monster_dat_tbl[0];
    auto levels = GetBtlEmyParamLvTbl(app, app.btl_ply_max, row[enemy_row::level]);
    // Monsters that only fight in arenas always have the level from the table, except on the
    // easiest difficulty.
    if (get(app, saved::difficulty) && GDAT::tougijyou_senyou_monster.contains(monster))
        levels.fill(row[enemy_row::level]);
    // Each value has its own level, so `column` selects both the level and the kind of value to
    // compute from the table's number.
    const auto value = [&](int row_index, std::size_t column) {
        return BtlEmyDataGet(row[row_index], levels[column], static_cast<int>(column));
    };
    // The table marks monsters with a metal body by their defence. Their HP don't depend on their
    // level.
    const bool has_fixed_hp = row[enemy_row::def] == kMetalBody;
    // Fixed HP are taken from the table unscaled. The upper limit below applies to both cases.
    const int hp = has_fixed_hp ? row[enemy_row::hp] : value(enemy_row::hp, enemy_value::hp);
    // `appearance` packs two numbers: the low byte is the image and the bits above it are the
    // colour, so 0x0305 gives image 5 and colour 3.
    return {.hp = std::min(hp, kMaxHp),
            .exp = value(enemy_row::exp, enemy_value::exp),
            .gold = value(enemy_row::gold, enemy_value::gold),
            .drops = {row[enemy_row::drop], row[enemy_row::rare_drop], row[enemy_row::best_drop]},
            .image = row[enemy_row::appearance] & 0xff,
            .colour = row[enemy_row::appearance] >> 8,
            .traits = row[enemy_row::traits]};
}

}  // namespace seirinki
