#pragma once

#include "ui/data/save_list.h"
#include "ui/framework/elements.h"
#include "ui/framework/number.h"
#include "ui/screens/parts/quest_info.h"

namespace seirinki::XdGUI {

using Bridge::SaveLoad::SaveLoadDat;

/// Returns the name of a slot, such as "データ 3", for list rows and questions.
std::string slot_name(int slot);

/// A save in the list: its number, the progress of the story, the place and the time played.
class SavElements : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    void SetSlot(int slot, const SaveLoadDat& save);
    void SetSelected(bool selected) override;
    void Run();

  protected:
    void OtherInit() override;

  private:
    UiNumber time_;
};

/// A member of a saved party, with face and level.
class SaveCharaStatus : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetChrInfo(int character, int level);
};

/// The panel beside the list, with the contents of the selected save.
class SavePanel {
  public:
    SavePanel(GameLib& app, const Mapper& screen);

    void Show(const SaveLoadDat& save);

  private:
    QuestInfo quest_;
    UiNumber gold_, guild_coins_;
    std::vector<std::unique_ptr<SaveCharaStatus>> party_;
};

}  // namespace seirinki::XdGUI
