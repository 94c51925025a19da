#pragma once

#include <string>
#include <string_view>
#include <vector>

// The vocabulary between the engine and the screens. Numbers and names are part of the list of
// templates (content/screens/templates.txt) and must not change.

namespace seirinki::XdGUI {

/// How a screen comes and goes.
enum class ETransition {
    None = 0,       ///< at once
    Fade = 1,       ///< the whole picture through black
    FadeLayer = 2,  ///< the layer alone
};

// clang-format off
#define SEIRINKI_SCREENS(X) \
    X(Menu_Base) X(Menu00_TOP) X(___Empty_02___) X(Menu04_Status_00) X(Dialog_Status_Name02) \
    X(Btl00_BASE) X(Btl00_TOP) X(Option00) X(HelpBase) X(HelpInfo) \
    X(Menu01_item) X(Menu02_skill) X(Kenri) X(Btl07_Result) X(Game01_Yobi_14) \
    X(Menu11_Shop) X(Menu01_itemShop) X(Menu08_Quest) X(Menu03_Equip) X(Menu07_Book) \
    X(Menu09_Strategy) X(Menu_save_load) X(Menu06_Trophy) X(MenuSystemTab) X(Menu_ComTab) \
    X(Menu08_Info) X(Menu12_BtlPass00) X(Menu01_itemKyouka) X(Menu01_ItemBugu) X(Menu01_ItemArm) \
    X(Menu01_ItemAce) X(Menu01_ItemEve) X(Game01_Yobi_32) X(Menu01_ItemUse_Stat) X(Menu01_ItemUse_All) \
    X(Menu09_strategy02) X(Menu12_BtlPass_LvUp) X(Menu12_BtlPass01) X(Btl07_Result01) X(Menu03_Equip01) \
    X(Menu11_CustomMagyoku) X(Menu00_Option02_Pad) X(Menu01_ItemBuguKyouka) X(Menu01_ItemBuguShop) X(Menu05_CustomMan_Item) \
    X(Title06_newgame00) X(Game01_Call) X(Game01_Arena) X(Game01_Arena02) X(Menu11_ShopGatya_Top) \
    X(Menu11_ShopGatya_Help) X(Menu11_ShopGatya_Efe) X(Menu11_ShopGatya_Res) X(Menu11_ShopRoulette) X(Menu11_ShopRoulette_Help) \
    X(Menu08_Rireki) X(Menu11_ShopHimitu) X(Menu11_ShopHimitu_Help) X(Game01_Yobi_58) X(Game02_tbox00) \
    X(Game01_Walk) X(Menu08_Quest01) X(Menu02_skillTree) X(Menu06_Hatake) X(Menu02_CustomBugu) \
    X(Btl03_GameOver) X(Menu02_skillUse_Heal) X(Menu09_Jinkei) X(Menu09_Jinkei02) X(Btl07_Result_Jinkei) \
    X(Menu06_Tubo_Top) X(Menu06_Tubo_ItemSelect) X(Menu06_Tubo_BuguSelect) X(Dialog_EnaziTubo)

#define SEIRINKI_DIALOGS(X) \
    X(Dialog_Text) X(Dialog_Select2) X(Dialog_Select3) X(Dialog_Status_Name02) \
    X(Dialog_Gatya_Share) X(Dialog_Save_First) X(Dialog_Chart03) X(Dialog_Select_Quantity)
// clang-format on

#define SEIRINKI_MEMBER(name) name,
#define SEIRINKI_NAME(name) #name,

/// The screens, in the order of their templates.
enum class EPrefab { None = -1, SEIRINKI_SCREENS(SEIRINKI_MEMBER) Count };
/// The dialogs, likewise.
enum class EDialog { None = -1, SEIRINKI_DIALOGS(SEIRINKI_MEMBER) Count };

inline constexpr std::string_view kScreenNames[] = {SEIRINKI_SCREENS(SEIRINKI_NAME)};
inline constexpr std::string_view kDialogNames[] = {SEIRINKI_DIALOGS(SEIRINKI_NAME)};

#undef SEIRINKI_SCREENS
#undef SEIRINKI_DIALOGS
#undef SEIRINKI_MEMBER
#undef SEIRINKI_NAME

/// Messages to running screens. Those that don't know one ignore it.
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

/// A screen to open, and how.
struct Opening {
    EPrefab screen = EPrefab::None;
    int layer = -1;  ///< below 0 for the lowest free one
    int phase = 0;
    std::vector<int> param{};
    ETransition trans = ETransition::None;
    std::string cname{};  ///< name of its classes when that is not the template's
};

// Layers: 0 to 7 hold screens, 8 the dialog; later ones cover earlier ones.
inline constexpr int LAYER_MAX = 8;
inline constexpr int DialogLayer = 8;
inline constexpr int AllLayerCount = 9;

}  // namespace seirinki::XdGUI
