#include <algorithm>
#include <span>

#include "bake/scripts.h"

namespace bake {
namespace {

/// Whether a line "@add …" changes a value of the save, and not one that is only kept while the
/// party is on the map.
bool adds_to_saved_value(const ScriptLine& line, const StoryValues& values) {
    WordReader words(line);
    words.accept("@add");
    return is_number(words.peek()) || values.find(StoryValues::value, words.peek());
}

/// Whether a line "@flag …" changes the state of a person's request.
bool changes_request(const ScriptLine& line, const StoryValues& values) {
    constexpr int kFirstRequest = 69, kLastRequest = 97;  // numbers of quests
    WordReader words(line);
    words.accept("@flag");
    const int flag = values.read_id(words, StoryValues::flag);
    const int quest = flag - seirinki::saved::quest_states.first.index;
    return quest >= kFirstRequest && quest <= kLastRequest;
}

/// Whether a line advances the story or a person's request, or starts one of `news_scenes`, which
/// do.
bool has_news(const ScriptLine& line, const std::set<std::string>& news_scenes,
              const StoryValues& values) {
    if (line.text.starts_with("@quest ") || line.text.starts_with("@advice ") ||
        line.text == "@news" || advances_chapter(line, values))
        return true;
    if (line.text.starts_with("@add ")) return adds_to_saved_value(line, values);
    if (line.text.starts_with("@flag ")) return changes_request(line, values);
    return starts_scene(line, news_scenes);
}

bool is_branch(const ScriptLine& line) {
    return line.text.starts_with("if ") || line.text.starts_with("case ") ||
           line.text.starts_with("else");
}

}  // namespace

std::size_t block_end(const ScriptLines& lines, std::size_t from, int indent) {
    while (from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent)) ++from;
    return from;
}

bool block_contains(const ScriptLines& lines, std::size_t from, const LineTest& matches) {
    return std::any_of(lines.begin() + static_cast<long>(from),
                       lines.begin() + static_cast<long>(block_end(lines, from, 0)), matches);
}

bool advances_chapter(const ScriptLine& line, const StoryValues& values) {
    constexpr int kFirstChapter = 1, kLastChapter = 11;  // values that count the steps of a chapter
    if (!line.text.starts_with("@value ") && !line.text.starts_with("@add ")) return false;
    WordReader words(line);
    words.read_word("@value or @add");
    const auto value = is_number(words.peek()) ? words.read_number()
                                               : values.find(StoryValues::value, words.peek());
    return value && *value >= kFirstChapter && *value <= kLastChapter;
}

bool starts_scene(const ScriptLine& line, const std::set<std::string>& scenes) {
    constexpr std::string_view kScene = "@scene ";
    return line.text.starts_with(kScene) && scenes.contains(line.text.substr(kScene.size()));
}

std::set<std::string> scenes_leading_to(const ScriptLines& lines, const LineTest& matches) {
    constexpr std::string_view kScene = "scene ";
    std::set<std::string> scenes;
    const LineTest leads_to_match = [&](const ScriptLine& line) {
        return matches(line) || starts_scene(line, scenes);
    };
    // Repeat this until there are no new ones, because a scene can start one further down.
    std::size_t previous_count = 0;
    do {
        previous_count = scenes.size();
        for (std::size_t i = 0; i < lines.size(); ++i) {
            const ScriptLine& line = lines[i];
            if (line.indent == 0 && line.text.starts_with(kScene) &&
                block_contains(lines, i + 1, leads_to_match))
                scenes.insert(line.text.substr(kScene.size()));
        }
    } while (scenes.size() > previous_count);
    return scenes;
}

/// Returns the flag that `MessageWriter` has assigned to the line "… once" at `once`.
int NewsBalloons::once_flag(const ScriptLines& lines, std::size_t once) {
    const auto is_once = [](const ScriptLine& line) {
        return is_branch(line) && line.text.ends_with(" once");
    };
    const long number = std::count_if(lines.begin() + static_cast<long>(first_line_),
                                      lines.begin() + static_cast<long>(once) + 1, is_once);
    return local_.flag_id(lines[once], name_ + " once " + std::to_string(number));
}

/// Returns the conditions in a line "if …", "case …" or "else …".
Conditions NewsBalloons::branch_conditions(const ScriptLines& lines, std::size_t branch) {
    WordReader words(lines[branch]);
    words.accept("else");
    if (!words.accept("if")) words.accept("case");
    if (words.accept("once")) return {unset_flag_condition(once_flag(lines, branch))};
    return words.at_end() ? Conditions{} : read_conditions(words, local_);
}

/// Splits the lines below `from` into cases. The first case whose conditions are true applies.
void NewsBalloons::add_cases(const ScriptLines& lines, std::size_t from, int indent,
                             const Conditions& outer_conditions) {
    const std::size_t end = block_end(lines, from, indent);
    std::vector<std::size_t> branches;
    for (std::size_t at = from; at < end;) {
        if (is_branch(lines[at])) {
            branches.push_back(at);
            at = block_end(lines, at + 1, lines[at].indent);
        } else if (has_news(lines[at], news_scenes_, local_.names.values)) {
            // This line always runs, so the branches make no difference.
            cases_.push_back({outer_conditions, true});
            return;
        } else {
            ++at;
        }
    }
    for (const std::size_t branch : branches) {
        Conditions conditions = outer_conditions;
        std::ranges::copy(branch_conditions(lines, branch), std::back_inserter(conditions));
        add_cases(lines, branch + 1, lines[branch].indent, conditions);
    }
    cases_.push_back({outer_conditions, false});
}

NewsBalloons::NewsBalloons(const ScriptLines& lines, LocalNames& local) : local_(local) {
    news_scenes_ = scenes_leading_to(
        lines, [&](const ScriptLine& line) { return has_news(line, {}, local.names.values); });
}

void NewsBalloons::add(const std::vector<int>& people, const std::string& name,
                       const ScriptLines& lines, std::size_t from) {
    constexpr char kEntryEnds = '\xff';
    cases_.clear();
    name_ = name;
    first_line_ = from;
    add_cases(lines, from, 0, {});
    // Cases behind the last one with news make no difference.
    while (!cases_.empty() && !cases_.back().has_news) cases_.pop_back();
    // In a large group, such as a column of soldiers, only one person gets a balloon, because the
    // balloons would hide the others.
    constexpr std::size_t kMinCrowd = 4;
    const bool has_single_speaker =
        from < lines.size() && lines[from].text.starts_with(name + "：");
    const std::size_t balloon_count =
        people.size() >= kMinCrowd && has_single_speaker ? 1 : people.size();
    for (const int person : std::span(people).first(balloon_count)) {
        for (const Case& speech_case : cases_) {
            bytes_ += static_cast<char>(person);
            bytes_ += static_cast<char>(speech_case.has_news);
            for (const Condition& condition : speech_case.when)
                bytes_ += encode_for_people(condition);
            bytes_ += kEntryEnds;
        }
    }
}

}  // namespace bake
