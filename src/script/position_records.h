#pragma once

#include "data/engine/scripts.h"
#include "state/save_layout.h"

namespace seirinki {

/// Scripts record the position of a character, so that they can send the character back there
/// later.
struct PositionRecord {
    SavedValue character, x, y, facing;
};

inline int position_record_count() { return SYSDAT::HenChrIdxChgTbl.size(); }
inline PositionRecord position_record(int i) {
    const List<int> row = SYSDAT::HenChrIdxChgTbl[i];
    return {saved::save16(row[0]), saved::save16(row[1]), saved::save16(row[2]),
            saved::save16(row[3])};
}

}  // namespace seirinki
