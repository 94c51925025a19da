#include "ui/data/play_record.h"

#include "data/tables/menus.h"
#include "data/texts/names.h"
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

int GetRecordMax() { return MSTR::jyouhouStrTbl.size(); }

std::vector<std::string> GetRecordName() {
    return {MSTR::jyouhouStrTbl.begin(), MSTR::jyouhouStrTbl.end()};
}

std::vector<std::string> GetRecordNum(const GameLib& app) {
    std::vector<std::string> figures;
    for (int row = 0; row < GetRecordMax(); ++row) {
        figures.push_back(std::to_string(JouhouDataGet(app, row)));
    }
    return figures;
}

}  // namespace seirinki
