#include "workshop/play_menu.h"

#include <algorithm>
#include <array>
#include <map>
#include <stdexcept>
#include <utility>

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
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/screen_work.h"

namespace seirinki {
namespace {

using namespace XdGUI;

bool is_part_of(const rt::Object* object, const rt::Object* whole) {
    for (; object; object = object->parent()) {
        if (object == whole) return true;
    }
    return false;
}

/// Whether a button shows the cursor. With touch input, it only does after it was selected.
bool is_lit(rt::Object& button) {
    const rt::Object* cursor = button.find("CursorSA");
    return cursor && cursor->active_in_scene();
}

/// Returns the layers that currently accept input, from top to bottom.
std::vector<int> awake_layers(GameLib& app) {
    std::vector<int> layers;
    for (int layer = DialogLayer; layer >= 0; --layer) {
        if (Driver::ChkLayer(app, layer) && !Driver::IsSleepLayer(app, layer) &&
            Driver::IsInteractable(app, layer))
            layers.push_back(layer);
    }
    return layers;
}

bool moves(GameLib& app) {
    const Driver::State& driver = Driver::state(app);
    const bool fades = std::ranges::any_of(driver.layers, &Driver::LayerInfo::IsFade);
    return fades || driver.m_NotFlipCount > 0 || screen_work(app).focus.uiChangeWait > 0 ||
           Bridge::IsEnding(app) || !Driver::IsFrameInteractable(app);
}

/// Returns everything that may only change after the player has confirmed it: money, items and
/// saves.
std::map<std::string, std::int64_t> belongings(GameLib& app) {
    std::map<std::string, std::int64_t> all{{"gold", get(app, place::gold)},
                                            {"stones", kakin_dat_get(app)},
                                            {"tickets", get(app, place::draw_tickets)}};
    for (int item = 0; item < item_count(); ++item)
        all[std::string(GetItemName(item))] += get_have_item_num(app, item);
    for (int slot = 0; slot < kSlots; ++slot) {
        const std::vector<std::int8_t> game = read_record(app, record::first_slot + slot).data;
        const std::string_view bytes(reinterpret_cast<const char*>(game.data()), game.size());
        all["saved game " + std::to_string(slot + 1)] =
            static_cast<std::int64_t>(std::hash<std::string_view>()(bytes));
    }
    return all;
}

}  // namespace

void fail(const std::string& why) { throw std::runtime_error(why); }

std::string open_screens(GameLib& app) {
    std::string all;
    if (!Bridge::IsActive(app)) {
        const std::string menu(open_engine_menu(app));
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

int cursors_shown(GameLib& app) {
    int count = 0;
    for (const int layer : awake_layers(app)) {
        const EPrefab screen = Bridge::GetPrefab(app, layer);
        const bool tabs = screen == EPrefab::Menu_ComTab || screen == EPrefab::MenuSystemTab;
        for (const rt::ui::Image* image :
             Driver::LayerRoot(app, layer)->all<rt::ui::Image>(false)) {
            const std::string& name = image->object().name;
            count += name == "CursorSA_S" || (name == "CursorSA" && !tabs);
        }
    }
    return count;
}

PlayMenu::PlayMenu(rt::Machine& machine, GameLib& app, Hand hand)
    : hands(machine, hand), machine_(machine), app_(app) {
    hands.on_screen = [this](rt::Key key) { return on_screen_pad(key); };
}

void PlayMenu::frames(int count) {
    while (count-- > 0) {
        if (!machine_.run_frame()) fail("the game was closed before the play file had finished");
    }
}

void PlayMenu::settle() {
    // In frames. Waits a moment on a new screen, like a player who reads it.
    constexpr int kQuiet = 20, kPatience = 900;
    int quiet = 0;
    for (int left = kPatience; quiet < kQuiet; --left) {
        if (left == 0)
            fail("the screens are still moving after 15 seconds; open screens: " +
                 open_screens(app_));
        frames(1);
        quiet = Bridge::IsActive(app_) && moves(app_) ? 0 : quiet + 1;
    }
}

// Touch and mouse input

bool PlayMenu::presses_again() {
    constexpr int kBetween = 4;
    if (!clumsy_now_ && !hands.press_again()) return false;
    frames(kBetween);
    return clumsy_now_ || (Bridge::IsActive(app_) && moves(app_));
}

void PlayMenu::tap(rt::Vec2 pixel) {
    hands.tap(pixel, frame_);
    if (presses_again()) hands.tap(pixel, frame_);
    settle();
}

void PlayMenu::drag(rt::Vec2 from, rt::Vec2 to) {
    constexpr int kFrames = 12;
    hands.touch(rt::TouchPhase::began, from);
    for (int i = 1; i <= kFrames; ++i) {
        frames(1);
        const float way = static_cast<float>(i) / static_cast<float>(kFrames);
        hands.touch(rt::TouchPhase::moved, glm::mix(from, to, way));
    }
    frames(kFrames);  // hold still before lifting the finger, or the list would keep scrolling
    hands.touch(rt::TouchPhase::ended, to);
    settle();
}

rt::Vec2 PlayMenu::middle(rt::Object& object) const {
    const rt::Rect place = rt::ui::box_of(object).on_screen(*Driver::Camera(app_));
    return {place.x + place.w / 2, place.y + place.h / 2};
}

/// Returns the object that a touch in the middle of `object` would hit: `object` itself or
/// something that covers it.
rt::Object* PlayMenu::met_at(rt::Object& object) const {
    auto* canvas = object.above<rt::ui::Canvas>();
    return canvas->hit(canvas->point_of(middle(object))).object;
}

void PlayMenu::touch(const Target& target) {
    const rt::Object* met = met_at(*target.object);
    if (!is_part_of(met, target.object))
        fail("a tap on this button would hit \"" + (met ? met->name : "nothing") + "\" instead");
    tap(middle(*target.object));
}

bool PlayMenu::shows(int key) const {
    return app_.sys->sys_button_key[static_cast<std::size_t>(key)].registered.there();
}

rt::Vec2 PlayMenu::pixel_of(int key) const {
    const Box place = app_.sys->sys_button_key[static_cast<std::size_t>(key)].registered;
    if (!shows(key)) fail("this button isn't on the screen");
    const gameSystem& sys = *app_.sys;
    const rt::Vec2 at(place.x + place.width / 2, place.y + place.height / 2);
    const rt::Vec2 pixel = at * sys.view_scale + rt::Vec2(sys.view_x, sys.view_y);
    return {pixel.x, static_cast<float>(machine_.height()) - pixel.y};
}

bool PlayMenu::by_screen_pad() const {
    return hands.kind == Hand::finger && get(app_, place::option_move_mode) >= kFirstPadMode;
}

std::optional<rt::Vec2> PlayMenu::on_screen_pad(rt::Key key) const {
    constexpr float kFromMiddle = 70;
    const int part = is_arrow(key) ? KEY_DIR_MOVE : KEY_DIR_SELECT;
    const bool on_map = by_screen_pad() && app_.gamPha == kPhaseField;
    if (!on_map || (part == KEY_DIR_SELECT && key != rt::Key::enter)) return std::nullopt;
    const rt::Vec2 way{(key == rt::Key::right) - (key == rt::Key::left),
                       (key == rt::Key::up) - (key == rt::Key::down)};
    return pixel_of(part) + way * kFromMiddle * app_.sys->view_scale;
}

/// Moves the cursor to a button of the title screen. Such buttons are drawn by the engine and
/// aren't part of a screen template.
void PlayMenu::walk_to_key(int key) {
    constexpr int kMostSteps = 20;
    const auto middle = [&](int slot) {
        const Box& box = app_.sys->sys_button_key[static_cast<std::size_t>(slot)].registered;
        return rt::Vec2(box.x + box.width / 2, box.y + box.height / 2);
    };
    for (int i = 0; i < kMostSteps; ++i) {
        const gameSystem& sys = *app_.sys;
        const int here = sys.check_key_dim_tbl[static_cast<std::size_t>(sys.check_dim_key_csr_y)]
                                              [static_cast<std::size_t>(sys.check_dim_key_csr_x)];
        if (here == key) return;
        if (here < 0) fail("the cursor isn't on any button of the title screen");
        const rt::Vec2 way = middle(key) - middle(here);
        if (std::abs(way.y) > 20)
            press(way.y > 0 ? rt::Key::down : rt::Key::up);
        else
            press(way.x > 0 ? rt::Key::right : rt::Key::left);
    }
    fail("the cursor can't reach this button of the title screen");
}

// Keyboard and gamepad input

void PlayMenu::press(rt::Key key) {
    constexpr int kHeld = 90;  // long enough for the key to repeat
    const bool decides = !is_arrow(key);
    hands.press(key, decides && clumsy_now_ ? kHeld : hands.time_for(key), frame_);
    if (decides && !clumsy_now_ && presses_again()) hands.press(key, frame_);
    settle();
}

/// Presses an arrow key after the mouse was used, to make the cursor visible again.
void PlayMenu::take_up_keys() {
    const bool on_title = app_.gamPha == kPhaseTitle;
    if (!hands.mixes || hands.kind == Hand::finger || Bridge::IsKeyInput(app_)) return;
    if (Bridge::IsActive(app_) || on_title) press(rt::Key::down);
}

/// Presses the confirm key. When clumsy, holds it until it repeats and also hits the arrow keys
/// meanwhile.
void PlayMenu::confirm() {
    constexpr int kBeforeRoll = 12, kBrief = 3, kHeld = 75;
    if (!clumsy_now_) return press(rt::Key::enter);
    hands.hold(rt::Key::enter, true);
    frames(kBeforeRoll);
    for (const rt::Key other : {rt::Key::left, rt::Key::right}) {
        hands.press(other, kBrief, frame_);
        frames(kBrief);
    }
    hands.press(rt::Key::enter, kHeld, frame_);
    settle();
}

void PlayMenu::special(const std::string& name) {
    using Special = std::pair<std::string_view, rt::Key>;
    constexpr Special kSpecial[] = {{"X", rt::Key::x}, {"Y", rt::Key::c},    {"L", rt::Key::l},
                                    {"R", rt::Key::r}, {"plus", rt::Key::p}, {"start", rt::Key::s}};
    const auto* found = std::ranges::find(kSpecial, name, &Special::first);
    if (found == std::end(kSpecial))
        fail("the key after \"=\" must be X, Y, L, R, plus or start, not \"" + name + "\"");
    press(found->second);
}

bool PlayMenu::in_tabs() const {
    const FocusState& focus = screen_work(app_).focus;
    if (focus.infos.empty()) return false;
    const auto selected = static_cast<std::size_t>(std::max(0, focus.selected));
    return InputFocus::GetIsTabMode(app_, focus.infos[selected].Layer);
}

/// Returns the button, row or tab that the confirm key would press.
rt::Object* PlayMenu::under_cursor() const {
    const auto lit_in = [](rt::Object* root) -> rt::Object* {
        if (!root) return nullptr;
        for (const rt::ui::Image* image : root->all<rt::ui::Image>(false)) {
            const std::string& name = image->object().name;
            if (name == "CursorSA" || name == "CursorSA_S") return image->object().parent();
        }
        return nullptr;
    };
    const FocusState& focus = screen_work(app_).focus;
    // The battle's command menu manages its own cursor.
    const int commands = Bridge::ContainPrefab(app_, EPrefab::Btl00_TOP);
    if (focus.infos.empty()) {
        return commands < 0 ? nullptr : lit_in(Driver::LayerRoot(app_, commands));
    }
    const FocusInfo& info = focus.infos[static_cast<std::size_t>(std::max(0, focus.selected))];
    rt::Object* root = info.Selectable ? info.Selectable->Root() : nullptr;
    const bool tabs = in_tabs();
    if (!tabs && !info.IsScrollV) return root;
    return lit_in(tabs ? Driver::LayerRoot(app_, info.Layer + 1) : root);
}

/// Returns the text and position of the row under the cursor. The position is needed because
/// several rows may have the same text.
std::string PlayMenu::row_below(rt::Object& cursor) const {
    const auto texts = cursor.all<rt::ui::Text>(false);
    std::string row = texts.empty() ? "" : texts.front()->text;
    if (const auto* list = cursor.above<rt::ui::ScrollView>())
        row += " " + std::to_string(list->place().y) + " " + std::to_string(middle(cursor).y);
    return row;
}

/// Moves the cursor to the button with this text, in the direction of its position on the screen.
void PlayMenu::walk_to(const std::string& what) {
    constexpr int kMostSteps = 800;  // enough to scroll through the monster book and back
    std::map<rt::Object*, std::vector<rt::Key>> ways_tried;
    std::string last_row;
    bool up = false, to_tabs = false;
    for (int i = 0; i < kMostSteps; ++i) {
        const Target target = find(what);
        // The back key moves from a list to its tabs. In a battle it would close the list, so use
        // the left key.
        if (target.object && !in_tabs() &&
            Bridge::GetPrefab(app_, target.layer) == EPrefab::Menu_ComTab &&
            !std::exchange(to_tabs, true)) {
            const bool fights = Bridge::ContainPrefab(app_, EPrefab::Btl00_TOP) >= 0;
            press(fights ? rt::Key::left : rt::Key::escape);
            continue;
        }
        rt::Object* here = under_cursor();
        if (target.object && here &&
            (is_part_of(here, target.object) || is_part_of(target.object, here)))
            return;
        if (!target.object && hands.mixes && in_tabs()) press(rt::Key::right);
        // The button isn't visible yet, so scroll the list. This reuses the row objects for other
        // rows, so forget which keys were tried on them.
        if (!target.object) {
            ways_tried.clear();
            std::string row = here ? row_below(*here) : "";
            const bool ends = row == last_row;
            if (up && ends && here) break;
            up = up || ends;  // at the end of the list, search upwards
            last_row = std::move(row);
            if (up) ways_tried[here] = {rt::Key::down};
        }
        std::vector<rt::Key>& tried = ways_tried[here];
        std::vector<rt::Key> ways{rt::Key::down, rt::Key::up, rt::Key::right, rt::Key::left};
        if (target.object && here) {
            const rt::Vec2 way = middle(*target.object) - middle(*here);
            const rt::Key across = way.x > 0 ? rt::Key::right : rt::Key::left;
            const rt::Key along = way.y > 0 ? rt::Key::up : rt::Key::down;
            const bool first_along = std::abs(way.y) > 8 * machine_.height() / kPictureHeight;
            const auto prefer = [&](rt::Key direction) {
                std::erase(ways, direction);
                ways.insert(ways.begin(), direction);
            };
            prefer(first_along ? across : along);
            prefer(first_along ? along : across);
            // On tabs, the up and down keys would only switch between the tabs.
            if (in_tabs() && (target.object->above<rt::ui::ScrollView>() ||
                              !is_part_of(here, Driver::LayerRoot(app_, target.layer))))
                prefer(rt::Key::right);
        }
        const auto next = std::ranges::find_if(
            ways, [&](rt::Key d) { return std::ranges::find(tried, d) == tried.end(); });
        if (next == ways.end()) break;
        tried.push_back(*next);
        press(*next);
    }
    // The cursor can't reach buttons that have their own shortcut key.
    const std::string cure = "; if the button shows the letter of a key, add the key: \"" + what +
                             "=X\", or =Y, =L, =R, =plus, =start";
    fail("the cursor can't reach \"" + what + "\"" + (find(what).object ? cure : ""));
}

/// Checks that the up and down keys only move the cursor in a list and don't open anything.
void PlayMenu::only_move() {
    if (in_tabs() && !under_cursor())
        fail("the tabs are selected, but none of them shows the cursor");
    if (in_tabs()) press(rt::Key::right);
    if (in_tabs()) return;  // the list is empty, so the cursor stays on the tabs
    const std::string screens = open_screens(app_);
    for (const rt::Key way : {rt::Key::down, rt::Key::down, rt::Key::up}) {
        rt::Object* here = under_cursor();
        const auto* list = here ? here->above<rt::ui::ScrollView>() : nullptr;
        const bool rows = list && list->content->object().children().size() > 1;
        const std::string before = rows ? row_below(*here) : "";
        press(way);
        if (open_screens(app_) != screens)
            fail("an arrow key should only move the cursor, but now these screens are open: " +
                 open_screens(app_));
        rt::Object* now = under_cursor();
        if (rows && now && row_below(*now) == before)
            fail("an arrow key doesn't move the cursor from the row " + before);
    }
}

// Finding buttons and reading texts

/// Removes the spaces that some buttons have between characters: 攻　撃 instead of 攻撃.
std::string without_blanks(std::string text) {
    for (const std::string_view blank : {" ", "　"}) {
        for (std::size_t at; (at = text.find(blank)) != text.npos;) text.erase(at, blank.size());
    }
    return text;
}

/// Finds the button with this text; otherwise one whose text starts with it; otherwise the object
/// with this name.
PlayMenu::Target PlayMenu::find(const std::string& what) const {
    Target begins, named;
    const std::string wanted = without_blanks(what);
    for (const int layer : awake_layers(app_)) {
        rt::Object* root = Driver::LayerRoot(app_, layer);
        for (const rt::ui::Text* text : root->all<rt::ui::Text>(false)) {
            auto* touchable = text->object().above<rt::ui::Touchable>();
            if (!touchable || dynamic_cast<rt::ui::ScrollView*>(touchable)) continue;
            const std::string said = without_blanks(text->text);
            if (said == wanted) return {&touchable->object(), layer};
            if (!begins.object && said.starts_with(wanted)) begins = {&touchable->object(), layer};
        }
        rt::Object* object = named.object ? nullptr : root->find(what);
        if (object && object->active_in_scene()) named = {object, layer};
    }
    return begins.object ? begins : named;
}

std::string PlayMenu::text() const {
    const float height = static_cast<float>(machine_.height());
    const float line = 16 * height / kPictureHeight;
    // Lines from top to bottom, with the texts in each sorted from left to right.
    std::map<int, std::multimap<float, std::string_view>> lines;
    for (const int layer : awake_layers(app_)) {
        for (const rt::ui::Text* text : Driver::LayerRoot(app_, layer)->all<rt::ui::Text>(false)) {
            const rt::Vec2 at = middle(text->object());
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
PlayMenu::Target PlayMenu::search(const std::string& what) {
    constexpr int kMostPages = 100;
    const auto first_list = [&]() -> rt::ui::ScrollView* {
        for (const int layer : awake_layers(app_)) {
            const auto lists = Driver::LayerRoot(app_, layer)->all<rt::ui::ScrollView>(false);
            if (!lists.empty()) return lists.front();
        }
        return nullptr;
    };
    for (int page = 0; page < kMostPages; ++page) {
        const Target target = find(what);
        if (target.object && met_at(*target.object)) return target;
        rt::ui::ScrollView* list = first_list();
        if (!list) break;
        const rt::Rect place = rt::ui::box_of(list->object()).on_screen(*Driver::Camera(app_));
        const rt::Vec2 from(place.x + place.w / 2, place.y + place.h * 0.1f);
        const float before = list->place().y;
        drag(from, from + rt::Vec2(0, place.h * 0.7f));
        frames(30);
        // Stop at the end of the list. Find the list again first, because it may have closed.
        if (list == first_list() && list->place().y == before) break;
    }
    fail("nothing on the screen is called \"" + what + "\"");
}

// Menus that the engine draws, such as the button bar on the map

/// Makes a choice in a menu that the engine draws: presses a button by its shortcut key ("text=X"),
/// or otherwise confirms the entry under the cursor.
void PlayMenu::choose_in_engine_menu(const std::string& what) {
    const std::size_t equals = what.find('=');
    if (equals == what.npos)
        return hands.kind == Hand::finger ? tap_key(KEY_DIR_0 + app_.hard_key_now) : confirm();
    const std::string key = what.substr(equals + 1);
    if (hands.kind != Hand::finger) return special(key);
    tap_key(key_of_button(key == "X" ? KeyedButton::west : KeyedButton::north));
}

/// Presses a button on the field's menu bar, which the engine draws.
void PlayMenu::choose_on_field(const std::string& what) {
    if (!open_engine_menu(app_).empty()) return choose_in_engine_menu(what);
    if (what == "荷物整理" && hands.kind != Hand::finger) return special("X");
    constexpr std::pair<const char*, FieldButton> kButtons[] = {
        {"世界地図", FieldButton::world_map},
        {"セーブ", FieldButton::save},
        {"ミッション", FieldButton::missions},
        {"荷物整理", FieldButton::bag},
        {"メニュー", FieldButton::menu}};
    const auto* found =
        std::ranges::find_if(kButtons, [&](const auto& one) { return what == one.first; });
    if (found == std::end(kButtons)) fail("the map's button bar has no button \"" + what + "\"");
    const FieldButton button = found->second;
    constexpr int kBarMoves = 20;
    if (hands.kind == Hand::finger) {
        const bool always_there = button == FieldButton::menu || button == FieldButton::bag;
        if (!always_there && !app_.menu_open_flg) {
            tap_key(KEY_DIR_SOFT2);
            frames(kBarMoves);
        }
        return tap_key(KEY_DIR_0 + static_cast<int>(button));
    }
    // After the party has entered a map, it takes a moment until the bar can open.
    constexpr int kTries = 10;
    for (int i = 0; i < kTries && !bar_has_cursor(app_); ++i) {
        press(rt::Key::c);
        frames(kBarMoves);
    }
    if (!bar_has_cursor(app_)) fail("the map's button bar doesn't open");
    for (const rt::Key way : {rt::Key::left, rt::Key::up, rt::Key::right}) {
        if (app_.hard_key_now == static_cast<int>(button)) break;
        press(way);
    }
    confirm();
}

void PlayMenu::choose_on_title(const std::string& what) {
    constexpr std::pair<const char*, int> kChoices[] = {{"ニューゲーム", 14},
                                                        {"自動セーブから", 26},
                                                        {"ロードゲーム", 16},
                                                        {"オプション", 17},
                                                        {"ヘルプ", 15}};
    const auto* found =
        std::ranges::find_if(kChoices, [&](const auto& one) { return what == one.first; });
    if (found == std::end(kChoices)) fail("the title screen has no button \"" + what + "\"");
    if (hands.kind == Hand::finger) return tap_key(found->second);
    walk_to_key(found->second);
    confirm();
}

// Steps of play files

/// Closes the help pages that appear when a screen is opened for the first time.
void PlayMenu::read_help() {
    constexpr int kMostPages = 20;
    for (int i = 0; app_.ChartDrawFlg; ++i) {
        if (i == kMostPages) fail("the help of this screen is still open after 20 pages");
        hands.kind == Hand::finger ? tap_key(KEY_DIR_SOFT1) : confirm();
    }
}

void PlayMenu::choose(const std::string& what) {
    witness.decided();
    hands.change();
    if (what.find('=') == what.npos) take_up_keys();
    read_help();
    if (!Bridge::IsActive(app_)) {
        app_.gamPha == kPhaseTitle ? choose_on_title(what) : choose_on_field(what);
        return settle();
    }
    const std::size_t equals = what.find('=');
    const std::string name = what.substr(0, equals);
    if (hands.kind == Hand::finger) {
        const std::string before = open_screens(app_);
        const Target row = search(name);
        const bool was_lit = is_lit(*row.object);
        const bool is_selected = std::ranges::any_of(
            row.object->all<rt::ui::Image>(false),
            [](const rt::ui::Image* image) { return image->object().name == "CursorSA"; });
        touch(row);
        // In lists, and on screens that describe the selected button, the first tap only selects.
        const Target again = !is_selected && open_screens(app_) == before ? find(name) : Target();
        const auto in_list = [&] {
            return under_cursor() && again.object->above<rt::ui::ScrollView>();
        };
        if (again.object && (in_list() || (!was_lit && is_lit(*again.object)))) touch(again);
    } else if (equals != what.npos) {
        special(what.substr(equals + 1));
    } else {
        walk_to(name);
        confirm();
    }
}

void PlayMenu::back() {
    hands.change();
    if (hands.kind == Hand::finger)
        tap_key(KEY_DIR_SOFT1);
    else
        press(rt::Key::escape);
}

void PlayMenu::back_to(const std::string& screen) {
    constexpr int kMostSteps = 12;
    settle();
    for (int i = 0; i < kMostSteps; ++i) {
        const std::string now = open_screens(app_);
        if (now.starts_with(screen) || now.find(" " + screen + ",") != now.npos) return;
        back();
    }
    fail("going back doesn't lead to " + screen + "; open screens: " + open_screens(app_));
}

void PlayMenu::visit(const std::string& screen, const std::vector<std::string>& way,
                     const std::function<void()>& look) {
    settle();
    const std::string before = open_screens(app_);
    const auto owned = belongings(app_);
    for (const std::string& step : way) {
        try {
            clumsy_now_ = clumsy;
            choose(step);
            clumsy_now_ = false;
        } catch (const std::exception& error) {
            fail(step + ": " + error.what() + "; open screens: " + open_screens(app_));
        }
    }
    const std::string there = open_screens(app_);
    if (there.find(" " + screen + ",") == there.npos)
        fail("these buttons don't open this screen; open screens: " + there);
    look();
    hands.change();
    take_up_keys();
    if (hands.kind != Hand::finger) only_move();
    constexpr int kMostSteps = 12;
    for (int i = 0; i < kMostSteps && open_screens(app_) != before; ++i) back();
    settle();
    if (open_screens(app_) != before)
        fail("going back leads to " + open_screens(app_) + " instead of " + before);
    for (const auto& [thing, count] : belongings(app_)) {
        if (count != owned.at(thing))
            fail("opening and closing a screen must not change anything, but it has changed: " +
                 thing);
    }
}

}  // namespace seirinki
