/*
 * Keeps the party's members, their battle positions, their line-up and the leader consistent in
 * the save. The party slots are the main record: moves on the grid write a character's row and
 * column and then the slot of that column, and `hen_player_reset` derives the gapless line-up and,
 * if needed, a new leader from the slots. After slots have changed, it has to run before code
 * relies on the line-up's order. Lookups by character share one linear search and differ in the
 * list and the number of entries they search.
 */
#include "party/roster.h"

#include "party/grid_move.h"
#include "platform/saves.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRosterColumns = kGridColumns;

// Returns the first match among the first `count` entries. Empty entries hold -1, so searching for
// -1 finds the first gap instead of returning `default_value`.
int find_character_index(const GameLib& app, const SavedList& slots, int value, int count,
                         int default_value) {
    for (int i = 0; i < count; ++i)
        if (get(app, slots[i]) == value) return i;
    return default_value;
}

// Looks at the whole list, so gaps between members don't end the count.
int filled_count(const GameLib& app, const SavedList& slots) {
    int count = 0;
    for (int i = 0; i < slots.count; ++i) count += get(app, slots[i]) >= 0;
    return count;
}

int saved_party_size(const GameLib& app, int save_no) {
    const auto& saved = app.sav_tmp_dat.at(static_cast<std::size_t>(save_no));
    if (saved[slot_entry::state] == 0) return 0;
    // Unlike `filled_count`, this stops at the first negative entry.
    int count = 0;
    while (count < kRosterColumns && saved[slot_entry::character + count] >= 0) ++count;
    return count;
}

constexpr int kNoCharacter = 99;  ///< in `saved::script_party_order`

/// Returns the character that comes first in the order set by `set_party_work`, or `kNoCharacter`
/// if the character isn't on the map. `top` is a person on the map, or one of two special values.
int first_script_character(const GameLib& app, int top) {
    // 99 has two meanings here: as `top` it selects character 0, but as a result it is
    // `kNoCharacter`.
    constexpr int kFirstOfLineUp = 0, kCharacter0 = 99;
    if (top == kCharacter0) return 0;
    if (top == kFirstOfLineUp) return get(app, saved::line_up[0]);
    return find_character_index(app, saved::story_field_characters, top, kCharacters, kNoCharacter);
}

GridMove roster_move(const GameLib& app, int to, int from) {
    return {to, from, [&](int cell) { return GetNarabiPosChr(app, cell); }};
}

/// Makes the first character of the line-up the leader if the current leader isn't in it.
void replace_missing_leader(GameLib& app) {
    // The sign test is needed because a leader of -1 would match an empty line-up entry and seem
    // to be present. The callbacks run after the new leader is stored, so they can read it.
    const int leader = get(app, saved::leader);
    if (leader >= 0 && hen_narabi_idx_get(app, leader) >= 0) return;
    set(app, saved::leader, get(app, saved::line_up[0]));
    for (const auto callback : app.sys->after_leader_change) callback(app);
}

}  // namespace

CharacterId GetCharaID(const GameLib& app, PartySlot slot) {
    return slot >= 0 && slot < saved::party_slots.count ? get(app, saved::party_slots[slot]) : -1;
}

void SetCharaID(GameLib& app, PartySlot slot, CharacterId character) {
    set(app, saved::party_slots[slot], character);
    set(app, saved::line_up[slot], character);
}

int leader_num_get(const GameLib& app) { return filled_count(app, saved::party_slots); }

int player_num_get(const GameLib& app, int mode, int save_no) {
    constexpr int kPartyOfSave = 1;
    return mode == kPartyOfSave ? saved_party_size(app, save_no)
                                : filled_count(app, saved::line_up);
}

PartySlot hen_tairetu_idx_get(const GameLib& app, CharacterId character, int default_value) {
    return find_character_index(app, saved::party_slots, character, kRosterColumns, default_value);
}

int hen_narabi_idx_get(const GameLib& app, CharacterId character, int default_value) {
    return find_character_index(app, saved::line_up, character, kRosterColumns, default_value);
}

PartySlot tairetu_idx_get(const GameLib& app, CharacterId character, bool saved_copy) {
    return find_character_index(app, saved_copy ? saved::stored_party_slots : saved::party_slots,
                                character, kRosterColumns, -1);
}

// The limit is the line-up's member count. With slots 0, -1, 2 there are two members, so character
// 2 in slot 2 isn't found.
PartySlot GetCharaIdx(const GameLib& app, CharacterId character) {
    return find_character_index(app, saved::party_slots, character, player_num_get(app), -1);
}

int sav_tairetu_idx_get(const GameLib& app, CharacterId character, int save_no) {
    const auto& saved = app.sav_tmp_dat.at(static_cast<std::size_t>(save_no));
    for (int i = 0; i < kRosterColumns; ++i)
        if (saved[slot_entry::character + i] == character) return i;
    return -1;
}

void tairetu_tandoku_chk(GameLib& app) {
    if (tairetu_num_get(app) != 1) return;
    // The check above guarantees one filled slot, so the search ends. The old slot is cleared
    // before slot 0 is written; in the opposite order, a member already in slot 0 would be erased.
    int slot = 0;
    while (GetCharaID(app, slot) < 0) ++slot;
    const int character = GetCharaID(app, slot);
    set(app, saved::party_slots[slot], -1);
    set(app, saved::party_slots[0], character);
}

// Slots 3, -1, 1 become the line-up 3, 1, followed by -1 in the remaining entries. The leader is
// checked last because that check searches the rebuilt line-up.
void hen_player_reset(GameLib& app) {
    int next = 0;
    for (int i = 0; i < kRosterColumns; ++i) set(app, saved::line_up[i], -1);
    for (int i = 0; i < kRosterColumns; ++i) {
        const int character = GetCharaID(app, i);
        if (character >= 0 && character < kCharacters) set(app, saved::line_up[next++], character);
    }
    replace_missing_leader(app);
}

// The cell's column is also the party slot: cell 8 is row 1, column 2, so the character goes into
// slot 2. A negative character is ignored, which lets `ChangeNarabiPos` pass on a displaced
// character without checking it.
void SetNarabiPos(GameLib& app, CharacterId character, FormationCell cell) {
    if (character < 0) return;
    set(app, saved::battle_row[character], cell / kRosterColumns);
    set(app, saved::battle_column[character], cell % kRosterColumns);
    SetCharaID(app, cell % kRosterColumns, character);
}

// Row and column are stored per character, so the search goes through the party slots and ignores
// positions kept for characters outside the party.
CharacterId GetNarabiPosChr(const GameLib& app, FormationCell cell) {
    for (int slot = 0; slot < kRosterColumns; ++slot) {
        const int character = GetCharaID(app, slot);
        if (character >= 0 && grid_cell(app, character) == cell) return character;
    }
    return -1;
}

void ChangeNarabiPos(GameLib& app, int to, int from) {
    // The move is worked out before anything is written, because its lookup reads the same slots
    // and positions that the two calls below change.
    const GridMove move = roster_move(app, to, from);
    if (move.mover < 0) return;
    SetNarabiPos(app, move.displaced_character, from);
    SetNarabiPos(app, move.mover, to);
}

// Tries the move without saving it, by asking where each member would stand afterwards. The
// parameters are `from`, `to`, the reverse of `ChangeNarabiPos`.
bool IsNarabiFowardChrNone(const GameLib& app, int from, int to) {
    const GridMove move = roster_move(app, to, from);
    for (int slot = 0; slot < kRosterColumns; ++slot) {
        const int character = GetCharaID(app, slot);
        if (character >= 0 && is_front_row(move.cell_after(character, grid_cell(app, character))))
            return false;
    }
    return true;
}

void set_party_work(GameLib& app, int top) {
    const int first = first_script_character(app, top);
    set(app, saved::script_party_order[0], first);
    // The other characters follow by number.
    int next = 0;
    for (int i = 1; i < kCharacters; ++i) {
        // Skips the character already stored at index 0: if `first` is 2, the order is 2, 0, 1, 3,
        // 4, 5. `kNoCharacter` never equals `next`, which stays below 6.
        if (next == first) ++next;
        set(app, saved::script_party_order[i], first == kNoCharacter ? kNoCharacter : next);
        ++next;
    }
}

// Reverses the split in `SetNarabiPos`: row 1, column 2 gives cell 8 again.
FormationCell grid_cell(const GameLib& app, CharacterId character) {
    return get(app, saved::battle_row[character]) * kRosterColumns +
           get(app, saved::battle_column[character]);
}

}  // namespace seirinki
