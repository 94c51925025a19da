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
const fs::path kSource = source_folder() + "/src";

/// Calls `read` for each line of the code, with its file and line number.
void for_each_line(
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
/// lower floors and, with `may_include_siblings`, also those of its own floor.
struct FolderLayer {
    int level;
    bool may_include_siblings = false;
};
const std::map<std::string, FolderLayer> kLayers{
    {"runtime", {0}},
    {"state", {1}},
    {"data", {1}},
    {"common", {2}},
    {"messages", {2}},  // made from content/texts/messages
    {"platform", {3}},
    {"render", {4, true}},
    {"input", {4, true}},
    {"party", {5}},
    {"field", {6, true}},
    {"script", {6, true}},
    {"battle", {6, true}},
    {"menu", {6, true}},
    {"effects", {6, true}},
    {"activities", {6, true}},
    {"ui", {7}},
    {"core", {8}},
    {"devtools", {9}},
};

/// The game rules open and close screens, but this is the only header of the user interface that
/// they may include.
constexpr std::string_view kAllowedUiHeader = "#include \"ui/framework/bridge";

TEST(CodeRules, FoldersIncludeOnlyLowerLayers) {
    for_each_line([](const fs::path& file, const std::string& line, int number) {
        const auto includer = kLayers.find(file.begin()->string());
        const std::string included = name_after("#include \"", line, "/");
        if (includer == kLayers.end() || included.empty() || included == includer->first) return;
        const auto included_layer = kLayers.find(included);
        ASSERT_NE(included_layer, kLayers.end()) << file << ':' << number << ": " << line;
        if (line.starts_with(kAllowedUiHeader)) return;
        const FolderLayer own_layer = includer->second, other_layer = included_layer->second;
        EXPECT_TRUE(other_layer.level < own_layer.level ||
                    (other_layer.level == own_layer.level && own_layer.may_include_siblings))
            << file << ':' << number
            << ": this folder may only include the folders that docs/architecture.md lists for it: "
            << line;
    });
}

/// Battles can run without being drawn, so their rules may only use `BattleStage`.
TEST(CodeRules, BattleRulesDontIncludeDrawingCode) {
    for_each_line([](const fs::path& file, const std::string& line, int number) {
        const std::string folder = file.parent_path().string();
        if (!folder.starts_with("battle") || folder == "battle/view") return;
        EXPECT_FALSE(line.starts_with("#include \"battle/view/") ||
                     line.starts_with("#include \"render/"))
            << file << ':' << number
            << ": the rules of battles must not include drawing code: " << line;
    });
}

/// Returns the names in `named` that never follow `type` in the code.
std::vector<std::string> unused_names(const std::set<std::string>& named, std::string_view type) {
    std::set<std::string> read;
    for_each_line([&](const fs::path&, const std::string& line, int) {
        for (auto at = line.find(type); at != line.npos; at = line.find(type, at + 1)) {
            const auto name = at + type.size();
            read.insert(line.substr(
                name,
                line.find_first_not_of("abcdefghijklmnopqrstuvwxyz_0123456789", name) - name));
        }
    });
    std::vector<std::string> unused;
    std::ranges::set_difference(named, read, std::back_inserter(unused));
    return unused;
}

/// Returns the names of the effects in a list.
std::set<std::string> effect_names(std::string_view entry) {
    std::set<std::string> named;
    for_each_line([&](const fs::path&, const std::string& line, int) {
        if (line.starts_with(entry))
            named.insert(name_after(line.substr(0, line.find(' ') + 1), line, ")"));
    });
    EXPECT_GT(named.size(), 300U);
    return named;
}

/// An effect that no rule reads means that a piece of equipment or a skill does nothing, or that a
/// rule reads the wrong effect.
TEST(CodeRules, EveryEffectIsReadByARule) {
    EXPECT_EQ(unused_names(effect_names("GEAR_EFFECT("), "GearEffect::"),
              std::vector<std::string>{})
        << "these effects do nothing, because no rule reads them";
    EXPECT_EQ(unused_names(effect_names("SKILL_CODE("), "SkillCode::"), std::vector<std::string>{})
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
TEST(CodeRules, DisplayedSentencesAreInContent) {
    for_each_line([](const fs::path& file, const std::string& line, int number) {
        if (*file.begin() == "devtools") return;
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
TEST(CodeRules, EverySentenceIsUsed) {
    std::set<std::string> named;
    for_each_line(
        [&](const fs::path&, const std::string& line, int) {
            if (!line.empty() && line[0] != '#') named.insert(line.substr(0, line.find(' ')));
        },
        kSource.parent_path() / "content/texts/messages");
    EXPECT_FALSE(named.empty());
    EXPECT_EQ(unused_names(named, "message::"), std::vector<std::string>{})
        << "the code doesn't use these sentences of content/texts/messages";
}

// Two types of one name in one namespace compile, link, and then overwrite each other's fields.
TEST(CodeRules, EveryTypeIsDefinedOnce) {
    std::map<std::string, std::string> defined;
    std::string space;
    for_each_line([&](const fs::path& file, const std::string& line, int number) {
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
struct DeclaredName {
    std::string scope, name, line, location;
    fs::path file;
    bool is_file_local;  ///< in an anonymous namespace, so only its own file can use it
};

/// Reads files line by line and collects the types, constants and functions that they declare.
/// Functions in headers are left out.
class DeclarationReader {
  public:
    void read_line(const fs::path& file, const std::string& line, int number) {
        if (number == 1) {
            scopes_.clear();
            listed_names_ = nullptr;
            is_definition_open_ = false;
        }
        if (track_namespace(line)) return;
        const std::string code = line.substr(0, line.find("  //"));
        if (code.empty() || scopes_.empty() || code.find_first_of("/#}") == 0) return;
        line_ = {.line = line,
                 .location = file.string() + ':' + std::to_string(number),
                 .file = file,
                 .is_file_local = scopes_.back().empty()};
        for (const std::string& scope : scopes_) line_.scope += scope;
        if (code[0] != ' ') begin_statement(code);
        if (listed_names_) add_listed_names(code);
    }

    std::vector<DeclaredName> names;

  private:
    /// Handles the first or last line of a namespace. Returns false for other lines.
    bool track_namespace(const std::string& line) {
        if (line.starts_with('}') && !std::exchange(is_definition_open_, false) &&
            !scopes_.empty()) {
            scopes_.pop_back();
            return true;
        }
        if (!line.starts_with("namespace ") || !line.ends_with('{')) return false;
        scopes_.push_back(line == "namespace {" ? "" : name_after("namespace ", line, " ") + "::");
        return true;
    }

    /// Adds the name that a statement declares in its first line, or finds out which kind of names
    /// it lists.
    void begin_statement(const std::string& code) {
        static const std::regex type(
            "(?:enum class|struct|class|union|enum|using) (\\w+)(?: (?:[={:]|final).*|<.*|)");
        static const std::regex function("[^={]*?[ *&](\\w+)\\(.*");
        is_definition_open_ = !code.ends_with(';') && !code.ends_with('}');
        listed_names_ = nullptr;
        const bool is_plain_enum = code.starts_with("enum ") && !code.starts_with("enum class");
        std::smatch found;
        if (std::regex_match(code, found, type)) {
            add_name(found[1]);
            if (is_plain_enum) listed_names_ = &kEnumerator;
        } else if (is_plain_enum) {
            listed_names_ = &kEnumerator;
        } else if (std::regex_match(code, found, function)) {
            if (line_.file.extension() != ".h") add_name(found[1]);
        } else {
            listed_names_ = &kConstant;
        }
    }

    void add_listed_names(const std::string& code) {
        const std::size_t body = listed_names_ == &kEnumerator ? code.find('{') : 0;
        const std::string list = code.substr(body == code.npos ? 0 : body);
        for (std::sregex_iterator name(list.begin(), list.end(), *listed_names_), end; name != end;
             ++name)
            add_name(name->str(1));
        if (code.ends_with(';')) listed_names_ = nullptr;
    }

    void add_name(const std::string& name) {
        names.push_back(line_);
        names.back().name = name;
    }

    inline static const std::regex kConstant{"\\b(k[A-Z]\\w*)(?:\\[[^\\]]*\\])*(?: = |\\{)"};
    inline static const std::regex kEnumerator{"(?:^ +|[{,] )([A-Za-z]\\w*)(?= = |,| *\\}|$)"};

    std::vector<std::string> scopes_;  ///< the open namespaces, such as "GDAT::"; "" = anonymous
    bool is_definition_open_ = false;  ///< the last definition continues on the next line
    /// The pattern of the names that the current statement lists, or null if it lists none.
    const std::regex* listed_names_ = nullptr;
    DeclaredName line_;  ///< describes the current line; `name` is empty
};

std::vector<DeclaredName> declared_names(const fs::path& folder) {
    DeclarationReader reader;
    for_each_line([&](const fs::path& file, const std::string& line,
                      int number) { reader.read_line(file, line, number); },
                  folder);
    return std::move(reader.names);
}

/// Full builds compile all files of a folder together, so a name in an anonymous namespace can
/// clash with the same name in another file. If this test fails, rename one of them, or let both
/// files share one definition.
TEST(CodeRules, FilesOfAFolderHaveDistinctNames) {
    for (const fs::path& folder : {kSource, kSource.parent_path() / "tools/tables"}) {
        const std::vector<DeclaredName> names = declared_names(folder);
        std::map<std::string, const DeclaredName*> header_names, file_local_names;
        for (const DeclaredName& declared : names)
            if (!declared.is_file_local && declared.file.extension() == ".h")
                header_names.emplace(declared.scope + declared.name, &declared);
        const auto expect_same_file = [](const DeclaredName& declared, const DeclaredName& other) {
            EXPECT_TRUE(declared.file == other.file || declared.line == other.line)
                << declared.location << ": " << declared.name << " is also defined in "
                << other.location;
        };
        for (const DeclaredName& declared : names) {
            if (!declared.is_file_local || declared.file.extension() != ".cpp") continue;
            expect_same_file(
                declared,
                *file_local_names
                     .emplace(declared.file.parent_path().string() + ' ' + declared.name, &declared)
                     .first->second);
            for (std::string space = declared.scope; !space.empty();) {
                const auto header = header_names.find(space + declared.name);
                if (header != header_names.end()) expect_same_file(declared, *header->second);
                space.resize(space.size() - 2);
                space.resize(space.find_last_of(':') + 1);
            }
        }
        EXPECT_GT(file_local_names.size(), 50U) << folder;
    }
}

/// A function that a header of the game declares, and the functions that name it.
struct HeaderFunction {
    std::string location;
    bool is_marked_uncalled = false;  ///< its comment says "Not called yet"
    std::set<std::string> callers;
};

/// Whether the mark in this line ("Not called yet" or "Not used yet") is in a `//` comment, which
/// applies to the rest of the namespace. A mark in a `///` comment applies to one declaration.
bool applies_to_following(const std::string& line) { return line.starts_with("// "); }

/// Returns the names in a line of code, without its texts and comments.
std::vector<std::string> names_in(const std::string& line) {
    std::vector<std::string> words;
    bool quoted = false, in_name = false;
    for (const char c : line.substr(0, line.find("//"))) {
        if (c == '"') quoted = !quoted;
        const bool letter = !quoted && (std::isalnum(static_cast<unsigned char>(c)) || c == '_');
        if (letter && !in_name) words.emplace_back();
        if (letter) words.back() += c;
        in_name = letter;
    }
    return words;
}

/// Returns the name of the function that a line outside of functions declares, or an empty text.
std::string declared_function(const std::string& line) {
    static const std::regex name("(\\w+)\\(");
    const std::string declaration =
        line.substr(0, std::min(line.find("//"), line.find_first_of("={\"")));
    std::smatch found;
    return std::regex_search(declaration, found, name) ? found.str(1) : "";
}

/// The functions of all headers outside `runtime`, by name. Overloads count as one.
std::map<std::string, HeaderFunction> header_functions() {
    std::map<std::string, HeaderFunction> functions;
    std::map<std::string, std::set<std::string>> callers;
    std::string current_function;
    bool marks_next = false, marks_following = false;
    for_each_line([&](const fs::path& file, const std::string& line, int number) {
        if (number == 1) current_function.clear(), marks_next = marks_following = false;
        if (line.find("ot called yet") != line.npos)
            (applies_to_following(line) ? marks_following : marks_next) = true;
        const bool begins_statement = !line.empty() && line.find_first_of(" }#/") != 0;
        if (begins_statement) {
            current_function = declared_function(line);
            const bool is_offered = file.extension() == ".h" && *file.begin() != "runtime";
            if (is_offered && !current_function.empty()) {
                HeaderFunction& function = functions[current_function];
                function.location = file.string() + ':' + std::to_string(number);
                function.is_marked_uncalled |= marks_next || marks_following;
            }
        }
        for (const std::string& name : names_in(line))
            if (name != current_function) callers[name].insert(current_function);
        if (line.starts_with('}')) current_function.clear();
        if (line.starts_with("};") || line.starts_with("}  //")) marks_following = false;
        if (line.substr(0, line.find("//")).find_first_of(";}") != line.npos) marks_next = false;
    });
    for (auto& [name, function] : functions) function.callers = callers[name];
    return functions;
}

// If a function has no callers, the comment at its declaration must say so. Remove that remark when
// you add a call.
TEST(CodeRules, UncalledFunctionsAreMarked) {
    const auto functions = header_functions();
    EXPECT_GT(functions.size(), 1000U);
    for (const auto& [name, function] : functions) {
        if (!function.is_marked_uncalled) {
            EXPECT_FALSE(function.callers.empty())
                << function.location << ": " << name
                << " isn't called: say \"Not called yet.\" in its comment, or remove it";
            continue;
        }
        for (const std::string& caller : function.callers) {
            const auto found = functions.find(caller);
            EXPECT_TRUE(found != functions.end() && found->second.is_marked_uncalled)
                << function.location << ": " << caller << " calls " << name
                << ", so remove \"Not called yet.\" from its comment";
        }
    }
}

/// Every table of `src/data` is read by a rule, or its comment says "Not used yet", so that nobody
/// expects an effect from changing it.
TEST(CodeRules, UnusedTablesAreMarked) {
    struct Table {
        std::string location;
        bool is_marked_unused;
    };
    std::map<std::string, Table> tables;
    std::map<std::string, int> read;
    const std::regex defines(
        "^(?:extern const|inline constexpr|constexpr) .*?(\\w+)(?:[;{[]| =).*");
    bool marks_next = false, marks_following = false;
    for_each_line([&](const fs::path& file, const std::string& line, int number) {
        if (number == 1 || line.starts_with('}')) marks_next = marks_following = false;
        if (line.find("ot used yet") != line.npos)
            (applies_to_following(line) ? marks_following : marks_next) = true;
        for (const std::string& word : names_in(line)) ++read[word];
        std::smatch name;
        const bool may = line.starts_with("extern c") || line.starts_with("inline constexpr") ||
                         line.starts_with("constexpr");
        if (may && std::regex_match(line, name, defines)) {
            --read[name[1]];
            if (*file.begin() == "data" && file.extension() == ".h")
                tables[name[1]] = {file.string() + ':' + std::to_string(number),
                                   marks_next || marks_following};
        }
        if (line.substr(0, line.find("//")).find(';') != line.npos) marks_next = false;
    });
    EXPECT_GT(tables.size(), 500U);
    for (const auto& [name, table] : tables) {
        EXPECT_EQ(table.is_marked_unused, read[name] == 0)
            << table.location << ": " << name
            << (table.is_marked_unused
                    ? " is used, so remove \"Not used yet.\""
                    : " isn't used: say \"Not used yet.\" in its comment, or remove it");
    }
}

// When you move a file, this test names the pages that mention it. Capitals in a path stand for any
// name.
TEST(CodeRules, PagesNameExistingFiles) {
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
