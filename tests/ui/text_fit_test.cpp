/*
 * Measures the game's texts in the elements that show them and reports those that are too wide or
 * too high. The `*_elements` functions pair tables of texts with a template and a path in it; the
 * first test opens each template, finds the element and hands both to `find_overlong`, which puts
 * every text into the live element and compares sizes. Help lines are measured with the font
 * alone, and dialog texts in an opened dialog. Faults are gathered in one string, so a single run
 * names all texts that are too long.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "activities/monster_book.h"
#include "activities/quest_book.h"
#include "activities/roulette.h"
#include "data/engine/boosts.h"
#include "data/tables/missions.h"
#include "data/texts/battle.h"
#include "data/texts/help.h"
#include "data/texts/interface.h"
#include "data/texts/items.h"
#include "data/texts/names.h"
#include "data/texts/options.h"
#include "data/texts/premium.h"
#include "data/texts/quests.h"
#include "data/texts/skills.h"
#include "party/descriptions.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/names.h"
#include "party/skills.h"
#include "render/text.h"
#include "runtime/ui/binder.h"
#include "runtime/ui/text.h"
#include "state/save_layout.h"
#include "ui/data/help_pages.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/description.h"
#include "ui/framework/driver.h"
#include "ui/screen_stage.h"
#include "ui/screens/parts/skill_row.h"

namespace {

using namespace seirinki;
using namespace seirinki::XdGUI;

/// Texts of a table and the element of a template that shows them.
struct TextElement {
    // The template that is opened, always with the plain base classes instead of the screen's own.
    EPrefab screen;
    // Path of the text element within the template, as `rt::ui::Mapper` looks it up.
    const char* element;
    // Only a label for the failure message; nothing is looked up by it.
    std::string table;
    // Each entry is measured on its own, so lines that share the element at the same time have to
    // be joined beforehand.
    std::vector<std::string> texts;
};

// Copies a plain list of texts. The explicit conversion to a view lets one template serve lists
// with different types of text.
template <class List>
std::vector<std::string> copy_texts(const List& list) {
    std::vector<std::string> texts;
    for (const auto& text : list) texts.emplace_back(std::string_view(text));
    return texts;
}

/// Returns the lines of every row; joined to one text if they share an element.
template <class Table, class Pick>
std::vector<std::string> lines(const Table& table, Pick pick, bool together) {
    // `pick` has to return something that can be looped over, even for a single text, which is why
    // names come wrapped in an array of one. With `together` off, a table of such names gives
    // exactly one text per row, so the position in the result equals the row.
    std::vector<std::string> texts;
    for (int row = 0; row < table.size(); ++row) {
        std::vector<std::string> of_row;
        for (const auto& line : pick(table[row])) of_row.emplace_back(std::string_view(line));
        // Replaces the row's lines by the one text that the game's own joining makes of them, so
        // that the measured text has the same breaks and spaces as the shown one.
        if (together) of_row = {ElementDescription::join_sentences(of_row)};
        texts.insert(texts.end(), of_row.begin(), of_row.end());
    }
    return texts;
}

/// Returns a text of each thing in a list that is made during the game, such as the quest book.
template <class List, class Pick>
std::vector<std::string> texts_of(const List& list, Pick pick) {
    // Here `pick` returns one text, not a range as in `lines`. The text is copied at once, since
    // it may be a view into a list that only lives for the duration of the call.
    std::vector<std::string> texts;
    for (const auto& thing : list) texts.push_back(std::string(pick(thing)));
    return texts;
}

/// Like `texts_of`, for things that only have numbers, from 0 to `count` - 1.
template <class Pick>
std::vector<std::string> numbered_texts(int count, Pick pick) {
    // The number is all that `pick` gets, so functions of the game that name a thing by its index
    // can be passed directly.
    std::vector<std::string> texts;
    for (int i = 0; i < count; ++i) texts.push_back(std::string(pick(i)));
    return texts;
}

// Collects whatever the description panel can show of a quest: its description, place, requester,
// reward and count. The order doesn't matter, because each text is measured alone.
std::vector<std::string> quest_lines(const std::vector<Quest::QuestDat>& quests) {
    std::vector<std::string> texts;
    for (const Quest::QuestDat& quest : quests) {
        for (const std::string& line : quest.quest_setumei) texts.push_back(line);
        texts.push_back(quest.quest_place_name);
        texts.push_back(quest.quest_req_name);
        // The reward is measured together with its label, since both stand in the same line.
        texts.push_back("報　酬" + quest.quest_other_text);
        texts.push_back(quest.quest_cnt_text);
    }
    return texts;
}

// Puts all quests under way and marks all monsters as met. The quest and monster lists are made
// from the game's state, so this has to run before their texts are collected; otherwise entries
// could be left out and never measured.
void unlock_everything(GameLib& app) {
    for (int quest = 0; quest < QDAT::quest_name_tbl.size(); ++quest) {
        set(app, saved::quest_states[quest], Quest::under_way);
    }
    for (int monster = 0; monster < MSTR::monster_name_tbl.size(); ++monster) {
        set(app, saved::monsters_met[monster], 1);
    }
}

// Pairs the texts of items, skills, formations and characters with their elements. A table may
// come up more than once, because the same text has to fit into elements of different sizes.
std::vector<TextElement> party_elements(const GameLib& app) {
    using enum EPrefab;
    // Returns all lines of a description; the last argument of `lines` then decides whether they
    // are measured joined or singly.
    const auto setumei = [](const auto& row) { return row.setumei; };
    const auto name = [](const auto& row) { return std::array{row.name}; };
    const auto items = lines(ISTR::item_tbl, name, false);
    const auto skills = lines(ISTR::skill_tbl, name, false);
    // Names of gear with the level behind them. Two full-width digits stand for the longest level,
    // so shorter ones fit as well.
    std::vector<std::string> forged;
    for (int item = 0; item < ISTR::item_tbl.size(); ++item) {
        // `items` holds one name per row of the table, so the item's number is also the index of
        // its name.
        if (IsWeapon(item) || IsArmor(item)) forged.push_back(items[item] + "＋９９");
    }
    // The rows of these tables are themselves lists of lines, so they are passed on as they are.
    const auto profile = [](const auto& row) { return row; };
    const auto heading = [&](int skill) {
        // Break skills are stored in blocks, one block per character, so the division gives the
        // owner: the first skill of the second block gives 1. Skills before the first block would
        // give a number below 0 or 0, and count as those of character 0.
        const int owner = std::max(0, (skill - kFirstBreakSkill) / kBreakSkillsPerCharacter);
        return skill_heading(app, skill, owner);
    };
    // Descriptions of items are measured in two ways: joined to one text for `Menu01_item`, and
    // line by line for `Menu01_ItemUse_Stat`. Names of gear go with their level into the elements
    // that show both.
    return {
        {Menu01_item, "item_BTN/name/TEXT1", "item_nam_tbl", items},
        {Menu01_item, "category1_setumei/TEXT1", "item_tbl", lines(ISTR::item_tbl, setumei, true)},
        {Menu01_ItemBugu, "item_BTN/name/TEXT1", "gear with its level", forged},
        {Menu01_ItemBuguShop, "item_BTN/name/TEXT1", "gear with its level", forged},
        {Menu02_CustomBugu, "buki_ryaku_BTN/name/TEXT1", "gear with its level", forged},
        {Menu03_Equip, "slot0/name/TEXT1", "gear with its level", forged},
        {Rewards, "thing/TEXT1", "gear with its level", forged},
        {Rewards, "thing/TEXT1", "item_nam_tbl", items},
        {Menu01_ItemUse_Stat, "category2/TEXT1", "item_setumei_tbl",
         lines(ISTR::item_tbl, setumei, false)},
        {Menu02_skill, "item_BTN/name/TEXT1", "skill_name_tbl", skills},
        {Menu02_skill, "item_BTN/name/TEXT1", "GetSkillLockText",
         numbered_texts(ISTR::skill_tbl.size(), GetSkillLockText)},
        {Menu02_skill, "item_waku_base/odaimoku", "skill_heading",
         numbered_texts(kPartySkills, heading)},
        {Menu02_skill, "item_waku_base/category1_setumei/TEXT1", "skill_setumei_tbl",
         lines(ISTR::skill_tbl, setumei, false)},
        {Menu02_skillUse_Heal, "category2/TEXT1", "skill_setumei_tbl",
         lines(ISTR::skill_tbl, setumei, false)},
        {Menu09_Jinkei, "name/TEXT1", "jinkei_name_tbl", lines(ISTR::jinkei_tbl, name, false)},
        {Menu09_Jinkei, "item_makaizou_waku/TEXT1", "jinkei_tbl",
         lines(ISTR::jinkei_tbl, setumei, true)},
        {Menu04_Status_00, "cha_odaimoku/TEXT2", "shougouNameTbl",
         lines(GDAT::shougouNameTbl, profile, false)},
        {Menu04_Status_00, "personal_data1/TEXT1", "personal_data_idx",
         copy_texts(GDAT::personal_data_idx)},
        {Menu04_Status_00, "personal_data1/TEXT2", "personal_data",
         lines(GDAT::personal_data, profile, false)},
    };
}

// Pairs the texts of options, information, help topics and saved games with their elements.
std::vector<TextElement> system_elements(GameLib& app) {
    using enum EPrefab;
    const auto setumei = [](const auto& row) { return row.setumei; };
    const auto name = [](const auto& row) { return std::array{row.name}; };
    const auto values = [](const auto& row) { return row.values; };
    // A row holds several choices, each with its own description. The views point into the table,
    // not into a copy, so they stay valid until `lines` has turned them into strings.
    const auto starts = [](const auto& row) {
        std::vector<std::string_view> texts;
        for (const StartChoice& choice : row) texts.push_back(choice.setumei);
        return texts;
    };
    // The values of the options appear in two templates, for the options and for a new game, and
    // have to fit both.
    return {
        {Option00, "option_name", "opt_idx_str", lines(MSTR::opt_tbl, name, false)},
        {Option00, "value/TEXT1", "opt_dat_str", lines(MSTR::opt_tbl, values, false)},
        {Option00, "setumei", "opt_setumei_tbl", lines(MSTR::opt_tbl, setumei, true)},
        {Title06_newgame00, "value_button/TEXT1", "opt_dat_str",
         lines(MSTR::opt_tbl, values, false)},
        {Title06_newgame00, "setumei", "startOptionSetumei",
         lines(GDAT::startOptionSetumei, starts, false)},
        {Menu08_Info, "select_data/TEXT1", "jyouhouStrTbl", copy_texts(MSTR::jyouhouStrTbl)},
        {HelpBase, "select_data/TEXT1", "help_head", copy_texts(MSTR::help_head)},
        {Menu_save_load, "text_data/TEXT3", "map_str", copy_texts(GDAT::map_str)},
        {Menu_save_load, "category2/TEXT1", "quest_setumei_tbl",
         quest_lines(Quest::GetInfo(app, false))},
    };
}

// Pairs the texts of quests, missions and the monster book with their elements. Call
// `unlock_everything` first, as the lists come from the state of `app`.
std::vector<TextElement> record_elements(GameLib& app) {
    using enum EPrefab;
    // The flag selects the list: false gives the story quests, true the sub-quests.
    const auto story = Quest::GetInfo(app, false), others = Quest::GetInfo(app, true);
    const auto in_list = [](const auto& quest) { return quest.quest_text; };
    const auto name = [](const auto& row) { return std::string_view(row.name); };
    // Takes a pointer to a member, so that one function gives either the places or the goals of
    // the story quests.
    const auto places = [](auto member) {
        return texts_of(QDAT::quest_setumei_tbl, [member](const StoryQuest& quest) {
            return std::string_view(quest.*member);
        });
    };
    // `comment2` shows the goal of a quest or of a step, so the texts of both tables are measured
    // in it.
    return {
        {Menu00_TOP, "comment1/TEXT1", "quest places", places(&StoryQuest::place)},
        {Menu00_TOP, "comment2/TEXT1", "quest goals", places(&StoryQuest::goal)},
        {Menu00_TOP, "comment2/TEXT1", "goals of steps",
         texts_of(QDAT::siorData, [](const Hint& hint) { return std::string_view(hint.goal); })},
        {Menu00_TOP, "frame_c/TEXT1", "siorData",
         texts_of(QDAT::siorData, [](const Hint& hint) { return std::string_view(hint.line); })},
        {Menu08_Quest, "quest_BTN/TEXT1", "story quests", texts_of(story, in_list)},
        {Menu08_Quest, "quest_BTN/TEXT1", "sub-quests", texts_of(others, in_list)},
        {Menu08_Quest, "category1/TEXT2", "quest_name_tbl", copy_texts(QDAT::quest_name_tbl)},
        {Menu08_Quest, "category2/TEXT1", "quest_setumei_tbl", quest_lines(story)},
        {Menu08_Quest, "category2/TEXT1", "sub_quest_setumei_tbl", quest_lines(others)},
        {Menu06_Trophy, "p_mission_BTN/title", "panelMissionStr",
         texts_of(MSTR::mission_tbl, name)},
        {Menu06_Trophy, "p_mission_BTN/reward/TEXT1", "panelMissionData",
         texts_of(GDAT::panelMissionData,
                  [](const PanelMission& mission) {
                      // The name is measured with its count, as in "name ×3" for three of an item,
                      // because the count takes up width too.
                      return std::string(GetItemName(mission.item)) + " ×" +
                             std::to_string(mission.count);
                  })},
        {MissionCard, "comment", "hints of missions",
         lines(
             MSTR::mission_tbl, [](const auto& row) { return row.hint; }, false)},
        {Menu07_Book, "zukan_BTN/TEXT1", "monster_name_tbl", texts_of(GetZukanList(app), name)},
        {Menu07_Book, "mon_txt/line5/value", "item_nam_tbl", texts_of(ISTR::item_tbl, name)},
        {Game01_Walk, "place/TEXT1", "map_str", copy_texts(GDAT::map_str)},
    };
}

// Pairs the texts of the shops, the roulette and the arena with their elements. It needs no game
// state, since the texts come from fixed tables and numbered prizes.
std::vector<TextElement> shop_elements() {
    using enum EPrefab;
    // Returns a single text for `texts_of`, while `line` below returns a whole row of lines for
    // `lines`.
    const auto name = [](const auto& row) { return std::string_view(row.name); };
    const auto line = [](const auto& row) { return row; };
    return {
        {Menu01_itemShop, "item_BTN/name/TEXT1", "item_nam_tbl", texts_of(ISTR::item_tbl, name)},
        {Menu11_Shop, "setumei/TEXT1", "kakin_top_setumei",
         lines(GDAT::kakin_top_setumei, line, false)},
        {Menu11_ShopHimitu, "item_BTN/TEXT1", "himitu_tbl", texts_of(SYSDAT::himitu_tbl, name)},
        {Menu11_ShopHimitu, "setumei_text/TEXT1", "himitu_kouka_tbl",
         lines(GDAT::himitu_kouka_tbl, line, false)},
        {Menu11_ShopGatya_Help, "dialog/TEXT2", "gatya_help_str", copy_texts(GDAT::gatya_help_str)},
        {Menu11_ShopGatya_Help, "dialog/TEXT2", "himitu_setumei_tbl",
         copy_texts(GDAT::himitu_setumei_tbl)},
        {Menu11_ShopRoulette, "select_data/TEXT3", "roulette prizes",
         numbered_texts(8, GetRouletteItemName)},
        {Game01_Arena02, "course1/TEXT2", "tougijyou_emy_grp_name",
         copy_texts(GDAT::tougijyou_emy_grp_name)},
    };
}

// Pairs the texts of battles with their elements. One message element shows many kinds of text, so
// it is listed once for each table: messages, skills of both sides, items and monsters.
std::vector<TextElement> battle_elements() {
    using enum EPrefab;
    const auto name = [](const auto& row) { return std::string_view(row.name); };
    return {
        {Btl00_BASE, "message1/TEXT1", "btl_msg_tbl", copy_texts(GDAT::btl_msg_tbl)},
        {Btl00_BASE, "message1/TEXT1", "skill_name_tbl", texts_of(ISTR::skill_tbl, name)},
        {Btl00_BASE, "message1/TEXT1", "enemy_skill_name_tbl",
         copy_texts(ISTR::enemy_skill_name_tbl)},
        {Btl00_BASE, "message1/TEXT1", "item_nam_tbl", texts_of(ISTR::item_tbl, name)},
        {Btl00_BASE, "message1/TEXT1", "monster_name_tbl", copy_texts(MSTR::monster_name_tbl)},
        {Btl00_BASE, "formation_info/TEXT1", "jinkei_name_tbl", texts_of(ISTR::jinkei_tbl, name)},
        {Btl03_GameOver, "advice_data/TEXT1", "zenmetuHintMsgTbl",
         copy_texts(MSTR::zenmetuHintMsgTbl)},
        {Btl07_Result01, "get_item_L/TEXT1", "item_nam_tbl", texts_of(ISTR::item_tbl, name)},
    };
}

/// Returns the texts that don't fit into an element, one line each.
std::string find_overlong(const GameLib& app, rt::ui::Text& text, const std::string& table,
                          const std::vector<std::string>& texts) {
    // The space is read once, before the loop changes the text, and applies to all texts of the
    // table.
    const rt::Vec2 available_size = text.box().size();
    // In text that wraps, a full stop may stand beyond the edge.
    const float tolerance = text.wrap ? text.font_size : 1;
    std::string faults;
    for (const std::string& shown : texts) {
        // The text is measured in the form that `get_pname_chg` returns, which can differ in
        // length from the entry in the table. The element keeps the last text afterwards.
        text.text = get_pname_chg(app, shown);
        const rt::Vec2 size = text.text_size();
        // Text that wraps may exceed the width by one letter: with letters of 26 in a box of 300,
        // a width of 326 still passes. Only such text is checked for height, as other text doesn't
        // grow downwards by wrapping. The 1 allows for rounding.
        if (size.x > available_size.x + tolerance || (text.wrap && size.y > available_size.y + 1)) {
            faults += "\n  " + table + " in " + text.object().parent()->name + "/" +
                      text.object().name + ": " + text.text;
        }
    }
    return faults;
}

// Goes through all pairs of text and element on one stage, exchanging the template on layer 1 each
// time.
TEST(TextFit, TextsFitTheirElements) {
    ScreenStage stage;
    GameLib& app = stage.app;
    add_screen<ViewBase, ControllerBase>(app, "Plain");
    Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Plain"});
    unlock_everything(app);
    std::string faults;
    // All five lists are complete before the first pass of the loop, so the unlocking above has to
    // come before it, and opening screens can't change what is measured.
    for (const auto& places : {party_elements(app), system_elements(app), record_elements(app),
                               shop_elements(), battle_elements()}) {
        for (const TextElement& place : places) {
            // With the plain classes, the code of the screen itself doesn't get to fill or move
            // the element before it is measured.
            Bridge::XdGUIChange(app, {.screen = place.screen, .layer = 1, .cname = "Plain"});
            stage.run_frames(3);
            auto* text =
                rt::ui::Mapper(*Driver::layer(app, 1)->Obj).get<rt::ui::Text>(place.element);
            // A missing element is reported by its path and then skipped, so the rest is still
            // measured. An element without width would make every text look too long.
            EXPECT_TRUE(text && text->box().size().x > 0) << place.element;
            // Without texts there would be nothing to fail, and the check would pass for no
            // reason.
            EXPECT_FALSE(place.texts.empty()) << place.table;
            if (text) faults += find_overlong(app, *text, place.table, place.texts);
        }
    }
    EXPECT_EQ(faults, "") << "these texts don't fit into the elements that show them";
}

/// Lines of the help may begin with a code for their indentation. None of them reaches beyond the
/// panel.
TEST(TextFit, HelpLinesFitThePanel) {
    constexpr float kWidth = 1060, kLetter = 26;
    ScreenStage stage;
    GameLib& app = stage.app;
    std::string faults;
    for (int topic = 0; topic < Info::Help::HelpMax(); ++topic) {
        for (int line = 0; line < Info::Help::GetHelpLines(topic); ++line) {
            // The code for the indentation comes back as `offset`, apart from the text, so it
            // isn't measured as letters.
            const auto shown = Info::Help::GetHelpTextData(app, topic, line);
            const float width = game_font(app)->width(shown.text, kLetter);
            // The indentation uses up part of the width: a line with an offset of 60 has 1000 left
            // for its letters. Ending exactly at the edge is allowed.
            if (static_cast<float>(shown.offset) + width > kWidth) faults += "\n  " + shown.text;
        }
    }
    EXPECT_EQ(faults, "");
}

// Measures texts in dialogs, which are opened and ended through the bridge instead of being
// exchanged like screens.
TEST(TextFit, DialogTextsFit) {
    ScreenStage stage;
    GameLib& app = stage.app;
    add_screen<ViewBase, ControllerBase>(app, "Plain");
    Bridge::XdGUIBegin(app, {.screen = EPrefab::Game01_Yobi_14, .cname = "Plain"});
    // The lines of all pages of all charts in one list, since they share one element.
    std::vector<std::string> charts;
    for (int chart = 0; chart < MSTR::chart_pages.size(); ++chart) {
        for (const ChartPage& page : MSTR::chart_pages[chart]) {
            for (const std::string_view line : page.str) charts.emplace_back(line);
        }
    }
    // One dialog stands for each table; `table` is again just the label for failures.
    const struct {
        EDialog dialog;
        const char *element, *table;
        std::vector<std::string> texts;
    } places[] = {{EDialog::Dialog_Chart03, "TEXT1", "chart_pages", charts},
                  {EDialog::Dialog_Text, "TEXT1", "skl_err_str", copy_texts(GDAT::skl_err_str)},
                  {EDialog::Dialog_Save_First, "TEXT1", "kakinShopMessageTable",
                   copy_texts(GDAT::kakinShopMessageTable)}};
    std::string faults;
    for (const auto& place : places) {
        // The dialog needs some text to open with, but `find_overlong` replaces it before
        // measuring.
        Bridge::DialogBegin(app, place.dialog, {.text = "…"});
        stage.run_frames(12);
        auto* text =
            rt::ui::Mapper(*Driver::layer(app, DialogLayer)->Obj).get<rt::ui::Text>(place.element);
        // Ends the test at once, unlike the check for screens, because the element is used right
        // below.
        ASSERT_TRUE(text) << place.table;
        faults += find_overlong(app, *text, place.table, place.texts);
        Bridge::DialogEnd(app, 0);
        stage.run_frames();
    }
    EXPECT_EQ(faults, "");
}

}  // namespace
