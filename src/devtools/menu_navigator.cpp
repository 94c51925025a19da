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

/// Whether a button shows the cursor. With touch input, it only does after it was selected.
bool has_cursor(rt::Object& button) {
    const rt::Object* cursor = button.find("CursorSA");
    return cursor && cursor->active_in_scene();
}

/// Returns the layers that currently accept input, from top to bottom.
std::vector<int> active_layers(GameLib& app) {
    std::vector<int> layers;
    for (int layer = DialogLayer; layer >= 0; --layer) {
        if (Driver::ChkLayer(app, layer) && !Driver::IsSleepLayer(app, layer) &&
            Driver::IsInteractable(app, layer))
            layers.push_back(layer);
    }
    return layers;
}

bool is_animating(GameLib& app) {
    const Driver::State& driver = Driver::state(app);
    const bool fades = std::ranges::any_of(driver.layers, &Driver::LayerInfo::IsFade);
    return fades || driver.m_NotFlipCount > 0 || screen_state(app).focus.uiChangeWait > 0 ||
           Bridge::IsEnding(app) || !Driver::IsFrameInteractable(app);
}

/// Returns everything that may only change after the player has confirmed it: money, items and
/// saves.
std::map<std::string, std::int64_t> player_state(GameLib& app) {
    std::map<std::string, std::int64_t> all{{"gold", get(app, saved::gold)},
                                            {"stones", kakin_dat_get(app)},
                                            {"tickets", get(app, saved::prize_draw_tickets)}};
    for (int item = 0; item < item_count(); ++item)
        all[std::string(GetItemName(item))] += get_have_item_num(app, item);
    for (int slot = 0; slot < kSaveSlots; ++slot) {
        const std::vector<std::int8_t> game = read_record(app, record::first_slot + slot).data;
        const std::string_view bytes(reinterpret_cast<const char*>(game.data()), game.size());
        all["saved game " + std::to_string(slot + 1)] =
            static_cast<std::int64_t>(std::hash<std::string_view>()(bytes));
    }
    return all;
}

}  // namespace

void fail(const std::string& why) { throw std::runtime_error(why); }

std::string describe_open_screens(GameLib& app) {
    std::string all;
    if (!Bridge::IsActive(app)) {
        const std::string menu(top_menu_name(app));
        return "field, phase " + std::to_string(app.gamPha) +
               (menu.empty() ? "" : ", " + menu + ",");
    }
    for (int layer = 0; layer <= DialogLayer; ++layer) {
        if (!Driver::ChkLayer(app, layer)) continue;
        const EPrefab screen = Bridge::GetPrefab(app, layer);
        all += std::to_string(layer) + " ";
        all += screen == EPrefab::None ? "dialog" : ResourceCache::name_of(screen);
        if (Driver::IsSleepLayer(app, layer)) all += "-";
        if (!Driver::IsInteractable(app, layer)) all += "!";
        all += ", ";
    }
    return all;
}

int count_cursors(GameLib& app) {
    int count = 0;
    for (const int layer : active_layers(app)) {
        const EPrefab screen = Bridge::GetPrefab(app, layer);
        const bool is_tabs = screen == EPrefab::Menu_ComTab || screen == EPrefab::MenuSystemTab;
        for (const rt::ui::Image* image :
             Driver::LayerRoot(app, layer)->all<rt::ui::Image>(false)) {
            const std::string& name = image->object().name;
            if (name == "CursorSA_S" || (name == "CursorSA" && !is_tabs)) ++count;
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
    int quiet = 0;
    for (int left = kMaxFrames; quiet < kIdleFrames; --left) {
        if (left == 0)
            fail("the screens are still moving after 15 seconds; open screens: " +
                 describe_open_screens(app_));
        run_frames(1);
        quiet = Bridge::IsActive(app_) && is_animating(app_) ? 0 : quiet + 1;
    }
}

// Touch and mouse input

bool MenuNavigator::wait_to_press_again() {
    constexpr int kGapFrames = 4;
    if (!makes_mistakes_now_ && !input.should_repeat_press()) return false;
    run_frames(kGapFrames);
    return makes_mistakes_now_ || (Bridge::IsActive(app_) && is_animating(app_));
}

void MenuNavigator::tap(rt::Vec2 pixel) {
    input.tap(pixel, run_frame_);
    if (wait_to_press_again()) input.tap(pixel, run_frame_);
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

bool MenuNavigator::is_key_visible(int key) const {
    return app_.sys->sys_button_key[static_cast<std::size_t>(key)].drawn_area.is_set();
}

rt::Vec2 MenuNavigator::key_position(int key) const {
    const Box box = app_.sys->sys_button_key[static_cast<std::size_t>(key)].drawn_area;
    if (!is_key_visible(key)) fail("this button isn't on the screen");
    const gameSystem& sys = *app_.sys;
    const rt::Vec2 centre(box.x + box.width / 2, box.y + box.height / 2);
    const rt::Vec2 pixel = centre * sys.view_scale + rt::Vec2(sys.view_x, sys.view_y);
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
    if (key == rt::Key::enter) return key_position(KEY_DIR_SELECT);
    if (!is_arrow(key)) return std::nullopt;
    const rt::Vec2 direction{(key == rt::Key::right) - (key == rt::Key::left),
                             (key == rt::Key::up) - (key == rt::Key::down)};
    return key_position(KEY_DIR_MOVE) + direction * kArrowDistance * app_.sys->view_scale;
}

/// Moves the cursor to a button of the title screen. Such buttons are drawn by the engine and
/// aren't part of a screen template.
void MenuNavigator::move_cursor_to_key(int key) {
    constexpr int kMaxSteps = 20;
    const auto middle = [&](int slot) {
        const Box& box = app_.sys->sys_button_key[static_cast<std::size_t>(slot)].drawn_area;
        return rt::Vec2(box.x + box.width / 2, box.y + box.height / 2);
    };
    for (int i = 0; i < kMaxSteps; ++i) {
        const gameSystem& sys = *app_.sys;
        const int current =
            sys.check_key_dim_tbl[static_cast<std::size_t>(sys.check_dim_key_csr_y)]
                                 [static_cast<std::size_t>(sys.check_dim_key_csr_x)];
        if (current == key) return;
        if (current < 0) fail("the cursor isn't on any button of the title screen");
        const rt::Vec2 offset = middle(key) - middle(current);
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
    const bool is_confirming = !is_arrow(key);
    input.press(key, is_confirming && makes_mistakes_now_ ? kRepeatFrames : input.press_frames(key),
                run_frame_);
    if (is_confirming && !makes_mistakes_now_ && wait_to_press_again())
        input.press(key, run_frame_);
    wait_until_idle();
}

/// Presses an arrow key after the mouse was used, to make the cursor visible again.
void MenuNavigator::show_key_cursor() {
    const bool on_title = app_.gamPha == kPhaseTitle;
    if (!input.is_mixed || input.device == InputDevice::touch || Bridge::IsKeyInput(app_)) return;
    if (Bridge::IsActive(app_) || on_title) press(rt::Key::down);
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

bool MenuNavigator::is_in_tabs() const {
    const FocusState& focus = screen_state(app_).focus;
    if (focus.infos.empty()) return false;
    const auto selected = static_cast<std::size_t>(std::max(0, focus.focused_index));
    return InputFocus::GetIsTabMode(app_, focus.infos[selected].Layer);
}

/// Returns the button, row or tab that the confirm key would press.
rt::Object* MenuNavigator::object_under_cursor() const {
    const auto find_highlighted = [](rt::Object* root) -> rt::Object* {
        if (!root) return nullptr;
        for (const rt::ui::Image* image : root->all<rt::ui::Image>(false)) {
            const std::string& name = image->object().name;
            if (name == "CursorSA" || name == "CursorSA_S") return image->object().parent();
        }
        return nullptr;
    };
    const FocusState& focus = screen_state(app_).focus;
    // The battle's command menu manages its own cursor.
    const int commands = Bridge::ContainPrefab(app_, EPrefab::Btl00_TOP);
    if (focus.infos.empty()) {
        return commands < 0 ? nullptr : find_highlighted(Driver::LayerRoot(app_, commands));
    }
    const FocusInfo& info = focus.infos[static_cast<std::size_t>(std::max(0, focus.focused_index))];
    rt::Object* root = info.Selectable ? info.Selectable->Root() : nullptr;
    const bool tabs = is_in_tabs();
    if (!tabs && !info.IsScrollV) return root;
    return find_highlighted(tabs ? Driver::LayerRoot(app_, info.Layer + 1) : root);
}

/// Returns the text and position of the row under the cursor. The position is needed because
/// several rows may have the same text.
std::string MenuNavigator::describe_row(rt::Object& cursor) const {
    const auto texts = cursor.all<rt::ui::Text>(false);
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
    std::vector<rt::Key> keys{rt::Key::down, rt::Key::up, rt::Key::right, rt::Key::left};
    if (!target.object || !cursor) return keys;
    const auto prefer = [&](rt::Key direction) {
        std::erase(keys, direction);
        keys.insert(keys.begin(), direction);
    };
    const rt::Vec2 offset = centre_of(*target.object) - centre_of(*cursor);
    const rt::Key horizontal = offset.x > 0 ? rt::Key::right : rt::Key::left;
    const rt::Key vertical = offset.y > 0 ? rt::Key::up : rt::Key::down;
    const bool is_other_row = std::abs(offset.y) > 8 * machine_.height() / kCanvasHeight;
    prefer(is_other_row ? horizontal : vertical);
    prefer(is_other_row ? vertical : horizontal);
    // On tabs, the up and down keys would only switch between the tabs.
    if (is_in_tabs() && (target.object->above<rt::ui::ScrollView>() ||
                         !is_within(cursor, Driver::LayerRoot(app_, target.layer))))
        prefer(rt::Key::right);
    return keys;
}

/// Moves the cursor to the button with this text, in the direction of its position on the screen.
void MenuNavigator::move_cursor_to(const std::string& label) {
    constexpr int kMaxSteps = 800;  // enough to scroll through the monster book and back
    std::map<rt::Object*, std::vector<rt::Key>> tried_keys;
    std::string last_row;
    bool searches_upwards = false, has_left_list = false;
    for (int i = 0; i < kMaxSteps; ++i) {
        const Target target = find_button(label);
        // The back key moves from a list to its tabs. In a battle it would close the list, so use
        // the left key.
        const bool is_on_tabs =
            target.object && Bridge::GetPrefab(app_, target.layer) == EPrefab::Menu_ComTab;
        if (is_on_tabs && !is_in_tabs() && !has_left_list) {
            has_left_list = true;
            const bool fights = Bridge::ContainPrefab(app_, EPrefab::Btl00_TOP) >= 0;
            press(fights ? rt::Key::left : rt::Key::escape);
            continue;
        }
        rt::Object* current = object_under_cursor();
        if (target.object && current &&
            (is_within(current, target.object) || is_within(target.object, current)))
            return;
        if (!target.object && input.is_mixed && is_in_tabs()) press(rt::Key::right);
        // The button isn't visible yet, so scroll the list. This reuses the row objects for other
        // rows, so forget which keys were tried on them.
        if (!target.object) {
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
            keys, [&](rt::Key d) { return std::ranges::find(tried, d) == tried.end(); });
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
    if (is_in_tabs() && !object_under_cursor())
        fail("the tabs are selected, but none of them shows the cursor");
    if (is_in_tabs()) press(rt::Key::right);
    if (is_in_tabs()) return;  // the list is empty, so the cursor stays on the tabs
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
        for (const rt::ui::Text* text : root->all<rt::ui::Text>(false)) {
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
        for (const rt::ui::Text* text : Driver::LayerRoot(app_, layer)->all<rt::ui::Text>(false)) {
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
            const auto lists = Driver::LayerRoot(app_, layer)->all<rt::ui::ScrollView>(false);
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
    const std::size_t equals = label.find('=');
    if (equals == label.npos)
        return input.device == InputDevice::touch ? tap_key(KEY_DIR_0 + app_.hard_key_now)
                                                  : confirm();
    const std::string key = label.substr(equals + 1);
    if (input.device != InputDevice::touch) return press_shortcut(key);
    tap_key(key_of_button(key == "X" ? KeyedButton::west : KeyedButton::north));
}

/// Taps a button of the field's menu bar. Most of the buttons only appear when the bar is open.
void MenuNavigator::tap_menu_bar(FieldButton button) {
    constexpr int kBarFrames = 20;
    const bool is_always_visible = button == FieldButton::menu || button == FieldButton::bag;
    if (!is_always_visible && !app_.menu_open_flg) {
        tap_key(KEY_DIR_SOFT2);
        run_frames(kBarFrames);
    }
    tap_key(KEY_DIR_0 + static_cast<int>(button));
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
    for (const rt::Key arrow : {rt::Key::left, rt::Key::up, rt::Key::right}) {
        if (app_.hard_key_now == static_cast<int>(button)) break;
        press(arrow);
    }
    confirm();
}

/// Presses a button on the field's menu bar, which the engine draws.
void MenuNavigator::choose_on_field(const std::string& label) {
    if (!top_menu_name(app_).empty()) return choose_in_engine_menu(label);
    if (label == "荷物整理" && input.device != InputDevice::touch) return press_shortcut("X");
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
    input.device == InputDevice::touch ? tap_menu_bar(button) : choose_on_menu_bar(button);
}

void MenuNavigator::choose_on_title(const std::string& label) {
    const int key = title_choice_key(label);
    if (key == -1) fail("the title screen has no button \"" + label + "\"");
    if (input.device == InputDevice::touch) return tap_key(key);
    move_cursor_to_key(key);
    confirm();
}

// Steps of play files

/// Closes the help pages that appear when a screen is opened for the first time.
void MenuNavigator::close_help() {
    constexpr int kMaxPages = 20;
    for (int i = 0; app_.ChartDrawFlg; ++i) {
        if (i == kMaxPages) fail("the help of this screen is still open after 20 pages");
        input.device == InputDevice::touch ? tap_key(KEY_DIR_SOFT1) : confirm();
    }
}

/// Scrolls to a button and taps it. In lists, and on screens that describe the selected button, the
/// first tap only selects the button, so it needs a second one.
void MenuNavigator::scroll_and_tap(const std::string& name) {
    const std::string before = describe_open_screens(app_);
    const Target button = scroll_to_button(name);
    const bool had_cursor = has_cursor(*button.object);
    const bool was_selected = std::ranges::any_of(
        button.object->all<rt::ui::Image>(false),
        [](const rt::ui::Image* image) { return image->object().name == "CursorSA"; });
    tap_button(button);
    if (was_selected || describe_open_screens(app_) != before) return;
    const Target same_button = find_button(name);
    if (!same_button.object) return;
    const bool is_in_list =
        object_under_cursor() && same_button.object->above<rt::ui::ScrollView>();
    if (is_in_list || (!had_cursor && has_cursor(*same_button.object))) tap_button(same_button);
}

void MenuNavigator::press_button(const std::string& label) {
    item_loss_check.allow_loss();
    input.pick_device();
    const std::size_t equals = label.find('=');
    const bool has_shortcut = equals != label.npos;
    if (!has_shortcut) show_key_cursor();
    close_help();
    if (!Bridge::IsActive(app_)) {
        app_.gamPha == kPhaseTitle ? choose_on_title(label) : choose_on_field(label);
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
        tap_key(KEY_DIR_SOFT1);
    else
        press(rt::Key::escape);
}

void MenuNavigator::go_back_to(const std::string& screen) {
    constexpr int kMaxSteps = 12;
    wait_until_idle();
    for (int i = 0; i < kMaxSteps; ++i) {
        const std::string now = describe_open_screens(app_);
        if (now.starts_with(screen) || now.find(" " + screen + ",") != now.npos) return;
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
    const std::string opened = describe_open_screens(app_);
    if (opened.find(" " + screen + ",") == opened.npos)
        fail("these buttons don't open this screen; open screens: " + opened);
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
