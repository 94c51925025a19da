#pragma once

#include <memory>
#include <vector>

#include "ui/framework/description.h"
#include "ui/screens/parts/item_list_row.h"
#include "ui/screens/parts/list_screen.h"
#include "ui/screens/party/tab_bar.h"

namespace seirinki::XdGUI {

/// The skills of the acting party member. `ScreenRequest::phase` (a packed `SkillPhase`) determines
/// whether the list shows energy skills, in tabs by element, or the character's own skills, and
/// which skill is selected first. The turn order previews the effect of the selected skill. The
/// chosen skill is stored in `SelSkillItemNum`.
class BattleSkills : public ListScreen<int, ItemListRow> {
  public:
    using ListScreen::ListScreen;

    void Initialize() override;
    void Setup() override;

  protected:
    std::vector<int> entries() const override;
    void fill_row(ItemListRow& row, const int& skill) override;
    void show_details(const int* skill) override;
    void on_chosen(const int& skill) override;
    void TabSelected(int index) override;

  private:
    void show_tab();

    int character_ = 0, last_used_skill_ = -1;
    std::vector<int> lists_;  ///< the number of the skill list on each tab
    int tab_ = 0;
    bool starts_on_skill_ = false;  ///< the focus starts on a skill, not on the tabs
    std::unique_ptr<ElementDescription> panel_;
};

/// Tabs for the elements in which the acting member has learned battle skills.
struct Btl_SkillTab_View : Menu_ComTab_View {
    using Menu_ComTab_View::Menu_ComTab_View;
    void Initialize(const Mapper& screen) override;
};

}  // namespace seirinki::XdGUI
