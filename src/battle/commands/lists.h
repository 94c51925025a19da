#pragma once

namespace seirinki {
struct GameLib;

/// A frame in which a list of items or skills is open (phases `item_list` and `skill_list`). What
/// the screen has chosen arrives in `SelSkillItemNum`.
void BtlSelectItemAndSkillCtrl(GameLib& app);

/// Whoever acts has chosen an item or a skill: goes on to its target. When it can't be used now
/// nothing changes, and `skl_use_err_code_keep` tells why.
void btl_use_item(GameLib& app, int item);
void btl_use_skill(GameLib& app, int skill);
/// The skill with which one flees was chosen, and what it loses has been agreed to.
void use_skill_that_flees(GameLib& app);

/// The row that a list opens on: what was used last, if the player wants that, else -1.
int remembered_choice(const GameLib& app);

}  // namespace seirinki
