#pragma once

#include <array>
#include <memory>

#include "activities/battle_pass.h"
#include "ui/screens/records/reward_screen.h"

namespace seirinki::XdGUI {

/// A level of the pass with its two rewards. Each reward is a button.
class PassRow : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    std::function<void(int level, PassTier track)> on_reward;

    void Show(int level);
    /// Shows which of the two rewards is selected. `is_row_selected` is whether this row is
    /// selected.
    void HighlightReward(bool is_row_selected, PassTier track);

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
    std::vector<int> entries() const override;
    void fill_row(PassRow& row, const int& level) override;
    void show_details(const int*) override { highlight_reward(); }
    void on_chosen(const int& level) override { claim_reward(level, track_); }

  private:
    int initial_level() const;
    bool on_direction_key(ESelectableDir key);
    void update_pass_status();
    void highlight_reward();
    void claim_reward(int level, PassTier track);
    void claim_all();
    void open_premium_unlock();

    PassTier track_ = PassTier::free;
    UiSoftButton *claim_all_button_ = nullptr, *premium_button_ = nullptr;
};

}  // namespace seirinki::XdGUI
