#include "menu/engine/engine_menus.h"

#include <cmath>
#include <utility>
#include <vector>

#include "input/keys.h"
#include "menu/backdrop.h"
#include "menu/menu_background.h"
#include "menu/panel.h"
#include "menu/question.h"
#include "platform/sound.h"
#include "render/requests.h"
#include "state/game_system.h"

namespace seirinki {

struct MenuStack {
    std::vector<std::unique_ptr<EngineMenu>> open_menus;
    bool is_closing = false;  ///< the top menu closes at the end of this frame
    std::string message;
    Question question;
    std::function<void()> on_yes;
};

namespace {

constexpr int kFadeSteps = 8, kMessageKey = KEY_DIR_0 + 30;
constexpr int kYes = 0, kNo = 1, kAnswers = 2;  // the buttons of a question

/// Returns the vertical offset of the panel while it slides in or out. The offset is negative,
/// because the panel comes from above. The panel moves faster the further away it is.
float get_fade_ofsY(const GameLib& app) {
    constexpr float kHeight = 603;
    // The counters of the panel and the background run from 8 to 0 while the menu opens, and from
    // -8 to 0 while it closes.
    const bool is_closing = app.menuFadeTime < 0 || app.menuFadeTime2 < 0;
    const int steps_away = is_closing ? app.menuFadeTime + kFadeSteps : app.menuFadeTime;
    if (steps_away == 0) return 0;
    return -std::floor(std::pow(kHeight + static_cast<float>(app.sys->screen_ofy),
                                static_cast<float>(steps_away) / kFadeSteps));
}

/// Draws a menu shifted down by `y_offset` pixels. It gets its own layer, because all texts that
/// are flushed together move together.
void draw_shifted(GameLib& app, EngineMenu& menu, float y_offset) {
    const gameSystem& sys = *app.sys;
    const float x = sys.draw_ofx, y = sys.draw_ofy;
    begin_next_layer(app);
    set_draw_ofs(app, x, y + y_offset);
    menu.draw(app);
    begin_next_layer(app);
    set_draw_ofs(app, x, y);
}

/// Closes the open message when the player has read it.
void handle_message(GameLib& app, MenuStack& stack) {
    if (!IsFinishDialog(app, kMessageKey)) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    stack.message.clear();
}

/// Returns the answer to the open question, or -1 if the player hasn't answered yet.
int answer_of_player(GameLib& app) {
    const bool is_back_pressed = app.joyTrg & (kSoftKey1 | kCancel);
    if (!is_back_pressed) return chosen_answer(app, kAnswers);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    return kNo;
}

/// Closes the open question when the player has answered it, and carries out the answer.
void handle_question(GameLib& app, MenuStack& stack) {
    const int answer = answer_of_player(app);
    if (answer < 0) return;
    const auto action = std::exchange(stack.on_yes, nullptr);
    if (answer == kYes) action();
}

}  // namespace

void add_menu(GameLib& app, std::unique_ptr<EngineMenu> menu) {
    if (!app.sys->menus) app.sys->menus = std::make_shared<MenuStack>();
    app.sys->menus->open_menus.push_back(std::move(menu));
}

void kill_menu(GameLib& app) { app.sys->menus->is_closing = true; }

bool close_menu_on_back(GameLib& app) {
    if (!(app.joyTrg & (kSoftKey1 | kCancel))) return false;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    kill_menu(app);
    return true;
}

void ask_menu_question(GameLib& app, std::string text, std::function<void()> on_yes) {
    snd_req_sub(app, sound::window, kChannelEffect);
    app.sys->menus->question.text = std::move(text);
    app.sys->menus->on_yes = std::move(on_yes);
    set_panel_cursor(app, kNo);
}

void show_menu_message(GameLib& app, std::string text) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.dialogAniTime = 0;
    app.sys->menus->message = std::move(text);
}

bool menu_exec(GameLib& app) {
    const std::shared_ptr<MenuStack> stack = app.sys->menus;
    if (!stack) return false;
    if (menu_fade_update(app)) return true;
    if (stack->is_closing) {  // the last menu has slid out
        app.sys->menus = nullptr;
        return false;
    }
    if (!stack->message.empty())
        handle_message(app, *stack);
    else if (stack->on_yes)
        handle_question(app, *stack);
    else
        stack->open_menus.back()->handle_input(app);
    if (!stack->is_closing) return true;
    const bool is_last_menu = stack->open_menus.size() == 1;
    if (is_last_menu) {
        app.menuFadeTime = app.menuFadeTime2 = -kFadeSteps;  // starts to slide out
        return true;
    }
    stack->open_menus.pop_back();
    stack->is_closing = false;
    stack->open_menus.back()->on_reopened(app);
    return true;
}

void menu_draw(GameLib& app) {
    const std::shared_ptr<MenuStack> stack = app.sys->menus;
    if (!stack) return;
    EngineMenu& menu = *stack->open_menus.back();
    const float y_offset = get_fade_ofsY(app);
    if (y_offset == 0)
        menu.draw(app);
    else
        draw_shifted(app, menu, y_offset);
    if (!stack->message.empty()) dialog_style_msg_draw(app, stack->message, kMessageKey);
    if (!stack->on_yes) return;
    constexpr int kDimAlpha = 150;
    back_mesh_draw(app, kDimAlpha);
    stack->question.draw(app, app.sys->shared_data._selNum);
}

std::string_view top_menu_name(const GameLib& app) {
    return app.sys->menus ? app.sys->menus->open_menus.back()->name() : "";
}

}  // namespace seirinki
