#include "ui/screens/screens.h"

#include "ui/framework/start.h"
#include "ui/screens/battle/command_menu.h"
#include "ui/screens/battle/game_over.h"
#include "ui/screens/battle/hud.h"
#include "ui/screens/battle/items.h"
#include "ui/screens/battle/result.h"
#include "ui/screens/battle/result_formation.h"
#include "ui/screens/battle/result_items.h"
#include "ui/screens/battle/skills.h"
#include "ui/screens/craft/pot.h"
#include "ui/screens/craft/synthesis.h"
#include "ui/screens/party/bag.h"
#include "ui/screens/party/equip.h"
#include "ui/screens/party/formations.h"
#include "ui/screens/party/gear_choice.h"
#include "ui/screens/party/heal.h"
#include "ui/screens/party/item_use.h"
#include "ui/screens/party/menu_base.h"
#include "ui/screens/party/menu_top.h"
#include "ui/screens/party/rename.h"
#include "ui/screens/party/skills.h"
#include "ui/screens/party/status.h"
#include "ui/screens/party/tab_bar.h"
#include "ui/screens/party/tactics.h"
#include "ui/screens/pastimes/draw.h"
#include "ui/screens/pastimes/lure.h"
#include "ui/screens/pastimes/premium_shop.h"
#include "ui/screens/pastimes/roulette.h"
#include "ui/screens/pastimes/thaw_room.h"
#include "ui/screens/pastimes/trials.h"
#include "ui/screens/records/book.h"
#include "ui/screens/records/found_things.h"
#include "ui/screens/records/missions.h"
#include "ui/screens/records/pass.h"
#include "ui/screens/records/pass_windows.h"
#include "ui/screens/records/quests.h"
#include "ui/screens/records/world_map.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/system/options.h"
#include "ui/screens/system/pad_place.h"
#include "ui/screens/system/reading.h"
#include "ui/screens/system/save_load.h"
#include "ui/screens/system/start_settings.h"
#include "ui/screens/system/system_tab.h"

namespace seirinki {

void add_game_screens(GameLib& app) {
    using namespace XdGUI;
    add_screen<Menu00_TOP_View, Menu00_TOP_Controller>(app, "Menu00_TOP");
    add_screen<Menu_ComTab_View, Menu_ComTab_Controller>(app, "Menu_ComTab");
    add_screen<Menu_Base_View, Menu_Base_Controller>(app, "Menu_Base");
    add_screen<Bag>(app, "Menu01_item");
    add_screen<Bag>(app, "Menu01_ItemBugu");
    add_screen<GearChoice>(app, "GearChoice");
    add_screen<BattleItems>(app, "BattleItems");
    add_screen<MenuSystemTab_View, MenuSystemTab_Controller>(app, "MenuSystemTab");
    add_screen<Menu_save_load_View, Menu_save_load_Controller>(app, "Menu_save_load");
    add_screen<Btl00_BASE_View, Btl00_BASE_Controller>(app, "Btl00_BASE");
    add_screen<Btl00_TOP_View, Btl00_TOP_Controller>(app, "Btl00_TOP");
    add_screen<BattleSkills>(app, "Btl_Skill");
    add_screen<Btl_SkillTab_View, Menu_ComTab_Controller>(app, "Btl_SkillTab");
    add_screen<Btl03_GameOver_View, Btl03_GameOver_Controller>(app, "Btl03_GameOver");
    add_screen<Btl07_Result_View, Btl07_Result_Controller>(app, "Btl07_Result");
    add_screen<Btl07_Result01_View, Btl07_Result01_Controller>(app, "Btl07_Result01");
    add_screen<FoundGoods>(app, "FoundGoods");
    add_screen<FoundGoodsTabs, Menu_ComTab_Controller>(app, "FoundGoodsTabs");
    add_screen<Btl07_Result_Jinkei_View, Btl07_Result_Jinkei_Controller>(app,
                                                                         "Btl07_Result_Jinkei");
    add_screen<Menu01_ItemUse_Stat_View, Menu01_ItemUse_Stat_Controller>(app,
                                                                         "Menu01_ItemUse_Stat");
    add_screen<Menu04_Status_00_View, Menu04_Status_00_Controller>(app, "Menu04_Status_00");
    add_screen<Menu03_Equip_View, Menu03_Equip_Controller>(app, "Menu03_Equip");
    add_screen<Menu03_Equip01_View, Menu03_Equip01_Controller>(app, "Menu03_Equip01");
    add_screen<Rename>(app, "Dialog_Status_Name02");
    add_screen<Menu02_skill_Controller>(app, "Menu02_skill");
    add_screen<BreakSkills>(app, "BreakSkills");
    add_screen<Menu02_skill_Tab_View, Menu_ComTab_Controller>(app, "Menu02_skill_Tab");
    add_screen<BreakSkills_Tab_View, Menu_ComTab_Controller>(app, "BreakSkills_Tab");
    add_screen<Menu02_skillUse_Heal_Controller>(app, "Menu02_skillUse_Heal");
    add_screen<Menu09_strategy02_Controller>(app, "Menu09_strategy02");
    add_screen<Menu09_Strategy_Controller>(app, "Menu09_Strategy");
    add_screen<Menu09_Jinkei_Controller>(app, "Menu09_Jinkei");
    add_screen<Menu09_Jinkei02_Controller>(app, "Menu09_Jinkei02");
    add_screen<Btl_Jinkei_Controller>(app, "Btl_Jinkei");
    add_screen<Menu06_Tubo_Top_Controller>(app, "Menu06_Tubo_Top");
    add_screen<Menu06_Tubo_ItemSelect_Controller>(app, "Menu06_Tubo_ItemSelect");
    add_screen<Menu06_Tubo_ItemSelect_Controller>(app, "Menu06_Tubo_BuguSelect");
    add_screen<Dialog_EnaziTubo_Controller>(app, "Dialog_EnaziTubo");
    add_screen<Menu01_ItemBuguKyouka_Controller>(app, "Menu01_ItemBuguKyouka");
    add_screen<Menu02_CustomBugu_Controller>(app, "Menu02_CustomBugu");
    add_screen<Menu01_itemShop_Controller>(app, "Menu01_itemShop");
    add_screen<Menu01_itemShop_Controller>(app, "Menu01_ItemBuguShop");
    add_screen<Option00_Controller>(app, "Option00");
    add_screen<Menu00_Option02_Pad_Controller>(app, "Menu00_Option02_Pad");
    add_screen<HelpBase_Controller>(app, "HelpBase");
    add_screen<HelpInfo_Controller>(app, "HelpInfo");
    add_screen<Menu08_Info_Controller>(app, "Menu08_Info");
    add_screen<Kenri_Controller>(app, "Kenri");
    add_screen<Menu08_Rireki_Controller>(app, "Menu08_Rireki");
    add_screen<Title06_newgame00_Controller>(app, "Title06_newgame00");
    add_screen<Menu08_Quest_Controller>(app, "Menu08_Quest");
    add_screen<Game01_Walk_Controller>(app, "Game01_Walk");
    add_screen<Menu06_Trophy_Controller>(app, "Menu06_Trophy");
    add_screen<Menu06_Trophy_Tab_View, Menu06_Trophy_Tab_Controller>(app, "Menu06_Trophy_Tab");
    add_screen<Menu07_Book_Controller>(app, "Menu07_Book");
    add_screen<Menu12_BtlPass00_Controller>(app, "Menu12_BtlPass00");
    add_screen<Menu12_BtlPass01_Controller>(app, "Menu12_BtlPass01");
    add_screen<Menu12_BtlPass_LvUp_Controller>(app, "Menu12_BtlPass_LvUp");
    add_screen<Menu11_Shop_Controller>(app, "Menu11_Shop");
    add_screen<Menu11_ShopGatya_Top_Controller>(app, "Menu11_ShopGatya_Top");
    add_screen<Menu11_ShopGatya_Efe_Controller>(app, "Menu11_ShopGatya_Efe");
    add_screen<DrawBox>(app, "Menu11_ShopGatya_Res");
    add_screen<Menu11_ShopGatya_Help_Controller>(app, "Menu11_ShopGatya_Help");
    add_screen<Menu11_ShopRoulette_Controller>(app, "Menu11_ShopRoulette");
    add_screen<Menu11_ShopHimitu_Controller>(app, "Menu11_ShopHimitu");
    add_screen<Game02_tbox00_Controller>(app, "Game02_tbox00");
    add_screen<Menu06_Hatake_Controller>(app, "Menu06_Hatake");
    add_screen<Game01_Call_Controller>(app, "Game01_Call");
    add_screen<Game01_Arena02_Controller>(app, "Game01_Arena02");
}

}  // namespace seirinki
