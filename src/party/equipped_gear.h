#pragma once

#include "common/number_types.h"
#include "data/tables/gear_effects.h"
#include "party/gear_records.h"
#include "state/saved_value.h"

// The characters' equipment. Style 0 is the equipment that a character is wearing; styles 1 and 2
// are the other two outfits (`outfits.h`).

namespace seirinki {
struct GameLib;

inline constexpr int kEquipmentSlots = 7, kOutfitStyles = 3;
inline constexpr int kUsedEquipmentSlots = 4;  ///< the slots that the game uses
/// The slots that the game uses. The first accessory is a ring, the second any other accessory.
namespace equip_slot {
inline constexpr int weapon = 0, armour = 1, accessory1 = 2, accessory2 = 3;
}
/// The slot for a kind of gear, and the kind of gear for the slot of the weapon or armour.
constexpr int slot_for(GearKind gear) { return static_cast<int>(gear); }
constexpr GearKind gear_kind_in(int slot) { return static_cast<GearKind>(slot); }

/// Return where the ID of a worn item is stored, and where the data id of a worn
/// weapon or armour is stored (see gear_records.h).
SavedValue GetSoubiIdxHensu(CharacterId character, int slot, int style = 0);
SavedValue GetSoubiParamHensu(CharacterId character, int slot, int style = 0);

/// Returns the item that a character wears in a slot, or -1 if there is none. If the slot is empty
/// in style 1 or 2, returns the item of style 0.
int GetNowUseSoubiID(const GameLib& app, CharacterId character, int slot, int style = 0);
/// Return the items in the four slots that the game uses. Unlike `GetNowUseSoubiID`, they return -1
/// for every empty slot, also in styles 1 and 2.
int GetCharaWeaponItemID(const GameLib& app, CharacterId character, int style = 0);
int GetCharaArmorItemID(const GameLib& app, CharacterId character, int style = 0);
int GetCharaAce(const GameLib& app, CharacterId character, int style = 0);
int GetCharaAce2(const GameLib& app, CharacterId character, int style = 0);

/// The parts to include in an attack or defence value.
enum class GearValue {
    with_character,  ///< the piece and the wearer's own strength or vitality
    base,            ///< the item at level 0
    growth,          ///< only the gain from level and bonus
    piece,           ///< `base` and `growth`
};
int get_equ_wep_atk(const GameLib& app, CharacterId character, GearValue included_parts,
                    int style = 0);
int get_equ_amr_def(const GameLib& app, CharacterId character, GearValue included_parts,
                    int style = 0);

/// Values for the argument `mode` of `soubi_kouka_chk`. Other values have no effect.
namespace gear_sum {
inline constexpr int include_absent = 3;  ///< also counts a member who isn't in the current battle
/// Counts either of the two effects that need each other even if the other one is missing.
inline constexpr int include_unpaired = 5;
}  // namespace gear_sum
inline constexpr int kAllMembers = -1;  ///< `party_slot` of `soubi_kouka_chk`: the whole party
/// Returns the sum of an effect over the equipment of the member in a party slot, or of the whole
/// party for `kAllMembers`.
int soubi_kouka_chk(const GameLib& app, int party_slot, GearEffect effect, int mode = 0);
/// Returns the first item with an effect that a party member wears, or -1 if there is none.
int find_equipped_item(const GameLib& app, int party_slot, GearEffect effect);
/// Returns the value of an effect on an item, or 0 if the item doesn't have it.
int GetSoubiKoukaParam(int item, GearEffect effect);

/// Return how many of an item are worn by the member in a party slot, and by the whole party.
int chr_soubi_chk(const GameLib& app, int party_slot, int item, int style = 0);
int all_chr_soubi_chk(const GameLib& app, int item, int style = 0);

/// Returns the equipment slot for an item.
int equipment_slot_of(int item);
/// Whether a piece of armour turns random encounters off or causes one at every step.
bool changes_encounters(int item);
/// Whether `wearer` can't wear `item` because it turns encounters off and another party member
/// wears the armour that causes them, or the other way round.
bool encountSoubiCheck(const GameLib& app, int item, int wearer);
/// Whether a character can put on an accessory. Some can't be worn twice by the same character.
bool CanAceSoubiTwo(const GameLib& app, CharacterId character, int item);
/// Whether an item is made for this character.
bool CanSoubiChara(CharacterId character, int item);
/// Returns the first character who can wear an item, or -1 if none can.
int GetWeaponCharaID(int item);

/// `chr_soubi_keep` stores a copy of all characters' equipment. `ijyou_soubi_chk` restores the copy
/// in slots that contain an item of the wrong kind.
void chr_soubi_keep(GameLib& app);
void ijyou_soubi_chk(GameLib& app);

}  // namespace seirinki
