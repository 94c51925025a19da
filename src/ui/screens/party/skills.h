#pragma once

#include <memory>
#include <vector>

#include "ui/framework/description.h"
#include "ui/framework/select_list.h"
#include "ui/screens/parts/item_list_row.h"
#include "ui/screens/parts/member_row.h"
#include "ui/screens/parts/skill_row.h"
#include "ui/screens/parts/stat_table.h"
#include "ui/screens/party/tab_bar.h"

namespace seirinki::XdGUI {

/// All energy skills of a party member, in tabs by element. Skills that aren't learned yet show how
/// they are learned; healing skills can be used here. `ScreenRequest::phase` is the member's
/// position in the party.
class Menu02_skill_Controller : public ControllerBase {
  public:
    explicit Menu02_skill_Controller(GameLib& app, int list = 0)
        : ControllerBase(app), list_index_(list) {}

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void WakeupEnd() override;

  protected:
    void TabSelected(int index) override;

  private:
    void show_member(int member);
    int list_for_member() const;
    void show_list(int selected = 0, int first_row = -1);
    void label_tabs();
    void fill_row(ItemListRow& row, int skill);
    void show_details(int row);
    void show_help_charts();
    void on_skill_chosen(int skill);
    std::string_view refusal_reason(int skill) const;

    int list_index_, character_ = 0;
    std::vector<int> skills_;
    SelectList<ItemListRow> rows_{*this};
    std::unique_ptr<ElementDescription> panel_;
    std::unique_ptr<MemberRow> members_;
    std::vector<std::unique_ptr<UiCockpitRank>> ranks_;
};

/// Like `Menu02_skill_Controller`, but for a character's own break skills.
struct BreakSkills : Menu02_skill_Controller {
    explicit BreakSkills(GameLib& app) : Menu02_skill_Controller(app, kBreakSkillList) {}
};

/// The tab bar of the break skills. There is only one list, so its name is shown instead of tabs.
struct BreakSkills_Tab_View : Menu_ComTab_View {
    using Menu_ComTab_View::Menu_ComTab_View;
    void Initialize(const Mapper& screen) override {
        TabName = {"SPスキル"};
        Menu_ComTab_View::Initialize(screen);
    }
};

/// Tabs for the elements, each with the number of learned skills.
struct Menu02_skill_Tab_View : Menu_ComTab_View {
    using Menu_ComTab_View::Menu_ComTab_View;
    void Initialize(const Mapper& screen) override;
};

}  // namespace seirinki::XdGUI
