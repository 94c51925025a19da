/*
 * Fills the story panel and switches it between a description and the text for an empty one.
 */
#include "ui/screens/parts/quest_info.h"

#include "ui/framework/layout.h"

namespace seirinki::XdGUI {

void QuestInfo::SetQuestName(std::string_view name) {
    constexpr float kFontSize = 22;
    Layout::set_fitting_text(*GetText("category1/TEXT2"), std::string(name), kFontSize);
}

void QuestInfo::SetQuestSetumei(const std::vector<std::string>& lines) {
    constexpr std::size_t kLines = 7;
    // Spare rows are cleared, or a shorter description would leave lines of the previous one; an
    // eighth line is dropped.
    for (std::size_t i = 0; i < kLines; ++i) {
        write("category2/TEXT" + std::to_string(i + 1), i < lines.size() ? lines[i] : "");
    }
}

void QuestInfo::SetDescriptionEmpty(bool empty) {
    GetObj("category1")->set_active(!empty);
    GetObj("story_naiyou")->set_active(!empty);
    GetObj("empty_scenario")->set_active(empty);
}

}  // namespace seirinki::XdGUI
