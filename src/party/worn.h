#pragma once

#include "common/numbers.h"
#include "data/tables/worn_effects.h"
#include "state/place.h"

// What the characters wear. Slots: 0 weapon, 1 armour, 2 first accessory, 3 second accessory, 4 to
// 6 accessories that nothing uses. Style 0 is what is worn; the others are outfits (`outfits.h`).

namespace seirinki {
struct GameLib;

inline constexpr int kWearSlots = 7, kStyles = 3;
inline constexpr int kWornSlots = 4;  ///< those in use

/// Where the worn item is stored, and the record of a worn weapon or armour.
Place GetSoubiIdxHensu(CharacterNo character, int slot, int style = 0);
Place GetSoubiParamHensu(CharacterNo character, int slot, int style = 0);

/// The item worn, -1 for none. Slots that another style leaves empty are those of style 0.
int GetNowUseSoubiID(const GameLib& app, CharacterNo character, int slot, int style = 0);
/// The same without looking at style 0.
int GetCharaWeaponItemID(const GameLib& app, CharacterNo character, int style = 0);
int GetCharaArmorItemID(const GameLib& app, CharacterNo character, int style = 0);
int GetCharaAce(const GameLib& app, CharacterNo character, int style = 0);
int GetCharaAce2(const GameLib& app, CharacterNo character, int style = 0);

/// Which parts of a weapon's attack or an armour's defence count.
enum class Worth {
    whole_character,  ///< with the wearer's own strength or vitality
    item,             ///< the bare item
    growth,           ///< its level and bonus steps
    piece,            ///< item and growth
};
int get_equ_wep_atk(const GameLib& app, CharacterNo character, Worth worth, int style = 0);
int get_equ_amr_def(const GameLib& app, CharacterNo character, Worth worth, int style = 0);

/// How much of an effect one party member wears, or with slot -1 the whole party. In battle, mode 3
/// also answers for places without a fighter.
int soubi_kouka_chk(const GameLib& app, int party_slot, WornEffect effect, int mode = 0,
                    bool with_weapon = true);
/// The piece that gives a member an effect, -1 for none.
int piece_with(const GameLib& app, int party_slot, WornEffect effect);
/// What one item adds to an effect, 0 if it doesn't.
int GetSoubiKoukaParam(int item, WornEffect effect);

/// How often the member in a party slot wears an item, and how often the whole party does.
int chr_soubi_chk(const GameLib& app, int party_slot, int item, int style = 0);
int all_chr_soubi_chk(const GameLib& app, int item, int style = 0);

/// The slot into which something to wear goes.
int wear_slot_of(int item);
/// An armour that turns encounters off, or calls them at every step.
bool changes_encounters(int item);
/// Whether an armour that turns encounters off would meet one that calls them, or the other way.
bool encountSoubiCheck(const GameLib& app, int item, int wearer);
/// Whether the character may put on an(other) accessory of this item.
bool CanAceSoubiTwo(const GameLib& app, CharacterNo character, int item);
/// Whether the character may wear an item at all.
bool CanSoubiChara(CharacterNo character, int item);
/// The first character who may, or -1.
int GetWeaponCharaID(int item);

/// Remembers what everybody wears; `ijyou_soubi_chk` puts it back where a slot holds something that
/// doesn't belong there.
void chr_soubi_keep(GameLib& app);
void ijyou_soubi_chk(GameLib& app);

}  // namespace seirinki
