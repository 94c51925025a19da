#pragma once

#include <string>

namespace seirinki {
struct GameLib;

/// The result of using an item from the menu.
enum class EItemUseCommand : int {
    SendCommand,  ///< a field item: `message` is its effect, or the reason why it can't be used now
    HealItem,
    StatUp,
    HpMpUp,
    ErrFull = 10,  ///< the item would have no effect
    ErrNonUse = 11,
};

struct ItemUse {
    EItemUseCommand command = EItemUseCommand::ErrNonUse;
    std::string message;   ///< up to three lines
    bool used_up = false;  ///< no pieces of the item are left; always false for a field item
};

inline constexpr int kUseAll = 0;

/// The target of an item that is used from the menu: the field, one party member or the whole
/// party.
enum class ItemTarget { field, member, party };
ItemTarget GetItemTarget(int item);
/// Whether an item raises a stat permanently.
bool raises_stats(int item);
/// Whether an item permanently raises a stat other than maximum HP and EP.
bool raises_other_stats(int item);
/// Returns the number of ways to use an item on a party member: 2 (one piece or all) if several
/// pieces can be used at once, else 1.
int ItemUseTabMax(int item);

/// Uses up to `count` pieces of an item (all with `kUseAll`) on the character in a party slot, or
/// on the whole party if the item affects all members. Of a field item, it uses only one piece.
/// Pieces that would have no effect aren't used up. Afterwards `menuChrHealFlg` contains the slots
/// that were healed.
ItemUse itemUse(GameLib& app, int party_slot, int item, int count = 1);

}  // namespace seirinki
