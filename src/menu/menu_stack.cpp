/*
 * Keeps the engine's own menus in a stack, in a state that is created on first use; only the menu
 * on top has its steps run.
 */
#include "menu/menu_stack.h"

#include "menu/menu_work.h"
#include "state/game_system.h"

namespace seirinki {

MenuWork& menu_work(GameLib& app) {
    if (!app.sys->menus) app.sys->menus = std::make_shared<MenuWork>();
    return *app.sys->menus;
}

void add_menu(GameLib& app, const Menu& menu) {
    constexpr std::size_t kMost = 10;
    std::vector<Menu>& open = menu_work(app).open;
    // An eleventh menu is dropped and the caller isn't told, so the tenth stays on top.
    if (open.size() < kMost) open.push_back(menu);
}

void kill_menu(GameLib& app) {
    std::vector<Menu>& open = menu_work(app).open;
    if (!open.empty()) open.pop_back();
    app.sys->shared_data.sys_key_req_wait = 0;
}

void menu_work_init(GameLib& app) { menu_work(app) = {}; }

void menu_exec(GameLib& app, Menu::Step Menu::*step) {
    const std::vector<Menu>& open = menu_work(app).open;
    if (open.empty()) return;
    const Menu::Step run = open.back().*step;  // the menu may close itself
    run(app);
}

}  // namespace seirinki
