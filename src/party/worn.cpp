#include "party/worn.h"

#include "data/tables/equipment.h"
#include "data/tables/items.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

using namespace place;

constexpr int kWeaponSlot = 0, kArmourSlot = 1, kAccessory1 = 2, kAccessory2 = 3;
constexpr int kNoEncounters = 254, kAllEncounters = 255;

// The first index is the style, which is the number of an outfit (see worn.h). In outfits 1 and 2,
// all accessory slots after the first share one place.
constexpr PlaceList kWornItems[kStyles][kWearSlots] = {
    {worn_weapon, worn_armour, worn_accessory1, worn_accessory2, worn_accessory3, worn_accessory4,
     worn_accessory5},
    {worn_weapon_style1, worn_armour_style1, worn_accessory1_style1, worn_accessory2_style1,
     worn_accessory2_style1, worn_accessory2_style1, worn_accessory2_style1},
    {worn_weapon_style2, worn_armour_style2, worn_accessory1_style2, worn_accessory2_style2,
     worn_accessory2_style2, worn_accessory2_style2, worn_accessory2_style2},
};
constexpr PlaceList kWornRecords[kStyles][2] = {
    {worn_weapon_record, worn_armour_record},
    {worn_weapon_record_style1, worn_armour_record_style1},
    {worn_weapon_record_style2, worn_armour_record_style2},
};

int known_style(int style) { return style == 1 || style == 2 ? style : 0; }

int worn_value(const GameLib& app, Gear gear, CharacterNo character, Worth worth, int style) {
    const int slot = static_cast<int>(gear);
    const int item = GetNowUseSoubiID(app, character, slot, style);
    const bool borrowed = get(app, GetSoubiIdxHensu(character, slot, style)) == -1;
    const int record = get(app, GetSoubiParamHensu(character, slot, borrowed ? 0 : style));
    const int base = base_value(gear, item), whole = gear_value(app, gear, item, record);
    switch (worth) {
        case Worth::item:
            return base;
        case Worth::growth:
            return whole - base;
        case Worth::piece:
            return whole;
        case Worth::whole_character:
            break;
    }
    const StatValue own = gear == Gear::weapon ? StatValue::strength : StatValue::vitality;
    return whole + chr_para_get(app, character, own);
}

/// Returns the number of party members in this battle, without empty slots.
int fighters(const GameLib& app) { return app.btl_ply_max - app.btl_ply_kara_num; }

int effect_on(const GameLib& app, int party_slot, WornEffect effect, bool with_weapon) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0 || character >= kCharacters) return 0;
    const bool fighting = app.battle_flg || app.battle_end_flg;
    const int style = fighting ? app.btl_now_style_idx[party_slot] : 0;
    int sum = 0;
    for (int slot = with_weapon ? kWeaponSlot : kArmourSlot; slot <= kAccessory2; ++slot) {
        sum += GetSoubiKoukaParam(GetNowUseSoubiID(app, character, slot, style), effect);
    }
    return sum;
}

int effect_sum(const GameLib& app, int party_slot, WornEffect effect, int mode, bool with_weapon) {
    if (party_slot >= 0) {
        if (mode != 3 && app.battle_flg && party_slot >= fighters(app)) return 0;
        if (mode != 3 && !app.battle_flg && app.battle_end_flg && party_slot >= app.player_max)
            return 0;
        return effect_on(app, party_slot, effect, with_weapon);
    }
    int sum = 0;
    for (int i = 0; i < party_slots.count; ++i) sum += effect_on(app, i, effect, with_weapon);
    return sum;
}

/// The game doesn't use the slot of the third accessory, but saves may contain a number there.
/// Empties the slot if this number is above 1,000 and isn't 2000 or 3000.
void mend_unused_slot(GameLib& app, Place slot) {
    const int item = get(app, slot);
    if (item > 1000 && item != 2000 && item != 3000) set(app, slot, -1);
}

/// An equipment slot, the copy of the items in it (`chr_soubi_keep`), and the check for items that
/// fit.
struct KeptSlot {
    int slot;
    Array<std::int16_t, kCharacters> GameLib::*items;
    bool (*fits)(int item);
};
constexpr KeptSlot kKeptSlots[] = {
    {kWeaponSlot, &GameLib::keep_wep_tbl, IsWeapon},
    {kArmourSlot, &GameLib::keep_amr_tbl, IsArmor},
    {kAccessory1, &GameLib::keep_ace_tbl, IsAce},
    {kAccessory2, &GameLib::keep_ace2_tbl, IsAce},
};

}  // namespace

Place GetSoubiIdxHensu(CharacterNo character, int slot, int style) {
    if (slot < 0 || slot >= kWearSlots) return {};
    return kWornItems[known_style(style)][slot][character];
}

Place GetSoubiParamHensu(CharacterNo character, int slot, int style) {
    if (slot != kWeaponSlot && slot != kArmourSlot) return {};
    return kWornRecords[known_style(style)][slot][character];
}

int GetNowUseSoubiID(const GameLib& app, CharacterNo character, int slot, int style) {
    const int item = get(app, GetSoubiIdxHensu(character, slot, style));
    return item == -1 && style != 0 ? get(app, GetSoubiIdxHensu(character, slot)) : item;
}

int GetCharaWeaponItemID(const GameLib& app, CharacterNo character, int style) {
    return character < 0 ? -1 : get(app, GetSoubiIdxHensu(character, kWeaponSlot, style));
}
int GetCharaArmorItemID(const GameLib& app, CharacterNo character, int style) {
    return character < 0 ? -1 : get(app, GetSoubiIdxHensu(character, kArmourSlot, style));
}
int GetCharaAce(const GameLib& app, CharacterNo character, int style) {
    return get(app, GetSoubiIdxHensu(character, kAccessory1, style));
}
int GetCharaAce2(const GameLib& app, CharacterNo character, int style) {
    return get(app, GetSoubiIdxHensu(character, kAccessory2, style));
}

int get_equ_wep_atk(const GameLib& app, CharacterNo character, Worth worth, int style) {
    return worn_value(app, Gear::weapon, character, worth, style);
}
int get_equ_amr_def(const GameLib& app, CharacterNo character, Worth worth, int style) {
    return worn_value(app, Gear::armour, character, worth, style);
}

int soubi_kouka_chk(const GameLib& app, int party_slot, WornEffect effect, int mode,
                    bool with_weapon) {
    // These two effects only work if both are present.
    constexpr WornEffect kPair[] = {WornEffect::body_damage_in_pair,
                                    WornEffect::energy_damage_in_pair};
    const int sum = effect_sum(app, party_slot, effect, mode, with_weapon);
    if (mode == 5 || sum == 0 || (effect != kPair[0] && effect != kPair[1])) return sum;
    const WornEffect other = effect == kPair[0] ? kPair[1] : kPair[0];
    return effect_sum(app, party_slot, other, mode, true) != 0 ? sum : 0;
}

int piece_with(const GameLib& app, int party_slot, WornEffect effect) {
    const int character = GetCharaID(app, party_slot);
    for (int slot = kWeaponSlot; character >= 0 && slot <= kAccessory2; ++slot) {
        const int item = GetNowUseSoubiID(app, character, slot);
        if (GetSoubiKoukaParam(item, effect) != 0) return item;
    }
    return -1;
}

int GetSoubiKoukaParam(int item, WornEffect effect) {
    if (item < kFirstWeapon || item >= kFirstKeyItem) return 0;
    for (const EquipmentEffect& power : GDAT::soubi_kouka_tbl[item - kFirstWeapon])
        if (power.effect == effect) return power.value;
    return 0;
}

int chr_soubi_chk(const GameLib& app, int party_slot, int item, int style) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0 || (app.battle_flg && party_slot >= fighters(app))) return 0;
    int count = 0;
    for (int slot = 0; slot < kWornSlots; ++slot)
        count += get(app, GetSoubiIdxHensu(character, slot, style)) == item;
    return count;
}

int all_chr_soubi_chk(const GameLib& app, int item, int style) {
    int count = 0;
    for (int i = 0; i < party_slots.count; ++i) count += chr_soubi_chk(app, i, item, style);
    return count;
}

int wear_slot_of(int item) {
    if (IsWeapon(item)) return kWeaponSlot;
    if (IsArmor(item)) return kArmourSlot;
    return GDAT::item_dat_tbl[item].traits & item_trait::accessory1 ? kAccessory1 : kAccessory2;
}

bool changes_encounters(int item) { return item == kNoEncounters || item == kAllEncounters; }

bool encountSoubiCheck(const GameLib& app, int item, int wearer) {
    if (!changes_encounters(item)) return false;
    const int other = item == kNoEncounters ? kAllEncounters : kNoEncounters;
    for (int i = 0; i < line_up.count; ++i) {
        const int member = get(app, line_up[i]);
        if (member >= 0 && member != wearer && get(app, worn_armour[member]) == other) return true;
    }
    return false;
}

bool CanAceSoubiTwo(const GameLib& app, CharacterNo character, int item) {
    return GDAT::item_dat_tbl[item].effect != 0 ||
           (GetCharaAce(app, character) != item && GetCharaAce2(app, character) != item);
}

bool CanSoubiChara(CharacterNo character, int item) {
    if (character < 0 || character >= kCharacters) return false;
    return GDAT::item_dat_tbl[item].wearers >> character & 1;
}

int GetWeaponCharaID(int item) {
    for (int c = 0; c < kCharacters; ++c)
        if (CanSoubiChara(c, item)) return c;
    return -1;
}

void chr_soubi_keep(GameLib& app) {
    for (const KeptSlot& kept : kKeptSlots)
        for (int c = 0; c < kCharacters; ++c)
            (app.*kept.items)[c] =
                static_cast<std::int16_t>(get(app, GetSoubiIdxHensu(c, kept.slot)));
}

void ijyou_soubi_chk(GameLib& app) {
    for (const KeptSlot& kept : kKeptSlots) {
        for (int c = 0; c < kCharacters; ++c) {
            const Place place = GetSoubiIdxHensu(c, kept.slot);
            const int item = get(app, place);
            if (item < 0 || kept.fits(item)) continue;
            const int before = (app.*kept.items)[c];
            set(app, place, kept.fits(before) ? before : -1);
        }
    }
    for (int c = 0; c < kCharacters; ++c) mend_unused_slot(app, worn_accessory3[c]);
}

}  // namespace seirinki
