#include "devtools/menu_navigator.h"

#include <algorithm>
#include <array>
#include <map>
#include <stdexcept>
#include <utility>

#include "core/title_screen.h"
#include "field/actors/field_menu.h"
#include "input/keys.h"
#include "menu/engine/engine_menus.h"
#include "menu/engine/panels.h"
#include "menu/walk_mode.h"
#include "party/items.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "runtime/machine.h"
#include "runtime/ui/scroll.h"
#include "runtime/ui/text.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/screen_state.h"

namespace seirinki {
namespace {

using namespace XdGUI;

bool is_within(const rt::Object* object, const rt::Object* whole) {
    for (; object; object = object->parent()) {
        if (object == whole) return true;
    }
    return false;
}

/// Returns all visible texts, images or other components of an object and everything inside it.
template <class Component>
std::vector<Component*> visible_parts(rt::Object& object) {
    constexpr bool kIncludeHidden = false;
    return object.all<Component>(kIncludeHidden);
}

// The images that can show a cursor on a button. Tab bars show the first on the open tab, and the
// second on the tab that the arrow keys have selected.
constexpr std::string_view kCursorImage = "CursorSA", kSelectModeCursorImage = "CursorSA_S";

/// Whether a button shows the cursor. With touch input, it only does after it was selected.
bool has_cursor(rt::Object& button) {
    return std::ranges::any_of(
        visible_parts<rt::ui::Image>(button),
        [](const rt::ui::Image* image) { return image->object().name == kCursorImage; });
}

/// Returns the first object that is marked by a cursor, or null.
rt::Object* find_marked(rt::Object* root) {
    if (!root) return nullptr;
    for (const rt::ui::Image* image : visible_parts<rt::ui::Image>(*root)) {
        const std::string& name = image->object().name;
        if (name == kCursorImage || name == kSelectModeCursorImage) return image->object().parent();
    }
    return nullptr;
}

bool is_layer_open(GameLib& app, int layer) { return Driver::ChkLayer(app, layer); }

std::string screen_name(GameLib& app, int layer) {
    const EPrefab screen = Bridge::GetPrefab(app, layer);
    return screen == EPrefab::None ? "dialog" : ResourceCache::name_of(screen);
}

/// Returns the layers that currently accept input, from top to bottom.
std::vector<int> active_layers(GameLib& app) {
    std::vector<int> layers;
    for (int layer = DialogLayer; layer >= 0; --layer) {
        if (is_layer_open(app, layer) && !Driver::IsSleepLayer(app, layer) &&
            Driver::IsInteractable(app, layer))
            layers.push_back(layer);
    }
    return layers;
}

/// Whether a screen with this name is open and accepts input. Also finds menus that the engine
/// draws. "field" means that no screen is open.
bool is_screen_active(GameLib& app, const std::string& name) {
    if (!Bridge::IsActive(app)) return name == "field" || name == top_menu_name(app);
    return std::ranges::any_of(active_layers(app),
                               [&](int layer) { return screen_name(app, layer) == name; });
}

/// Whether screens are opening, closing or fading, so that they ignore input.
bool is_animating(GameLib& app) {
    if (!Bridge::IsActive(app)) return false;
    const Driver::State& driver = Driver::state(app);
    const bool is_fading = std::ranges::any_of(driver.layers, &Driver::LayerInfo::IsFade);
    const bool is_being_rebuilt = driver.m_NotFlipCount > 0;
    return is_fading || is_being_rebuilt || screen_state(app).focus.uiChangeWait > 0 ||
           Bridge::IsEnding(app) || !Driver::IsFrameInteractable(app);
}

/// Returns everything that may only change after the player has confirmed it: money, items and
/// saves.
std::map<std::string, std::int64_t> player_state(GameLib& app) {
    const int star_stones = kakin_dat_get(app);
    std::map<std::string, std::int64_t> state{{"gold", get(app, saved::gold)},
                                              {"stones", star_stones},
                                              {"tickets", get(app, saved::prize_draw_tickets)}};
    for (int item = 0; item < item_count(); ++item)
        state[std::string(GetItemName(item))] += get_have_item_num(app, item);
    for (int slot = 0; slot < kSaveSlots; ++slot) {
        const std::vector<std::int8_t> game = read_record(app, record::first_slot + slot).data;
        const std::string_view bytes(reinterpret_cast<const char*>(game.data()), game.size());
        state["saved game " + std::to_string(slot + 1)] =
            static_cast<std::int64_t>(std::hash<std::string_view>()(bytes));
    }
    return state;
}

/// Returns the centre of a button that the engine draws, in pixels of its canvas.
rt::Vec2 canvas_centre(const GameLib& app, int button) {
    const Box& box = app.sys->sys_button_key[static_cast<std::size_t>(button)].drawn_area;
    return {box.x + box.width / 2, box.y + box.height / 2};
}

}  // namespace

void fail(const std::string& why) { throw std::runtime_error(why); }

std::string describe_open_screens(GameLib& app) {
    if (!Bridge::IsActive(app)) {
        const std::string engine_menu(top_menu_name(app));
        return "field, phase " + std::to_string(app.gamPha) +
               (engine_menu.empty() ? "" : ", " + engine_menu + ",");
    }
    std::string screens;
    for (int layer = 0; layer <= DialogLayer; ++layer) {
        if (!is_layer_open(app, layer)) continue;
        screens += std::to_string(layer) + " " + screen_name(app, layer);
        if (Driver::IsSleepLayer(app, layer)) screens += "-";
        if (!Driver::IsInteractable(app, layer)) screens += "!";
        screens += ", ";
    }
    return screens;
}

int count_cursors(GameLib& app) {
    int count = 0;
    for (const int layer : active_layers(app)) {
        const EPrefab screen = Bridge::GetPrefab(app, layer);
        const bool is_tab_bar = screen == EPrefab::Menu_ComTab || screen == EPrefab::MenuSystemTab;
        for (const rt::ui::Image* image :
             visible_parts<rt::ui::Image>(*Driver::LayerRoot(app, layer))) {
            const std::string& name = image->object().name;
            const bool marks_open_tab = is_tab_bar && name == kCursorImage;
            if (name == kSelectModeCursorImage || (name == kCursorImage && !marks_open_tab))
                ++count;
        }
    }
    return count;
}

MenuNavigator::MenuNavigator(rt::Machine& machine, GameLib& app, InputDevice device)
    : input(machine, device), machine_(machine), app_(app) {
    input.screen_key_position = [this](rt::Key key) { return screen_pad_position(key); };
}

void MenuNavigator::run_frames(int count) {
    while (count-- > 0) {
        if (!machine_.run_frame()) fail("the game was closed before the play file had finished");
    }
}

void MenuNavigator::wait_until_idle() {
    // In frames. Waits a moment on a new screen, like a player who reads it.
    constexpr int kIdleFrames = 20, kMaxFrames = 900;
    int idle_frames = 0;
    for (int left = kMaxFrames; idle_frames < kIdleFrames; --left) {
        if (left == 0)
            fail("the screens are still moving after 15 seconds; open screens: " +
                 describe_open_screens(app_));
        run_frames(1);
        idle_frames = is_animating(app_) ? 0 : idle_frames + 1;
    }
}

// Touch and mouse input

void MenuNavigator::repeat_press(const std::function<void()>& press_again) {
    constexpr int kGapFrames = 4;
    if (!makes_mistakes_now_ && !input.should_repeat_press()) return;
    run_frames(kGapFrames);
    if (makes_mistakes_now_ || is_animating(app_)) press_again();
}

void MenuNavigator::tap(rt::Vec2 pixel) {
    const auto tap_once = [&] { input.tap(pixel, run_frame_); };
    tap_once();
    repeat_press(tap_once);
    wait_until_idle();
}

void MenuNavigator::drag(rt::Vec2 from, rt::Vec2 to) {
    constexpr int kFrames = 12;
    input.touch(rt::TouchPhase::began, from);
    for (int i = 1; i <= kFrames; ++i) {
        run_frames(1);
        const float fraction = static_cast<float>(i) / static_cast<float>(kFrames);
        input.touch(rt::TouchPhase::moved, glm::mix(from, to, fraction));
    }
    run_frames(kFrames);  // hold still before lifting the finger, or the list would keep scrolling
    input.touch(rt::TouchPhase::ended, to);
    wait_until_idle();
}

rt::Vec2 MenuNavigator::centre_of(rt::Object& object) const {
    const rt::Rect box = rt::ui::box_of(object).screen_rect(*Driver::Camera(app_));
    return {box.x + box.w / 2, box.y + box.h / 2};
}

/// Returns the object that a touch in the middle of `object` would hit: `object` itself or
/// something that covers it.
rt::Object* MenuNavigator::object_hit_at(rt::Object& object) const {
    auto* canvas = object.above<rt::ui::Canvas>();
    return canvas->hit_test(canvas->pixel_to_canvas(centre_of(object))).object;
}

void MenuNavigator::tap_button(const Target& target) {
    const rt::Object* hit = object_hit_at(*target.object);
    if (!is_within(hit, target.object))
        fail("a tap on this button would hit \"" + (hit ? hit->name : "nothing") + "\" instead");
    tap(centre_of(*target.object));
}

bool MenuNavigator::is_button_visible(int button) const {
    return app_.sys->sys_button_key[static_cast<std::size_t>(button)].drawn_area.is_set();
}

rt::Vec2 MenuNavigator::button_position(int button) const {
    if (!is_button_visible(button)) fail("this button isn't on the screen");
    const gameSystem& sys = *app_.sys;
    const rt::Vec2 pixel =
        canvas_centre(app_, button) * sys.view_scale + rt::Vec2(sys.view_x, sys.view_y);
    return {pixel.x, static_cast<float>(machine_.height()) - pixel.y};
}

bool MenuNavigator::uses_screen_pad() const {
    return input.device == InputDevice::touch &&
           get(app_, saved::option_move_mode) >= kFirstPadMode;
}

std::optional<rt::Vec2> MenuNavigator::screen_pad_position(rt::Key key) const {
    constexpr float kArrowDistance = 70;
    const bool is_pad_used = uses_screen_pad() && app_.gamPha == kPhaseField;
    if (!is_pad_used) return std::nullopt;
    if (key == rt::Key::enter) return button_position(screen_button::confirm);
    if (!is_arrow(key)) return std::nullopt;
    const rt::Vec2 direction{(key == rt::Key::right) - (key == rt::Key::left),
                             (key == rt::Key::up) - (key == rt::Key::down)};
    return button_position(screen_button::arrow_pad) +
           direction * kArrowDistance * app_.sys->view_scale;
}

/// Moves the cursor to a button of the title screen. Such buttons are drawn by the engine and
/// aren't part of a screen template.
void MenuNavigator::move_title_cursor_to(int button) {
    constexpr int kMaxSteps = 20;
    const auto button_under_cursor = [&] {
        const gameSystem& sys = *app_.sys;
        const auto row = static_cast<std::size_t>(sys.check_dim_key_csr_y),
                   column = static_cast<std::size_t>(sys.check_dim_key_csr_x);
        return sys.check_key_dim_tbl[row][column];
    };
    for (int i = 0; i < kMaxSteps; ++i) {
        const int current = button_under_cursor();
        if (current == button) return;
        if (current < 0) fail("the cursor isn't on any button of the title screen");
        const rt::Vec2 offset = canvas_centre(app_, button) - canvas_centre(app_, current);
        constexpr float kMaxRowOffset = 20;  // between buttons of the same row
        if (std::abs(offset.y) > kMaxRowOffset)
            press(offset.y > 0 ? rt::Key::down : rt::Key::up);
        else
            press(offset.x > 0 ? rt::Key::right : rt::Key::left);
    }
    fail("the cursor can't reach this button of the title screen");
}

// Keyboard and gamepad input

void MenuNavigator::press(rt::Key key) {
    constexpr int kRepeatFrames = 90;  // long enough for the key to repeat
    if (is_arrow(key)) {               // a second press would move the cursor too far
        input.press(key, run_frame_);
    } else if (makes_mistakes_now_) {
        input.press(key, kRepeatFrames, run_frame_);
    } else {
        input.press(key, run_frame_);
        repeat_press([&] { input.press(key, run_frame_); });
    }
    wait_until_idle();
}

/// If the player switches between mouse and keys, presses an arrow key after the mouse was used, to
/// make the cursor visible again.
void MenuNavigator::show_key_cursor() {
    const bool uses_mouse = input.device == InputDevice::touch;
    if (!input.is_mixed || uses_mouse || Bridge::IsKeyInput(app_)) return;
    if (Bridge::IsActive(app_) || app_.gamPha == kPhaseTitle) press(rt::Key::down);
}

/// Presses the confirm key. When clumsy, holds it until it repeats and also hits the arrow keys
/// meanwhile.
void MenuNavigator::confirm() {
    constexpr int kHoldFrames = 12, kShortPress = 3, kRepeatFrames = 75;
    if (!makes_mistakes_now_) return press(rt::Key::enter);
    input.hold(rt::Key::enter, true);
    run_frames(kHoldFrames);
    for (const rt::Key arrow : {rt::Key::left, rt::Key::right}) {
        input.press(arrow, kShortPress, run_frame_);
        run_frames(kShortPress);
    }
    input.press(rt::Key::enter, kRepeatFrames, run_frame_);
    wait_until_idle();
}

void MenuNavigator::press_shortcut(const std::string& name) {
    using ShortcutKey = std::pair<std::string_view, rt::Key>;
    constexpr ShortcutKey kShortcutKeys[] = {{"X", rt::Key::x},    {"Y", rt::Key::c},
                                             {"L", rt::Key::l},    {"R", rt::Key::r},
                                             {"plus", rt::Key::p}, {"start", rt::Key::s}};
    const auto* found = std::ranges::find(kShortcutKeys, name, &ShortcutKey::first);
    if (found == std::end(kShortcutKeys))
        fail("the key after \"=\" must be X, Y, L, R, plus or start, not \"" + name + "\"");
    press(found->second);
}

namespace {

/// Returns the button or list that has the focus, or null if the open screens have none.
const FocusInfo* focused_widget(GameLib& app) {
    const FocusState& focus = screen_state(app).focus;
    if (focus.infos.empty()) return nullptr;
    return &focus.infos[static_cast<std::size_t>(std::max(0, focus.focused_index))];
}

/// Returns the layer of the battle's command menu, or -1 if it isn't open.
int command_menu_layer(GameLib& app) { return Bridge::ContainPrefab(app, EPrefab::Btl00_TOP); }

}  // namespace

bool MenuNavigator::is_in_tabs() const {
    const FocusInfo* focused = focused_widget(app_);
    return focused && InputFocus::GetIsTabMode(app_, focused->Layer);
}

/// Returns the button, row or tab that the confirm key would press.
rt::Object* MenuNavigator::object_under_cursor() const {
    const FocusInfo* focused = focused_widget(app_);
    if (!focused) {
        // The battle's command menu manages its own cursor.
        const int layer = command_menu_layer(app_);
        return layer < 0 ? nullptr : find_marked(Driver::LayerRoot(app_, layer));
    }
    if (is_in_tabs()) return find_marked(Driver::LayerRoot(app_, tab_layer(focused->Layer)));
    rt::Object* widget = focused->Selectable ? focused->Selectable->Root() : nullptr;
    const bool is_list = focused->IsScrollV;
    return is_list ? find_marked(widget) : widget;
}

/// Returns the text and position of the row under the cursor. The position is needed because
/// several rows may have the same text.
std::string MenuNavigator::describe_row(rt::Object& cursor) const {
    const auto texts = visible_parts<rt::ui::Text>(cursor);
    std::string row = texts.empty() ? "" : texts.front()->text;
    if (const auto* list = cursor.above<rt::ui::ScrollView>())
        row += " " + std::to_string(list->scroll_position().y) + " " +
               std::to_string(centre_of(cursor).y);
    return row;
}

/// Returns the arrow keys in the order in which to try them. The ones that lead from the cursor
/// towards the target come first.
std::vector<rt::Key> MenuNavigator::arrow_keys_towards(const Target& target,
                                                       rt::Object* cursor) const {
    std::vector<rt::Key> keys;
    const auto add = [&](rt::Key key) {
        if (std::ranges::find(keys, key) == keys.end()) keys.push_back(key);
    };
    if (target.object && cursor) {
        // On tabs, the up and down keys would only switch between the tabs.
        const bool is_outside_tabs = target.object->above<rt::ui::ScrollView>() ||
                                     !is_within(cursor, Driver::LayerRoot(app_, target.layer));
        if (is_in_tabs() && is_outside_tabs) add(rt::Key::right);
        constexpr int kMaxRowOffset = 8;  // between buttons of the same row, on the canvas
        const rt::Vec2 offset = centre_of(*target.object) - centre_of(*cursor);
        const rt::Key horizontal = offset.x > 0 ? rt::Key::right : rt::Key::left;
        const rt::Key vertical = offset.y > 0 ? rt::Key::up : rt::Key::down;
        const bool is_other_row =
            std::abs(offset.y) > kMaxRowOffset * machine_.height() / kCanvasHeight;
        add(is_other_row ? vertical : horizontal);
        add(is_other_row ? horizontal : vertical);
    }
    for (const rt::Key key : {rt::Key::down, rt::Key::up, rt::Key::right, rt::Key::left}) add(key);
    return keys;
}

void MenuNavigator::move_cursor_from_list_to_tabs() {
    // In a battle, the back key would close the list.
    const bool is_in_battle = command_menu_layer(app_) >= 0;
    press(is_in_battle ? rt::Key::left : rt::Key::escape);
}

/// Moves the cursor to the button with this text. Goes in the direction of the button's position on
/// the screen. If the button isn't visible, searches the list: first down to its end, then up.
void MenuNavigator::move_cursor_to(const std::string& label) {
    constexpr int kMaxSteps = 800;  // enough to scroll through the monster book and back
    std::map<rt::Object*, std::vector<rt::Key>> tried_keys;  // by the object under the cursor
    std::string last_row;
    bool searches_upwards = false, has_left_list = false;
    for (int i = 0; i < kMaxSteps; ++i) {
        const Target target = find_button(label);
        const bool is_tab =
            target.object && Bridge::GetPrefab(app_, target.layer) == EPrefab::Menu_ComTab;
        if (is_tab && !is_in_tabs() && !has_left_list) {
            has_left_list = true;
            move_cursor_from_list_to_tabs();
            continue;
        }
        rt::Object* current = object_under_cursor();
        const bool has_arrived =
            target.object && current &&
            (is_within(current, target.object) || is_within(target.object, current));
        if (has_arrived) return;
        if (!target.object) {
            if (input.is_mixed && is_in_tabs()) press(rt::Key::right);
            // Scrolling reuses the row objects for other rows, so forget which keys were tried.
            tried_keys.clear();
            const std::string row = current ? describe_row(*current) : "";
            const bool is_at_end = std::exchange(last_row, row) == row;
            if (searches_upwards && is_at_end && current) break;
            searches_upwards |= is_at_end;
            if (searches_upwards) tried_keys[current] = {rt::Key::down};
        }
        std::vector<rt::Key>& tried = tried_keys[current];
        const std::vector<rt::Key> keys = arrow_keys_towards(target, current);
        const auto next = std::ranges::find_if(
            keys, [&](rt::Key key) { return std::ranges::find(tried, key) == tried.end(); });
        if (next == keys.end()) break;
        tried.push_back(*next);
        press(*next);
    }
    // The cursor can't reach buttons that have their own shortcut key.
    const std::string hint = "; if the button shows the letter of a key, add the key: \"" + label +
                             "=X\", or =Y, =L, =R, =plus, =start";
    fail("the cursor can't reach \"" + label + "\"" + (find_button(label).object ? hint : ""));
}

/// Checks that the up and down keys only move the cursor in a list and don't open anything.
void MenuNavigator::check_arrow_keys() {
    if (is_in_tabs()) {
        if (!object_under_cursor())
            fail("the tabs are selected, but none of them shows the cursor");
        press(rt::Key::right);  // moves the cursor into the list
        const bool is_list_empty = is_in_tabs();
        if (is_list_empty) return;
    }
    const std::string screens = describe_open_screens(app_);
    for (const rt::Key arrow : {rt::Key::down, rt::Key::down, rt::Key::up}) {
        rt::Object* current = object_under_cursor();
        const auto* list = current ? current->above<rt::ui::ScrollView>() : nullptr;
        const bool has_rows = list && list->content->object().children().size() > 1;
        const std::string before = has_rows ? describe_row(*current) : "";
        press(arrow);
        if (describe_open_screens(app_) != screens)
            fail("an arrow key should only move the cursor, but now these screens are open: " +
                 describe_open_screens(app_));
        rt::Object* now = object_under_cursor();
        if (has_rows && now && describe_row(*now) == before)
            fail("an arrow key doesn't move the cursor from the row " + before);
    }
}

// Finding buttons and reading texts

/// Removes the spaces that some buttons have between characters: 攻　撃 instead of 攻撃.
std::string without_spaces(std::string text) {
    for (const std::string_view blank : {" ", "　"}) {
        for (auto at = text.find(blank); at != text.npos; at = text.find(blank))
            text.erase(at, blank.size());
    }
    return text;
}

/// Finds the button with this text; otherwise one whose text starts with it; otherwise the object
/// with this name.
MenuNavigator::Target MenuNavigator::find_button(const std::string& label) const {
    Target prefix_match, name_match;
    const std::string wanted = without_spaces(label);
    for (const int layer : active_layers(app_)) {
        rt::Object* root = Driver::LayerRoot(app_, layer);
        for (const rt::ui::Text* text : visible_parts<rt::ui::Text>(*root)) {
            auto* touchable = text->object().above<rt::ui::Touchable>();
            if (!touchable || dynamic_cast<rt::ui::ScrollView*>(touchable)) continue;
            const std::string button_text = without_spaces(text->text);
            if (button_text == wanted) return {&touchable->object(), layer};
            if (!prefix_match.object && button_text.starts_with(wanted))
                prefix_match = {&touchable->object(), layer};
        }
        rt::Object* object = name_match.object ? nullptr : root->find(label);
        if (object && object->active_in_scene()) name_match = {object, layer};
    }
    return prefix_match.object ? prefix_match : name_match;
}

std::string MenuNavigator::screen_text() const {
    const float height = static_cast<float>(machine_.height());
    const float line = 16 * height / kCanvasHeight;
    // Lines from top to bottom, with the texts in each sorted from left to right.
    std::map<int, std::multimap<float, std::string_view>> lines;
    for (const int layer : active_layers(app_)) {
        for (const rt::ui::Text* text :
             visible_parts<rt::ui::Text>(*Driver::LayerRoot(app_, layer))) {
            const rt::Vec2 at = centre_of(text->object());
            if (!text->text.empty() && at.y > 0 && at.y < height)
                lines[static_cast<int>((height - at.y) / line)].emplace(at.x, text->text);
        }
    }
    std::string all;
    for (const auto& [y, words] : lines) {
        all += '\n';
        for (const auto& [x, word] : words) all.append("  ").append(word);
    }
    return all;
}

/// Scrolls the list until the button is visible. Stops at the end of the list.
MenuNavigator::Target MenuNavigator::scroll_to_button(const std::string& label) {
    constexpr int kMaxPages = 100;
    const auto first_list = [&]() -> rt::ui::ScrollView* {
        for (const int layer : active_layers(app_)) {
            const auto lists = visible_parts<rt::ui::ScrollView>(*Driver::LayerRoot(app_, layer));
            if (!lists.empty()) return lists.front();
        }
        return nullptr;
    };
    for (int page = 0; page < kMaxPages; ++page) {
        const Target target = find_button(label);
        if (target.object && object_hit_at(*target.object)) return target;
        rt::ui::ScrollView* list = first_list();
        if (!list) break;
        const rt::Rect box = rt::ui::box_of(list->object()).screen_rect(*Driver::Camera(app_));
        // Drag by most of a page, and wait until the list has stopped.
        constexpr float kMargin = 0.1f, kDistance = 0.7f;  // as parts of the list's height
        constexpr int kScrollFrames = 30;
        const rt::Vec2 from(box.x + box.w / 2, box.y + box.h * kMargin);
        const float before = list->scroll_position().y;
        drag(from, from + rt::Vec2(0, box.h * kDistance));
        run_frames(kScrollFrames);
        // Stop at the end of the list. Find the list again first, because it may have closed.
        if (list == first_list() && list->scroll_position().y == before) break;
    }
    fail("nothing on the screen is called \"" + label + "\"");
}

// Menus that the engine draws, such as the button bar on the map

/// Makes a choice in a menu that the engine draws: presses a button by its shortcut key ("text=X"),
/// or otherwise confirms the entry under the cursor.
void MenuNavigator::choose_in_engine_menu(const std::string& label) {
    const bool is_touching = input.device == InputDevice::touch;
    const std::size_t equals = label.find('=');
    if (equals == label.npos) {
        const int entry_under_cursor = app_.hard_key_now;
        if (!is_touching) return confirm();
        return tap_engine_button(screen_button::first_entry + entry_under_cursor);
    }
    const std::string key = label.substr(equals + 1);
    if (!is_touching) return press_shortcut(key);
    tap_engine_button(key_of_button(key == "X" ? KeyedButton::west : KeyedButton::north));
}

/// Taps a button of the field's menu bar. Most of the buttons only appear when the bar is open.
void MenuNavigator::tap_menu_bar(FieldButton button) {
    constexpr int kBarFrames = 20;
    const bool is_always_visible = button == FieldButton::menu || button == FieldButton::bag;
    if (!is_always_visible && !app_.menu_open_flg) {
        tap_engine_button(screen_button::open_menu_bar);
        run_frames(kBarFrames);
    }
    tap_engine_button(screen_button::first_entry + static_cast<int>(button));
}

/// Opens the field's menu bar with a key, and moves the cursor to a button.
void MenuNavigator::choose_on_menu_bar(FieldButton button) {
    // After the party has entered a map, it takes a moment until the bar can open.
    constexpr int kTries = 10, kBarFrames = 20;
    for (int i = 0; i < kTries && !has_menu_bar_cursor(app_); ++i) {
        press(rt::Key::c);
        run_frames(kBarFrames);
    }
    if (!has_menu_bar_cursor(app_)) fail("the map's button bar doesn't open");
    // The bar has two rows of two buttons, and the cursor starts at the lower right. These keys
    // lead past all buttons.
    for (const rt::Key arrow : {rt::Key::left, rt::Key::up, rt::Key::right}) {
        const int button_under_cursor = app_.hard_key_now;
        if (button_under_cursor == static_cast<int>(button)) break;
        press(arrow);
    }
    confirm();
}

/// Presses a button on the field's menu bar, which the engine draws.
void MenuNavigator::choose_on_field(const std::string& label) {
    if (!top_menu_name(app_).empty()) return choose_in_engine_menu(label);
    // The bag's button isn't on the bar itself, so the cursor can't reach it.
    const bool is_touching = input.device == InputDevice::touch;
    if (label == "荷物整理" && !is_touching) return press_shortcut("X");
    constexpr std::pair<const char*, FieldButton> kButtons[] = {
        {"世界地図", FieldButton::world_map},
        {"セーブ", FieldButton::save},
        {"ミッション", FieldButton::missions},
        {"荷物整理", FieldButton::bag},
        {"メニュー", FieldButton::menu}};
    const auto* found =
        std::ranges::find_if(kButtons, [&](const auto& one) { return label == one.first; });
    if (found == std::end(kButtons)) fail("the map's button bar has no button \"" + label + "\"");
    const FieldButton button = found->second;
    if (is_touching) return tap_menu_bar(button);
    choose_on_menu_bar(button);
}

void MenuNavigator::choose_on_title(const std::string& label) {
    const int button = title_choice_key(label);
    if (button == -1) fail("the title screen has no button \"" + label + "\"");
    if (input.device == InputDevice::touch) return tap_engine_button(button);
    move_title_cursor_to(button);
    confirm();
}

// Steps of play files

/// Closes the help pages that appear when a screen is opened for the first time.
void MenuNavigator::close_help() {
    constexpr int kMaxPages = 20;
    const auto is_help_open = [&] { return app_.ChartDrawFlg; };
    for (int i = 0; is_help_open(); ++i) {
        if (i == kMaxPages) fail("the help of this screen is still open after 20 pages");
        if (input.device == InputDevice::touch)
            tap_engine_button(screen_button::back);
        else
            confirm();
    }
}

/// Scrolls to a button and taps it. In lists, and on screens that describe the selected button, the
/// first tap only selects the button, so it needs a second one.
void MenuNavigator::scroll_and_tap(const std::string& name) {
    const std::string before = describe_open_screens(app_);
    const Target button = scroll_to_button(name);
    const bool was_selected = has_cursor(*button.object);
    tap_button(button);
    if (was_selected || describe_open_screens(app_) != before) return;
    const Target same_button = find_button(name);
    if (!same_button.object) return;
    const bool is_in_list =
        object_under_cursor() && same_button.object->above<rt::ui::ScrollView>();
    if (is_in_list || has_cursor(*same_button.object)) tap_button(same_button);
}

void MenuNavigator::press_button(const std::string& label) {
    item_loss_check.allow_loss();  // the button may buy, sell or use something
    input.pick_device();
    const std::size_t equals = label.find('=');
    const bool has_shortcut = equals != label.npos;
    if (!has_shortcut) show_key_cursor();
    close_help();
    if (!Bridge::IsActive(app_)) {
        if (app_.gamPha == kPhaseTitle)
            choose_on_title(label);
        else
            choose_on_field(label);
        return wait_until_idle();
    }
    const std::string name = label.substr(0, equals);
    if (input.device == InputDevice::touch) return scroll_and_tap(name);
    if (has_shortcut) return press_shortcut(label.substr(equals + 1));
    move_cursor_to(name);
    confirm();
}

void MenuNavigator::go_back() {
    input.pick_device();
    if (input.device == InputDevice::touch)
        tap_engine_button(screen_button::back);
    else
        press(rt::Key::escape);
}

void MenuNavigator::go_back_to(const std::string& screen) {
    constexpr int kMaxSteps = 12;
    wait_until_idle();
    for (int i = 0; i < kMaxSteps; ++i) {
        if (is_screen_active(app_, screen)) return;
        go_back();
    }
    fail("going back doesn't lead to " + screen + "; open screens: " + describe_open_screens(app_));
}

/// Presses buttons one after the other, clumsily if `simulates_mistakes` is set.
void MenuNavigator::open_with_buttons(const std::vector<std::string>& buttons) {
    for (const std::string& button : buttons) {
        try {
            makes_mistakes_now_ = simulates_mistakes;
            press_button(button);
            makes_mistakes_now_ = false;
        } catch (const std::exception& error) {
            fail(button + ": " + error.what() + "; open screens: " + describe_open_screens(app_));
        }
    }
}

void MenuNavigator::visit_screen(const std::string& screen, const std::vector<std::string>& buttons,
                                 const std::function<void()>& on_open) {
    wait_until_idle();
    const std::string before = describe_open_screens(app_);
    const auto state_before = player_state(app_);
    open_with_buttons(buttons);
    if (!is_screen_active(app_, screen))
        fail("these buttons don't open this screen; open screens: " + describe_open_screens(app_));
    on_open();
    input.pick_device();
    show_key_cursor();
    if (input.device != InputDevice::touch) check_arrow_keys();
    constexpr int kMaxSteps = 12;
    for (int i = 0; i < kMaxSteps && describe_open_screens(app_) != before; ++i) go_back();
    wait_until_idle();
    if (describe_open_screens(app_) != before)
        fail("going back leads to " + describe_open_screens(app_) + " instead of " + before);
    for (const auto& [entry, count] : player_state(app_)) {
        if (count != state_before.at(entry))
            fail("opening and closing a screen must not change anything, but it has changed: " +
                 entry);
    }
}

}  // namespace seirinki
