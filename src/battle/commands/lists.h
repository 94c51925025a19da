#pragma once

namespace seirinki {
struct GameLib;

/// Runs one frame while a list of items or skills is open (phases `item_list` and `skill_list`).
/// The screen writes the player's choice to `SelSkillItemNum`.
void BtlSelectItemAndSkillCtrl(GameLib& app);

/// Take the item or skill that was chosen for the acting member, and go on to its target. If it
/// can't be used now, nothing changes, and `skl_use_err_code_keep` tells why.
void btl_use_item(GameLib& app, int item);
void btl_use_skill(GameLib& app, int skill);
/// Goes on with an escape skill after the player has agreed to lose what the chain has brought so
/// far.
void use_skill_that_flees(GameLib& app);

/// The item or skill at which a list opens: the one used last if the player wants that, else -1.
int remembered_choice(const GameLib& app);

}  // namespace seirinki
