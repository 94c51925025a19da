#pragma once

#include "common/numbers.h"
#include "data/tables/worn_effects.h"
#include "state/place.h"

// The equipment of the characters. Slots: 0 weapon, 1 armour, 2 first accessory, 3 second
// accessory, 4 to 6 accessories that nothing uses. Style 0 is the equipment that a character wears
// now; the other styles are outfits (`outfits.h`).

namespace seirinki {
struct GameLib;

inline constexpr int kWearSlots = 7, kStyles = 3;
inline constexpr int kWornSlots = 4;  ///< those in use

/// Where the id of a worn item is stored, and where the record number of a worn weapon or armour.
Place GetSoubiIdxHensu(CharacterNo character, int slot, int style = 0);
Place GetSoubiParamHensu(CharacterNo character, int slot, int style = 0);

/// The item that a character wears in a slot, -1 for none. A slot that another style leaves empty
/// has the item of style 0.
int GetNowUseSoubiID(const GameLib& app, CharacterNo character, int slot, int style = 0);
/// The items in the four slots in use. Empty slots of another style are -1 here, whatever style 0
/// has.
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

/// The sum of an effect over the equipment of the member in a party slot, or with slot -1 over that
/// of the whole party. In battle, only mode 3 answers for slots without a fighter, too.
int soubi_kouka_chk(const GameLib& app, int party_slot, WornEffect effect, int mode = 0,
                    bool with_weapon = true);
/// The item that gives a member an effect, -1 for none.
int piece_with(const GameLib& app, int party_slot, WornEffect effect);
/// What one item adds to an effect, 0 if it doesn't.
int GetSoubiKoukaParam(int item, WornEffect effect);

/// How many of an item the member in a party slot wears, and how many the whole party.
int chr_soubi_chk(const GameLib& app, int party_slot, int item, int style = 0);
int all_chr_soubi_chk(const GameLib& app, int item, int style = 0);

/// The slot in which an item is worn.
int wear_slot_of(int item);
/// Whether an armour turns encounters off, or causes them at every step.
bool changes_encounters(int item);
/// Whether `item` turns encounters off while another member of the party wears an armour that
/// causes them, or the other way round. The two can't be worn together.
bool encountSoubiCheck(const GameLib& app, int item, int wearer);
/// Whether the character may put on this accessory. Some can't be worn twice by one character.
bool CanAceSoubiTwo(const GameLib& app, CharacterNo character, int item);
/// Whether the character may wear an item at all.
bool CanSoubiChara(CharacterNo character, int item);
/// The first character who may wear an item, or -1.
int GetWeaponCharaID(int item);

/// Remembers the equipment of all characters. `ijyou_soubi_chk` restores it in slots that hold an
/// item of the wrong kind.
void chr_soubi_keep(GameLib& app);
void ijyou_soubi_chk(GameLib& app);

}  // namespace seirinki
