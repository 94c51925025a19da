#pragma once

#include <memory>
#include <vector>

#include "ui/screens/parts/cockpit.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// The item that a shop's list wants the party's panels to try on.
struct GearPreview {
    int item = -1, level = 0;
    friend bool operator==(const GearPreview&, const GearPreview&) = default;

    // Packed into the parameter of `ECommand::SelectEquip`; below 0 for no item.
    static constexpr int kLevel = 0x10000;
    constexpr int packed() const { return item < 0 ? -1 : item + level * kLevel; }
    static constexpr GearPreview from(int packed) {
        return packed < 0 ? GearPreview{} : GearPreview{packed % kLevel, packed / kLevel};
    }
};

/// The party's panels below the lists of the menu. A press on a panel makes that character the
/// leader on the field, unless the open screen gives it another meaning.
class Menu_Base_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::vector<std::unique_ptr<UiCockpit>> cockpits;

    void Initialize(const Mapper& screen) override;
    /// Makes a panel for each party member.
    void MakeCockpits();
    void InfoUpdate();
    void WakeupEnd() override { InfoUpdate(); }
    void Preview(const GearPreview& wanted);
    /// Draws a sparkle over every member who was healed.
    void CockpitEfeDraw();
    void SetActive(bool active);

    bool saved = false;  ///< shows the party of the save that is selected

  private:
    std::vector<CharInfo> party() const;

    Handle<rt::Object> holder_;
    GearPreview previewed_;
    bool shop_ = false;
};

class Menu_Base_Controller : public ControllerOf<Menu_Base_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    void RecieveCommand(ECommand command, int param) override;

  private:
    /// What a press on a panel does: nothing, choose the leader on the field, or choose the target
    /// of a skill.
    enum class Select { None, MenuTop, MenuSkill };

    void SetCockpitSelectable(bool isSelectable);
    void show_cursor(int selected);
    void choose(int index, int character);

    Select mode_ = Select::None;
};

}  // namespace seirinki::XdGUI
