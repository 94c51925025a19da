#include "party/tactics.h"

#include <algorithm>

#include "data/engine/menus.h"
#include "party/roster.h"
#include "state/save_map.h"

namespace seirinki {

int GetCharaSakusenType(const GameLib& app, CharacterNo character) {
    return std::clamp(get(app, place::tactics_type[character]), 0, kOwnTactic);
}

int GetCharaSakusen(const GameLib& app, CharacterNo character, int entry) {
    const int kind = SYSDAT::SakusenListNarabi[entry];
    const int type = GetCharaSakusenType(app, character);
    if (type != kOwnTactic) return SYSDAT::sakusen_type_tbl[type][kind];
    return std::clamp(get(app, place::custom_tactics(kind, character)), 0, kNeverDone);
}

std::string_view GetSakusenName(const GameLib& app, CharacterNo character) {
    return SYSDAT::sakusen_name_tbl[GetCharaSakusenType(app, character)];
}

void SetCharaSakusen(GameLib& app, CharacterNo character, int step) {
    constexpr int kTypes = kOwnTactic + 1;
    const int type = (GetCharaSakusenType(app, character) + step + kTypes) % kTypes;
    set(app, place::tactics_type[character], type);
}

void SetSakusenCustomValue(GameLib& app, CharacterNo character, int entry, int step) {
    constexpr int kRatingCount = kNeverDone + 1;
    const Place rating = place::custom_tactics(SYSDAT::SakusenListNarabi[entry], character);
    set(app, rating, (get(app, rating) + step + kRatingCount) % kRatingCount);
}

void SetAllSakusen(GameLib& app, int type) {
    for (int slot = 0; slot < kPartySlots; ++slot) {
        const CharacterNo member = GetCharaID(app, slot);
        if (member >= 0) set(app, place::tactics_type[member], type);
    }
}

int GetSakusenTypeTblTotalValue(const GameLib& app, CharacterNo character) {
    int sum = 0;
    for (int entry = 0; entry < SYSDAT::SakusenListNarabi.size(); ++entry) {
        sum += kNeverDone - GetCharaSakusen(app, character, entry);
    }
    return std::max(1, sum);
}

}  // namespace seirinki
