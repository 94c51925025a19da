/*
 * Finds where the worn items and their data ids are saved for a character, slot and outfit, and
 * answers questions about them: attack and defence, sums of effects, who wears what and who may.
 * Lookups go through GetSoubiIdxHensu and GetSoubiParamHensu, and most calculations then let an
 * empty slot of outfit 1 or 2 fall back to the main outfit. Sums for a party member also depend on
 * the battle flags, which decide who counts and which outfit applies. Saved slots are changed only
 * by ijyou_soubi_chk, which relies on an earlier chr_soubi_keep for its replacements.
 */
#include "party/equipped_gear.h"

#include "data/tables/equipment.h"
#include "data/tables/items.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

using namespace saved;

constexpr int kNoEncounterArmour = 254, kConstantEncounterArmour = 255;

// The first index is the style, which is the number of an outfit (see equipped_gear.h). In outfits
// 1 and 2, all accessory slots after the first share one place.
constexpr SavedList kEquippedItems[kOutfitStyles][kEquipmentSlots] = {
    {equipped_weapon, equipped_armour, equipped_accessory1, equipped_accessory2,
     equipped_accessory3, equipped_accessory4, equipped_accessory5},
    {style1_weapon, style1_armour, style1_accessory1, style1_accessory2, style1_accessory2,
     style1_accessory2, style1_accessory2},
    {style2_weapon, style2_armour, style2_accessory1, style2_accessory2, style2_accessory2,
     style2_accessory2, style2_accessory2},
};
// The slot number is used directly as the second index, so this depends on weapon being 0 and
// armour 1. GetSoubiParamHensu turns away other slots before it gets here.
constexpr SavedList kEquippedDataIds[kOutfitStyles][2] = {
    {equipped_weapon_data_id, equipped_armour_data_id},
    {style1_weapon_data_id, style1_armour_data_id},
    {style2_weapon_data_id, style2_armour_data_id},
};

// Turns any other number, also a negative one, into the main outfit, so that the result can index
// the tables above.
int valid_style(int style) { return style == 1 || style == 2 ? style : 0; }

/// Returns the outfit whose piece is used for a slot: an empty slot of another outfit uses the
/// piece of the main outfit.
int used_style(const GameLib& app, CharacterId character, int slot, int style) {
    // Only -1 counts as empty. For example, if outfit 2 has -1 as its weapon, the result is 0, and
    // the caller reads the weapon of the main outfit.
    const bool is_empty = get(app, GetSoubiIdxHensu(character, slot, style)) == -1;
    return is_empty ? 0 : style;
}

int equipped_value(const GameLib& app, GearKind gear, CharacterId character,
                   GearValue included_parts, int style) {
    const int slot = slot_for(gear);
    const int item = GetNowUseSoubiID(app, character, slot, style);
    // The data id has to come from the same outfit as the item. With an empty weapon slot in
    // outfit 1, both are read from outfit 0; otherwise the item would be valued with the data of a
    // different piece.
    const int data_id =
        get(app, GetSoubiParamHensu(character, slot, used_style(app, character, slot, style)));
    // With a base of 50 and a total of 65, growth is 15. If the wearer's own stat is 20,
    // with_character gives 85.
    const int base = base_gear_value(gear, item), total = gear_value(app, gear, item, data_id);
    switch (included_parts) {
        case GearValue::base:
            return base;
        case GearValue::growth:
            return total - base;
        case GearValue::piece:
            return total;
        case GearValue::with_character:
            break;
    }
    const StatValue own_stat = gear == GearKind::weapon ? StatValue::strength : StatValue::vitality;
    return total + chr_para_get(app, character, own_stat);
}

/// Returns the number of party members in this battle, without empty slots.
int battling_member_count(const GameLib& app) { return app.btl_ply_max - app.btl_ply_kara_num; }

/// Whether the member in a party slot isn't in the current battle, or wasn't in the one that is
/// ending.
bool is_absent_from_battle(const GameLib& app, int party_slot) {
    // Compares positions, so the members in the battle are those in the first party slots. With
    // btl_ply_max 4 and btl_ply_kara_num 1, slots 0 to 2 take part and slot 3 is absent. If
    // neither flag is set, nobody is absent.
    if (app.battle_flg) return party_slot >= battling_member_count(app);
    return app.battle_end_flg && party_slot >= app.player_max;
}

int member_effect_sum(const GameLib& app, int party_slot, GearEffect effect) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0 || character >= kCharacters) return 0;
    const bool fighting = app.battle_flg || app.battle_end_flg;
    // The outfit in battle is stored by party slot, not by character id. Outside a battle and its
    // ending, the main outfit counts.
    const int style = fighting ? app.btl_now_style_idx[party_slot] : 0;
    int sum = 0;
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot)
        sum += GetSoubiKoukaParam(GetNowUseSoubiID(app, character, slot, style), effect);
    return sum;
}

/// Returns the sum of an effect for the member in a party slot, or for the whole party if
/// `party_slot` is -1.
int effect_sum(const GameLib& app, int party_slot, GearEffect effect, int mode) {
    if (party_slot >= 0) {
        const bool is_counted =
            mode == gear_sum::include_absent || !is_absent_from_battle(app, party_slot);
        return is_counted ? member_effect_sum(app, party_slot, effect) : 0;
    }
    // The sum for the whole party ignores mode and also counts members who are absent from the
    // battle.
    int sum = 0;
    for (int i = 0; i < party_slots.count; ++i) sum += member_effect_sum(app, i, effect);
    return sum;
}

/// Returns the effect without which `effect` doesn't work, or `none`.
GearEffect required_partner(GearEffect effect) {
    // The pair works in both directions, so one half alone has no effect, whichever of the two is
    // asked for.
    if (effect == GearEffect::paired_physical_damage) return GearEffect::paired_energy_damage;
    if (effect == GearEffect::paired_energy_damage) return GearEffect::paired_physical_damage;
    return GearEffect::none;
}

/// The game doesn't use the slot of the third accessory, but saves may contain a number there.
/// Empties the slot if this number is above 1,000 and isn't 2000 or 3000.
void repair_unused_slot(GameLib& app, SavedValue slot) {
    const int item = get(app, slot);
    if (item > 1000 && item != 2000 && item != 3000) set(app, slot, -1);
}

/// An equipment slot, the copy of the items in it (`chr_soubi_keep`), and the check for items that
/// fit.
struct SlotBackup {
    int slot;
    Array<std::int16_t, kCharacters> GameLib::*items;
    bool (*is_valid)(int item);
};
// Both accessory slots use the same check, so an item that is valid in one also passes in the
// other. The copies cover the four slots that the game uses.
constexpr SlotBackup kSlotBackups[] = {
    {equip_slot::weapon, &GameLib::keep_wep_tbl, IsWeapon},
    {equip_slot::armour, &GameLib::keep_amr_tbl, IsArmor},
    {equip_slot::accessory1, &GameLib::keep_ace_tbl, IsAce},
    {equip_slot::accessory2, &GameLib::keep_ace2_tbl, IsAce},
};

}  // namespace

SavedValue GetSoubiIdxHensu(CharacterId character, int slot, int style) {
    // All seven slots are accepted. In outfits 1 and 2, slots 3 to 6 lead to the same saved value,
    // so writing one changes the others.
    if (slot < 0 || slot >= kEquipmentSlots) return {};
    return kEquippedItems[valid_style(style)][slot][character];
}

SavedValue GetSoubiParamHensu(CharacterId character, int slot, int style) {
    if (slot != equip_slot::weapon && slot != equip_slot::armour) return {};
    return kEquippedDataIds[valid_style(style)][slot][character];
}

int GetNowUseSoubiID(const GameLib& app, CharacterId character, int slot, int style) {
    return get(app, GetSoubiIdxHensu(character, slot, used_style(app, character, slot, style)));
}

int GetCharaWeaponItemID(const GameLib& app, CharacterId character, int style) {
    return character < 0 ? -1 : get(app, GetSoubiIdxHensu(character, equip_slot::weapon, style));
}
int GetCharaArmorItemID(const GameLib& app, CharacterId character, int style) {
    return character < 0 ? -1 : get(app, GetSoubiIdxHensu(character, equip_slot::armour, style));
}
int GetCharaAce(const GameLib& app, CharacterId character, int style) {
    return get(app, GetSoubiIdxHensu(character, equip_slot::accessory1, style));
}
int GetCharaAce2(const GameLib& app, CharacterId character, int style) {
    return get(app, GetSoubiIdxHensu(character, equip_slot::accessory2, style));
}

int get_equ_wep_atk(const GameLib& app, CharacterId character, GearValue included_parts,
                    int style) {
    return equipped_value(app, GearKind::weapon, character, included_parts, style);
}
int get_equ_amr_def(const GameLib& app, CharacterId character, GearValue included_parts,
                    int style) {
    return equipped_value(app, GearKind::armour, character, included_parts, style);
}

int soubi_kouka_chk(const GameLib& app, int party_slot, GearEffect effect, int mode) {
    const int sum = effect_sum(app, party_slot, effect, mode);
    const GearEffect partner = required_partner(effect);
    // The partner only has to be present; its amount isn't added. If the sum is 10 and the
    // partner's sum is 3, the result is 10, and if the partner's sum is 0, the result is 0. For
    // the whole party, the two effects may be worn by different members.
    const bool needs_partner = partner != GearEffect::none && mode != gear_sum::include_unpaired;
    if (sum == 0 || !needs_partner) return sum;
    return effect_sum(app, party_slot, partner, mode) != 0 ? sum : 0;
}

int find_equipped_item(const GameLib& app, int party_slot, GearEffect effect) {
    const int character = GetCharaID(app, party_slot);
    // Searches the main outfit in slot order, weapon first, even during a battle. A negative
    // character id ends the loop before the first slot.
    for (int slot = 0; character >= 0 && slot < kUsedEquipmentSlots; ++slot) {
        const int item = GetNowUseSoubiID(app, character, slot);
        if (GetSoubiKoukaParam(item, effect) != 0) return item;
    }
    return -1;
}

int GetSoubiKoukaParam(int item, GearEffect effect) {
    // The effect table starts at kFirstWeapon and ends before kFirstKeyItem, so ids outside this
    // range must not reach the index below.
    if (item < kFirstWeapon || item >= kFirstKeyItem) return 0;
    // The first matching entry decides; a second entry with the same effect wouldn't be added.
    for (const EquipmentEffect& entry : GDAT::soubi_kouka_tbl[item - kFirstWeapon])
        if (entry.effect == effect) return entry.value;
    return 0;
}

int chr_soubi_chk(const GameLib& app, int party_slot, int item, int style) {
    const int character = GetCharaID(app, party_slot);
    if (character < 0 || (app.battle_flg && party_slot >= battling_member_count(app))) return 0;
    int count = 0;
    // Reads the given outfit without falling back to the main one, unlike the effect sums. The
    // same accessory in both slots counts as 2.
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot)
        count += get(app, GetSoubiIdxHensu(character, slot, style)) == item;
    return count;
}

int all_chr_soubi_chk(const GameLib& app, int item, int style) {
    int count = 0;
    for (int i = 0; i < party_slots.count; ++i) count += chr_soubi_chk(app, i, item, style);
    return count;
}

int equipment_slot_of(int item) {
    if (IsWeapon(item)) return equip_slot::weapon;
    if (IsArmor(item)) return equip_slot::armour;
    // Whatever is neither weapon nor armour is treated as an accessory, so the answer only means
    // something for equipment.
    return GDAT::item_dat_tbl[item].traits & item_trait::accessory1 ? equip_slot::accessory1
                                                                    : equip_slot::accessory2;
}

bool changes_encounters(int item) {
    return item == kNoEncounterArmour || item == kConstantEncounterArmour;
}

bool encountSoubiCheck(const GameLib& app, int item, int wearer) {
    if (!changes_encounters(item)) return false;
    const int conflicting_item =
        item == kNoEncounterArmour ? kConstantEncounterArmour : kNoEncounterArmour;
    for (int i = 0; i < line_up.count; ++i) {
        const int member = get(app, line_up[i]);
        // The wearer is skipped because the new armour replaces their own. For item 254, another
        // member in 255 is a conflict, but the wearer's own 255 isn't.
        if (member >= 0 && member != wearer &&
            get(app, equipped_armour[member]) == conflicting_item)
            return true;
    }
    return false;
}

bool CanAceSoubiTwo(const GameLib& app, CharacterId character, int item) {
    // For accessories, this field only says whether one character can wear two of them.
    const bool can_wear_two = GDAT::item_dat_tbl[item].effect != 0;
    const bool is_worn =
        GetCharaAce(app, character) == item || GetCharaAce2(app, character) == item;
    return can_wear_two || !is_worn;
}

bool CanSoubiChara(CharacterId character, int item) {
    if (character < 0 || character >= kCharacters) return false;
    // Bit n stands for character n: a value of 5 (binary 101) admits characters 0 and 2. The range
    // check above also keeps the shift count valid.
    return GDAT::item_dat_tbl[item].wearers >> character & 1;
}

int GetWeaponCharaID(int item) {
    for (int c = 0; c < kCharacters; ++c)
        if (CanSoubiChara(c, item)) return c;
    return -1;
}

// Overwrites the previous copy, so call it while the slots still contain proper items. Covers the
// main outfit only.
void chr_soubi_keep(GameLib& app) {
    for (const SlotBackup& backup : kSlotBackups)
        for (int c = 0; c < kCharacters; ++c)
            (app.*backup.items)[c] =
                static_cast<std::int16_t>(get(app, GetSoubiIdxHensu(c, backup.slot)));
}

void ijyou_soubi_chk(GameLib& app) {
    for (const SlotBackup& backup : kSlotBackups) {
        for (int c = 0; c < kCharacters; ++c) {
            const SavedValue saved_item = GetSoubiIdxHensu(c, backup.slot);
            const int item = get(app, saved_item);
            // Empty slots are left alone, so a piece that was taken off isn't brought back from
            // the copy.
            if (item < 0 || backup.is_valid(item)) continue;
            // The copy is checked too, since it may itself hold an item of the wrong kind. If a
            // weapon slot contains armour and the copy contains a weapon, the weapon returns;
            // otherwise the slot becomes -1. Data ids aren't changed here.
            const int previous = (app.*backup.items)[c];
            set(app, saved_item, backup.is_valid(previous) ? previous : -1);
        }
    }
    for (int c = 0; c < kCharacters; ++c) repair_unused_slot(app, equipped_accessory3[c]);
}

}  // namespace seirinki
