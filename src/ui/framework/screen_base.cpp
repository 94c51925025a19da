/*
 * Runs a screen as two components of one object: a view that binds the template, and a controller
 * that acts in every frame. The controller looks for the view in its updates. The first update
 * that finds it registers the special keys of the buttons added so far and calls `Setup`; later
 * ones call `Run` unless `Disable` is set.
 */
#include "ui/framework/screen_base.h"

#include "runtime/camera.h"
#include "runtime/ui/box.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

void ViewBase::start() {
    m_UiCache = Mapper(object());
    Initialize(m_UiCache);
}

void ViewBase::on_destroyed() { DestroyEnd(); }

int ViewBase::requested_index() const { return Bridge::GetPhase(app, Layer); }

bool ViewBase::object_active(int index) const {
    // A negative index becomes a huge unsigned number, so the size check rejects it too.
    const auto slot = static_cast<std::size_t>(index);
    return slot < m_ObjList.size() && m_ObjList[slot] && m_ObjList[slot]->active();
}

rt::Rect ViewBase::GetScreenRect(int index, bool isReverseY) const {
    if (!object_active(index)) return {};
    rt::ui::Box* box = m_ObjList[index]->get<rt::ui::Box>();
    return box ? GetScreenRect(*box, isReverseY) : rt::Rect();
}

rt::Rect ViewBase::GetScreenRect(rt::ui::Box& box, bool isReverseY) const {
    const rt::Camera* camera = Driver::Camera(app);
    if (!camera) return {};
    rt::Rect area = box.screen_rect(*camera);
    // Distance of the upper edge from the top: with a window height of 1080, y = 100 and h = 50,
    // it is 1080 - 150 - 1 = 929.
    const float y_from_top = Driver::WindowRect(app).h - (area.y + area.h) - 1;
    if (isReverseY) area.y = y_from_top;
    return area;
}

ControllerBase::ControllerBase(GameLib& app) : app(app) {}
ControllerBase::~ControllerBase() = default;

int ControllerBase::requested_index() const { return Bridge::GetPhase(app, Layer); }

void ControllerBase::start() { Initialize(); }

void ControllerBase::update() {
    if (!ViewBase_) {
        ViewBase_ = object().get<ViewBase>();
        if (!ViewBase_) return;
        for (const SoftKey& soft_key : buttons_)
            soft_key.button->SetSpecialKey(soft_key.key, Layer);
        Setup();
        return;
    }
    // Checked after the lookup, so a disabled controller still gets its view and its `Setup`.
    if (Disable) return;
    Bridge::Sound::ClearSeSkip(app);
    Run();
}

void ControllerBase::on_destroyed() { DestroyEnd(); }

UiSoftButton& ControllerBase::add_button(std::string_view name, std::string_view text, int key,
                                         std::function<void()> on_press) {
    // The `unique_ptr` keeps the returned reference valid when `buttons_` grows.
    UiSoftButton& button =
        *buttons_.emplace_back(SoftKey{std::make_unique<UiSoftButton>(app), key}).button;
    button.Initialize(screen().child(name));
    if (!text.empty()) button.SetText(text);
    button.OnClickAction = std::move(on_press);
    if (ViewBase_) button.SetSpecialKey(key, Layer);
    return button;
}

void ControllerBase::show_message(std::string text, std::function<void()> on_closed) {
    Bridge::DialogBeginTypeMessage(app, EDialog::Dialog_Text,
                                   {.text = std::move(text), .Layer = Layer}, std::move(on_closed));
}

}  // namespace seirinki::XdGUI
