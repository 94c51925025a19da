#include "party/roster.h"

#include "party/grid_move.h"
#include "platform/saves.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kRosterColumns = kGridColumns, kNobody = 99;

int find(const GameLib& app, const PlaceList& places, int value, int count, int absent) {
    for (int i = 0; i < count; ++i)
        if (get(app, places[i]) == value) return i;
    return absent;
}

int filled(const GameLib& app, const PlaceList& places) {
    int count = 0;
    for (int i = 0; i < places.count; ++i) count += get(app, places[i]) >= 0;
    return count;
}

GridMove move_in_roster(const GameLib& app, int to, int from) {
    return {to, from, [&](int cell) { return GetNarabiPosChr(app, cell); }};
}

}  // namespace

CharacterNo GetCharaID(const GameLib& app, SlotNo slot) {
    return slot >= 0 && slot < place::party_slots.count ? get(app, place::party_slots[slot]) : -1;
}

void SetCharaID(GameLib& app, SlotNo slot, CharacterNo character) {
    set(app, place::party_slots[slot], character);
    set(app, place::line_up[slot], character);
}

int leader_num_get(const GameLib& app) { return filled(app, place::party_slots); }

int player_num_get(const GameLib& app, int mode, int save_no) {
    if (mode < 1 || mode == 2) return filled(app, place::line_up);
    const auto& saved = app.sav_tmp_dat.at(static_cast<std::size_t>(save_no));
    if (saved[slot_entry::state] == 0) return 0;
    int count = 0;
    while (count < kRosterColumns && saved[slot_entry::character + count] >= 0) ++count;
    return count;
}

SlotNo hen_tairetu_idx_get(const GameLib& app, CharacterNo character, int absent) {
    return find(app, place::party_slots, character, kRosterColumns, absent);
}

int hen_narabi_idx_get(const GameLib& app, CharacterNo character, int absent) {
    return find(app, place::line_up, character, kRosterColumns, absent);
}

SlotNo tairetu_idx_get(const GameLib& app, CharacterNo character, bool kept) {
    return find(app, kept ? place::kept_party_slots : place::party_slots, character, kRosterColumns,
                -1);
}

SlotNo GetCharaIdx(const GameLib& app, CharacterNo character) {
    return find(app, place::party_slots, character, player_num_get(app), -1);
}

int sav_tairetu_idx_get(const GameLib& app, CharacterNo character, int save_no) {
    const auto& saved = app.sav_tmp_dat.at(static_cast<std::size_t>(save_no));
    for (int i = 0; i < kRosterColumns; ++i)
        if (saved[slot_entry::character + i] == character) return i;
    return -1;
}

void tairetu_tandoku_chk(GameLib& app) {
    if (tairetu_num_get(app) != 1) return;
    int slot = 0;
    while (GetCharaID(app, slot) < 0) ++slot;
    const int character = GetCharaID(app, slot);
    set(app, place::party_slots[slot], -1);
    set(app, place::party_slots[0], character);
}

void hen_player_reset(GameLib& app) {
    int next = 0;
    for (int i = 0; i < kRosterColumns; ++i) set(app, place::line_up[i], -1);
    for (int i = 0; i < kRosterColumns; ++i) {
        const int character = GetCharaID(app, i);
        if (character >= 0 && character < kCharacters) set(app, place::line_up[next++], character);
    }
    const int leader = get(app, place::leader);
    if (leader >= 0 && hen_narabi_idx_get(app, leader) >= 0) return;
    set(app, place::leader, get(app, place::line_up[0]));
    for (const auto step : app.sys->leader_changed) step(app);
}

void SetNarabiPos(GameLib& app, CharacterNo character, CellNo cell) {
    if (character < 0) return;
    set(app, place::grid_row[character], cell / kRosterColumns);
    set(app, place::grid_column[character], cell % kRosterColumns);
    SetCharaID(app, cell % kRosterColumns, character);
}

CharacterNo GetNarabiPosChr(const GameLib& app, CellNo cell) {
    for (int slot = 0; slot < kRosterColumns; ++slot) {
        const int character = GetCharaID(app, slot);
        if (character >= 0 && cell_of(app, character) == cell) return character;
    }
    return -1;
}

void ChangeNarabiPos(GameLib& app, int to, int from) {
    const GridMove move = move_in_roster(app, to, from);
    if (move.mover < 0) return;
    SetNarabiPos(app, move.there, from);
    SetNarabiPos(app, move.mover, to);
}

bool IsNarabiFowardChrNone(const GameLib& app, int from, int to) {
    const GridMove move = move_in_roster(app, to, from);
    for (int slot = 0; slot < kRosterColumns; ++slot) {
        const int character = GetCharaID(app, slot);
        if (character >= 0 && move.cell_after(character, cell_of(app, character)) < kRosterColumns)
            return false;
    }
    return true;
}

void set_party_work(GameLib& app, int top) {
    int first = kNobody;
    if (top == 0)
        first = get(app, place::line_up[0]);
    else if (top != kNobody)
        first = find(app, place::party_field_characters, top, kCharacters, kNobody);

    set(app, place::party_work_order[0], top == kNobody ? 0 : first);
    for (int i = 1, next = 0; i < kCharacters; ++i) {
        if (next == get(app, place::party_work_order[0])) ++next;
        set(app, place::party_work_order[i], first == kNobody && top != kNobody ? kNobody : next++);
    }
}

CellNo cell_of(const GameLib& app, CharacterNo character) {
    return get(app, place::grid_row[character]) * kRosterColumns +
           get(app, place::grid_column[character]);
}

}  // namespace seirinki
