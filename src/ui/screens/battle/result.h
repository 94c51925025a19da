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

/// The panel of a party member after a won battle. A banner slides in for every skill learned.
class UiResultCockpit : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetFace(int character, bool small);
    /// True when the level has risen since the last time.
    bool SetInfo(const CharInfo& info);
    void SetSkillGetData(const Bridge::Battle::LearnedSkill& skill, std::string_view text);
    /// Grows from nothing to its size in half a second.
    void Run(float seconds);

  protected:
    void OtherInit() override;

  private:
    PointBars points_;
    std::vector<std::unique_ptr<UiRankData>> ranks_;
    Handle<rt::ui::Box> banner_;
    float slide_start_ = 0;
    int level_ = 0;
    int skill_ = -1;  ///< number of the one on the banner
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
    /// Shows on a member's panel that it has risen a level.
    void mark_rise(int slot);
    void SetSkills();

    std::vector<std::unique_ptr<UiResultCockpit>> members_;
    std::map<std::string, int> gains_;  ///< by the text that shows them
    float time_ = 0;
};

/// Shows whatever the result of the battle holds; confirming is the battle's business.
class Btl07_Result_Controller : public ControllerOf<Btl07_Result_View> {
  public:
    using ControllerOf::ControllerOf;
    void Run() override { view().Run(); }
    /// The light of a new level goes with its panel.
    void DestroyBegin() override;
};

}  // namespace seirinki::XdGUI
