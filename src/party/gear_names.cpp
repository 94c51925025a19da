#include "party/gear_names.h"

#include "common/text.h"
#include "data/tables/crafting.h"
#include "data/texts/items.h"
#include "party/gear_slots.h"

namespace seirinki {

std::string gear_name(int item, int level, int slots, NameForm form) {
    std::string name(ISTR::item_nam_tbl[item]);
    if (level != 0) name += "＋" + full_width(level);
    if (form == NameForm::plain) return name;
    const std::string colour = "%C" + std::to_string(GDAT::col_idx_tbl[slots]);
    return form == NameForm::screen ? colour + "%" + name + "%C0%" : colour + name + "%C0";
}

std::string gear_name(const GameLib& app, Gear gear, int position, NameForm form) {
    const Piece piece = piece_at(app, gear, position);
    if (piece.item < 0) return "";
    return gear_name(piece.item, gear_level(app, gear, position),
                     filled_slots(app, gear, piece.record), form);
}

}  // namespace seirinki
