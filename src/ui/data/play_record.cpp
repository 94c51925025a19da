#include "ui/data/play_record.h"

#include "data/tables/menus.h"
#include "state/save_map.h"

namespace seirinki {

std::int64_t JouhouDataGet(const GameLib& app, int row) {
    const PlayRecord figure = GDAT::jyouhouHensuuTbl[row];
    switch (figure.width) {
        case 0:
            return get(app, place::save16(figure.element));
        case 1:
            return get(app, place::save32(figure.element));
        case 2:
            return get(app, place::save16(figure.element)) + 1;
        default:
            return get(app, place::save48(figure.element));
    }
}

}  // namespace seirinki
