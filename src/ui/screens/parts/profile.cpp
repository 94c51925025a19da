#include "ui/screens/parts/profile.h"

#include <string>

#include "data/texts/names.h"
#include "party/names.h"
#include "runtime/ui/text.h"

namespace seirinki::XdGUI {

void show_profile(const GameLib& app, const rt::ui::Mapper& screen, int character) {
    const auto write = [&](const std::string& path, std::string_view text) {
        screen.get<rt::ui::Text>(path)->text = get_pname_chg(app, text);
    };
    write("cha_odaimoku/TEXT2", GDAT::shougouNameTbl[character]);
    for (int i = 0; i < GDAT::personal_data_idx.size(); ++i) {
        const std::string line = "personal_data" + std::to_string(i + 1);
        write(line + "/TEXT1", GDAT::personal_data_idx[i]);
        write(line + "/TEXT2", GDAT::personal_data[character][i]);
        screen.object(line)->set_active(!GDAT::personal_data[character][i].empty());
    }
}

}  // namespace seirinki::XdGUI
