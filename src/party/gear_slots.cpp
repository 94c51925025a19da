#include "party/gear_slots.h"

#include "data/tables/crafting.h"

namespace seirinki {
namespace {

constexpr int kNamedSlots = 2;

struct Slot {
    int kind, value;
};

Slot slot_of(const GameLib& app, Gear gear, int record, int slot) {
    return {get_gear_param(app, gear, record, gear_part::slot_kind + slot),
            get_gear_param(app, gear, record, gear_part::slot_value + slot)};
}

bool is_filled(int kind) { return kind > gear_part::slot_open && kind < gear_part::slot_locked; }

}  // namespace

int filled_slots(const GameLib& app, Gear gear, int record) {
    int count = 0;
    for (int i = 0; i < kNamedSlots; ++i) count += is_filled(slot_of(app, gear, record, i).kind);
    return count;
}

int open_slots(const GameLib& app, Gear gear, int record) {
    int count = 0;
    for (int i = 0; i < kNamedSlots; ++i)
        count += slot_of(app, gear, record, i).kind == gear_part::slot_open;
    return count;
}

int slot_with(const GameLib& app, Gear gear, int record, int kind) {
    for (int i = 0; i < kGearSlots; ++i)
        if (slot_of(app, gear, record, i).kind == kind) return i;
    return -1;
}

int slot_value_of(const GameLib& app, Gear gear, int record, int kind, int absent) {
    const int slot = slot_with(app, gear, record, kind);
    const int value = slot < 0 ? 0 : slot_of(app, gear, record, slot).value;
    return value == 0 ? absent : value;
}

int slot_value_max(int kind) {
    return is_filled(kind) ? GDAT::slot_param_min_max_tbl[kind - 1].highest : 0;
}

int get_soubi_slot_rank(int kind) { return is_filled(kind) ? GDAT::slot_rank_tbl[kind - 1] : 0; }

int slots_colour(const GameLib& app, Gear gear, int record) {
    return GDAT::col_idx_tbl[filled_slots(app, gear, record)];
}

int slot_value_colour(const GameLib& app, Gear gear, int record, int slot) {
    const auto [kind, value] = slot_of(app, gear, record, slot);
    if (!is_filled(kind)) return GDAT::col_idx_tbl[0];
    constexpr int kThirds = 3;
    const auto [lowest, highest] = GDAT::slot_param_min_max_tbl[kind - 1];
    if (value >= highest) return GDAT::col_idx_tbl[kThirds];
    int third = 0;
    while (value - lowest >= (third + 1) * (highest - lowest) / kThirds) ++third;
    return GDAT::col_idx_tbl[third];
}

int slots_strength(const GameLib& app, Gear gear, int record) {
    int sum = 0;
    for (int i = 0; i < kNamedSlots; ++i) {
        const auto [kind, value] = slot_of(app, gear, record, i);
        if (!is_filled(kind)) continue;
        sum += value * get_soubi_slot_rank(kind) * 300 / slot_value_max(kind);
    }
    return sum;
}

}  // namespace seirinki
