#include "ui/screens/screens.h"

#include "ui/framework/start.h"
#include "ui/screens/party/equip.h"
#include "ui/screens/party/goods_list.h"
#include "ui/screens/party/item_use.h"
#include "ui/screens/party/menu_base.h"
#include "ui/screens/party/menu_top.h"
#include "ui/screens/party/status.h"
#include "ui/screens/party/tab_bar.h"

namespace seirinki {

void add_game_screens(GameLib& app) {
    using namespace XdGUI;
    add_screen<Menu00_TOP_View, Menu00_TOP_Controller>(app, "Menu00_TOP");
    add_screen<Menu_ComTab_View, Menu_ComTab_Controller>(app, "Menu_ComTab");
    add_screen<Menu_Base_View, Menu_Base_Controller>(app, "Menu_Base");
    add_screen<GoodsList_View, GoodsList_Controller>(app, "Menu01_item");
    add_screen<GoodsList_View, GoodsList_Controller>(app, "Menu01_ItemBugu");
    add_screen<Menu01_ItemUse_Stat_View, Menu01_ItemUse_Stat_Controller>(app,
                                                                         "Menu01_ItemUse_Stat");
    add_screen<Menu04_Status_00_View, Menu04_Status_00_Controller>(app, "Menu04_Status_00");
    add_screen<Menu03_Equip_View, Menu03_Equip_Controller>(app, "Menu03_Equip");
    add_screen<Menu03_Equip01_View, Menu03_Equip01_Controller>(app, "Menu03_Equip01");
}

}  // namespace seirinki
