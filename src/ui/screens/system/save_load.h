#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/item_phase.h"
#include "ui/framework/scroll_list.h"
#include "ui/screens/screen.h"
#include "ui/screens/system/save_slots.h"

namespace seirinki::XdGUI {

/// The save slots, and the contents of the selected one. `ScreenRequest::phase` (a `SaveLoadMode`)
/// determines what happens when a slot is chosen.
class Menu_save_load_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    bool DisableButton = true;
    SaveLoadAction action = SaveLoadAction::Save;
    int selected_slot = 0;
    std::function<void()> ActionDecided;  ///< called when the selected slot is chosen

    void Initialize(const Mapper& screen) override;
    void DestroyBegin() override { list.reset(); }
    /// Reads the slots again.
    void Reload();
    /// Selects a slot. If the slot is already selected, chooses it.
    void Selected(int slot);
    void SetCursorActive(bool active);
    void Run();

    const SaveLoadDat& slot() const { return slots_[selected_slot]; }
    std::unique_ptr<UiScrollListV<SavElements>> list;

  private:
    void show_selected_save();

    std::vector<SaveLoadDat> slots_;
    std::unique_ptr<SavePanel> panel_;
};

class Menu_save_load_Controller : public ControllerOf<Menu_save_load_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    bool Back() override { return result_delay_ > 0; }

  private:
    void show_save_result();
    void set_up_focus();
    void explain_why_shop_saves();
    void show_party();
    void on_slot_chosen();
    void confirm_load();
    void confirm_save();
    void show_text(std::string_view text);
    void save_slot();
    void load_slot();

    int result_delay_ = 0;  ///< frames until the player is told whether saving worked
    bool is_saved_ = false;
    /// Whether to read the slots again in the next frame. Set when the player chooses a slot that
    /// couldn't be read, because its file may be readable by now.
    bool is_reload_pending_ = false;
};

}  // namespace seirinki::XdGUI
