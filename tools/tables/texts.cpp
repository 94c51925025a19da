#include <algorithm>
#include <fstream>
#include <optional>
#include <stdexcept>

#include "data/tables/options.h"
#include "tables/cpp_file.h"
#include "tables/tables.h"

// Texts that don't belong to an item or place: options, dialogs, help, notices and word lists.

namespace tables {
namespace {

using Lines = std::vector<std::string>;

Lines read_lines(const std::filesystem::path& file) {
    std::ifstream text(file);
    if (!text) throw std::runtime_error("cannot read " + file.string());
    Lines lines;
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    return lines;
}

/// Converts "-" to an empty text, for example for an option without a question.
std::string displayed_text(const std::string& text) { return text == "-" ? "" : text; }

std::string displayed_texts(Lines texts) {
    for (std::string& text : texts) text = displayed_text(text);
    return braced_text_list(texts);
}

// ---- options and dialogs

/// Fails if an option has more or fewer values than in the code. Options without texts are allowed.
void check_value_count(const Entry& option) {
    if (option.id < 0) option.fail("an option must begin with its number");
    const Lines values = option.comma_separated("values");
    const auto count = values.size() - static_cast<std::size_t>(std::ranges::count(values, "-"));
    const auto expected = static_cast<std::size_t>(seirinki::GDAT::opt_idx_cnt.begin()[option.id]);
    if (count != 0 && count != expected)
        option.fail("this option needs " + std::to_string(expected) + " values, not " +
                        std::to_string(count) + "; write a comma inside a value as ，",
                    option.find("values")->line);
}

/// Returns the value and the description of a line such as "『ノーマル』 標準的な設定です。". A
/// value in quotation marks can contain spaces.
std::string start_choice_row(const std::string& line) {
    const auto quote_end = line.find("』");
    const auto value_end =
        std::min(line.find(' ', quote_end == line.npos ? 0 : quote_end), line.size());
    const std::string value = line.substr(0, value_end),
                      description = line.substr(std::min(value_end + 1, line.size()));
    return braced_text_list({value, description});
}

void write_options(CppFile& out, const std::vector<Entry>& options) {
    const auto all = sorted_by_id(options);
    check_capacity(all, static_cast<std::size_t>(seirinki::GDAT::opt_idx_cnt.size()));
    for (const Entry* option : all) check_value_count(*option);
    out.add_array("MSTR", "List<OptionText>", "opt_tbl", all, [](const Entry& e) {
        return "{" + literal(displayed_text(e.name)) + ", " +
               displayed_texts(e.comma_separated("values")) + ", " +
               braced_text_list(e.lines("tells")) + "}";
    });
    std::map<int, const Entry*> start_options;
    for (const Entry* option : all)
        if (option->has("start")) start_options[option->number("start", 0)] = option;
    out.begin_array("GDAT", "List<int>", "startOptionTbl");
    for (const auto& [position, option] : start_options)
        out.add_row(std::to_string(option->id), option->name);
    out.end_array();
    out.begin_array("GDAT", "Table<StartChoice>", "startOptionSetumei");
    for (const auto& [position, option] : start_options) {
        std::string row;
        for (const std::string& choice : option->find("start")->lines_below)
            row += (row.empty() ? "{" : ", ") + start_choice_row(choice);
        out.add_row(row + "}", option->name);
    }
    out.end_array();
    for (const Entry* option : all) option->check_all_read();
}

void write_dialogs(CppFile& out, const std::vector<Entry>& dialogs) {
    constexpr std::size_t kMaxAnswers = 3;
    int next = 0;
    out.begin_array("MSTR", "List<DialogText>", "menu_sel_tbl");
    for (const Entry& dialog : dialogs) {
        if (dialog.id < next)
            dialog.fail("dialogs must be in the order of their numbers; move this one up");
        for (; next < dialog.id; ++next) out.add_row("{}");
        if (dialog.comma_separated("answers").size() > kMaxAnswers)
            dialog.fail(
                "a dialog can have only three answers; write a comma inside an answer as ，");
        Lines question{displayed_text(dialog.name)};
        if (dialog.has("more")) question.push_back(dialog.text("more"));
        out.add_row("{" + braced_text_list(question) + ", " +
                        displayed_texts(dialog.comma_separated("answers")) + "}",
                    std::to_string(dialog.id));
        next = dialog.id + 1;
        dialog.check_all_read();
    }
    out.end_array();
}

// ---- help, licences, the staff roll

struct HelpChapter {
    std::string heading;
    Lines lines;
};

/// Reads the chapters of the help: each has a heading and indented lines.
std::vector<HelpChapter> read_help(const Lines& file) {
    constexpr const char* kSeparatorLine =
        "@0*----------------------------------------------------------";
    std::vector<HelpChapter> chapters;
    for (const std::string& line : file) {
        if (line.starts_with("#")) continue;
        const bool is_heading = !line.empty() && line[0] != ' ';
        if (is_heading) {
            if (!chapters.empty()) chapters.back().lines.pop_back();  // the blank line before it
            chapters.push_back({line, {}});
        } else if (!chapters.empty()) {
            const std::string text = line.empty() ? " " : line.substr(2);
            chapters.back().lines.push_back(text == "----" ? kSeparatorLine : text);
        }
    }
    return chapters;
}

void write_help(CppFile& out, std::vector<HelpChapter> chapters) {
    constexpr std::size_t kMinChapterCount = 12;
    out.begin_array("MSTR", "List<std::string_view>", "help_head");
    for (const HelpChapter& chapter : chapters) out.add_row(literal(chapter.heading));
    out.end_array();
    chapters.resize(std::max(chapters.size(), kMinChapterCount), {"", {" ", " "}});
    out.begin_array("MSTR", "List<std::string_view>", "help_head_setumei");
    // Two lines for each chapter, which are never shown.
    for (std::size_t line = 0; line < 2 * chapters.size(); ++line) out.add_row("\"\"");
    out.end_array();
    out.begin_array("MSTR", "Table<std::string_view>", "help");
    for (const HelpChapter& chapter : chapters)
        out.add_row(braced_text_list(chapter.lines), chapter.heading);
    out.end_array();
}

/// Returns the pages of a chart: the number of each image and the text below it. "then N" adds the
/// pages of chart N.
std::string pages_of(const Entry& chart, const std::vector<const Entry*>& all) {
    std::string pages;
    for (const Entry::Property& word : chart.properties) {
        if (!pages.empty()) pages += ", ";
        if (word.name == "then") {
            const auto next = static_cast<std::size_t>(to_number(chart, word.value));
            if (next >= all.size() || all[next] == &chart)
                chart.fail("\"then " + word.value +
                               "\" must have the number of another entry of charts.txt",
                           word.line);
            pages += pages_of(*all[next], all);
            continue;
        }
        Lines lines = word.lines_below;
        if (!word.value.empty()) lines.insert(lines.begin(), word.value);
        pages += "{" + std::to_string(to_number(chart, word.name)) + ", " +
                 braced_text_list(lines) + "}";
    }
    return pages;
}

void write_charts(CppFile& out, const std::vector<Entry>& charts) {
    const auto all = sorted_by_id(charts);
    out.add_array("MSTR", "Table<ChartPage>", "chart_pages", all,
                  [&](const Entry& chart) { return "{" + pages_of(chart, all) + "}"; });
}

int roll_line_colour(const std::string& line) {
    constexpr int kBrightColour = 3, kPlainColour = 4, kHeadingColour = 6;
    if (line.starts_with("*")) return kBrightColour;
    if (line.starts_with("+") || line.starts_with("―")) return kHeadingColour;
    return kPlainColour;
}

void write_staff_roll(CppFile& out, const Lines& lines) {
    out.begin_array("GDAT", "List<RollLine>", "prologue2_str");
    for (const std::string& line : lines) {
        if (line.starts_with("#")) continue;
        const bool has_mark = line.starts_with("*") || line.starts_with("+");
        const std::string text = line.empty() ? "　" : with_name_codes(line.substr(has_mark));
        out.add_row("{" + std::to_string(roll_line_colour(line)) + ", " + literal(text) + "}");
    }
    out.end_array();
}

// ---- lists of words

/// The type that a list of words has in the code.
struct ListType {
    std::string name;
    bool has_rows = true;  ///< each row contains several words
};

/// Reads the words behind the name of a list: "in rows", "of 3 lines", "as NotifyData" or none.
/// Returns nothing if they are unknown.
std::optional<ListType> read_list_type(const Lines& header) {
    if (header.size() == 2) return ListType{.name = "List<std::string_view>", .has_rows = false};
    if (header.size() < 4) return std::nullopt;
    const std::string &kind = header[2], &detail = header[3];
    if (kind == "in") return ListType{"Table<std::string_view>"};
    if (kind == "of") return ListType{"List<Lines<" + detail + ">>"};
    if (kind == "as") return ListType{"List<" + detail + ">"};
    return std::nullopt;
}

/// Reads the words of a list, which are indented by two spaces. A blank line begins a new row.
/// Moves `at` to the last line that belongs to the list.
std::vector<Lines> read_word_rows(const Lines& lines, std::size_t& at) {
    std::vector<Lines> rows(1);
    while (at + 1 < lines.size() && (lines[at + 1].empty() || lines[at + 1][0] == ' ')) {
        ++at;
        const std::string& line = lines[at];
        if (line.empty())
            rows.emplace_back();
        else
            rows.back().push_back(with_line_breaks(displayed_text(line.substr(2))));
    }
    while (!rows.empty() && rows.back().empty()) rows.pop_back();
    return rows;
}

/// Writes lists of words, such as "GDAT ask_str" with the words below it.
void write_word_lists(CppFile& out, const std::filesystem::path& file) {
    const Lines lines = read_lines(file);
    for (std::size_t at = 0; at < lines.size(); ++at) {
        if (lines[at].empty() || lines[at][0] == '#') continue;
        const Lines header = split(lines[at], " ");
        const std::optional<ListType> type = read_list_type(header);
        if (lines[at][0] == ' ' || !type)
            throw std::runtime_error(
                file.filename().string() + ":" + std::to_string(at + 1) +
                ": a list must begin with its name in the code, such as \"GDAT ask_str\"");
        out.begin_array(header[0], type->name, header[1]);
        for (const Lines& row : read_word_rows(lines, at)) {
            if (type->has_rows)
                out.add_row(braced_text_list(row));
            else
                for (const std::string& word : row) out.add_row(literal(word));
        }
        out.end_array();
    }
}

}  // namespace

void write_texts(const Folders& folders) {
    const auto texts = folders.content / "texts";
    CppFile out(folders.generated / "texts.cpp",
                {"data/engine/menus.h", "data/tables/shops.h", "data/texts/battle.h",
                 "data/texts/help.h", "data/texts/interface.h", "data/texts/names.h",
                 "data/texts/notices.h", "data/texts/options.h", "data/texts/premium.h"});
    write_options(out, read_entries(texts / "options.txt"));
    write_dialogs(out, read_entries(texts / "dialogs.txt"));
    write_help(out, read_help(read_lines(texts / "help.txt")));
    write_charts(out, read_entries(texts / "charts.txt"));
    write_staff_roll(out, read_lines(texts / "staff_roll.txt"));
    out.begin_array("GDAT", "List<std::string_view>", "FontLicensesStr");
    for (const std::string& line : read_lines(texts / "licences.txt")) out.add_row(literal(line));
    out.end_array();
    for (const char* file : {"menus.txt", "shop.txt", "battles.txt"})
        write_word_lists(out, texts / file);
    out.write();
}

}  // namespace tables
