/*
 * Fills the panel that explains an item or a skill, and sets up two small elements with a button.
 * The panel looks up its labels once, in the constructor, and the setters test each handle before
 * they write, so the same calls work for both sizes. The tab and the cup create their buttons in
 * `OtherInit`; until then, or if the template has no object for them, their getters return null.
 */
#include "ui/framework/description.h"

#include <algorithm>

#include "messages/party.h"

namespace seirinki::XdGUI {
namespace {

std::vector<Handle<rt::ui::Text>> find_labels(const Mapper& mapper, const std::string& path,
                                              int count) {
    std::vector<Handle<rt::ui::Text>> labels;
    for (int i = 1; i <= count; ++i) {
        // A label that isn't found still takes its place in the list, so that line `i` keeps
        // belonging to label `i`.
        labels.emplace_back(mapper.get<rt::ui::Text>(path + std::to_string(i)));
    }
    return labels;
}

void set_label(const Handle<rt::ui::Text>& label, std::string_view text) {
    if (label) label->text = text;
}

void set_labels(const std::vector<Handle<rt::ui::Text>>& labels,
                const std::vector<std::string>& lines) {
    for (std::size_t i = 0; i < labels.size(); ++i) {
        // Labels without a line are cleared, or they would keep the text of the entry shown
        // before.
        set_label(labels[i], i < lines.size() ? lines[i] : "");
    }
}

}  // namespace

ElementDescription::ElementDescription(const Mapper& mapper, Size size) {
    const bool is_full_size = size == Size::full;
    const int explanation_labels = is_full_size ? 1 : 3;
    m_hyoudaiText = mapper.get<rt::ui::Text>(is_full_size ? "daimoku" : "odaimoku");
    m_setumeiText = find_labels(mapper, "category1_setumei/TEXT", explanation_labels);
    m_flavorText = mapper.get<rt::ui::Text>("category2_setumei2/TEXT1");
    // In the small panel this list stays empty, so `SetHosokuFlavoer` does nothing there.
    if (is_full_size) m_hosokuText = find_labels(mapper, "category4_kaisuu/TEXT", 2);
    m_emptyText = mapper.find<rt::ui::Text>("empty_txt/TEXT1");
    m_setumeiBaceObj = mapper.object(is_full_size ? "setumei_bace" : "category1_setumei");
    SetHyoudai("説　明");
    SetEmptyText(message::nothing_to_explain);
}

void ElementDescription::SetHyoudai(std::string_view text) { set_label(m_hyoudaiText, text); }
void ElementDescription::SetEmptyText(std::string_view text) { set_label(m_emptyText, text); }

std::string ElementDescription::join_sentences(const std::vector<std::string>& lines) {
    std::string text;
    for (const std::string& line : lines) {
        // The lines "敵を", "倒す。" and "強い" become "敵を倒す。" and, on a new line, "強い". An empty line
        // adds no break.
        if (text.ends_with("。") && !line.empty()) text += '\n';
        text += line;
    }
    return text;
}

void ElementDescription::SetDescription(const std::vector<std::string>& text_list) {
    // The number of labels decides here, not the size that was passed to the constructor.
    const bool has_label_per_line = m_setumeiText.size() > 1;
    if (has_label_per_line) return set_labels(m_setumeiText, text_list);
    set_labels(m_setumeiText, {join_sentences(text_list)});
}

void ElementDescription::SetFlavoer(const std::vector<std::string>& text_list) {
    const bool wraps_by_itself = m_flavorText && m_flavorText->wrap;
    if (wraps_by_itself) return set_label(m_flavorText, join_sentences(text_list));
    std::string text;
    // Without wrapping, each line needs its own break. The break is left out while the text is
    // still empty, so empty lines at the start disappear, but those in the middle remain.
    for (const std::string& line : text_list) text += (text.empty() ? "" : "\n") + line;
    set_label(m_flavorText, text);
}

void ElementDescription::SetHosokuFlavoer(std::string_view textU, std::string_view textD) {
    set_labels(m_hosokuText, {std::string(textU), std::string(textD)});
}

void ElementDescription::DescriptionEmptyActive(bool active) {
    if (m_emptyText) m_emptyText->object().set_active(active);
    if (m_setumeiBaceObj) m_setumeiBaceObj->set_active(!active);
}

void ElementUseModeChangeTab::OtherInit() {
    if (rt::Object* button = GetObj("dare_button")) {
        m_useCountBtn = std::make_unique<UiButtonLock>(app, *button, 0);
    }
}

void ElementUseModeChangeTab::SetActiveLock(bool active) {
    if (!m_useCountBtn) return;
    m_useCountBtn->SetCursorLock(active);
    // The selected tab has its cursor locked and its push animation off. Both must change
    // together, or a deselected tab would keep half of the marking.
    active ? m_useCountBtn->SetPushAnimeOff() : m_useCountBtn->SetPushAnimeOn();
}

void UiTrophyCup::OtherInit() {
    if (!Root()) return;
    // The whole element is the button, so it is built on the root instead of a child.
    m_trophyButton = std::make_unique<UiButtonImg>(app, *Root(), 0);
    m_trophyButton->SetPushAnimeOff();
}

void UiTrophyCup::SetClearStates() {
    if (rt::Object* off = GetObj("hosi_off")) off->set_active(false);
    if (rt::Object* on = GetObj("hosi_on")) on->set_active(true);
}

}  // namespace seirinki::XdGUI
