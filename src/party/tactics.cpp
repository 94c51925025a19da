#include "party/tactics.h"

#include <algorithm>

#include "data/engine/menus.h"
#include "party/roster.h"
#include "state/save_layout.h"

namespace seirinki {

int GetCharaSakusenType(const GameLib& app, CharacterId character) {
    return std::clamp(get(app, saved::tactics_type[character]), 0, kCustomTactic);
}

int GetCharaSakusen(const GameLib& app, CharacterId character, int entry) {
    const int kind = SYSDAT::SakusenListNarabi[entry];
    const int type = GetCharaSakusenType(app, character);
    if (type != kCustomTactic) return SYSDAT::sakusen_type_tbl[type][kind];
    return std::clamp(get(app, saved::custom_tactics(kind, character)), 0, kNeverRating);
}

std::string_view GetSakusenName(const GameLib& app, CharacterId character) {
    return SYSDAT::sakusen_name_tbl[GetCharaSakusenType(app, character)];
}

void SetCharaSakusen(GameLib& app, CharacterId character, int step) {
    constexpr int kTacticCount = kCustomTactic + 1;
    const int type = (GetCharaSakusenType(app, character) + step + kTacticCount) % kTacticCount;
    set(app, saved::tactics_type[character], type);
}

void SetSakusenCustomValue(GameLib& app, CharacterId character, int entry, int step) {
    constexpr int kRatingCount = kNeverRating + 1;
    const SavedValue rating = saved::custom_tactics(SYSDAT::SakusenListNarabi[entry], character);
    set(app, rating, (get(app, rating) + step + kRatingCount) % kRatingCount);
}

void SetAllSakusen(GameLib& app, int type) {
    for (int slot = 0; slot < kPartySlots; ++slot) {
        const CharacterId member = GetCharaID(app, slot);
        if (member >= 0) set(app, saved::tactics_type[member], type);
    }
}

int GetSakusenTypeTblTotalValue(const GameLib& app, CharacterId character) {
    int total = 0;
    for (int entry = 0; entry < SYSDAT::SakusenListNarabi.size(); ++entry) {
        const int weight = kNeverRating - GetCharaSakusen(app, character, entry);
        total += weight;
    }
    return std::max(1, total);  // the caller divides by the total
}

}  // namespace seirinki
