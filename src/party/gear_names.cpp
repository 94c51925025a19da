/*
 * Turns a piece of gear into its display text: the overload that takes a position looks up the
 * item, level and filled slots, then leaves the formatting to the other one.
 */
#include "party/gear_names.h"

#include "common/text.h"
#include "data/tables/crafting.h"
#include "data/texts/items.h"
#include "party/gear_slots.h"

namespace seirinki {

std::string gear_name(int item, int level, int filled_slots, NameMarkup markup) {
    std::string name(ISTR::item_nam_tbl[item]);
    if (level != 0) name += "＋" + full_width(level);
    if (markup == NameMarkup::plain) return name;
    const std::string colour = std::to_string(GDAT::col_idx_tbl[filled_slots]);
    const char* code_end = markup == NameMarkup::screen ? "%" : "";
    // With colour 5, `screen` gives "%C5%name%C0%" and `message` gives "%C5name%C0".
    return "%C" + colour + code_end + name + "%C0" + code_end;
}

std::string gear_name(const GameLib& app, GearKind gear, int position, NameMarkup markup) {
    const GearPiece piece = gear_piece_at(app, gear, position);
    // An item of -1 must not reach the name table as an index.
    if (piece.item < 0) return "";
    return gear_name(piece.item, gear_level(app, gear, position),
                     filled_slot_count(app, gear, piece.data_id), markup);
}

}  // namespace seirinki
