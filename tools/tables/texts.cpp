#include <algorithm>
#include <fstream>
#include <stdexcept>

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
std::string shown(const std::string& text) { return text == "-" ? "" : text; }

std::string shown_texts(Lines texts) {
    for (std::string& text : texts) text = shown(text);
    return braced_texts(texts);
}

// ---- options and dialogs

void write_options(CppFile& out, const std::vector<Entry>& options) {
    const auto all = by_number(options);
    out.array("MSTR", "List<OptionText>", "opt_tbl", all, [](const Entry& e) {
        return "{" + literal(shown(e.name)) + ", " + shown_texts(e.parts("values")) + ", " +
               braced_texts(e.lines("tells")) + "}";
    });
    std::map<int, const Entry*> asked;
    for (const Entry* option : all)
        if (option->has("start")) asked[option->number("start", 0)] = option;
    out.begin("GDAT", "List<int>", "startOptionTbl");
    for (const auto& [place, option] : asked) out.add(std::to_string(option->id), option->name);
    out.end();
    out.begin("GDAT", "Table<StartChoice>", "startOptionSetumei");
    for (const auto& [place, option] : asked) {
        std::string row;
        for (const std::string& choice : option->find("start")->below) {
            const auto end = std::min(choice.find(' '), choice.size());
            row += (row.empty() ? "{" : ", ") +
                   braced_texts(
                       {choice.substr(0, end), choice.substr(std::min(end + 1, choice.size()))});
        }
        out.add(row + "}", option->name);
    }
    out.end();
    for (const Entry* option : all) option->finish();
}

void write_dialogs(CppFile& out, const std::vector<Entry>& dialogs) {
    int next = 0;
    out.begin("MSTR", "List<DialogText>", "menu_sel_tbl");
    for (const Entry& dialog : dialogs) {
        if (dialog.id < next)
            dialog.fail("dialogs must be in the order of their numbers; move this one up");
        for (; next < dialog.id; ++next) out.add("{}");
        Lines question{shown(dialog.name)};
        if (dialog.has("more")) question.push_back(dialog.text("more"));
        out.add("{" + braced_texts(question) + ", " + shown_texts(dialog.parts("answers")) + "}",
                std::to_string(next++));
        dialog.finish();
    }
    out.end();
}

// ---- help, licences, the staff roll

void write_help(CppFile& out, const Lines& lines) {
    constexpr const char* kLine = "@0*----------------------------------------------------------";
    constexpr std::size_t kChapters = 12;
    Lines heads;
    std::vector<Lines> chapters;
    for (const std::string& line : lines) {
        if (line.starts_with("#")) continue;
        if (!line.empty() && line[0] != ' ') {
            if (!chapters.empty()) chapters.back().pop_back();  // the blank line before a heading
            heads.push_back(line);
            chapters.emplace_back();
        } else if (!chapters.empty()) {
            const std::string text = line.empty() ? " " : line.substr(2);
            chapters.back().push_back(text == "----" ? kLine : text);
        }
    }
    out.begin("MSTR", "List<std::string_view>", "help_head");
    for (const std::string& head : heads) out.add(literal(head));
    out.end();
    heads.resize(std::max(heads.size(), kChapters));
    chapters.resize(heads.size(), {" ", " "});
    out.begin("MSTR", "List<std::string_view>", "help_head_setumei");
    for (std::size_t line = 0; line < 2 * chapters.size(); ++line) out.add("\"\"");
    out.end();
    out.begin("MSTR", "Table<std::string_view>", "help");
    for (std::size_t i = 0; i < chapters.size(); ++i) out.add(braced_texts(chapters[i]), heads[i]);
    out.end();
}

/// Returns the pages of a chart: the number of each image and the text below it. "then N" adds the
/// pages of chart N.
std::string pages_of(const Entry& chart, const std::vector<const Entry*>& all) {
    std::string pages;
    for (const Entry::Word& word : chart.words) {
        if (!pages.empty()) pages += ", ";
        if (word.name == "then") {
            const auto next = static_cast<std::size_t>(to_number(chart, word.rest));
            if (next >= all.size() || all[next] == &chart)
                chart.fail("\"then " + word.rest +
                               "\" must have the number of another entry of charts.txt",
                           word.line);
            pages += pages_of(*all[next], all);
            continue;
        }
        Lines lines = word.below;
        if (!word.rest.empty()) lines.insert(lines.begin(), word.rest);
        pages +=
            "{" + std::to_string(to_number(chart, word.name)) + ", " + braced_texts(lines) + "}";
    }
    return pages;
}

void write_charts(CppFile& out, const std::vector<Entry>& charts) {
    const auto all = by_number(charts);
    out.array("MSTR", "Table<ChartPage>", "chart_pages", all,
              [&](const Entry& chart) { return "{" + pages_of(chart, all) + "}"; });
}

void write_roll(CppFile& out, const Lines& lines) {
    constexpr int kShines = 3, kPlain = 4, kHeading = 6;
    out.begin("GDAT", "List<RollLine>", "prologue2_str");
    for (const std::string& line : lines) {
        if (line.starts_with("#")) continue;
        const bool shines = line.starts_with("*"), heads = line.starts_with("+");
        const int colour = shines ? kShines : heads || line.starts_with("―") ? kHeading : kPlain;
        out.add("{" + std::to_string(colour) + ", " +
                literal(line.empty() ? "　" : with_given_names(line.substr(shines || heads))) +
                "}");
    }
    out.end();
}

// ---- lists of words

/// Writes lists of words: "GDAT ask_str", followed by the words, indented by two spaces. The name
/// may be followed by "in rows" for a table, "of 3 lines" or "as NotifyData". In these cases, a
/// blank line starts the next row.
void write_words(CppFile& out, const std::filesystem::path& file) {
    const Lines lines = read_lines(file);
    for (std::size_t at = 0; at < lines.size(); ++at) {
        if (lines[at].empty() || lines[at][0] == '#') continue;
        const auto head = split(lines[at], " ");
        const bool table = head.size() == 4 && head[2] == "in", blocks = head.size() == 5;
        const bool records = head.size() == 4 && head[2] == "as";
        if (lines[at][0] == ' ' || !(head.size() == 2 || table || blocks || records))
            throw std::runtime_error(
                file.filename().string() + ":" + std::to_string(at + 1) +
                ": a list must begin with its name in the code, such as \"GDAT ask_str\"");
        std::vector<Lines> rows(1);
        while (at + 1 < lines.size() && (lines[at + 1].empty() || lines[at + 1][0] == ' ')) {
            const std::string& line = lines[++at];
            if (line.empty())
                rows.emplace_back();
            else
                rows.back().push_back(with_breaks(shown(line.substr(2))));
        }
        while (!rows.empty() && rows.back().empty()) rows.pop_back();
        const std::string type = table     ? "Table<std::string_view>"
                                 : blocks  ? "List<Lines<" + head[3] + ">>"
                                 : records ? "List<" + head[3] + ">"
                                           : "List<std::string_view>";
        out.begin(head[0], type, head[1]);
        for (const Lines& row : rows) {
            if (table || blocks || records)
                out.add(braced_texts(row));
            else
                for (const std::string& word : row) out.add(literal(word));
        }
        out.end();
    }
}

}  // namespace

void write_texts(const Folders& folders) {
    const auto texts = folders.content / "texts";
    CppFile out(folders.made / "texts.cpp",
                {"data/engine/menus.h", "data/tables/shops.h", "data/texts/battle.h",
                 "data/texts/help.h", "data/texts/interface.h", "data/texts/names.h",
                 "data/texts/notices.h", "data/texts/options.h", "data/texts/premium.h"});
    write_options(out, read_entries(texts / "options.txt"));
    write_dialogs(out, read_entries(texts / "dialogs.txt"));
    write_help(out, read_lines(texts / "help.txt"));
    write_charts(out, read_entries(texts / "charts.txt"));
    write_roll(out, read_lines(texts / "roll.txt"));
    out.begin("GDAT", "List<std::string_view>", "FontLicensesStr");
    for (const std::string& line : read_lines(texts / "licences.txt")) out.add(literal(line));
    out.end();
    for (const char* file : {"menus.txt", "shop.txt", "battles.txt"})
        write_words(out, texts / file);
    out.write();
}

}  // namespace tables
