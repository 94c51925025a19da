#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "ui/data/battle_info.h"
#include "ui/data/char_info.h"
#include "ui/framework/elements.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Rank of a character in one element.
class UiRankData : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void Set(int character, int element);

  private:
    void SetEnable(bool enable);
};

/// The panel of a party member after a won battle. For each learned skill, a banner slides in.
class UiResultCockpit : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetFace(int character, bool is_small);
    void SetInfo(const CharInfo& info);
    /// Stores the character's level. Returns whether it has risen since the last call.
    bool update_level(int level);
    void SetSkillGetData(const Bridge::Battle::LearnedSkill& skill, std::string_view text);
    /// Enlarges the panel to its full size within half a second.
    void Run(float seconds);

  protected:
    void OtherInit() override;

  private:
    PointBars points_;
    std::vector<std::unique_ptr<UiRankData>> ranks_;
    Handle<rt::ui::Box> banner_;
    float slide_start_ = 0;
    int level_ = 0;
    int skill_index_ = -1;  ///< of the skill on the banner
};

class Btl07_Result_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    void Initialize(const Mapper& screen) override;
    void Run();

  private:
    void SetLvUpEfePos();
    void SetGains();
    void SetMembers();
    /// Shows the level-up effect on a member's panel.
    void show_level_up(int slot);
    void SetSkills();

    std::vector<std::unique_ptr<UiResultCockpit>> members_;
    /// The numbers shown, by the path of their text element in the template.
    std::map<std::string, int> gains_;
    float elapsed_seconds_ = 0;
};

/// Shows the result of the battle. The battle itself handles the confirm key.
class Btl07_Result_Controller : public ControllerOf<Btl07_Result_View> {
  public:
    using ControllerOf::ControllerOf;
    void Run() override { view().Run(); }
    /// Ends the level-up effects when the panels are closed.
    void DestroyBegin() override;
};

}  // namespace seirinki::XdGUI
