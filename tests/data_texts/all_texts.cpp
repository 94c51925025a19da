#include "data_texts/all_texts.h"

#include "data/engine/boosts.h"
#include "data/texts/battle.h"
#include "data/texts/help.h"
#include "data/texts/interface.h"
#include "data/texts/items.h"
#include "data/texts/names.h"
#include "data/texts/notices.h"
#include "data/texts/options.h"
#include "data/texts/premium.h"
#include "data/texts/quests.h"
#include "data/texts/skills.h"

namespace seirinki {
namespace {

class Collector {
  public:
    void add_line(std::string where, std::string_view text, double width) {
        if (!text.empty()) lines_.push_back({std::move(where), text, width});
    }
    template <class Row>
    void add_list(const List<Row>& list, double width) {
        int row = 0;
        for (const auto& text : list) add_line(row_name(list.name, row++), text, width);
    }
    void add_table(const Table<std::string_view>& table, double width) {
        for (int row = 0; row < table.size(); ++row) {
            for (const std::string_view text : table[row])
                add_line(row_name(table.name, row), text, width);
        }
    }
    template <std::size_t N>
    void add_lines(std::string_view table, int row, const Lines<N>& lines, double width) {
        for (const FixedText text : lines) add_line(row_name(table, row), text, width);
    }
    std::vector<DisplayedLine> take() && { return std::move(lines_); }

    static std::string row_name(std::string_view table, int row) {
        return std::string(table) + " " + std::to_string(row);
    }

  private:
    std::vector<DisplayedLine> lines_;
};

void add_item_and_skill_texts(Collector& out) {
    for (int id = 0; id < ISTR::item_tbl.size(); ++id) {
        const ItemText item = ISTR::item_tbl[id];
        out.add_line(Collector::row_name("item_tbl", id), item.name, 12);
        out.add_lines("item_tbl", id, item.setumei, 24);
        out.add_lines("item_tbl", id, item.flavor, 24);
    }
    for (int id = 0; id < ISTR::skill_tbl.size(); ++id) {
        const SkillText skill = ISTR::skill_tbl[id];
        out.add_line(Collector::row_name("skill_tbl", id), skill.name, 10);
        out.add_lines("skill_tbl", id, skill.setumei, 24);
        out.add_lines("skill_tbl", id, skill.flavor, 24);
    }
    out.add_list(ISTR::enemy_skill_name_tbl, 14);
    for (int id = 0; id < ISTR::jinkei_tbl.size(); ++id) {
        const FormationText formation = ISTR::jinkei_tbl[id];
        out.add_line(Collector::row_name("jinkei_tbl", id), formation.name, 10);
        out.add_lines("jinkei_tbl", id, formation.setumei, 17);
    }
}

void add_quest_texts(Collector& out) {
    out.add_list(QDAT::quest_name_tbl, 12);
    for (int id = 0; id < QDAT::quest_setumei_tbl.size(); ++id) {
        const StoryQuest quest = QDAT::quest_setumei_tbl[id];
        out.add_lines("quest_setumei_tbl", id, quest.story, 20);
        out.add_lines("quest_setumei_tbl", id, Lines<2>{quest.place, quest.goal}, 20);
    }
    for (int number = 0; number < QDAT::sub_quest_setumei_tbl.size(); ++number) {
        const SubQuestText quest = QDAT::sub_quest_setumei_tbl[number];
        out.add_lines("sub_quest_setumei_tbl", number, quest.request, 22);
        out.add_lines("sub_quest_setumei_tbl", number,
                      Lines<3>{quest.client, quest.place, quest.reward}, 14);
    }
    for (int step = 0; step < QDAT::siorData.size(); ++step) {
        out.add_line(Collector::row_name("siorData", step), QDAT::siorData[step].line, 26);
        out.add_line(Collector::row_name("siorData", step), QDAT::siorData[step].goal, 20);
        out.add_line(Collector::row_name("siorData", step), QDAT::siorData[step].place, 20);
    }
}

void add_name_texts(Collector& out) {
    for (const auto& list :
         {MSTR::monster_name_tbl, MSTR::hako_name_tbl, MSTR::hitogataNameTbl, GDAT::chr_name_tbl,
          MSTR::seisoku_point_name, MSTR::mini_map_str, GDAT::map_str, GDAT::zokuNameTbl,
          GDAT::personal_data_idx, GDAT::tougijyou_emy_grp_name}) {
        out.add_list(list, 14);
    }
    out.add_table(GDAT::map_str_sub, 14);
    out.add_table(GDAT::personal_data, 14);
    out.add_table(GDAT::shougouNameTbl, 14);
    out.add_list(MSTR::jyouhouStrTbl, 20);
    out.add_list(MSTR::zenmetuHintMsgTbl, 44);
    for (int mission = 0; mission < MSTR::mission_tbl.size(); ++mission) {
        out.add_line(Collector::row_name("mission_tbl", mission), MSTR::panelMissionStr[mission],
                     24);
        out.add_lines("mission_tbl", mission, MSTR::panelMissionHintStr[mission], 36);
    }
}

void add_menu_texts(Collector& out) {
    for (int option = 0; option < MSTR::opt_tbl.size(); ++option) {
        const OptionText text = MSTR::opt_tbl[option];
        out.add_line(Collector::row_name("opt_tbl", option), text.name, 14);
        out.add_lines("opt_tbl", option, text.setumei, 40);
        for (const FixedText value : text.values) {
            out.add_line(Collector::row_name("opt_tbl", option), value, 12);
        }
    }
    for (int dialog = 0; dialog < MSTR::menu_sel_tbl.size(); ++dialog) {
        out.add_lines("menu_sel_tbl", dialog, MSTR::menu_sel_tbl[dialog].question, 42);
        out.add_lines("menu_sel_tbl", dialog, MSTR::menu_sel_tbl[dialog].answers, 10);
    }
    for (const auto& list :
         {MSTR::opt_group_str, GDAT::sftKeyTbl, GDAT::ask_str, GDAT::esc_ask_str,
          GDAT::item_tab_str2, GDAT::mayose_bairitu_str, GDAT::res_del_str, GDAT::res_down_str,
          GDAT::res_redown_str, GDAT::gpad_opt_str, GDAT::gpad_opt_btn_str, GDAT::num_str_large,
          GDAT::num_str_small, GDAT::minus_str, GDAT::plus_str, GDAT::add_stat_str,
          GDAT::review_str}) {
        out.add_list(list, 14);
    }
    out.add_list(GDAT::skl_err_str, 24);
    for (int setting = 0; setting < GDAT::startOptionSetumei.size(); ++setting) {
        for (const StartChoice& choice : GDAT::startOptionSetumei[setting]) {
            out.add_lines("startOptionSetumei", setting, Lines<2>{choice.name, choice.setumei}, 42);
        }
    }
}

void add_shop_texts(Collector& out) {
    for (const auto& list :
         {GDAT::gatya_rare_str_tbl, GDAT::gatya_list_str, GDAT::gatya_help_str,
          GDAT::himitu_setumei_tbl, GDAT::kakinShopMessageTable, GDAT::FirstUnlockMessageTable,
          GDAT::fukidasiShopMessageTable, GDAT::retry_str, GDAT::retry_str2}) {
        out.add_list(list, 38);
    }
    for (int row = 0; row < GDAT::kakin_top_setumei.size(); ++row) {
        out.add_lines("kakin_top_setumei", row, GDAT::kakin_top_setumei[row], 34);
    }
    for (int boost = 0; boost < GDAT::himitu_kouka_tbl.size(); ++boost) {
        out.add_lines("himitu_kouka_tbl", boost, GDAT::himitu_kouka_tbl[boost], 22);
    }
    for (const Boost& boost : SYSDAT::himitu_tbl) out.add_line("himitu_tbl", boost.name, 14);
}

/// Adds a help line without its control codes, and the number of letters that fit after its
/// indentation.
void add_help_line(Collector& out, int chapter, std::string_view line) {
    constexpr double kColumn = 1060;
    constexpr double kLetter = 26;
    double start = 0;
    if (line.starts_with("#")) line.remove_prefix(4);
    if (line.starts_with("$")) {
        const std::size_t end = line.find('$', 1);
        start = std::stoi(std::string(line.substr(1, end - 1))) + 551;
        line.remove_prefix(end + 1);
    }
    if (line.starts_with("@")) line.remove_prefix(2);
    if (line.starts_with("*")) line.remove_prefix(1);
    out.add_line(Collector::row_name("help", chapter), line, (kColumn - start) / kLetter);
}

void add_help_texts(Collector& out) {
    out.add_list(MSTR::help_head, 14);
    for (int chapter = 0; chapter < MSTR::help.size(); ++chapter) {
        for (const std::string_view line : MSTR::help[chapter]) add_help_line(out, chapter, line);
    }
}

void add_notice_texts(Collector& out) {
    out.add_list(GDAT::FontButtonStr, 10);
    out.add_list(GDAT::eFontButtonStr, 10);
    out.add_list(GDAT::FontLicensesStr, 44);
    out.add_list(GDAT::eula_qes_msg_str, 34);
    out.add_list(GDAT::eula_qes_str, 10);
    out.add_list(GDAT::eula_pp_str, 10);
    out.add_list(GDAT::clear_save_str, 36);
    out.add_list(GDAT::clear_news_str, 36);
    out.add_table(GDAT::terms_pages, 34);
    for (int row = 0; row < GDAT::prologue2_str.size(); ++row) {
        out.add_line(Collector::row_name("prologue2_str", row), GDAT::prologue2_str[row].text, 24);
    }
}

void add_battle_texts(Collector& out) {
    out.add_list(GDAT::btl_msg_tbl, 34);
    out.add_table(GDAT::arena_str_tbl, 20);
    out.add_table(GDAT::arena_lv_str_tbl, 10);
    out.add_list(GDAT::arena_win_num_str_tbl, 10);
    for (int formation = 0; formation < GDAT::jinkei_learning_str_tbl.size(); ++formation) {
        const FormationHint hint = GDAT::jinkei_learning_str_tbl[formation];
        out.add_lines("jinkei_learning_str_tbl", formation, hint.initial, 20);
        out.add_lines("jinkei_learning_str_tbl", formation, hint.later, 20);
    }
}

}  // namespace

std::vector<DisplayedLine> all_texts() {
    Collector out;
    add_item_and_skill_texts(out);
    add_quest_texts(out);
    add_name_texts(out);
    add_menu_texts(out);
    add_shop_texts(out);
    add_battle_texts(out);
    add_help_texts(out);
    add_notice_texts(out);
    return std::move(out).take();
}

}  // namespace seirinki
