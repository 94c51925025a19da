/*
 * Reads the values of the play record from the save and lists them as text in the same row order
 * as their names.
 */
#include "ui/data/play_record.h"

#include "data/tables/menus.h"
#include "data/texts/names.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// How a value is calculated from the save (`PlayRecord::width`).
enum RecordFormat : int { kOneShort, kTwoShorts, kOneShortPlusOne, kThreeShorts };

}  // namespace

std::int64_t JouhouDataGet(const GameLib& app, int row) {
    const PlayRecord record = GDAT::jyouhouHensuuTbl[row];
    // `width` is a format, not a size: 2 reads a single 16-bit value and adds 1, so a stored 4 is
    // returned as 5.
    switch (record.width) {
        case kOneShort:
            return get(app, saved::save16(record.variable));
        case kTwoShorts:
            return get(app, saved::save32(record.variable));
        case kOneShortPlusOne:
            return get(app, saved::save16(record.variable)) + 1;
        case kThreeShorts:
        default:
            return get(app, saved::save48(record.variable));
    }
}

int GetRecordMax() { return MSTR::jyouhouStrTbl.size(); }

std::vector<std::string> GetRecordName() {
    return {MSTR::jyouhouStrTbl.begin(), MSTR::jyouhouStrTbl.end()};
}

std::vector<std::string> GetRecordNum(const GameLib& app) {
    std::vector<std::string> values;
    // The number of names sets the number of rows, so `jyouhouHensuuTbl` needs a row for each
    // name.
    for (int row = 0; row < GetRecordMax(); ++row) {
        values.push_back(std::to_string(JouhouDataGet(app, row)));
    }
    return values;
}

}  // namespace seirinki
