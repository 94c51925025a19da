#pragma once

namespace seirinki {
struct GameLib;

/// What the choice of an item asks of the battle.
struct BattleItemRules {
    /// Whether the item can be used now; if not, `skl_use_err_code` tells why.
    bool (*IsBtlItemUseOK)(GameLib& app, int item);
    /// Whom it reaches when this battler uses it: 0 one, 7-21 a few, 23 the whole side.
    int (*BtlGetItemTarget)(GameLib& app, int battler, int item);
    /// Puts the cursor on a first target, on the party's side (0) or the enemies' (1).
    void (*BtlFastTargetSet)(GameLib& app, int side, int target);
    void (*TargetAreaEfectRset)(GameLib& app, int side);
    int (*living_enemies)(const GameLib& app);
    /// Shows the order of turns as the item would leave it.
    void (*BtlActChgItemTempSet)(GameLib& app, int item);
};

/// Whoever acts has chosen an item: goes on to its target, and remembers the way back. When the
/// item can't be used nothing changes, and `skl_use_err_code_keep` tells why.
void btl_use_item(GameLib& app, int item, const BattleItemRules& battle);

/// While the player chooses an item in a battle, once a frame: takes what the screen has chosen
/// (`SelSkillItemNum`), and closes the screen.
void menu_item_ctrl(GameLib& app, const BattleItemRules& battle);

}  // namespace seirinki
