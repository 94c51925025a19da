#include <algorithm>
#include <span>

#include "bake/scripts.h"

namespace bake {
namespace {

/// Whether a line "@add …" changes a value of the save, and not one that is only kept while the
/// party is on the map.
bool adds_to_saved_value(std::string_view text, const StoryValues& values) {
    const std::size_t start = text.find(' ') + 1;
    const std::string_view value = text.substr(start, text.find(' ', start) - start);
    return (value.front() >= '0' && value.front() <= '9') ||
           values.find(StoryValues::value, value).has_value();
}

/// Whether a line "@flag …" changes the state of a person's request.
bool changes_request(std::string_view text, const StoryValues& values) {
    constexpr int kFirstRequest = 69, kLastRequest = 97;  // numbers of quests
    const ScriptLine flag_line{0, 0, std::string(text.substr(text.find(' ') + 1))};
    WordReader words(flag_line);
    const int flag = values.read_id(words, StoryValues::flag);
    const int quest = flag - seirinki::saved::quest_states.first.index;
    return quest >= kFirstRequest && quest <= kLastRequest;
}

/// Whether a line advances the story or a person's request.
bool has_news(std::string_view text, const std::set<std::string>& scenes,
              const StoryValues& values) {
    if (text.starts_with("@quest ") || text.starts_with("@advice ") || text == "@news" ||
        advances_chapter(text, values))
        return true;
    if (text.starts_with("@add ")) return adds_to_saved_value(text, values);
    if (text.starts_with("@flag ")) return changes_request(text, values);
    return starts_scene(text, scenes);
}

bool is_branch(std::string_view text) {
    return text.starts_with("if ") || text.starts_with("case ") || text.starts_with("else");
}

}  // namespace

std::size_t block_end(const ScriptLines& lines, std::size_t from, int indent) {
    while (from < lines.size() && (lines[from].text.empty() || lines[from].indent > indent)) ++from;
    return from;
}

bool advances_chapter(std::string_view text, const StoryValues& values) {
    constexpr int kLastChapter = 11;
    if (!text.starts_with("@value ") && !text.starts_with("@add ")) return false;
    const ScriptLine line{0, 0, std::string(text.substr(text.find(' ') + 1))};
    WordReader words(line);
    const auto value = is_number(words.peek()) ? words.read_number()
                                               : values.find(StoryValues::value, words.peek());
    return value && *value >= 1 && *value <= kLastChapter;
}

bool starts_scene(std::string_view text, const std::set<std::string>& scenes) {
    constexpr std::string_view kScene = "@scene ";
    return text.starts_with(kScene) && scenes.contains(std::string(text.substr(kScene.size())));
}

std::set<std::string> scenes_with_line(const ScriptLines& lines,
                                       const std::function<bool(std::string_view)>& matches) {
    constexpr std::string_view kScene = "scene ";
    std::set<std::string> scenes;
    for (std::size_t before = 1; before != scenes.size();) {
        before = scenes.size();
        for (std::size_t i = 0; i < lines.size(); ++i) {
            if (lines[i].indent > 0 || !lines[i].text.starts_with(kScene)) continue;
            const std::size_t end = block_end(lines, i + 1, 0);
            const bool found =
                std::any_of(lines.begin() + static_cast<long>(i) + 1,
                            lines.begin() + static_cast<long>(end), [&](const ScriptLine& line) {
                                return matches(line.text) || starts_scene(line.text, scenes);
                            });
            if (found) scenes.insert(lines[i].text.substr(kScene.size()));
        }
    }
    return scenes;
}

/// Returns the flag that `MessageWriter` has assigned to the "once" directly above a line.
int NewsFinder::once_flag(const ScriptLines& lines, std::size_t below) {
    const auto is_once = [](const ScriptLine& line) {
        return is_branch(line.text) && line.text.ends_with(" once");
    };
    const auto first = lines.begin() + static_cast<long>(first_line_);
    const long number = std::count_if(first, lines.begin() + static_cast<long>(below), is_once);
    return local_.flag_id(lines[below - 1], name_ + " once " + std::to_string(number));
}

/// Splits the lines below `from` into cases. The first case whose condition is true applies.
void NewsFinder::read_cases(const ScriptLines& lines, std::size_t from, int indent,
                            const Conditions& outer_conditions) {
    const std::size_t end = block_end(lines, from, indent);
    for (std::size_t at = from; at < end; ++at) {
        if (is_branch(lines[at].text)) {
            at = block_end(lines, at + 1, lines[at].indent) - 1;  // continues behind the branch
        } else if (has_news(lines[at].text, scenes_, local_.names.values)) {
            return cases_.push_back({outer_conditions, true});
        }
    }
    for (std::size_t at = from; at < end; ++at) {
        if (!is_branch(lines[at].text)) continue;
        WordReader words(lines[at]);
        words.accept("else");
        if (!words.accept("if")) words.accept("case");
        const std::size_t inner = at + 1;
        const int depth = lines[at].indent;
        at = block_end(lines, inner, depth) - 1;
        Conditions both = outer_conditions;
        if (words.accept("once"))
            both.push_back(unset_flag_condition(once_flag(lines, inner)));
        else if (!words.at_end())
            std::ranges::copy(read_conditions(words, local_), std::back_inserter(both));
        read_cases(lines, inner, depth, both);
    }
    cases_.push_back({outer_conditions, false});
}

NewsFinder::NewsFinder(const ScriptLines& lines, LocalNames& local) : local_(local) {
    scenes_ = scenes_with_line(
        lines, [this](std::string_view text) { return has_news(text, {}, local_.names.values); });
}

void NewsFinder::add(const std::vector<int>& people, const std::string& name,
                     const ScriptLines& lines, std::size_t from) {
    constexpr char kEntryEnds = '\xff';
    cases_.clear();
    name_ = name;
    first_line_ = from;
    read_cases(lines, from, 0, {});
    const auto is_news = [](const Case& speech_case) { return speech_case.has_news; };
    if (std::ranges::none_of(cases_, is_news)) return;
    // Cases behind the last one with news make no difference.
    while (!is_news(cases_.back())) cases_.pop_back();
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
