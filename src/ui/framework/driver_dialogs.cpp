#include "ui/framework/driver_dialogs.h"

#include "runtime/log.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI::Driver {
namespace {

/// Destroys the dialog that a new dialog replaces, if there is one.
void destroy_replaced_dialog(LayerInfo& info) {
    if (!info.Obj) return;
    if (info.Controller) info.Controller->DestroyBegin();
    if (info.View) info.View->DestroyBegin();
    info.Obj->destroy();
}

}  // namespace

bool IsDialogRunning(GameLib& app) {
    const rt::Object* root = LayerRoot(app, DialogLayer);
    return root && root->active();
}

bool DialogBegin(GameLib& app, EDialog dialog, DialogContent content, DialogDecision action) {
    LayerInfo* info = layer(app, DialogLayer);
    const rt::Object* prefab = ResourceCache::GetDialog(app, dialog);
    const ScreenFactory* factory = screen_state(app).find_factory(ResourceCache::name_of(dialog));
    if (!info || !prefab || !factory) {
        rt::log_once("there is no dialog " + ResourceCache::name_of(dialog));
        return false;
    }
    InputFocus::SetFocusSetSkip(app, true);   // freezes the look of the screen below
    SetInteractable(app, DialogLayer, true);  // closing the previous dialog may have locked it
    destroy_replaced_dialog(*info);
    *info = {.Phase = content.phase, .Param = std::move(content.param)};
    attach_screen(app, DialogLayer, *prefab, *factory);
    info->View->DialogText = std::move(content.text);
    info->View->DialogSub = std::move(content.sub);
    info->View->DialogSelect = std::move(content.select);
    info->View->IsDialogHarmless = content.is_harmless;
    state(app).m_Decision = std::move(action);
    SetDisableNotDialogLayer(app, true);
    return true;
}

void DialogEnd(GameLib& app, int result) {
    if (!IsDialogRunning(app)) return;
    SetDisableNotDialogLayer(app, false);
    // Clear `IsSelectedSkip` of the widgets before `EndLayer` returns the focus to the screen
    // below. While it is set, they don't react to the focus. The focused widget then couldn't show
    // its cursor if the player has started to use keys in the dialog.
    InputFocus::SetFocusSetSkip(app, false);
    EndLayer(app, DialogLayer);
    // Clear the stored function before calling it, because the call may open the next dialog.
    const DialogDecision action = std::exchange(state(app).m_Decision, nullptr);
    if (action) action(result);
}

}  // namespace seirinki::XdGUI::Driver
