#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "ui/data/char_info.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/number.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/parts/tab.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// A member of the party in the main menu.
class UiCharButton : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    void SetInfo(const CharInfo& info, bool is_small);
    void SetSelected(bool selected) override;
    void SetOnClickAction(std::function<void(int)> action);
    void Run() { button_->Run(); }
    void SetId(int id);

  protected:
    void OtherInit() override;

  private:
    std::unique_ptr<UiButton> button_;
    PointBars points_;
};

/// A part of the main menu that slides in from one side and out again.
class SlidingElement {
  public:
    /// `hidden_offset` is the distance from the part's place to the point from which it slides in,
    /// and `delay` the number of frames before it starts.
    SlidingElement(rt::ui::Box& box, rt::Vec2 hidden_offset, int delay = 0);

    /// Moves the part by one step. Returns true when it has arrived.
    bool update();
    void slide_out(int delay);

  private:
    void update_position();

    Handle<rt::ui::Box> box_;
    rt::Vec2 visible_position_, hidden_offset_;
    int frame_;          ///< 0 when the part is in its place, `kSlideFrames` when it is hidden
    int end_frame_ = 0;  ///< the part slides until `frame_` has this value
    int delay_;
};

class Menu00_TOP_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::vector<std::unique_ptr<UiTab>> entries;
    std::vector<std::unique_ptr<UiCharButton>> members;
    std::unique_ptr<UiButton> option;
    std::vector<SlidingElement> sliding_elements;

    void Initialize(const Mapper& screen) override;
    void WakeupEnd() override;
    void UpdateMembers();
    void UpdateHeader();
    void UpdateNews();
    void UpdateQuest();
    /// Moves all parts by one step. Returns true when all of them are in place.
    bool Slide();

  private:
    void make_entries(const Mapper& screen);
    void make_members(const Mapper& screen);

    std::unique_ptr<UiGoldTime> header_;
    UiNumber drop_boost_time_;  ///< time left of the effect that makes every enemy drop an item
};

/// The main menu: entries on the left, the party, and what to do next.
class Menu00_TOP_Controller : public ControllerOf<Menu00_TOP_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    void EndStart() override;
    void RecieveCommand(ECommand command, int param) override;

  private:
    enum class Phase { Init, Run, Exit };

    void finish_opening();
    void set_up_focus();
    void link_widgets(const InputFocus::Widgets& entries, const InputFocus::Widgets& members);
    void DecidedMain(int entry);
    void DecidedChar(int member);

    Phase phase_ = Phase::Init;
    /// Whether the key for the system page was pressed while the menu was still sliding in.
    bool system_key_pressed_ = false;
    int focused_entry_ = 0, focused_member_ = 0;
    /// Whether the cursor was last on an entry. Otherwise it was on a party member.
    bool is_on_entries_ = true;
};

}  // namespace seirinki::XdGUI
