#include "ui/screens/parts/profile.h"

#include <algorithm>
#include <string>

#include "data/texts/names.h"
#include "party/names.h"
#include "runtime/ui/text.h"
#include "state/save_layout.h"

namespace seirinki::XdGUI {
namespace {

/// Returns the current profile of a character. Profiles and titles change step by step as the story
/// progresses.
int profile_of(const GameLib& app, int character) {
    int profile = character;
    for (const GDAT::ProfileChange& change : GDAT::parsonalJyoukenTbl[character]) {
        if (get(app, saved::save16(change.variable)) < change.threshold) break;
        profile = change.profile;
    }
    return profile;
}

/// Returns the number of a character's current title. Each step of the story that `steps` contains
/// leads to the next title.
int title_of(const GameLib& app, int character) {
    const auto steps = GDAT::shougouNameJyoukenTbl[character];
    const auto next = std::ranges::find_if(steps, [&](const GDAT::TitleStep& step) {
        return get(app, saved::save16(step.variable)) < step.threshold;
    });
    return static_cast<int>(next - steps.begin());
}

}  // namespace

void show_profile(const GameLib& app, const rt::ui::Mapper& screen, int character) {
    const auto write = [&](const std::string& path, std::string_view text) {
        screen.get<rt::ui::Text>(path)->text = get_pname_chg(app, text);
    };
    write("cha_odaimoku/TEXT2", GDAT::shougouNameTbl[character][title_of(app, character)]);
    const auto profile = GDAT::personal_data[profile_of(app, character)];
    for (int i = 0; i < GDAT::personal_data_idx.size(); ++i) {
        const std::string line = "personal_data" + std::to_string(i + 1);
        write(line + "/TEXT1", GDAT::personal_data_idx[i]);
        write(line + "/TEXT2", profile[i]);
        screen.object(line)->set_active(!profile[i].empty());
    }
}

}  // namespace seirinki::XdGUI
