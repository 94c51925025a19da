/*
 * Builds message commands from templates such as "%M{sound}%". The text outside the braces is
 * copied, and each name in braces selects a function from a table, which takes its words from the
 * script line and returns the code to insert. All these functions share one WordReader, so the
 * order of the braces is the order in which the words are written in the script. The finished text
 * is then checked for keywords that the game doesn't have.
 */
#include <algorithm>

#include "bake/scripts.h"
#include "script/message_keywords.h"

namespace bake {
namespace {

// Meant for 0 to 99: 7 becomes "07", but 118 would keep three digits, so callers reduce larger
// numbers first.
std::string two_digits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

/// Returns a sound in the format of messages: a channel and two digits. The game adds an offset to
/// the digits, which depends on the channel.
std::string sound_code(int number) {
    // 112 is the last sound whose digits fit the first channel: 112 - 13 = 99 gives "199". From
    // 113 on, the other channel is used: 113 - 100 = 13 gives "413".
    constexpr int kEffectSoundOffset = 13, kExtraSoundOffset = 100, kFirstExtraSound = 113;
    return number < kFirstExtraSound ? "1" + two_digits(number - kEffectSoundOffset)
                                     : "4" + two_digits(number - kExtraSoundOffset);
}

/// An argument that can be used in braces, and the function that reads it.
struct TemplateArgument {
    std::string_view name;
    std::string (*read)(MessageWriter& page, WordReader& words);
};
// Arguments with a default, such as "count", test whether the line is at its end, so they only
// work behind the required ones.
constexpr TemplateArgument kArguments[] = {
    {"number", [](MessageWriter&, WordReader& w) { return std::to_string(w.read_number()); }},
    {"two-digits", [](MessageWriter&, WordReader& w) { return two_digits(w.read_number()); }},
    {"count", [](MessageWriter&,
                 WordReader& w) { return w.at_end() ? "1" : std::to_string(w.read_number()); }},
    {"frames", [](MessageWriter&,
                  WordReader& w) { return w.at_end() ? "30" : std::to_string(w.read_number()); }},
    {"in-frames",  // an optional "in 60"
     [](MessageWriter&, WordReader& w) {
         return std::to_string(w.accept("in") ? w.read_number("a number of frames") : 60);
     }},
    // Transitions are measured in pairs of frames.
    {"pairs",
     [](MessageWriter&, WordReader& w) {
         // Without a word, the length is 20 pairs, which are 40 frames. 60 frames become 30 pairs,
         // and a single frame is raised from 0 to 1 pair.
         return std::to_string(w.at_end() ? 20
                                          : std::max(w.read_number("a number of frames") / 2, 1));
     }},
    {"cell", [](MessageWriter&, WordReader& w) { return w.read_coordinate(); }},
    {"who", [](MessageWriter& p,
               WordReader& w) { return std::to_string(p.local_names().read_character(w)); }},
    {"member",
     [](MessageWriter& p, WordReader& w) { return w.read_meaning(p.names(), NameKind::member); }},
    {"item", [](MessageWriter& p,
                WordReader& w) { return message_item_code(w.read_id(p.names(), NameKind::item)); }},
    {"music",
     // For pieces from 118 on, only the last two digits are written.
     [](MessageWriter& p, WordReader& w) {
         return two_digits(w.read_id(p.names(), NameKind::music) % 100);
     }},
    {"sound", [](MessageWriter& p,
                 WordReader& w) { return sound_code(w.read_id(p.names(), NameKind::sound)); }},
    {"picture",
     [](MessageWriter& p, WordReader& w) { return w.read_meaning(p.names(), NameKind::picture); }},
    {"tint",
     [](MessageWriter& p, WordReader& w) { return w.read_meaning(p.names(), NameKind::tint); }},
    {"rest",
     [](MessageWriter&, WordReader& w) { return to_sjis(w.line(), w.read_remaining_words()); }},
};

}  // namespace

// The type of the value selects the command: index 12 and number 1 give "%F(12,1)%" for an i8 and
// "%H(12,1)%" for other types.
std::string set_command(seirinki::SavedValue value, int number) {
    const char* write = value.type == seirinki::SavedValue::Type::i8 ? "%F(" : "%H(";
    return write + std::to_string(value.index) + "," + std::to_string(number) + ")%";
}

namespace {

/// Fails at unknown words, because the game would ignore them.
void check_message_words(std::string_view text, const WordReader& words) {
    constexpr std::string_view kList = "%c(";
    const std::vector<std::string> options(std::begin(seirinki::kMessageKeywords),
                                           std::end(seirinki::kMessageKeywords));
    for (auto at = text.find(kList); at != text.npos; at = text.find(kList, at + 1)) {
        const auto from = at + kList.size();
        // Without a closing bracket, the length is larger than the rest of the text, and substr
        // stops at its end.
        const std::string_view list = text.substr(from, text.find(')', from) - from);
        for (auto equals = list.find('='); equals != list.npos;
             equals = list.find('=', equals + 1)) {
            // A keyword stands between the last comma and its "=". In "TWIRL=1,180,60" only TWIRL
            // is checked; the plain numbers have no "=" and are skipped.
            const auto comma = list.rfind(',', equals);
            const auto first = comma == list.npos ? 0 : comma + 1;
            const std::string word(list.substr(first, equals - first));
            if (std::ranges::find(options, word) == options.end())
                words.fail("there is no message word " + word + did_you_mean(word, options));
        }
    }
}

}  // namespace

// With the words "180 in 90", the template "%c(HEAT=1,{number},{in-frames})%" becomes
// "%c(HEAT=1,180,90)%". With only "180", the last number is 60.
std::string fill_template(MessageWriter& page, std::string_view code, WordReader& words) {
    std::string text;
    while (true) {
        const std::size_t open = std::min(code.find('{'), code.size());
        text += code.substr(0, open);
        if (open == code.size()) {
            // The check comes after filling, so it also covers words that the script itself
            // supplied through an argument such as "rest".
            check_message_words(text, words);
            return text;
        }
        const std::size_t close = code.find('}', open);
        const std::string_view name = code.substr(open + 1, close - open - 1);
        // Templates may only use names from kArguments and must close each brace, because the
        // result of the search is used directly.
        text += std::ranges::find(kArguments, name, &TemplateArgument::name)->read(page, words);
        // Only the template gets shorter here. Inserted text isn't searched again, so a brace in
        // it stays as it is.
        code.remove_prefix(close + 1);
    }
}

}  // namespace bake
