/*
 * Fills two parts of a status page: a table of nine stats, optionally with a change beside each
 * value, and rows with a character's rank per element. The table looks up its labels once, in the
 * constructor, and later calls write into the stored handles by index. The rank rows are copied
 * from a template row and work out their figures from the save each time a rank is set.
 */
#include "ui/screens/parts/stat_table.h"

#include <string>

#include "data/tables/growth.h"
#include "party/elements.h"
#include "runtime/ui/image.h"
#include "state/save_layout.h"
#include "ui/framework/colours.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {
namespace {

// The index ties everything together: entry 2 finds the labels under "ATK_number" and shows
// `values[2]`, so this order must match the order of `Stats`.
constexpr std::array<const char*, 9> kNames{"HP",  "MP",  "ATK", "DEF", "STR",
                                            "VIT", "INT", "MND", "SPD"};

/// Returns the experience that a character still needs for the next rank in an element; 0 at the
/// last rank.
int experience_to_next_rank(const GameLib& app, int character, int element) {
    const int rank = GetCharaSkillLv(app, character, element);
    if (rank + 1 >= GDAT::ply_next_skill_lv.size()) return 0;
    // The table holds totals, not steps: with an entry of 100 and 30 points collected, 70 are
    // still needed.
    return GDAT::ply_next_skill_lv[rank] - get(app, saved::element_experience(element, character));
}

}  // namespace

UiCockpitStatus::UiCockpitStatus(const Mapper& mapper) {
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        const std::string name = std::string(kNames[i]) + "_number";
        // A template may lack the label for the change. Its handle is then empty, and the methods
        // below skip it.
        lines_[i] = {mapper.get<rt::ui::Text>(name + "/TEXT1"),
                     mapper.find<rt::ui::Text>(name + "/TEXT2")};
    }
    HideSub();
}

void UiCockpitStatus::SetParam(const Stats& values) {
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        if (lines_[i].value) lines_[i].value->text = std::to_string(values[i]);
    }
}

void UiCockpitStatus::SetParamSub(const Stats& changes) {
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        const auto& label = lines_[i].change;
        if (!label) continue;
        const int change = changes[i];
        // A negative number brings its own sign, so 5 becomes "+5", 0 becomes "+0" and -3 stays
        // "-3".
        label->text = (change >= 0 ? "+" : "") + std::to_string(change);
        label->colour = Bridge::change_colour(change);
    }
}

void UiCockpitStatus::HideSub() {
    for (const Line& line : lines_) {
        if (line.change) line.change->text.clear();
    }
}

void UiCockpitRank::SetRank(int character, int element) {
    const int stored_rank = GetCharaSkillLv(app, character, element);  // the first rank is 0
    const int next = experience_to_next_rank(app, character, element);
    const auto icons = Bridge::Sprite::GetListResultZoku(app);
    GetImage("skill_icon")->sprite = icons[element];
    GetText("TEXT1")->text = std::to_string(stored_rank + 1);
    GetText("TEXT2")->text = next < 1 ? "---" : std::to_string(next);
}

std::vector<std::unique_ptr<UiCockpitRank>> make_ranks(GameLib& app, const Mapper& mapper,
                                                       std::string_view path, int character) {
    return Layout::Make<UiCockpitRank>(
        app, mapper, path, kElements,
        [character](UiCockpitRank& row, int element) { row.SetRank(character, element); });
}

}  // namespace seirinki::XdGUI
