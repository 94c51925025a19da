#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "support/paths.h"

namespace {

namespace fs = std::filesystem;
const fs::path kSource = source_files() + "/src";

/// Calls `read` for each line of the code, with its file and line number.
void each_line(
    const std::function<void(const fs::path& file, const std::string& line, int number)>& read,
    const fs::path& folder = kSource) {
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        std::ifstream in(entry.path());
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            read(entry.path().lexically_relative(kSource), line, ++number);
        }
    }
}

/// Returns the name between `start`, at the beginning of the line, and the next of `ends`. Returns
/// an empty text if the line doesn't begin with `start`.
std::string name_after(std::string_view start, const std::string& line, const char* ends) {
    if (!line.starts_with(start)) return {};
    const std::size_t end = line.find_first_of(ends, start.size());
    return end == line.npos ? "" : line.substr(start.size(), end - start.size());
}

/// The layers ("floors") of docs/architecture.md. A folder ("room") may include the folders of
/// lower floors and, with `shares`, also those of its own floor.
struct Floor {
    int height;
    bool shares = false;
};
const std::map<std::string, Floor> kRooms{
    {"runtime", {0}},       {"state", {1}},          {"data", {1}},         {"common", {2}},
    {"say", {2}},  // made from content/texts/messages
    {"platform", {3}},      {"render", {4, true}},   {"input", {4, true}},  {"party", {5}},
    {"field", {6, true}},   {"script", {6, true}},   {"battle", {6, true}}, {"menu", {6, true}},
    {"effects", {6, true}}, {"features", {6, true}}, {"ui", {7}},           {"core", {8}},
    {"workshop", {9}},
};

/// The game rules open and close screens, but this is the only header of the user interface that
/// they may include.
constexpr std::string_view kDoor = "#include \"ui/framework/bridge";

TEST(House, RoomsKnowOnlyTheRoomsBelow) {
    each_line([](const fs::path& file, const std::string& line, int number) {
        const auto room = kRooms.find(file.begin()->string());
        const std::string included = name_after("#include \"", line, "/");
        if (room == kRooms.end() || included.empty() || included == room->first) return;
        const auto known = kRooms.find(included);
        ASSERT_NE(known, kRooms.end()) << file << ':' << number << ": " << line;
        if (line.starts_with(kDoor)) return;
        const Floor here = room->second, there = known->second;
        EXPECT_TRUE(there.height < here.height || (there.height == here.height && here.shares))
            << file << ':' << number
            << ": this folder may only include the folders that docs/architecture.md lists for it: "
            << line;
    });
}

/// Battles can run without being drawn, so their rules may only use `BattleStage`.
TEST(House, RulesOfABattleDontKnowItsPicture) {
    each_line([](const fs::path& file, const std::string& line, int number) {
        const std::string folder = file.parent_path().string();
        if (!folder.starts_with("battle") || folder == "battle/view") return;
        EXPECT_FALSE(line.starts_with("#include \"battle/view/") ||
                     line.starts_with("#include \"render/"))
            << file << ':' << number
            << ": the rules of battles must not include drawing code: " << line;
    });
}

/// Returns the names in `named` that never follow `type` in the code.
std::vector<std::string> unread(const std::set<std::string>& named, std::string_view type) {
    std::set<std::string> read;
    each_line([&](const fs::path&, const std::string& line, int) {
        for (auto at = line.find(type); at != line.npos; at = line.find(type, at + 1)) {
            const auto name = at + type.size();
            read.insert(line.substr(
                name,
                line.find_first_not_of("abcdefghijklmnopqrstuvwxyz_0123456789", name) - name));
        }
    });
    std::vector<std::string> left;
    std::ranges::set_difference(named, read, std::back_inserter(left));
    return left;
}

/// Returns the names of the effects in a list.
std::set<std::string> effects(std::string_view entry) {
    std::set<std::string> named;
    each_line([&](const fs::path&, const std::string& line, int) {
        if (line.starts_with(entry))
            named.insert(name_after(line.substr(0, line.find(' ') + 1), line, ")"));
    });
    EXPECT_GT(named.size(), 300U);
    return named;
}

/// An effect that no rule reads means that a piece of equipment or a skill does nothing, or that a
/// rule reads the wrong effect.
TEST(House, EveryEffectIsReadByARule) {
    EXPECT_EQ(unread(effects("WORN_EFFECT("), "WornEffect::"), std::vector<std::string>{})
        << "these effects do nothing, because no rule reads them";
    EXPECT_EQ(unread(effects("SKILL_CODE("), "SkillCode::"), std::vector<std::string>{})
        << "these effects do nothing, because no rule reads them";
}

/// Whether a sentence ends in a text at the byte `at`. Names like "？？？" and lists of letters
/// (U"…") don't count.
bool ends_sentence(const std::string& line, std::size_t at) {
    const std::size_t opens = line.find('"');
    const bool quoted = std::count(line.begin(), line.begin() + at, '"') % 2 == 1;
    if (at < 3 || !quoted || (opens > 0 && line[opens - 1] == 'U')) return false;
    const std::string_view kana_from = "ぁ", kana_to = "ヺ", kanji_from = "一", kanji_to = "龠";
    const std::string_view before = std::string_view(line).substr(at - 3, 3);
    return (before >= kana_from && before <= kana_to) ||
           (before >= kanji_from && before <= kanji_to);
}

/// All sentences that the game shows are stored in one place, so that writers can find them and see
/// their changes immediately.
TEST(House, SentencesStandInContent) {
    each_line([](const fs::path& file, const std::string& line, int number) {
        if (*file.begin() == "workshop") return;
        const std::size_t remark = line.find("//");
        for (const std::string_view end : {"。", "！", "？"})
            for (auto at = line.find(end); at < remark; at = line.find(end, at + 1))
                EXPECT_FALSE(ends_sentence(line, at))
                    << file.string() << ':' << number
                    << ": this sentence should be in content/texts/messages, and the code should "
                       "use "
                       "its name";
    });
}

/// Every sentence in `content/texts/messages` is used by the game. Otherwise, writers might edit
/// texts that are never shown.
TEST(House, EverySentenceIsSaid) {
    std::set<std::string> named;
    each_line(
        [&](const fs::path&, const std::string& line, int) {
            if (!line.empty() && line[0] != '#') named.insert(line.substr(0, line.find(' ')));
        },
        kSource.parent_path() / "content/texts/messages");
    EXPECT_FALSE(named.empty());
    EXPECT_EQ(unread(named, "message::"), std::vector<std::string>{})
        << "the code doesn't use these sentences of content/texts/messages";
}

// Two types of one name in one namespace compile, link, and then overwrite each other's fields.
TEST(House, EveryTypeIsDefinedOnce) {
    std::map<std::string, std::string> defined;
    std::string space;
    each_line([&](const fs::path& file, const std::string& line, int number) {
        if (file.extension() != ".h") return;
        if (number == 1) space.clear();
        if (const std::string inner = name_after("namespace ", line, " ");
            !inner.empty() && line.ends_with('{'))
            space += inner + "::";
        if (line.starts_with("}  // namespace ")) space.resize(space.size() - (line.size() - 14));
        if (line.find('{') == line.npos || line.find('<') != line.npos) return;
        for (const char* kind : {"struct ", "class ", "enum class ", "enum ", "union "}) {
            const std::string name = name_after(kind, line, " :{<");
            if (name.empty() || name == "class") continue;
            const std::string where = file.string() + ':' + std::to_string(number);
            const auto [first, fresh] = defined.emplace(space + name, where);
            EXPECT_TRUE(fresh) << first->first << " is defined in " << first->second << " and "
                               << where;
        }
    });
}

/// A name that is declared directly in a namespace.
struct Given {
    std::string space, name, line, where;
    fs::path file;
    bool own;  ///< in an anonymous namespace, so only its own file can use it
};

/// Returns the types, constants and functions of all files. Functions in headers are left out.
std::vector<Given> given_names(const fs::path& folder) {
    const std::regex type(
        "(?:enum class|struct|class|union|enum|using) (\\w+)(?: (?:[={:]|final).*|<.*|)");
    const std::regex function("[^={]*?[ *&](\\w+)\\(.*");
    const std::regex constant("\\b(k[A-Z]\\w*)(?:\\[[^\\]]*\\])*(?: = |\\{)");
    const std::regex enumerator("(?:^ +|[{,] )([A-Za-z]\\w*)(?= = |,| *\\}|$)");
    std::vector<Given> all;
    std::vector<std::string> spaces;
    // Pattern of the names that a statement declares in its next lines.
    const std::regex* list = nullptr;
    bool goes_on = false;  // whether a definition continues on the next line
    each_line(
        [&](const fs::path& file, const std::string& line, int number) {
            if (number == 1) spaces.clear(), list = nullptr, goes_on = false;
            const std::string code = line.substr(0, line.find("  //"));
            if (line.starts_with('}') && !std::exchange(goes_on, false) && !spaces.empty())
                return spaces.pop_back();
            if (line.starts_with("namespace ") && line.ends_with('{'))
                return spaces.push_back(
                    line == "namespace {" ? "" : name_after("namespace ", line, " ") + "::");
            if (code.empty() || spaces.empty() || code[0] == '/' || code[0] == '#') return;
            const auto give = [&](const std::string& name) {
                std::string space;
                for (const std::string& one : spaces) space += one;
                all.push_back({space, name, line, file.string() + ':' + std::to_string(number),
                               file, spaces.back().empty()});
            };
            std::smatch found;
            if (code[0] == '}') return;
            if (code[0] != ' ') {
                goes_on = !code.ends_with(';') && !code.ends_with('}');
                list = nullptr;
                if (std::regex_match(code, found, type)) {
                    give(found[1]);
                    if (code.starts_with("enum ") && !code.starts_with("enum class"))
                        list = &enumerator;
                } else if (code.starts_with("enum {") || code.starts_with("enum :")) {
                    list = &enumerator;
                } else if (std::regex_match(code, found, function)) {
                    if (file.extension() != ".h") give(found[1]);
                } else {
                    list = &constant;
                }
            }
            if (!list) return;
            const std::size_t body = list == &enumerator ? code.find('{') : 0;
            const std::string rest = code.substr(body == code.npos ? 0 : body);
            for (std::sregex_iterator name(rest.begin(), rest.end(), *list), end; name != end;
                 ++name)
                give(name->str(1));
            if (code.ends_with(';')) list = nullptr;
        },
        folder);
    return all;
}

/// Full builds compile all files of a folder together, so a name in an anonymous namespace can
/// clash with the same name in another file. If this test fails, rename one of them, or let both
/// files share one definition.
TEST(House, FilesOfAFolderKeepTheirNamesApart) {
    for (const fs::path& folder : {kSource, kSource.parent_path() / "tools/tables"}) {
        const std::vector<Given> names = given_names(folder);
        std::map<std::string, const Given*> offered, kept;
        for (const Given& it : names)
            if (!it.own && it.file.extension() == ".h") offered.emplace(it.space + it.name, &it);
        const auto differs = [](const Given& it, const Given& other) {
            EXPECT_TRUE(it.file == other.file || it.line == other.line)
                << it.where << ": " << it.name << " is also defined in " << other.where;
        };
        for (const Given& it : names) {
            if (!it.own || it.file.extension() != ".cpp") continue;
            differs(
                it,
                *kept.emplace(it.file.parent_path().string() + ' ' + it.name, &it).first->second);
            for (std::string space = it.space; !space.empty();) {
                const auto header = offered.find(space + it.name);
                if (header != offered.end()) differs(it, *header->second);
                space.resize(space.size() - 2);
                space.resize(space.find_last_of(':') + 1);
            }
        }
        EXPECT_GT(kept.size(), 50U) << folder;
    }
}

/// A function that a header of the game declares, and the functions that name it.
struct Offered {
    std::string where;
    bool marked = false;  ///< its comment says "Not called yet"
    std::set<std::string> callers;
};

/// Whether the mark in this line ("Not called yet" or "Not used yet") is in a `//` comment, which
/// applies to the rest of the namespace. A mark in a `///` comment applies to one declaration.
bool marks_the_rest(const std::string& line) { return line.starts_with("// "); }

/// The functions of all headers outside `runtime`, by name. Overloads count as one.
std::map<std::string, Offered> offered_functions() {
    std::map<std::string, Offered> offered;
    std::map<std::string, std::set<std::string>> callers;
    std::string inside;  // the function whose lines are read
    bool one = false, these = false;
    const auto in_name = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    each_line([&](const fs::path& file, const std::string& line, int number) {
        if (number == 1) inside.clear(), one = these = false;
        if (line.find("ot called yet") != line.npos) (marks_the_rest(line) ? these : one) = true;
        const bool begins = !line.empty() && std::string_view(" }#/").find(line[0]) == line.npos;
        if (begins) inside.clear();
        bool quoted = false, may_name = begins;
        const std::string code = line.substr(0, line.find("//"));
        for (std::size_t at = 0; at < code.size(); ++at) {
            if (code[at] == '"') quoted = !quoted;
            if (std::string_view("={").find(code[at]) != std::string_view::npos) may_name = false;
            if (quoted || !in_name(code[at])) continue;
            const std::size_t from = at;
            while (at < code.size() && in_name(code[at])) ++at;
            const std::string word = code.substr(from, at-- - from);
            if (may_name && code[at + 1] == '(') {
                may_name = false;
                inside = word;
                if (file.extension() != ".h" || *file.begin() == "runtime") continue;
                Offered& function = offered[word];
                function.where = file.string() + ':' + std::to_string(number);
                function.marked |= one || these;
            } else if (word != inside) {
                callers[word].insert(inside);
            }
        }
        if (line.starts_with('}')) inside.clear();
        if (line.starts_with("};") || line.starts_with("}  //")) these = false;
        if (code.find_first_of(";}") != code.npos) one = false;
    });
    for (auto& [name, function] : offered) function.callers = callers[name];
    return offered;
}

// If a function has no callers, the comment at its declaration must say so. Remove that remark when
// you add a call.
TEST(House, MarksOfUncalledFunctionsHold) {
    const auto offered = offered_functions();
    EXPECT_GT(offered.size(), 1000U);
    for (const auto& [name, function] : offered) {
        if (!function.marked) {
            EXPECT_FALSE(function.callers.empty())
                << function.where << ": " << name
                << " isn't called: say \"Not called yet.\" in its comment, or remove it";
            continue;
        }
        for (const std::string& caller : function.callers) {
            const auto found = offered.find(caller);
            EXPECT_TRUE(found != offered.end() && found->second.marked)
                << function.where << ": " << caller << " calls " << name
                << ", so remove \"Not called yet.\" from its comment";
        }
    }
}

/// Returns the names in a line of code, without its texts and comments.
std::vector<std::string> words_of(const std::string& line) {
    std::vector<std::string> words;
    bool quoted = false, goes_on = false;
    for (const char c : line.substr(0, line.find("//"))) {
        if (c == '"') quoted = !quoted;
        const bool letter = !quoted && (std::isalnum(static_cast<unsigned char>(c)) || c == '_');
        if (letter && !goes_on) words.emplace_back();
        if (letter) words.back() += c;
        goes_on = letter;
    }
    return words;
}

/// Every table of `src/data` is read by a rule, or its comment says "Not used yet", so that nobody
/// expects an effect from changing it.
TEST(House, MarksOfUnreadTablesHold) {
    struct Table {
        std::string where;
        bool marked;
    };
    std::map<std::string, Table> tables;
    std::map<std::string, int> read;
    const std::regex defines(
        "^(?:extern const|inline constexpr|constexpr) .*?(\\w+)(?:[;{[]| =).*");
    bool one = false, these = false;
    each_line([&](const fs::path& file, const std::string& line, int number) {
        if (number == 1 || line.starts_with('}')) one = these = false;
        if (line.find("ot used yet") != line.npos) (marks_the_rest(line) ? these : one) = true;
        for (const std::string& word : words_of(line)) ++read[word];
        std::smatch name;
        const bool may = line.starts_with("extern c") || line.starts_with("inline constexpr") ||
                         line.starts_with("constexpr");
        if (may && std::regex_match(line, name, defines)) {
            --read[name[1]];
            if (*file.begin() == "data" && file.extension() == ".h")
                tables[name[1]] = {file.string() + ':' + std::to_string(number), one || these};
        }
        if (line.substr(0, line.find("//")).find(';') != line.npos) one = false;
    });
    EXPECT_GT(tables.size(), 500U);
    for (const auto& [name, table] : tables) {
        EXPECT_EQ(table.marked, read[name] == 0)
            << table.where << ": " << name
            << (table.marked ? " is used, so remove \"Not used yet.\""
                             : " isn't used: say \"Not used yet.\" in its comment, or remove it");
    }
}

// When you move a file, this test names the pages that mention it. Capitals in a path stand for any
// name.
TEST(House, PagesNameFilesThatAreThere) {
    const fs::path top = kSource.parent_path();
    std::vector<fs::path> pages{top / "README.md"};
    for (const fs::directory_entry& page : fs::directory_iterator(top / "docs"))
        if (page.path().extension() == ".md") pages.push_back(page.path());
    const std::regex named("`((?:src|content|tools|tests|docs)/[a-z0-9_./-]+)`");
    for (const fs::path& page : pages) {
        std::ifstream in(page);
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            ++number;
            for (std::sregex_iterator name(line.begin(), line.end(), named), end; name != end;
                 ++name)
                EXPECT_TRUE(fs::exists(top / name->str(1)))
                    << page.filename() << ':' << number << ": there is no file " << name->str(1);
        }
    }
}

}  // namespace
