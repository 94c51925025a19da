#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/screen_names.h"  // generated from the templates in content/screens

// Types and constants that the engine and the screens share.

namespace seirinki::XdGUI {

/// How a screen appears and disappears.
enum class ETransition {
    None = 0,       ///< without a transition
    Fade = 1,       ///< the whole picture fades to black and back
    FadeLayer = 2,  ///< only the screen's layer fades
};

/// Messages to running screens. A screen ignores those that it doesn't know.
enum class ECommand {
    None = -1,
    Back,
    BattleTurnStart,
    TabSelect,
    TabActive,
    TabType,
    TabInfoEnable,
    TabInfoDisable,
    TabUtilityUpdate,
    TabFocusSet,
    TabFocusDelete,
    TabAdd,
    TabSelectMode,
    CockpitSelect,
    CockpitActive,
    CockpitUpdate,
    CockpitEfeReq,
    CockpitGatya,
    CockpitChara,
    SelectItemID,
    SelectEquip,
    ResetEquip,
    ChangeEquip,
    ChangeWeapon,
    ChangeArmor,
    ItemLIstUpdate,
    ChangeGuide,
    TopSetBalloon,
    TopSetInfo,
    GatyaButtonUpdate,
    SetCustomDisNum,
    TboxKeySelect,
    ShopBuyNumSet,
    NameInputSelect,
    PremiumPassBuy,
    BtlHeaderActive,
    BtlJinkeiDescSet,
    BtlKoyuuGrayDown,
    BtlCockpitUpData,
    SetSelectAmount,
    SetSelectAmountEnd,
    TopCharaDataUpdate,
    TopQuestDataUpdate,
    TopMenuMoveInit,
    JinkeiInfoUpdate,
    OptPadSettingEnd,
    BtlResulrJinkeiUpdate,
    ComposterAllSelectInit,
    ComposterAllSelect,
};

/// Sounds of the interface.
enum class ESound { None = -1, OK = 0, NG = 0, Cancel, Select, ItemUse, QClear };

/// A screen to open, and how to open it.
struct Opening {
    EPrefab screen = EPrefab::None;
    int layer = -1;  ///< below 0: the lowest free layer
    int phase = 0;
    std::vector<int> param{};
    ETransition trans = ETransition::None;
    /// Name under which its classes are registered, if it isn't the template's.
    std::string cname{};
};

// Layers: 0 to 7 hold screens, 8 the dialog; later ones cover earlier ones.
inline constexpr int LAYER_MAX = 8;
inline constexpr int DialogLayer = 8;
inline constexpr int AllLayerCount = 9;

}  // namespace seirinki::XdGUI
