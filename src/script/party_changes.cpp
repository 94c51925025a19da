#include "script/party_changes.h"

#include "party/equip.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kNobody = -1;

bool anybody_stands(const GameLib& app) {
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = get(app, place::line_up[i]);
        if (character != kNobody && get(app, place::hp[character]) > 0) return true;
    }
    return false;
}

/// Lists of six values each: the current ones, and the stored copy.
struct KeptParty {
    PlaceList live, kept;
};
constexpr KeptParty kKept[] = {
    {place::line_up, place::kept_line_up},
    {place::party_slots, place::kept_party_slots},
    {place::grid_row, place::kept_formation_rows},
    {place::grid_column, place::kept_grid_columns},
};

void show_leader(GameLib& app) {
    for (const auto step : app.sys->leader_changed) step(app);
}

/// Takes off a character's vest if it works against another vest in the party. Some vests keep
/// monsters away, others attract them.
void take_off_opposite_vest(GameLib& app, CharacterNo character) {
    constexpr int kArmour = 1;
    if (encountSoubiCheck(app, GetCharaArmorItemID(app, character), character))
        item_soubi_sub(app, kArmour, kTakeOff, character);
}

/// Stores the party's current positions as the free formation, which has the number 0.
void note_free_formation(GameLib& app) {
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = GetCharaID(app, i);
        if (character >= 0) SetJinkeiChrPos(app, 0, character, cell_of(app, character));
    }
}

/// Updates the free formation. A party of six also takes up the current formation. Call when the
/// members of the party have changed.
void line_up_again(GameLib& app) {
    hen_player_reset(app);
    note_free_formation(app);
    if (player_num_get(app) < kCharacters) return;
    SetJinkeiBtlPos(app, GetJinkeiState(app));
    form_up(app);
}

}  // namespace

void join_party(GameLib& app, CharacterNo character) {
    if (character < 0 || character >= kCharacters) return;
    if (hen_tairetu_idx_get(app, character) != kNobody) return;
    const int slot = hen_tairetu_idx_get(app, kNobody);
    if (slot == kNobody) return;
    set(app, place::party_slots[slot], character);
    set(app, place::grid_column[character], slot);
    line_up_again(app);
    take_off_opposite_vest(app, character);
}

void leave_party(GameLib& app, CharacterNo character) {
    const int slot = hen_tairetu_idx_get(app, character);
    if (character < 0 || slot == kNobody) return;
    for (int i = slot; i < kPartySlots; ++i) {
        const int next = i + 1 < kPartySlots ? get(app, place::party_slots[i + 1]) : kNobody;
        set(app, place::party_slots[i], next);
        if (next != kNobody) set(app, place::grid_column[next], i);
    }
    line_up_again(app);
    const int first = get(app, place::line_up[0]);
    if (first != kNobody && !anybody_stands(app)) set(app, place::hp[first], 1);
}

void keep_party(GameLib& app) {
    for (const auto& [live, kept] : kKept) {
        for (int i = 0; i < kPartySlots; ++i) set(app, kept[i], get(app, live[i]));
    }
    set(app, place::kept_leader, get(app, place::leader));
    set(app, place::kept_formation, get(app, place::formation));
}

void restore_party(GameLib& app) {
    for (const auto& [live, kept] : kKept) {
        for (int i = 0; i < kPartySlots; ++i) set(app, live[i], get(app, kept[i]));
    }
    set(app, place::leader, get(app, place::kept_leader));
    set(app, place::formation, get(app, place::kept_formation));
    note_free_formation(app);
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = get(app, place::line_up[i]);
        if (character != kNobody) take_off_opposite_vest(app, character);
    }
    show_leader(app);
}

void heal_member(GameLib& app, CharacterNo character) {
    set(app, place::hp[character], chr_para_get(app, character, StatValue::max_hp));
    set(app, place::ep[character], chr_para_get(app, character, StatValue::max_ep));
}

void heal_party(GameLib& app) {
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = get(app, place::line_up[i]);
        if (character != kNobody) heal_member(app, character);
    }
}

}  // namespace seirinki
