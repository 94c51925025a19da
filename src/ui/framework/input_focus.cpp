#include "ui/framework/input_focus.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "input/key_masks.h"
#include "input/keys.h"
#include "platform/device_services.h"
#include "runtime/camera.h"
#include "runtime/log.h"
#include "runtime/ui/binder.h"
#include "runtime/ui/button.h"
#include "runtime/ui/text.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/key_input.h"
#include "ui/framework/press_buffer.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI::InputFocus {
namespace {

using Bridge::KeyInput::EKey;
using Dir = ESelectableDir;

constexpr int kUiChangeWait = 5, TAB_CHANGE_WAIT = 7;

FocusState& focus(GameLib& app) { return screen_state(app).focus; }

/// Returns the focus state of a layer, or an empty state for a layer that doesn't exist.
FocusState::LayerFocus& focus_of_layer(GameLib& app, int layer) {
    FocusState& state = focus(app);
    if (layer >= 0 && layer < AllLayerCount) return state.layers[layer];
    state.fallback_layer = {};
    return state.fallback_layer;
}

bool has_tabs(GameLib& app, int layer) { return focus_of_layer(app, layer).tabNum >= 2; }

/// Returns the highest layer with a widget to which the focus can return, or -1 if there is none.
int top_focusable_layer(GameLib& app) {
    for (int layer = AllLayerCount - 1; layer >= 0; --layer) {
        if (focus_of_layer(app, layer).return_target) return layer;
    }
    return -1;
}

bool is_special_key_pressed(GameLib& app, EKey key) { return Bridge::KeyInput::IsDown(app, key); }

/// Switches the focus between the list and its tabs.
void toggle_tab_focus(GameLib& app, int layer) {
    SetTabSelectMode(app, layer, !GetIsTabMode(app, layer));
}

void toggle_tab_focus_with_sound(GameLib& app, int layer) {
    toggle_tab_focus(app, layer);
    Bridge::Sound::PlaySe(app, ESound::Select);
}

/// Whether an arrow key can move the focus between a list and its tabs now.
bool can_switch_by_key(GameLib& app, int layer) {
    const FocusState& state = focus(app);
    return !state.is_key_repeating && state.tabChageWait <= 0 &&
           !focus_of_layer(app, layer).isNonListData;
}

/// Handles arrow keys while the tabs have the focus. Up and down switch tabs, and a new press of
/// right returns to the list.
void move_in_tabs(GameLib& app, int layer, Dir dir) {
    if (dir == Dir::Up || dir == Dir::Down) {
        SendCommandTabCursorAdd(app, dir == Dir::Down ? 1 : -1);
        focus(app).tabChageWait = TAB_CHANGE_WAIT;
        return;
    }
    if (dir == Dir::Right && can_switch_by_key(app, layer)) toggle_tab_focus_with_sound(app, layer);
}

rt::Vec2 centre_of(GameLib& app, const ISelectable& widget) {
    rt::Object* root = widget.Root();
    rt::Camera* camera = Driver::Camera(app);
    rt::ui::Box* box = root && camera ? root->get<rt::ui::Box>() : nullptr;
    const rt::Rect area = box ? box->screen_rect(*camera) : rt::Rect();
    return {area.x + area.w / 2, area.y + area.h / 2};
}

/// Whether a link wraps around the end of a row or column. If so, its target is in the opposite
/// direction.
bool wraps_around(GameLib& app, const ISelectable& from, const ISelectable& to, Dir dir) {
    const rt::Vec2 offset = centre_of(app, to) - centre_of(app, from);
    switch (dir) {
        case Dir::Left:
            return offset.x > 0;
        case Dir::Right:
            return offset.x < 0;
        case Dir::Up:
            return offset.y < 0;
        case Dir::Down:
            return offset.y > 0;
        default:
            return false;
    }
}

/// Whether an arrow key may move the focus to a neighbour. A held key doesn't wrap around, and the
/// screen can keep the focus where it is.
bool may_move_focus(GameLib& app, const ISelectable& from, const ISelectable& target, Dir dir) {
    if (focus(app).is_key_repeating && wraps_around(app, from, target, dir)) return false;
    const std::function<bool(Dir)> screen_allows_move = from.Move.FuncDir;
    return !screen_allows_move || screen_allows_move(dir);
}

/// Handles an arrow key on a widget: moves the focus to the widget's neighbour, or between the
/// widgets and their tabs. Returns whether the focus has moved to a neighbour, which may be the
/// widget itself.
bool move_focus(GameLib& app, int layer, ISelectable& from, Dir dir) {
    FocusState& state = focus(app);
    const bool tabs = has_tabs(app, layer);
    if (tabs && GetIsTabMode(app, layer)) {
        move_in_tabs(app, layer, dir);
        return false;
    }

    // The tabs are on the left, so left leads to them if there is no neighbour.
    const bool can_enter_tabs = dir == Dir::Left && tabs && state.tabChageWait <= 0;
    const Handle<ISelectable> origin(from), target(from.Move.to(dir));
    if (!target) {
        if (can_enter_tabs && !Driver::state(app).isTabLock)
            toggle_tab_focus_with_sound(app, layer);
        return false;
    }
    if (!may_move_focus(app, from, *target, dir)) return false;
    if (!target) return false;  // `may_move_focus` called the screen, which has removed the target
    const bool has_no_neighbour = target == origin;
    if (has_no_neighbour) {
        if (can_enter_tabs) toggle_tab_focus_with_sound(app, layer);
        return true;
    }
    FocusSet(app, target.get());
    if (tabs && (dir == Dir::Up || dir == Dir::Down)) state.tabChageWait = TAB_CHANGE_WAIT;
    return true;
}

/// Handles left and right in a list. These keys turn pages or, if there are tabs, move the focus
/// between the list and the tabs.
void move_sideways_in_list(GameLib& app, int layer, ISelectable& list, Dir dir) {
    if (!has_tabs(app, layer)) {
        list.MoveScrollPos(dir == Dir::Left ? -1 : 1, ISelectable::kByPage);
        return;
    }
    const bool is_in_tabs = GetIsTabMode(app, layer), wants_tabs = dir == Dir::Left;
    if (wants_tabs != is_in_tabs && can_switch_by_key(app, layer))
        toggle_tab_focus_with_sound(app, layer);
}

void move_in_list(GameLib& app, int layer, ISelectable& list, Dir dir) {
    const std::function<bool(Dir)> hook = list.Move.FuncDirScroll;
    if (hook && !hook(dir)) return;
    if (dir == Dir::Left || dir == Dir::Right) return move_sideways_in_list(app, layer, list, dir);
    if (dir != Dir::Up && dir != Dir::Down) return;
    const int step = dir == Dir::Up ? -1 : 1;
    const bool tabs = has_tabs(app, layer);
    if (tabs) focus(app).tabChageWait = TAB_CHANGE_WAIT;
    if (tabs && GetIsTabMode(app, layer)) {
        SendCommandTabCursorAdd(app, step);
    } else {
        list.MoveScrollSelect(step);
    }
}

void confirm(GameLib& app, const FocusInfo& info) {
    if (has_unread_screen(app, info.Layer) || reject_double_confirm(app, info.Layer)) return;
    const FocusState::LayerFocus& layer = focus_of_layer(app, info.Layer);
    const bool can_return_to_list = layer.isTabMoveMode && !layer.isNonListData;
    if (has_tabs(app, info.Layer) && can_return_to_list) {
        toggle_tab_focus(app, info.Layer);
        Bridge::Sound::PlaySe(app, ESound::OK);
    } else if (info.ActionDecided) {
        info.ActionDecided(true);
    }
}

/// Returns the direction of a pressed arrow or shoulder key. If several are pressed, only the first
/// one in the list counts.
std::optional<Dir> pressed_direction(GameLib& app, std::int64_t keys) {
    const std::pair<bool, Dir> directions[] = {{keys & kLeft, Dir::Left},
                                               {keys & kRight, Dir::Right},
                                               {keys & kUp, Dir::Up},
                                               {keys & kDown, Dir::Down},
                                               {is_special_key_pressed(app, EKey::RT), Dir::RT},
                                               {is_special_key_pressed(app, EKey::LT), Dir::LT}};
    for (const auto& [pressed, dir] : directions)
        if (pressed) return dir;
    return std::nullopt;
}

/// Handles the keys of this frame for the focused widget. `info` is a copy, because the functions
/// that it calls may close the whole screen.
void handle_keys(GameLib& app, const FocusInfo info, std::int64_t keys) {
    if (keys & kSelect) return confirm(app, info);
    if (keys & kCancel) {
        if (info.ActionDecided) info.ActionDecided(false);
        return;
    }
    const std::optional<Dir> dir = pressed_direction(app, keys);
    if (!dir) return;
    const bool is_arrow_key = *dir != Dir::RT && *dir != Dir::LT;
    if (info.IsScrollV && !is_arrow_key) return;  // lists only handle arrow keys
    FocusState& state = focus(app);
    state.last_confirm_time = -1;  // this press shows that the player has seen the screen
    if (!info.Selectable) return;
    if (info.IsScrollV) return move_in_list(app, info.Layer, *info.Selectable, *dir);
    state.IsFocusMove = move_focus(app, info.Layer, *info.Selectable, *dir);
}

/// Makes the step in a list that `FocusMove` has requested.
void perform_requested_move(GameLib& app) {
    FocusState& state = focus(app);
    const auto request = std::exchange(state.requested_move, {});
    if (!request.widget) return;
    for (const FocusInfo& info : std::vector(state.infos)) {
        if (info.Selectable != request.widget || !info.IsScrollV) continue;
        move_in_list(app, info.Layer, *request.widget, request.dir);
        state.IsFocusMove = false;
        return;
    }
}

bool accepts_keys(GameLib& app, int layer) {
    return Driver::IsInteractable(app, layer) && Driver::IsFrameInteractable(app) &&
           !Driver::IsSleepLayer(app, layer);
}

/// Runs the action of a pressed special key. If several are pressed at once, only the first one
/// counts, because its action may already have requested another page.
void run_special_keys(GameLib& app) {
    if (!Driver::IsFrameInteractable(app)) return;
    for (std::size_t i = 0; i < focus(app).specialKeys.size(); ++i) {
        const SpecialKeyAction key = focus(app).specialKeys[i];
        if (key.isKeyOff || !key.action || !IsSelectKey(app, key.keyType)) continue;
        if (has_unread_screen(app, key.layer)) return;
        return key.action();
    }
}

/// Shows the letter of each special key on its button while the player uses the keyboard or a
/// gamepad.
void update_key_letters(GameLib& app) {
    // Indexed by `SpecialKey`.
    constexpr std::string_view kKeyboardLetters[] = {"X", "C", "L", "R", "P", "S"};
    constexpr std::string_view kPadLetters[] = {"X", "Y", "L", "R", "L3", "ST"};
    const bool uses_keys = Driver::state(app).KeyInputFlag,
               uses_gamepad = Bridge::KeyInput::is_gamepad_active(app);
    for (const SpecialKeyAction& key : focus(app).specialKeys) {
        if (!key.key_letter) continue;
        const bool visible = uses_keys && !key.isKeyOff;
        key.key_letter->set_active(visible);
        if (!visible) continue;
        rt::ui::Mapper(*key.key_letter).get<rt::ui::Text>("letter")->text =
            uses_gamepad ? gamepad_button_label(app, kPadLetters[key.keyType])
                         : kKeyboardLetters[key.keyType];
    }
}

/// Counts down the frames after a change of screens in which all input is ignored. Returns true
/// during these frames.
bool count_down_change_wait(GameLib& app) {
    FocusState& state = focus(app);
    if (state.uiChangeWait < 1) return false;
    --state.uiChangeWait;
    if (state.uiChangeWait == 0) Driver::SetFrameBlockRaycasts(app, true);
    return true;
}

/// Notifies a widget that it gets or loses the focus. Exceptions are only logged, so that the other
/// widgets are still notified.
void notify_focus_change(const FocusInfo& info, bool selected) try {
    if (info.ActionSelected) info.ActionSelected(selected);
    if (info.Selectable) info.Selectable->SetSelected(selected);
} catch (const std::exception& error) {
    rt::log(std::string(selected ? "### Forcus Set Error: " : "### Forcus Set Error2: ") +
            error.what());
}

/// Closes the gaps left by removed widgets. A link to a removed widget now leads to that widget's
/// neighbour in the same direction.
void relink_neighbours(FocusState& state, const std::vector<FocusInfo>& removed_widgets) {
    for (FocusInfo& info : state.infos) {
        if (!info.Selectable) continue;
        for (const Dir dir : {Dir::Up, Dir::Down, Dir::Left, Dir::Right}) {
            for (const FocusInfo& removed_widget : removed_widgets) {
                if (removed_widget.Selectable &&
                    info.Selectable->Move.to(dir) == removed_widget.Selectable.get()) {
                    info.Selectable->Move.link(dir, removed_widget.Selectable->Move.to(dir));
                }
            }
        }
    }
}

/// Shows the cursor either in the tabs or in the list beside them.
void update_tab_cursor(GameLib& app, int layer) {
    if (has_tabs(app, layer)) SetTabSelectMode(app, layer, GetIsTabMode(app, layer));
}

/// Removes the widgets of a layer.
void remove_widgets(FocusState& state, int layer) {
    std::vector<FocusInfo> removed_widgets;
    std::erase_if(state.infos, [&](const FocusInfo& info) {
        if (info.Layer != layer) return false;
        removed_widgets.push_back(info);
        return true;
    });
    if (removed_widgets.empty()) return;
    relink_neighbours(state, removed_widgets);
    if (state.focused_index >= static_cast<int>(state.infos.size())) state.focused_index = 0;
}

/// Remembers a widget without showing its cursor. When the player starts to use keys, the focus
/// starts at this widget.
void remember_widget(GameLib& app, ISelectable* widget) {
    const int index = FindFocus(app, widget);
    if (index < 0) return;
    const int layer = focus(app).infos[index].Layer;
    ISelectableListSet(app, layer, widget);
    if (GetIsTabMode(app, layer)) SetTabSelectMode(app, layer, false);
}

void restore_focus(GameLib& app, int layer) {
    Bridge::Sound::SetSeSkip(app);
    FocusSet(app, focus_of_layer(app, layer).return_target.get());
    if (!Driver::IsSleepLayer(app, layer)) update_tab_cursor(app, layer);
}

/// Updates the cursor if the player has switched between touch and keys. This may happen while a
/// screen is still opening or hidden, so `switched_to_keys` stays set until a screen takes keys.
void handle_device_change(GameLib& app) {
    FocusState& state = focus(app);
    const bool uses_keys = Driver::state(app).KeyInputFlag;
    if (uses_keys == state.had_key_input) return;
    state.had_key_input = state.switched_to_keys = uses_keys;
    const int layer = top_focusable_layer(app);
    if (!uses_keys && layer >= 0) update_tab_cursor(app, layer);
}

/// Sets which widget handles the keys of this frame. While the player uses touch, this is the
/// remembered widget, which has no visible cursor.
void update_focused_index(GameLib& app) {
    FocusState& state = focus(app);
    const int layer = top_focusable_layer(app);
    if (!Driver::state(app).KeyInputFlag && layer >= 0)
        state.focused_index = FindFocus(app, focus_of_layer(app, layer).return_target.get());
    const int count = static_cast<int>(state.infos.size());
    if (count > 0 && (state.focused_index < 0 || state.focused_index >= count))
        state.focused_index = 0;
}

/// Handles the first press after the player has switched from touch to the keyboard or a gamepad.
/// Returns true if this press should only make the cursor visible. Returns false if the press
/// should have its usual effect, because the player could already see what is selected:
/// - in a dialog
/// - on the selected row of a list
/// - if the confirm key presses a button that a tap has marked
bool handle_switch_to_keys(GameLib& app) {
    const bool has_switched = std::exchange(focus(app).switched_to_keys, false);
    if (!has_switched) return false;
    const int layer = top_focusable_layer(app);
    if (layer < 0) return false;
    const bool presses_marked_button = focus_of_layer(app, layer).return_target->IsMarked() &&
                                       (Bridge::KeyInput::pressed_keys(app) & kSelect);
    restore_focus(app, layer);
    const bool is_in_tabs = GetIsTabMode(app, layer);
    const FocusState& state = focus(app);
    const bool is_on_row = state.focused_index >= 0 && state.infos[state.focused_index].IsScrollV;
    const bool was_selection_visible =
        layer == DialogLayer || (!is_in_tabs && (is_on_row || presses_marked_button));
    return !was_selection_visible;
}

/// Passes the keys of this frame to the focused widget, or stores them while its screen doesn't
/// take input yet.
void update_focused_widget(GameLib& app) {
    FocusState& state = focus(app);
    if (state.tabChageWait > 0) --state.tabChageWait;
    if (!Driver::IsFrameInteractable(app)) return buffer_early_keys(app);
    const FocusInfo focused_widget = state.infos[state.focused_index];
    if (!accepts_keys(app, focused_widget.Layer)) return;
    if (state.cursorMoveWait > 0) {
        --state.cursorMoveWait;
        return buffer_early_keys(app);
    }
    handle_keys(app, focused_widget, take_next_keys(app));
    perform_requested_move(app);
    run_special_keys(app);
}

}  // namespace

void Begin(GameLib& app) {
    focus(app).active = true;
    focus(app).Disabled = false;
    focus(app).is_menu_sliding_in = focus(app).switched_to_keys = false;
    focus(app).opened_by_confirm = app.joy & kSelect;
    focus(app).had_key_input = Driver::state(app).KeyInputFlag;
    focus(app).early_keys.clear();
    FocusClear(app);
}

void End(GameLib& app) { focus(app).active = false; }

void Update(GameLib& app) {
    FocusState& state = focus(app);
    update_key_letters(app);
    handle_device_change(app);
    expire_early_keys(app);
    const bool has_just_changed_screens = count_down_change_wait(app);
    if (has_just_changed_screens) return buffer_early_keys(app);
    if (state.Disabled) return;
    state.IsFocusMove = state.is_key_repeating = false;
    if (handle_switch_to_keys(app)) return;
    update_focused_index(app);
    if (!state.infos.empty()) return update_focused_widget(app);
    buffer_early_keys(app);
    run_special_keys(app);
}

void UiChangeEnd(GameLib& app) {
    if (!focus(app).active) return;
    focus(app).uiChangeWait = kUiChangeWait;
    Driver::SetFrameBlockRaycasts(app, false);
}

void FocusClear(GameLib& app) {
    FocusState& state = focus(app);
    SpecialKeyDelete(app, kAllLayers);
    state.infos.clear();
    state.is_switching_tabs = false;
    for (FocusState::LayerFocus& layer : state.layers) {
        layer.return_target = nullptr;
        layer.cursorActiveAction = nullptr;
        layer.isTabMoveMode = false;
        layer.tabNum = 0;
    }
    state.focused_index = 0;
}

void FocusRemove(GameLib& app, int layer, bool isCallEndLayer) {
    FocusState& state = focus(app);
    if (!state.active) return;
    remove_widgets(state, layer);
    FocusState::LayerFocus& layer_focus = focus_of_layer(app, layer);
    const bool was_tab_mode = layer_focus.isTabMoveMode;
    layer_focus = {};
    // Switching tabs removes the list and creates another one. The tabs keep the focus in between.
    layer_focus.isTabMoveMode = was_tab_mode && (state.is_switching_tabs || isCallEndLayer);
    if (was_tab_mode) state.is_switching_tabs = false;

    const int return_layer = top_focusable_layer(app);
    if (return_layer < 0) return;
    if (Driver::state(app).KeyInputFlag || focus_of_layer(app, return_layer).isReturnFocusForced)
        restore_focus(app, return_layer);
}

void SetFocusSetSkip(GameLib& app, bool skip) {
    const int layer = std::max(0, top_focusable_layer(app));
    for (const FocusInfo& info : focus(app).infos) {
        // `skip` is only set for the top layer. It is cleared for all layers, because another layer
        // may be on top by then.
        if ((info.Layer == layer || !skip) && info.Selectable)
            info.Selectable->SetSelectedSkip(skip);
    }
}

void FocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void(bool)> on_selected,
              std::function<void(bool)> on_decided, bool isScrollV) {
    FocusInfo info{.Layer = layer,
                   .Selectable = widget,
                   .ActionSelected = std::move(on_selected),
                   .ActionDecided = std::move(on_decided),
                   .IsScrollV = isScrollV};
    rt::Object* root = widget.Root();
    rt::Camera* camera = Driver::Camera(app);
    rt::ui::Box* box = root ? root->get<rt::ui::Box>() : nullptr;
    if (box && camera) {
        rt::Rect area = box->screen_rect(*camera);
        area.y = Driver::WindowRect(app).h - (area.y + area.h) - 1;  // counted from the top
        info.m_Rect = area;
        info.Pos = {area.x + area.w / 2, area.y + area.h / 2};
    }
    focus(app).infos.push_back(std::move(info));
}

void SetFocusAdd(GameLib& app, int layer, ISelectable& widget, std::function<void()> action,
                 bool isScrollV) {
    ISelectableListSet(app, layer, &widget);
    const auto on_decided = [&app, layer, widget = Handle<ISelectable>(widget),
                             action = std::move(action)](bool confirmed) {
        if (!confirmed) return;
        ISelectableListSet(app, layer, widget.get());
        if (action) action();
    };
    FocusAdd(app, layer, widget, {}, on_decided, isScrollV);
}

void SetFocusAdd(GameLib& app, int layer, const std::vector<ISelectable*>& widgets,
                 std::function<void(int)> selectAction) {
    if (widgets.empty()) return;
    Bridge::Sound::SetSeSkip(app);  // selecting the first widget makes no sound
    ISelectableListSet(app, layer, widgets[0]);
    for (std::size_t i = 0; i < widgets.size(); ++i) {
        const Handle<ISelectable> widget(widgets[i]);
        const auto on_selected = [&app, layer, widget, i, selectAction](bool gained) {
            if (!widget) return;
            if (!gained) return widget->SetSelected(false);
            ISelectableListSet(app, layer, widget.get());
            Bridge::Sound::PlaySe(app, ESound::Select);
            widget->SetSelected(true);
            if (selectAction) selectAction(static_cast<int>(i));
        };
        const auto on_decided = [widget](bool confirmed) {
            if (confirmed && widget && widget->Button) widget->Button->on_click.call();
        };
        FocusAdd(app, layer, *widgets[i], on_selected, on_decided);
    }
}

void ISelectableListSet(GameLib& app, int layer, ISelectable* widget) {
    focus_of_layer(app, layer).return_target = widget;
}

void ISelectableListDelete(GameLib& app, int layer) {
    focus_of_layer(app, layer).return_target = nullptr;
    focus_of_layer(app, layer).cursorActiveAction = nullptr;
}

void SetReturnFocusForced(GameLib& app, int layer) {
    focus_of_layer(app, layer).isReturnFocusForced = true;
}

void FocusSet(GameLib& app, ISelectable* widget, bool isSetSelectedActive) {
    if (!isSetSelectedActive) return remember_widget(app, widget);
    const Handle<ISelectable> new_focus(widget);
    // Iterate over a copy, because callbacks may register or remove widgets.
    for (const FocusInfo& info : std::vector(focus(app).infos)) {
        if (!info.Selectable) continue;
        const bool selected = info.Selectable == new_focus;
        if (info.Selectable->IsSelected == selected || info.Selectable->IsSelectedSkip) continue;
        notify_focus_change(info, selected);
    }
    focus(app).focused_index = FindFocus(app, new_focus.get());
}

void remember_pressed_button(GameLib& app, const Handle<rt::ui::Button>& button) {
    if (Driver::state(app).KeyInputFlag || !button) return;
    const std::vector<FocusInfo> infos = focus(app).infos;
    const auto pressed_widget = std::ranges::find_if(infos, [&](const FocusInfo& info) {
        return info.Selectable && info.Selectable->Button == button;
    });
    if (pressed_widget == infos.end()) return;
    // The player may have used keys before this tap. Hide the cursor that is still shown on another
    // widget.
    for (const FocusInfo& other : infos) {
        const bool has_visible_cursor = other.Layer == pressed_widget->Layer && other.Selectable &&
                                        other.Selectable->IsSelected &&
                                        !other.Selectable->IsSelectedSkip;
        if (has_visible_cursor && other.Selectable != pressed_widget->Selectable)
            notify_focus_change(other, false);
    }
    constexpr bool kShowsCursor = false;
    FocusSet(app, pressed_widget->Selectable.get(), kShowsCursor);
}

int FindFocus(GameLib& app, const ISelectable* widget) {
    if (!widget) return -1;
    const std::vector<FocusInfo>& infos = focus(app).infos;
    for (int i = static_cast<int>(infos.size()) - 1; i >= 0; --i) {
        if (infos[i].Selectable.get() == widget) return i;
    }
    return -1;
}

void FocusMove(GameLib& app, ISelectable& widget, ESelectableDir dir) {
    FocusState& state = focus(app);
    state.IsFocusMove = false;
    const Handle<ISelectable> handle(widget);
    for (const FocusInfo& info : std::vector(state.infos)) {
        if (!handle || info.Selectable != handle) continue;
        if (info.IsScrollV) {
            state.requested_move = {handle, dir};
        } else {
            state.IsFocusMove = move_focus(app, info.Layer, *handle, dir);
        }
    }
}

ISelectable* Focused(GameLib& app) {
    const FocusState& state = focus(app);
    const auto index = static_cast<std::size_t>(state.focused_index);
    return index < state.infos.size() ? state.infos[index].Selectable.get() : nullptr;
}

void SetTabChageData(GameLib& app, int layer, int tabNum,
                     std::function<void(bool)> cursorActiveAction, bool isNonListData) {
    FocusState::LayerFocus& tabs = focus_of_layer(app, layer);
    tabs.tabNum = tabNum;
    tabs.isNonListData = isNonListData;
    const bool can_have_focus = tabNum >= 2;
    if (!can_have_focus) return;
    tabs.cursorActiveAction = std::move(cursorActiveAction);
    SetTabSelectMode(app, layer, true);
}

void SetNonListDataMode(GameLib& app, int layer, bool isNonListData) {
    focus_of_layer(app, layer).isNonListData = isNonListData;
    if (isNonListData) SetTryTabSelectMode(app, layer);
}

void SetTabSelectMode(GameLib& app, int layer, bool isTabMode) {
    focus_of_layer(app, layer).isTabMoveMode = isTabMode;
    // While the player uses touch, the selected row always shows its cursor.
    const bool in_tabs = isTabMode && Driver::state(app).KeyInputFlag;
    const std::function<void(bool)> show_cursor = focus_of_layer(app, layer).cursorActiveAction;
    if (show_cursor) show_cursor(!in_tabs);
    Driver::SendCommandActive(app, ECommand::TabSelectMode, in_tabs ? 1 : 0);
}

bool SetTryTabSelectMode(GameLib& app, int layer) {
    if (!has_tabs(app, layer) || GetIsTabMode(app, layer)) return false;
    SetTabSelectMode(app, layer, true);
    return true;
}

bool GetIsTabMode(GameLib& app, int layer) { return focus_of_layer(app, layer).isTabMoveMode; }

void SendCommandTabCursorAdd(GameLib& app, int add) {
    constexpr int kNoException = -1;
    constexpr bool kOnlyVisibleScreens = true;
    focus(app).is_switching_tabs = focus(app).is_building_tab = true;
    Driver::SendCommandActive(app, ECommand::TabAdd, add, {}, kNoException, kOnlyVisibleScreens);
    // Clear the flag now. It is usually cleared when the old list is removed, but many lists aren't
    // removed and only change their contents.
    focus(app).is_switching_tabs = false;
}

void SetSpecialKeyActionSet(GameLib& app, std::function<void()> action, int keyType, int layer,
                            rt::Object* button) {
    std::vector<SpecialKeyAction>& keys = focus(app).specialKeys;
    std::erase_if(keys, [&](const SpecialKeyAction& key) {
        return key.is_replaceable && key.layer == layer && key.keyType == keyType;
    });
    if (keys.size() >= SPECIAL_KEY_ARRAY_MAX) return;
    rt::Object* key_letter = button ? rt::ui::Mapper(*button).find("key") : nullptr;
    keys.push_back({.layer = layer,
                    .keyType = keyType,
                    .action = std::move(action),
                    .key_letter = key_letter});
}

void SetPageKeys(GameLib& app, int layer, const std::function<void(int)>& turn) {
    for (const auto& [key, direction] :
         {std::pair{SPECIAL_KEY_L, -1}, std::pair{SPECIAL_KEY_R, 1}}) {
        const auto is_assigned = [&](const SpecialKeyAction& other) {
            return other.layer == layer && other.keyType == key;
        };
        if (std::ranges::any_of(focus(app).specialKeys, is_assigned)) continue;
        SetSpecialKeyActionSet(
            app, [turn, direction] { turn(direction); }, key, layer);
        focus(app).specialKeys.back().is_replaceable = true;
    }
}

void SpecialKeyDelete(GameLib& app, int layer) {
    std::erase_if(focus(app).specialKeys,
                  [&](const SpecialKeyAction& key) { return layer < 0 || key.layer == layer; });
}

void SetSpecialKeyDisable(GameLib& app, int layer, bool isDisable) {
    for (SpecialKeyAction& key : focus(app).specialKeys) {
        if (layer < 0 || key.layer == layer) key.isKeyOff = isDisable;
    }
}

bool IsSelectKey(GameLib& app, int keyType) {
    // Indexed by `SpecialKey`.
    constexpr EKey kKeys[] = {EKey::X, EKey::Y, EKey::LT, EKey::RT, EKey::Plus, EKey::Start};
    if (keyType < 0 || keyType > SPECIAL_KEY_START) return false;
    return is_special_key_pressed(app, kKeys[keyType]);
}

int next_list_index(GameLib& app, int current, int step, int count) {
    return next_index(current, step, count, focus(app).is_key_repeating);
}

}  // namespace seirinki::XdGUI::InputFocus
