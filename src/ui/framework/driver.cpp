/*
 * Keeps the screens in a fixed set of layers, and opens, queues, disables and closes them by layer
 * index. `create` clones the driver's object, makes the layers and adds two components, which
 * update the driver first and the focus after it. `UiChange` fills a layer through
 * `attach_screen`, `UiEndStart` notifies the controllers of the layers that are to close, and
 * `EndLayer` empties them. The functions share the `State` in `screen_state(app)`; once the driver
 * is destroyed its lists are empty, so lookups by layer find nothing.
 */
#include "ui/framework/driver.h"

#include <algorithm>
#include <cmath>

#include "runtime/camera.h"
#include "runtime/log.h"
#include "runtime/ui/canvas.h"
#include "runtime/ui/group.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_dialogs.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/pattern.h"
#include "ui/framework/screen_state.h"
#include "ui/framework/tabs.h"

namespace seirinki::XdGUI::Driver {
namespace {

/// Makes the screens cover the engine's virtual screen including its margins, whatever the shape of
/// the window.
void fit_window(GameLib& app) {
    State& driver = state(app);
    auto* canvas = driver.object->get<rt::ui::Canvas>();
    auto* root = driver.elements.get<rt::ui::Box>("Root");
    if (!canvas || !root) return;
    canvas->reference_size = {Bridge::ScreenWidth(app), Bridge::ScreenHeight(app)};
    canvas->fit();
    root->set_anchor({0.5f, 0.5f});
    root->size_offset = canvas->reference_size;
}

/// Discards the results of earlier screens.
void clear_results(State& driver) {
    driver.IsResult = driver.IsResponse = false;
    driver.Result = driver.Response = 0;
}

/// Updates the driver, which manages the layers of the screens, once per frame. Clears the shared
/// state when the driver is destroyed.
class DriverUpdater : public rt::Component {
  public:
    explicit DriverUpdater(GameLib& app) : app_(app) {}
    DriverUpdater(const DriverUpdater&) = delete;

  protected:
    int update_order() const override { return -300; }
    void update() override {
        State& driver = state(app_);
        ++driver.m_FrameCount;
        // Counts frames down to 0 and stays there: a value of 3 is used up after three updates.
        if (driver.m_XdGUIEndWait > 0) --driver.m_XdGUIEndWait;
        fit_window(app_);
    }
    void late_update() override { UpdateNotFlip(app_); }
    void on_destroyed() override {
        InputFocus::End(app_);
        State& driver = state(app_);
        clear_results(driver);
        driver.layers.clear();
        driver.roots.clear();
        driver.LayerStackList.clear();
        screen_state(app_).pages.clear();
        // From here on `IsActive` is false, so `create` can build a new driver.
        driver.object = nullptr;
        UiPattern::AllReleaseTexture(app_);
    }

  private:
    GameLib& app_;
};

/// Handles the back key and the focus, after the driver's update and before the updates of the
/// screens.
class FocusUpdater : public rt::Component {
  public:
    explicit FocusUpdater(GameLib& app) : app_(app) {}
    FocusUpdater(const FocusUpdater&) = delete;

  protected:
    int update_order() const override { return -200; }
    void update() override {
        // If the back key is pressed while the menu slides in, handle it as soon as the menu is in
        // place.
        const bool is_sliding_in =
            screen_state(app_).focus.is_menu_sliding_in && !IsFrameInteractable(app_);
        constexpr bool kHandlesPress = true;
        // The order of the conditions matters: during the slide `BackBtn::Run` isn't called, so
        // the press isn't taken yet. The focus below is updated even then.
        if (!is_sliding_in && Bridge::BackBtn::Run(app_, kHandlesPress)) Bridge::go_back(app_);
        InputFocus::Update(app_);
    }

  private:
    GameLib& app_;
};

// Turns the template's "Layer" into layer 0 and clones it for the rest; indexes from `LAYER_MAX`
// on are named for dialogs. Without that object the lists stay empty, and `layer` and `LayerRoot`
// return null for every index.
void create_layers(State& driver) {
    rt::Object* first = driver.elements.object("Layer");
    if (!first) return;
    first->name = "Layer_0";
    first->set_active(false);
    driver.roots.emplace_back(first);
    for (int i = 1; i < AllLayerCount; ++i) {
        rt::Object& layer = first->clone();
        layer.name = i < LAYER_MAX ? "Layer_" + std::to_string(i) : "Layer_Dialog";
        // Layer 1 gets index 2 and layer 2 gets index 3, which leaves 0 for "Back" and 1 for layer
        // 0.
        layer.set_sibling_index(i + 1);  // the image "Back" is behind all layers
        driver.roots.emplace_back(layer);
    }
    // Gives `layers` the same length as `roots`. `attach_screen` and `end_screen` rely on it: an
    // index with a `LayerInfo` also has a root.
    driver.layers.resize(AllLayerCount);
}

/// Destroys the screen of a layer, after notifying its controller and its view.
void destroy_screen(LayerInfo& info) {
    if (info.Obj) {
        if (info.Controller) info.Controller->DestroyBegin();
        if (info.View) info.View->DestroyBegin();
        if (info.Obj) info.Obj->destroy();
    }
    // Resets the parameters, the phase and the pointers together, so that nothing of the old
    // screen reaches the next one in this layer.
    info = {};
}

// The index must belong to an existing layer, which `EndLayer` checks before it calls this.
void end_screen(GameLib& app, int index) {
    LayerInfo& info = *layer(app, index);
    if (info.Obj) info.Obj->set_active(false);
    destroy_screen(info);
    rt::Object* root = LayerRoot(app, index);
    root->set_active(false);
    // The screen may have faded out. Make the layer visible again for its next screen.
    if (auto* group = root->get<rt::ui::Group>()) group->opacity = 1;
}

}  // namespace

State& state(GameLib& app) { return screen_state(app).driver; }

void create(GameLib& app) {
    if (IsActive(app)) return;
    const rt::Object* prefab = ResourceCache::Driver(app);
    if (!prefab) return;
    State& driver = state(app);
    driver.object = screen_state(app).scene->clone(*prefab);
    driver.elements = Mapper(*driver.object);
    clear_results(driver);
    driver.isTabLock = false;
    driver.m_FrameCount = 0;
    fit_window(app);
    create_layers(driver);
    driver.object->add<DriverUpdater>(app);
    driver.object->add<FocusUpdater>(app);
    InputFocus::Begin(app);
}

void Delete(GameLib& app) {
    // Only destroys the object. `DriverUpdater::on_destroyed` then clears the layers, the queue
    // and the focus.
    if (state(app).object) state(app).object->destroy();
}

bool IsActive(GameLib& app) { return static_cast<bool>(state(app).object); }

bool IsRunning(GameLib& app) {
    // A layer that is still fading counts as running even without an object.
    return std::ranges::any_of(state(app).layers,
                               [](const LayerInfo& info) { return info.Obj || info.IsFade; });
}

rt::Camera* Camera(GameLib& app) {
    const State& driver = state(app);
    return driver.object ? driver.object->get<rt::Camera>() : nullptr;
}

void SetEnabled(GameLib& app, bool enabled) {
    if (state(app).object) state(app).object->set_active(enabled);
}

rt::Rect WindowRect(GameLib& app) {
    const rt::Scene* scene = screen_state(app).scene;
    return scene ? rt::Rect{0, 0, scene->framebuffer_size.x, scene->framebuffer_size.y}
                 : rt::Rect{0, 0, kCanvasWidth, kCanvasHeight};
}

int FrameCount(GameLib& app) { return state(app).m_FrameCount; }
void FrameCountInit(GameLib& app) { state(app).m_FrameCount = 0; }

void start_routine(GameLib& app, rt::Routine routine) {
    rt::Object* driver = state(app).object.get();
    if (driver) driver->components().front()->start_routine(std::move(routine));
}

void SetResult(GameLib& app, int result) {
    // The flag tells a result of 0 from no result at all. `UiChange` clears both when it opens a
    // screen, so the result must be read before that.
    state(app).IsResult = true;
    state(app).Result = result;
}

void SetResponse(GameLib& app, int response) {
    state(app).IsResponse = true;
    state(app).Response = response;
}

// Layers

LayerInfo* layer(GameLib& app, int layer) {
    std::vector<LayerInfo>& layers = state(app).layers;
    const bool exists = layer >= 0 && layer < static_cast<int>(layers.size());
    // The pointer leads into the vector that `on_destroyed` clears, so look it up again after
    // calling code of a screen, as `WakeupEnd` does.
    return exists ? &layers[layer] : nullptr;
}

rt::Object* LayerRoot(GameLib& app, int layer) {
    const auto& roots = state(app).roots;
    const bool exists = layer >= 0 && layer < static_cast<int>(roots.size());
    return exists ? roots[layer].get() : nullptr;
}

int GetParam(GameLib& app, int layer, int index) {
    const LayerInfo* info = Driver::layer(app, layer);
    const bool exists = info && index >= 0 && index < static_cast<int>(info->Param.size());
    return exists ? info->Param[index] : 0;
}

void SetParam(GameLib& app, int layer, int index, int value) {
    LayerInfo* info = Driver::layer(app, layer);
    // The list never grows here: with two parameters in the request, index 2 is ignored.
    if (!info || index < 0 || index >= static_cast<int>(info->Param.size())) return;
    info->Param[index] = value;
}

bool IsLayerRunning(GameLib& app, int layer) {
    const LayerInfo* info = Driver::layer(app, layer);
    return info && (info->Obj || info->IsFade);
}

bool IsLayerInStack(GameLib& app, int layer) {
    return std::ranges::find(state(app).LayerStackList, layer, &ScreenRequest::layer) !=
           state(app).LayerStackList.end();
}

int ContainPrefab(GameLib& app, EPrefab screen) {
    for (int i = 0; i < AllLayerCount; ++i) {
        const LayerInfo* info = layer(app, i);
        if (info && info->Prefab == screen && info->Obj) return i;
    }
    return -1;
}

int GetFreeLayer(GameLib& app) {
    if (!IsActive(app)) return -1;
    for (int layer = 0; layer < LAYER_MAX; ++layer) {
        // A queued layer is taken as well; otherwise two requests queued before `UiChangeStack`
        // could get the same layer. With layer 0 running, layer 1 queued and layer 2 empty, the
        // result is 2. The dialog layer is never offered.
        if (!IsLayerRunning(app, layer) && !IsLayerInStack(app, layer)) return layer;
    }
    return -1;
}

std::vector<int> GetActiveLayerList(GameLib& app) {
    std::vector<int> active;
    for (int layer = 0; layer < LAYER_MAX; ++layer) {
        if (IsLayerRunning(app, layer) && !IsSleepLayer(app, layer)) active.push_back(layer);
    }
    return active;
}

bool IsSleepLayer(GameLib& app, int layer) {
    const LayerInfo* info = Driver::layer(app, layer);
    return info && info->Obj && !info->Obj->active();
}

bool ChkLayer(GameLib& app, int layer) {
    const LayerInfo* info = Driver::layer(app, layer);
    return info && info->Controller && !info->Controller->Disable;
}

bool ChkOverlapLayer(GameLib& app, int base, int ignored) {
    // Looks only above `base`: with a base of 2 and 4 ignored, it tests 3, 5 and so on. Disabled
    // layers don't count, but a running dialog does in each case.
    for (int i = base + 1; i < LAYER_MAX; ++i) {
        if (i != ignored && ChkLayer(app, i)) return true;
    }
    return IsDialogRunning(app);
}

void SetDisableLayer(GameLib& app, int layer, bool disable) {
    const LayerInfo* info = Driver::layer(app, layer);
    // Nothing is stored for a layer without a controller, so a screen opened later isn't affected.
    if (info && info->Controller) info->Controller->Disable = disable;
}

void SetDisableOtherLayer(GameLib& app, int layer, bool disable) {
    for (int i = 0; i < AllLayerCount; ++i) {
        // `Disable` is a plain flag, not a count. Passing false enables all other layers, also
        // those that were disabled before for another reason.
        if (i != layer) SetDisableLayer(app, i, disable);
    }
}

void SetDisableNotDialogLayer(GameLib& app, bool disable) {
    SetDisableOtherLayer(app, DialogLayer, disable);
}

void SetLayerActive(GameLib& app, int layer, bool active) {
    const LayerInfo* info = Driver::layer(app, layer);
    if (info && info->Obj) info->Obj->set_active(active);
}

void WakeupEnd(GameLib& app, int layer) {
    const LayerInfo* info = Driver::layer(app, layer);
    if (info && info->Controller) info->Controller->WakeupEnd();
    info = Driver::layer(app, layer);  // the controller may have closed the screens
    if (info && info->View) info->View->WakeupEnd();
}

// Opening and closing screens

int UiChange(GameLib& app, const ScreenRequest& screen) {
    Tab::TabNoReset(app, screen.screen);
    LayerInfo* info = layer(app, screen.layer);
    if (!info) return -1;
    if (info->Obj) {
        destroy_screen(*info);
        InputFocus::FocusRemove(app, screen.layer);
        InputFocus::SpecialKeyDelete(app, screen.layer);
    }
    // Without a template or classes, the layer stays empty. Other layers aren't affected.
    const rt::Object* prefab = ResourceCache::GetGUI(app, screen.screen);
    // The template comes from `screen.screen` and the classes from this name, so a `cname` can run
    // the same template with other classes.
    const std::string name =
        screen.cname.empty() ? ResourceCache::name_of(screen.screen) : screen.cname;
    const ScreenFactory* factory = screen_state(app).find_factory(name);
    if (!prefab || !factory) {
        rt::log_once("there is no screen " + name);
        return -1;
    }
    // Set before `attach_screen`, so the parameters are in place while the factory runs, and after
    // `destroy_screen`, which would reset them.
    info->Prefab = screen.screen;
    info->Phase = screen.phase;
    info->Param = screen.param;
    attach_screen(app, screen.layer, *prefab, *factory);
    clear_results(state(app));
    InputFocus::UiChangeEnd(app);
    return screen.layer;
}

void attach_screen(GameLib& app, int index, const rt::Object& prefab,
                   const ScreenFactory& factory) {
    rt::Object* root = LayerRoot(app, index);
    root->set_active(true);
    LayerInfo& info = *layer(app, index);
    info.Obj = root->scene().clone(prefab, root);
    info.created_at = root->scene().clock.real_now;
    const auto [view, controller] = factory(app, *info.Obj);
    // The layer is set only after the factory returns, so code that the factory runs can't rely on
    // `Layer`.
    view->Layer = controller->Layer = index;
    info.View = view;
    info.Controller = controller;
}

void LayerStackAdd(GameLib& app, ScreenRequest screen) {
    state(app).LayerStackList.push_back(std::move(screen));
}

void UiChangeStack(GameLib& app, const std::function<void(int)>& action) {
    // The queue is emptied first, so screens that `action` or a new screen adds during the loop
    // wait for the next call. If a layer is queued twice, the later screen replaces the earlier
    // one.
    const std::vector<ScreenRequest> queued_screens = std::exchange(state(app).LayerStackList, {});
    for (const ScreenRequest& screen : queued_screens) {
        if (action) action(screen.layer);
        UiChange(app, screen);
    }
}

void UiEndStart(GameLib& app, int index) {
    const bool closes_all = index < 0;
    if (!closes_all) InputFocus::FocusRemove(app, index);
    for (int i = 0; i < AllLayerCount; ++i) {
        const LayerInfo* info = layer(app, i);
        const bool is_closing = closes_all || i == index;
        // This function itself destroys no object; `EndLayer` does that.
        if (is_closing && info && info->Controller) info->Controller->EndStart();
    }
}

void EndLayer(GameLib& app, int index, bool isCallEndLayer) {
    const bool closes_all = index < 0;
    if (closes_all) {
        for (int i = 0; i < AllLayerCount; ++i) {
            if (layer(app, i)) end_screen(app, i);
        }
        return;
    }
    if (!layer(app, index)) return;
    // Focus entries refer to buttons of the screen, so they mustn't outlive it. `isCallEndLayer`
    // has an effect only here, not when all layers are closed.
    InputFocus::FocusRemove(app, index, isCallEndLayer);
    InputFocus::SpecialKeyDelete(app, index);
    end_screen(app, index);
}

// Commands

void SendCommand(GameLib& app, ECommand command, int layer, int param,
                 const std::vector<int>& paramArray) {
    const LayerInfo* info = Driver::layer(app, layer);
    // The command is dropped without notice if the layer has no controller or is disabled. That is
    // why the quantity dialog enables the other layers for a moment before it sends its change
    // command.
    if (!info || !info->Controller || info->Controller->Disable) return;
    if (paramArray.empty()) {
        info->Controller->RecieveCommand(command, param);
    } else {
        info->Controller->RecieveCommand(command, param, paramArray);
    }
}

void SendCommandActive(GameLib& app, ECommand command, int param,
                       const std::vector<int>& paramArray, int ownLayer, bool isSleepChk) {
    for (int i = 0; i < AllLayerCount; ++i) {
        const LayerInfo* info = layer(app, i);
        if (!info || !info->Obj || i == ownLayer) continue;
        // Without `isSleepChk`, hidden screens receive the command too; disabled ones never do, as
        // `SendCommand` skips them.
        if (isSleepChk && IsSleepLayer(app, i)) continue;
        SendCommand(app, command, i, param, paramArray);
    }
}

}  // namespace seirinki::XdGUI::Driver
