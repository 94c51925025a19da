#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/elements.h"

namespace seirinki::XdGUI {

/// The panel that describes a part of the story: its number and name, what happened, and where to
/// go next.
class QuestInfo : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    void SetQuestNoText(std::string_view text) { write("category1/TEXT1", text); }
    void SetQuestName(std::string_view name);
    /// Sets the description, which can have up to seven lines.
    void SetQuestSetumei(const std::vector<std::string>& lines);
    void SetQuestPlace(std::string_view text) { write("category2/TEXT8", text); }
    void SetQuestMokuteki(std::string_view text) { write("category2/TEXT9", text); }
    /// Sets the text that is shown when there is no quest to describe.
    void SetEmptyText(std::string_view text) { write("empty_scenario/TEXT1", text); }
    void SetDescriptionEmpty(bool empty);

  private:
    void write(std::string_view path, std::string_view text) { GetText(path)->text = text; }
};

}  // namespace seirinki::XdGUI
