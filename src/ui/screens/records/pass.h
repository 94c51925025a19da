#pragma once

#include <array>
#include <memory>

#include "features/battle_pass.h"
#include "ui/screens/records/reward_screen.h"

namespace seirinki::XdGUI {

/// A level of the pass with its two rewards. Each reward is a button.
class PassRow : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    std::function<void(int level, Track track)> on_reward;

    void Show(int level);
    /// Shows which of the two rewards is selected. `row` is whether this row is selected.
    void Mark(bool row, Track track);

  protected:
    void OtherInit() override;
};

/// The levels of the battle pass, each with a free and a premium reward.
class Menu12_BtlPass00_Controller : public RewardScreen<int, PassRow> {
  public:
    explicit Menu12_BtlPass00_Controller(GameLib& app) : RewardScreen(app, {.row = "level_BTN"}) {}

    void Initialize() override;
    void WakeupEnd() override;

  protected:
    std::vector<int> things() const override;
    void write(PassRow& row, const int& level) override;
    void tell(const int*) override { mark_track(); }
    void chosen(const int& level) override { take(level, track_); }

  private:
    void write_level();
    void mark_track();
    void take(int level, Track track);
    void take_all();
    void unlock();

    Track track_ = Track::free;
    UiSoftButton *all_ = nullptr, *premium_ = nullptr;
};

}  // namespace seirinki::XdGUI
