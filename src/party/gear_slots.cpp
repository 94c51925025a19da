/*
 * Answers questions about the slots of a piece by reading its gear data through `get_gear_param`;
 * nothing here changes that data. Counts, colours and strength all depend on the same test for a
 * filled slot, which also guards the tables that have one row per kind of effect.
 */
#include "party/gear_slots.h"

#include "data/tables/crafting.h"

namespace seirinki {
namespace {

constexpr int kMainSlots = 2;

struct EnhancementSlot {
    int kind, value;
};

EnhancementSlot enhancement_slot(const GameLib& app, GearKind gear, int data_id, int slot) {
    return {get_gear_param(app, gear, data_id, gear_field::slot_kind + slot),
            get_gear_param(app, gear, data_id, gear_field::slot_value + slot)};
}

// Accepts kinds 1 to 16. The -1 that `get_gear_param` returns for data id 0 fails the test too, so
// a piece without data counts as having no filled slots. Callers rely on this before they use
// `kind - 1` as an index.
bool is_filled(int kind) { return kind > gear_field::slot_open && kind < gear_field::slot_locked; }

}  // namespace

int filled_slot_count(const GameLib& app, GearKind gear, int data_id) {
    int count = 0;
    for (int i = 0; i < kMainSlots; ++i)
        count += is_filled(enhancement_slot(app, gear, data_id, i).kind);
    return count;
}

int open_slot_count(const GameLib& app, GearKind gear, int data_id) {
    int count = 0;
    for (int i = 0; i < kMainSlots; ++i)
        count += enhancement_slot(app, gear, data_id, i).kind == gear_field::slot_open;
    return count;
}

int find_effect_slot(const GameLib& app, GearKind gear, int data_id, int kind) {
    for (int i = 0; i < kEnhancementSlots; ++i)
        if (enhancement_slot(app, gear, data_id, i).kind == kind) return i;
    return -1;
}

int effect_value(const GameLib& app, GearKind gear, int data_id, int kind, int default_value) {
    const int slot = find_effect_slot(app, gear, data_id, kind);
    const int value = slot < 0 ? 0 : enhancement_slot(app, gear, data_id, slot).value;
    return value == 0 ? default_value : value;
}

int max_slot_value(int kind) {
    return is_filled(kind) ? GDAT::slot_param_min_max_tbl[kind - 1].max : 0;
}

int get_soubi_slot_rank(int kind) { return is_filled(kind) ? GDAT::slot_rank_tbl[kind - 1] : 0; }

int gear_name_colour(const GameLib& app, GearKind gear, int data_id) {
    return GDAT::col_idx_tbl[filled_slot_count(app, gear, data_id)];
}

int slot_value_colour(const GameLib& app, GearKind gear, int data_id, int slot) {
    // Colours 0 to 2 stand for the thirds of the possible range, colour 3 for the highest value.
    constexpr int kHighestValueColour = 3;
    const auto [kind, value] = enhancement_slot(app, gear, data_id, slot);
    if (!is_filled(kind)) return GDAT::col_idx_tbl[0];
    const auto [lowest, highest] = GDAT::slot_param_min_max_tbl[kind - 1];
    // Checked before the thirds, so a kind whose lowest and highest values are equal gets the top
    // colour.
    if (value >= highest) return GDAT::col_idx_tbl[kHighestValueColour];
    const int offset = value - lowest, range = highest - lowest;
    // For a range of 10 to 40, values up to 19 take entry 0, 20 to 29 entry 1, 30 to 39 entry 2,
    // and 40 entry 3.
    if (offset < range / 3) return GDAT::col_idx_tbl[0];
    return GDAT::col_idx_tbl[offset < 2 * range / 3 ? 1 : 2];
}

int total_slot_strength(const GameLib& app, GearKind gear, int data_id) {
    constexpr int kStrengthPerRank = 300;
    int sum = 0;
    for (int i = 0; i < kMainSlots; ++i) {
        const auto [kind, value] = enhancement_slot(app, gear, data_id, i);
        // `max_slot_value` is 0 for a slot that isn't filled, so without this the division below
        // would be by zero.
        if (!is_filled(kind)) continue;
        // Multiplies first so that the integer division drops only the final fraction: value 5 of
        // at most 20 at rank 2 gives 5 * 2 * 300 / 20 = 150.
        sum += value * get_soubi_slot_rank(kind) * kStrengthPerRank / max_slot_value(kind);
    }
    return sum;
}

}  // namespace seirinki
