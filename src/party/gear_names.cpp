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
    const std::string colour = "%C" + std::to_string(GDAT::col_idx_tbl[filled_slots]);
    return markup == NameMarkup::screen ? colour + "%" + name + "%C0%" : colour + name + "%C0";
}

std::string gear_name(const GameLib& app, GearKind gear, int position, NameMarkup markup) {
    const GearPiece piece = gear_piece_at(app, gear, position);
    if (piece.item < 0) return "";
    return gear_name(piece.item, gear_level(app, gear, position),
                     filled_slot_count(app, gear, piece.data_id), markup);
}

}  // namespace seirinki
