#pragma once

#include "party/gear.h"
#include "party/gear_names.h"
#include "party/gear_slots.h"

// Queries about a single weapon or armour, with separate functions for the two kinds. `position` is
// the position of the piece as described in `party/gear.h`.

namespace seirinki {

/// Returns the position of the weapon that a character wears in an outfit, or -1 if there is none.
inline int GetCharaWeaponID(const GameLib& app, CharacterId character, int style = 0) {
    return equipped_position(app, GearKind::weapon, character, style);
}

/// Attack or defence that a piece would have if its level were `extra_levels` higher.
inline int get_have_wep_atk(const GameLib& app, int position, int extra_levels = 0) {
    return gear_value_at(app, GearKind::weapon, position, extra_levels);
}
inline int get_have_amr_def(const GameLib& app, int position, int extra_levels = 0) {
    return gear_value_at(app, GearKind::armour, position, extra_levels);
}

// Not called yet: all functions below. The game uses the functions for both kinds instead.

/// Returns the position of the armour that a character wears in an outfit, or -1 if there is none.
inline int GetCharaArmorID(const GameLib& app, CharacterId character, int style = 0) {
    return equipped_position(app, GearKind::armour, character, style);
}

/// Returns the item at a position, or -1 if there is none.
inline int GetWeaponItemID(const GameLib& app, int position) {
    return gear_piece_at(app, GearKind::weapon, position).item;
}
inline int GetArmorItemID(const GameLib& app, int position) {
    return gear_piece_at(app, GearKind::armour, position).item;
}

/// The data id of the piece at a position, for `get_wep_param` and `get_amr_param`.
inline int GetWeaponParamIdx(const GameLib& app, int position) {
    return gear_piece_at(app, GearKind::weapon, position).data_id;
}
inline int GetArmorParamIdx(const GameLib& app, int position) {
    return gear_piece_at(app, GearKind::armour, position).data_id;
}

/// Attack or defence of an item at level 0.
inline int GetItemATK(int item) { return base_gear_value(GearKind::weapon, item); }
inline int GetItemDEF(int item) { return base_gear_value(GearKind::armour, item); }

/// Experience that a piece needs for its next level. `GetWeaponNext` and `GetArmorNext` return 0 at
/// the last level; the other two don't check for it.
inline int GetWeaponNext(const GameLib& app, int position) {
    return gear_next_exp(app, GearKind::weapon, position);
}
inline int GetArmorNext(const GameLib& app, int position) {
    return gear_next_exp(app, GearKind::armour, position);
}
inline int get_have_wep_next_exp(const GameLib& app, int position, int extra_levels = 0) {
    return gear_next_exp(get_have_wep_atk(app, position, extra_levels));
}
inline int get_have_amr_next_exp(const GameLib& app, int position, int extra_levels = 0) {
    return gear_next_exp(get_have_amr_def(app, position, extra_levels));
}

/// The name of a piece, with its level: "木の剣＋１２".
inline std::string GetWeaponName(const GameLib& app, int position) {
    return gear_name(app, GearKind::weapon, position, NameMarkup::plain);
}
inline std::string GetArmorName(const GameLib& app, int position) {
    return gear_name(app, GearKind::armour, position, NameMarkup::plain);
}

/// `add_new_gear` and `gear_work_err_chk` for one kind of gear each.
inline int add_have_wep_item(GameLib& app, int item, std::span<const int> values = {}) {
    return add_new_gear(app, GearKind::weapon, item, values);
}
inline int add_have_amr_item(GameLib& app, int item, std::span<const int> values = {}) {
    return add_new_gear(app, GearKind::armour, item, values);
}
inline void amr_work_err_chk(GameLib& app) { gear_work_err_chk(app, GearKind::armour); }

/// Read and write one field of a piece's data; `field` is a constant from `gear_field`.
inline int get_wep_param(const GameLib& app, int data_id, int field) {
    return get_gear_param(app, GearKind::weapon, data_id, field);
}
inline int get_amr_param(const GameLib& app, int data_id, int field) {
    return get_gear_param(app, GearKind::armour, data_id, field);
}
inline void set_wep_param(GameLib& app, int data_id, int field, int value) {
    set_gear_param(app, GearKind::weapon, data_id, field, value);
}
inline void set_amr_param(GameLib& app, int data_id, int field, int value) {
    set_gear_param(app, GearKind::armour, data_id, field, value);
}

/// The functions of `party/gear_slots.h` for one kind of gear each.
inline int get_wep_param_chk(const GameLib& app, int data_id, int kind, int default_value) {
    return effect_value(app, GearKind::weapon, data_id, kind, default_value);
}
inline int get_have_wep_col_num(const GameLib& app, int data_id) {
    return gear_name_colour(app, GearKind::weapon, data_id);
}
inline int get_have_amr_col_num(const GameLib& app, int data_id) {
    return gear_name_colour(app, GearKind::armour, data_id);
}
inline int shop_have_wep_col_num(const GameLib& app, int data_id) {
    return gear_name_colour(app, GearKind::weapon, data_id);
}
inline int shop_have_amr_col_num(const GameLib& app, int data_id) {
    return gear_name_colour(app, GearKind::armour, data_id);
}
inline int get_have_wep_kouka_col_num(const GameLib& app, int data_id, int slot) {
    return slot_value_colour(app, GearKind::weapon, data_id, slot);
}
inline int get_have_amr_kouka_col_num(const GameLib& app, int data_id, int slot) {
    return slot_value_colour(app, GearKind::armour, data_id, slot);
}
inline int get_wep_slot_lv_rate(const GameLib& app, int data_id) {
    return total_slot_strength(app, GearKind::weapon, data_id);
}
inline int get_amr_slot_lv_rate(const GameLib& app, int data_id) {
    return total_slot_strength(app, GearKind::armour, data_id);
}

}  // namespace seirinki
