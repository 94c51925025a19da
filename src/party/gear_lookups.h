#pragma once

#include "common/numbers.h"
#include "party/gear_names.h"

// What battles, shops and screens ask about one weapon or armour, under the names of each kind. A
// piece is named by its position (`party/gear.h`).

namespace seirinki {

/// The position of what a character wears in an outfit, -1 for nothing.
inline int GetCharaWeaponID(const GameLib& app, CharacterNo character, int style = 0) {
    return worn_position(app, Gear::weapon, character, style);
}
inline int GetCharaArmorID(const GameLib& app, CharacterNo character, int style = 0) {
    return worn_position(app, Gear::armour, character, style);
}

/// The item, -1 for none.
inline int GetWeaponItemID(const GameLib& app, int position) {
    return piece_at(app, Gear::weapon, position).item;
}
inline int GetArmorItemID(const GameLib& app, int position) {
    return piece_at(app, Gear::armour, position).item;
}

/// The record, for `get_wep_param` and `get_amr_param`.
inline int GetWeaponParamIdx(const GameLib& app, int position) {
    return piece_at(app, Gear::weapon, position).record;
}
inline int GetArmorParamIdx(const GameLib& app, int position) {
    return piece_at(app, Gear::armour, position).record;
}

/// What the bare item gives, and what the piece gives, `more_levels` higher.
inline int GetItemATK(int item) { return base_value(Gear::weapon, item); }
inline int GetItemDEF(int item) { return base_value(Gear::armour, item); }
inline int get_have_wep_atk(const GameLib& app, int position, int more_levels = 0) {
    return gear_value_at(app, Gear::weapon, position, more_levels);
}
inline int get_have_amr_def(const GameLib& app, int position, int more_levels = 0) {
    return gear_value_at(app, Gear::armour, position, more_levels);
}

/// Experience for the next level: 0 at the last one, which a piece `more_levels` higher ignores.
inline int GetWeaponNext(const GameLib& app, int position) {
    return gear_next_exp(app, Gear::weapon, position);
}
inline int GetArmorNext(const GameLib& app, int position) {
    return gear_next_exp(app, Gear::armour, position);
}
inline int get_have_wep_next_exp(const GameLib& app, int position, int more_levels = 0) {
    return gear_next_exp(get_have_wep_atk(app, position, more_levels));
}
inline int get_have_amr_next_exp(const GameLib& app, int position, int more_levels = 0) {
    return gear_next_exp(get_have_amr_def(app, position, more_levels));
}

/// Item and level: "木の剣＋１２".
inline std::string GetWeaponName(const GameLib& app, int position) {
    return gear_name(app, Gear::weapon, position, NameForm::plain);
}
inline std::string GetArmorName(const GameLib& app, int position) {
    return gear_name(app, Gear::armour, position, NameForm::plain);
}

}  // namespace seirinki
