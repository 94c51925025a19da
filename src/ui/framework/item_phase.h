#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/tabs.h"

namespace seirinki {
struct GameLib;
}

// The phase of an item, shop or skill screen tells the screen what to show. It is a number into
// which several values are packed.

namespace seirinki::XdGUI {

/// The purpose of an item list.
enum class EItemView {
    None = -1,
    Menu,
    Gatya,
    GatyaResult,
    Battle,
    Makaizou,
    Reward,
    DropDetail,
    DropHatake,
    DropTrophy,
    CustomMain,
    MenuEquip,
    MenuEquipAce,
    MenuEquipMagyoku,
    KyoukaMajyoyaku,
};

/// Where a list was opened from. Phases contain these numbers.
enum class ECall : int {
    None = 0,
    ComTabEnd = 99,
    QuestReward = 100,
    ShopBuyItem = 200,
    ShopSellItem = 300,
    ShopGuildSellItem = 301,
    ShopZakkaya = 400,
    ShopBuyKakin = 500,
    ZukanReward = 600,
    GatyaResultList = 700,
    ShopGuild = 800,
    ShopGuildSeed = 801,
    DropDetail = 1000,
    BattleItem = 1001,
    HatakeDetail = 1002,
};

namespace ItemListMode {
enum : int {
    Normal,
    Housyuu,
    ShopBuy,
    ShopSell,
    Yobi,
    ShopKakin,
    Zukan,
    GatyaList,
    ShopGuild,
    GatyaResult,
};
}

// Phases of the screens for saves, options and help.
namespace SystemTabPha {
enum : int {
    LoadMenu = 0,
    SaveMenu = 1,
    LoadOnly = 2,
    SaveOnly = 4,
    SaveKakin = 5,  ///< saving before star stones are bought
    SaveKani = 6,
    HelpOnly = 10,
    OptionOnly = 11,
    MenuSystem = 12,
    SaveKoukoku = 200,
};
}
namespace SaveLoadMode {
enum : int {
    Load = 0,
    Save = 1,
    OtherModeStart = 3,
    SaveOnly = 99,
    SaveKakin = 100,
    SaveKoukoku = 200,
};
}
enum class SaveLoadAction { Save, Load, SaveKakin };
/// Why the number of star stones changes: because the player has bought some, or because they were
/// counted again.
enum SaveKakinPointIn : int { POINT_IN_BUY, POINT_IN_UPDATE };

/// Which markers the rows of an equipment list show.
struct SViewSet {
    bool IsRemoveDisp = false, IsLockDisp = false, IsCheckIcon = false, IsEquipIcon = false;
};

/// The values packed into the phase of an item screen.
struct ItemPhase {
    int mode = ItemListMode::Normal;
    EItemView type = EItemView::Menu;
    int itemId = -1;      ///< up to 4094, or -1 for none
    int itemUseType = 0;  ///< tab of the battle's item list, 0 to 15

    friend bool operator==(const ItemPhase&, const ItemPhase&) = default;
};
int ComposePhase(const ItemPhase& phase);
ItemPhase DecomposeItemPhase(int phase);

/// The values packed into the phase of a skill screen.
struct SkillPhase {
    enum List : int { energy_skills = 0, break_skills = 6 };
    int charId = 0;
    int type = energy_skills;  ///< a `List`
    int skillId = -1;
    bool isBattle = false;

    friend bool operator==(const SkillPhase&, const SkillPhase&) = default;
};
int ComposePhase(const SkillPhase& phase);
SkillPhase DecomposeSkillPhase(int phase);

/// The screen that receives the quantity which the player chooses in the quantity dialog. For
/// purchases with star stones, the quantity is stored in `himituOpenNum` instead.
enum class QuantityReceiver : int { item_shop, gear_shop, synthesis, star_stones, pot };

/// The values that the quantity dialog needs.
struct QuantityRequest {
    QuantityReceiver receiver = QuantityReceiver::item_shop;
    int max_count = 1;
    int initial_count = 0;  ///< with 0, the dialog starts at 1
    int unit_price = 0;     ///< in star stones
    int ticket_count = -1;  ///< number of tickets that the player has; -1 if no tickets are sold

    /// Convert the request to `DialogContent::param` and back.
    std::vector<int> pack() const;
    static QuantityRequest unpack(const std::vector<int>& param);
};

/// Asks the player for a quantity. The screens below take no input while the dialog is open.
/// `action` is called unless the player cancels.
void DialogSelectQuantity(GameLib& app, std::function<void()> action, std::string text,
                          const QuantityRequest& request);
/// Like `DialogSelectQuantity`, but for purchases with star stones. The dialog also shows the total
/// price and how many star stones the player has. `on_buy` receives the quantity. If tickets are
/// sold, `ticket_count` is the number of tickets that the player has, which is shown as well.
void DialogBuyForStones(GameLib& app, std::string text, int price, int max_count,
                        std::function<void(int)> on_buy, int ticket_count = -1);
/// Shows a message; the screens below take no input until it is read. Not called yet.
void DialogStrEnd(GameLib& app, std::string text, std::function<void()> action = {});

}  // namespace seirinki::XdGUI
