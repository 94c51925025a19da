#pragma once

#include <memory>

#include "activities/quest_book.h"
#include "ui/screens/parts/quest_info.h"
#include "ui/screens/records/reward_screen.h"

namespace seirinki::XdGUI {

/// The quest book. `ScreenRequest::phase` is the open tab: the story or the sub-quests, whose
/// clients pay a reward and can be visited from here.
class Menu08_Quest_Controller : public RewardScreen<Quest::QuestDat> {
  public:
    enum List : int { story, sub_quests };
    explicit Menu08_Quest_Controller(GameLib& app) : RewardScreen(app, {.row = "quest_BTN"}) {}

    void Initialize() override;

  protected:
    std::vector<Quest::QuestDat> entries() const override;
    void fill_row(UiElementsBaseList& row, const Quest::QuestDat& quest) override;
    void show_details(const Quest::QuestDat* quest) override;
    void on_chosen(const Quest::QuestDat&) override { claim_or_travel(); }
    void TabSelected(int index) override;

  private:
    bool shows_sub_quests() const;
    ETabType tab_type() const;
    /// Asks whether to collect the reward of the selected quest or to travel to its client, and
    /// does so.
    void claim_or_travel();
    void claim_reward(int row);
    int next_active_quest() const;
    void select_quest(int row);

    QuestInfo panel_{app};
    UiSoftButton *action_button_ = nullptr, *next_button_ = nullptr;
};

}  // namespace seirinki::XdGUI
