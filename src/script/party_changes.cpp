/*
 * Adds and removes party members, keeps one stored copy of the party's arrangement, and heals its
 * members. Joining and leaving edit `party_slots` and `battle_column`, then bring the formations
 * up to date. Healing and the check for living members go through `line_up` instead. Some lists
 * are indexed by slot and others by character, so an empty slot must be ruled out before its
 * content is used as an index.
 */
#include "script/party_changes.h"

#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Marks an empty slot. Searching the party for this value therefore finds a free slot.
constexpr int kNobody = -1;

bool has_living_member(const GameLib& app) {
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = get(app, saved::line_up[i]);
        // The test for `kNobody` must come first, since -1 can't be an index into `hp`.
        if (character != kNobody && get(app, saved::hp[character]) > 0) return true;
    }
    return false;
}

/// Lists of six values each: the current ones, and the stored copy.
struct StoredList {
    SavedList current, stored;
};
// `store_party` and `restore_party` both loop over these rows, so a list added here is copied in
// both directions. The leader and the formation are single values and are copied separately.
constexpr StoredList kStoredLists[] = {
    {saved::line_up, saved::stored_line_up},
    {saved::party_slots, saved::stored_party_slots},
    {saved::battle_row, saved::stored_battle_rows},
    {saved::battle_column, saved::stored_battle_columns},
};

void notify_leader_changed(GameLib& app) {
    for (const auto callback : app.sys->after_leader_change) callback(app);
}

/// Takes off a character's vest if it works against another vest in the party. Some vests keep
/// monsters away, others attract them.
void unequip_conflicting_vest(GameLib& app, CharacterId character) {
    // The check gets the armour that the character is wearing now. Only this character's vest
    // comes off; the others keep theirs.
    constexpr int kArmourSlot = 1;
    if (encountSoubiCheck(app, GetCharaArmorItemID(app, character), character))
        item_soubi_sub(app, kArmourSlot, kUnequip, character);
}

/// Stores the party's current positions as the free formation.
void store_free_formation(GameLib& app) {
    constexpr int kFreeFormation = 0;
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = GetCharaID(app, i);
        if (character >= 0)
            SetJinkeiChrPos(app, kFreeFormation, character, grid_cell(app, character));
    }
}

/// Updates the free formation. A party of six also takes up the current formation. Call when the
/// members of the party have changed.
void update_formations(GameLib& app) {
    hen_player_reset(app);
    store_free_formation(app);
    // With fewer members, only the free formation is updated.
    if (player_num_get(app) < kCharacters) return;
    SetJinkeiBtlPos(app, GetJinkeiState(app));
    init_standard_formation(app);
}

}  // namespace

void join_party(GameLib& app, CharacterId character) {
    // Also keeps out -1, for which the search below would look for an empty slot instead of a
    // member.
    if (character < 0 || character >= kCharacters) return;
    const bool is_member = hen_tairetu_idx_get(app, character) != -1;
    if (is_member) return;
    const int free_slot = hen_tairetu_idx_get(app, kNobody);
    // The party is full, so nothing changes.
    if (free_slot == -1) return;
    set(app, saved::party_slots[free_slot], character);
    set(app, saved::battle_column[character], free_slot);
    update_formations(app);
    // Runs after the character has a slot. In a conflict the newcomer loses the vest, not the
    // members who were there before.
    unequip_conflicting_vest(app, character);
}

void leave_party(GameLib& app, CharacterId character) {
    const int slot = hen_tairetu_idx_get(app, character);
    // A negative character is rejected even if a slot was found, because -1 matches empty slots.
    if (character < 0 || slot == -1) return;
    // The other members move up.
    for (int i = slot; i < kPartySlots; ++i) {
        // Slots 4, 2, 5, -1, -1, -1 become 4, 5, -1, -1, -1, -1 when character 2 leaves. The last
        // slot has no successor and becomes empty.
        const int next = i + 1 < kPartySlots ? get(app, saved::party_slots[i + 1]) : kNobody;
        set(app, saved::party_slots[i], next);
        // A member's column follows the slot, so in this example character 5 moves from column 2
        // to column 1.
        if (next != kNobody) set(app, saved::battle_column[next], i);
    }
    update_formations(app);
    // A party without a living member couldn't continue.
    const int first = get(app, saved::line_up[0]);
    // The first in the line-up is revived with 1 HP. An empty party is left alone.
    if (first != kNobody && !has_living_member(app)) set(app, saved::hp[first], 1);
}

// Overwrites the copy stored before, as there is only one. HP, EP and equipment aren't part of it.
void store_party(GameLib& app) {
    for (const auto& [current, stored] : kStoredLists) {
        for (int i = 0; i < kPartySlots; ++i) set(app, stored[i], get(app, current[i]));
    }
    set(app, saved::stored_leader, get(app, saved::leader));
    set(app, saved::stored_formation, get(app, saved::formation));
}

// Leaves the stored copy intact, so it can be restored again.
void restore_party(GameLib& app) {
    for (const auto& [current, stored] : kStoredLists) {
        for (int i = 0; i < kPartySlots; ++i) set(app, current[i], get(app, stored[i]));
    }
    set(app, saved::leader, get(app, saved::stored_leader));
    set(app, saved::formation, get(app, saved::stored_formation));
    // The free formation isn't in the copy, so it is rebuilt from the positions just restored.
    store_free_formation(app);
    // Equipment isn't restored with the party, so vests that didn't meet before may now be worn
    // together.
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = get(app, saved::line_up[i]);
        if (character != kNobody) unequip_conflicting_vest(app, character);
    }
    // Comes last, so that the callbacks see the party fully restored.
    notify_leader_changed(app);
}

// Both values are set to the maximum whatever they were, so a member with 0 HP is revived too.
void heal_member(GameLib& app, CharacterId character) {
    set(app, saved::hp[character], chr_para_get(app, character, StatValue::max_hp));
    set(app, saved::ep[character], chr_para_get(app, character, StatValue::max_ep));
}

void heal_party(GameLib& app) {
    for (int i = 0; i < kPartySlots; ++i) {
        const int character = get(app, saved::line_up[i]);
        if (character != kNobody) heal_member(app, character);
    }
}

}  // namespace seirinki
