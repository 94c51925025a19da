#pragma once

namespace seirinki {
struct GameLib;

/// Runs one frame while a list of items or skills is open (phases `item_list` and `skill_list`).
/// The screen writes the player's choice to `SelSkillItemNum`.
void BtlSelectItemAndSkillCtrl(GameLib& app);

/// Select an item or a skill for the acting member, and continue with choosing its target. If it
/// can't be used now, nothing changes, and `skl_use_err_code_keep` contains the reason.
void btl_use_item(GameLib& app, int item);
void btl_use_skill(GameLib& app, int skill);
/// Continues with an escape skill after the player has agreed to lose the rewards from the earlier
/// battles of the chain.
void use_escape_skill(GameLib& app);

/// Returns the item or skill that is selected when a list opens: the last one used if the player
/// has enabled that, otherwise -1.
int remembered_choice(const GameLib& app);

}  // namespace seirinki
