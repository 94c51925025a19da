#pragma once

#include <memory>

#include "features/quests.h"
#include "ui/screens/parts/quest_info.h"
#include "ui/screens/records/reward_screen.h"

namespace seirinki::XdGUI {

/// The quest book. `Opening::phase` selects the list: 0 = the story, 1 = sub-quests, whose clients
/// pay a reward and can be visited from here.
class Menu08_Quest_Controller : public RewardScreen<Quest::QuestDat> {
  public:
    explicit Menu08_Quest_Controller(GameLib& app) : RewardScreen(app, {.row = "quest_BTN"}) {}

    void Initialize() override;

  protected:
    std::vector<Quest::QuestDat> things() const override;
    void write(UiElementsBaseList& row, const Quest::QuestDat& quest) override;
    void tell(const Quest::QuestDat* quest) override;
    void chosen(const Quest::QuestDat&) override { act(); }
    void TabSelected(int index) override;

  private:
    bool sub_quests() const;
    ETabType kind() const;
    /// Collects the reward of the selected quest, or brings the party to its client.
    void act();
    void take_reward(int row);
    int next_under_way() const;
    void go_to(int row);

    QuestInfo panel_{app};
    UiSoftButton *act_ = nullptr, *next_ = nullptr;
};

}  // namespace seirinki::XdGUI
