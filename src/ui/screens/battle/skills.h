#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/description.h"
#include "ui/framework/scroll_list.h"
#include "ui/screens/parts/goods_row.h"
#include "ui/screens/party/tab_bar.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Lists of skills: the six elements, compound skills and the character's own.
inline constexpr int kOwnSkills = 7;
/// Lists of energy skills from which somebody has learned something to use in battle.
std::vector<int> battle_skill_lists(const GameLib& app, int character);

/// The skills of whoever acts. A second tap uses one, or tells why it can't be.
class Btl_Skill_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::vector<int> skills;
    int selected = 0;
    std::unique_ptr<UiScrollListV<GoodsRow>> list;
    std::function<void()> Decided;

    void Initialize(const Mapper& screen) override;
    void DestroyBegin() override { list.reset(); }
    void ShowList(int tab);
    void Selected(int row);
    void SetCursorActive(bool active);
    void Run();

  private:
    void fill(GoodsRow& row, int index);
    void describe();

    int character_ = 0;
    std::vector<int> lists_;
    std::unique_ptr<ElementDescription> panel_;
};

class Btl_Skill_Controller : public ControllerOf<Btl_Skill_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override { view().Run(); }
    void RecieveCommand(ECommand command, int param) override;

  private:
    void focus();
    void decide();
};

/// Its tabs.
struct Btl_SkillTab_View : Menu_ComTab_View {
    using Menu_ComTab_View::Menu_ComTab_View;
    void Initialize(const Mapper& screen) override;
};

}  // namespace seirinki::XdGUI
