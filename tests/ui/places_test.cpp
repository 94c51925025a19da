/*
 * Checks that the game's texts fit into the elements that show them. `places` pairs an element of
 * a screen template with its texts, which `all` and `lines` flatten from tables of different
 * shapes. The test opens each template on layer 1, puts one text after the other into the element
 * and compares the measured size with the box. Misfits are collected in one string, so a single
 * run lists them together, while a missing element ends the test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/texts/battle.h"
#include "data/texts/help.h"
#include "data/texts/interface.h"
#include "data/texts/items.h"
#include "data/texts/names.h"
#include "data/texts/options.h"
#include "data/texts/quests.h"
#include "data/texts/skills.h"
#include "party/names.h"
#include "runtime/ui/binder.h"
#include "runtime/ui/text.h"
#include "ui/framework/description.h"
#include "ui/framework/driver.h"
#include "ui/screen_stage.h"

namespace {

using namespace seirinki;
using namespace seirinki::XdGUI;

/// Texts of a table and the element of a template that shows them.
struct Place {
    // `element` is the path by which the element is looked up in the template. `table` serves only
    // to name the source of a text in the report.
    EPrefab screen;
    const char* element;
    std::string table;
    std::vector<std::string> texts;
};

template <class List>
std::vector<std::string> all(const List& list) {
    std::vector<std::string> texts;
    for (const auto& text : list) texts.emplace_back(std::string_view(text));
    return texts;
}

/// The lines of every row, together when they share an element.
template <class Table, class Pick>
std::vector<std::string> lines(const Table& table, Pick pick, bool together) {
    std::vector<std::string> texts;
    for (int row = 0; row < table.size(); ++row) {
        // `pick` returns the lines of a row as something to iterate over, even if there is just
        // one.
        std::vector<std::string> of_row;
        for (const auto& line : pick(table[row])) of_row.emplace_back(std::string_view(line));
        // Lines that share an element are replaced by one joined text, because they have to fit
        // together and not one by one.
        if (together) of_row = {ElementDescription::sentences(of_row)};
        texts.insert(texts.end(), of_row.begin(), of_row.end());
    }
    return texts;
}

std::vector<Place> places() {
    using enum EPrefab;
    const auto setumei = [](const auto& row) { return row.setumei; };
    // Wrapped in an array of one, so that `lines` can loop over a name as it does over several
    // lines.
    const auto name = [](const auto& row) { return std::array{row.name}; };
    return {
        {Menu01_item, "item_BTN/name/TEXT1", "item_nam_tbl", lines(ISTR::item_tbl, name, false)},
        {Menu01_item, "category1_setumei/TEXT1", "item_tbl", lines(ISTR::item_tbl, setumei, true)},
        {Menu02_skill, "item_BTN/name/TEXT1", "skill_name_tbl",
         lines(ISTR::skill_tbl, name, false)},
        {Menu09_Jinkei, "name/TEXT1", "jinkei_name_tbl", lines(ISTR::jinkei_tbl, name, false)},
        {Menu09_Jinkei, "item_makaizou_waku/TEXT1", "jinkei_tbl",
         lines(ISTR::jinkei_tbl, setumei, true)},
        {Menu04_Status_00, "cha_odaimoku/TEXT2", "shougouNameTbl", all(GDAT::shougouNameTbl)},
        {Option00, "option_name", "opt_idx_str", lines(MSTR::opt_tbl, name, false)},
        {Option00, "value/TEXT1", "opt_dat_str",
         lines(
             MSTR::opt_tbl, [](const auto& row) { return row.values; }, false)},
        {Option00, "setumei", "opt_setumei_tbl", lines(MSTR::opt_tbl, setumei, true)},
        {Menu08_Info, "select_data/TEXT1", "jyouhouStrTbl", all(MSTR::jyouhouStrTbl)},
        {HelpBase, "select_data/TEXT1", "help_head", all(MSTR::help_head)},
    };
}

TEST(Places, HoldTheirTexts) {
    ScreenStage stage;
    GameLib& app = stage.app;
    // The base classes serve every template here, so no screen needs its own view or controller to
    // be measured.
    add_screen<ViewBase, ControllerBase>(app, "Plain");
    Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Plain"});
    std::string faults;
    for (const Place& place : places()) {
        Bridge::XdGUIChange(app, {.screen = place.screen, .layer = 1, .cname = "Plain"});
        // The box gets its size from the layout, which needs frames to run. The check for a width
        // above 0 below catches a box without one, in which every text would seem too wide.
        stage.run(3);
        auto* text = rt::ui::Mapper(*Driver::layer(app, 1)->Obj).get<rt::ui::Text>(place.element);
        ASSERT_TRUE(text) << place.element;
        const rt::Vec2 room = text->box().size();
        ASSERT_GT(room.x, 0) << place.element;
        for (const std::string& shown : place.texts) {
            // Measured in the form that `get_pname_chg` returns, which may differ in length from
            // the text in the table.
            text->text = get_pname_chg(app, shown);
            const rt::Vec2 size = text->text_size();
            // A full stop may hang over the edge of what breaks by itself.
            const float over = text->wrap ? text->font_size : 1;
            // Text that wraps may be wider by one letter's size and is also checked for height;
            // other text has one unit to spare and only its width counts. In a box 400 wide with a
            // font size of 24, the limits are 424 and 401.
            if (size.x > room.x + over || (text->wrap && size.y > room.y + 1))
                faults += "\n  " + place.table + " in " + place.element + ": " + shown;
        }
    }
    EXPECT_EQ(faults, "");
}

}  // namespace
