#include "bake/abc.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <map>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "bake/baker.h"

namespace bake {
namespace {

constexpr std::string_view kLetters = "CDEFGAB";
constexpr std::array<int, 7> kScale{0, 2, 4, 5, 7, 9, 11};  ///< semitones from C to each letter
constexpr int kMiddleC = 60, kDrumChannel = 9;

[[noreturn]] void fail(const std::string& place, const std::string& what) {
    throw std::runtime_error(place + ": " + what);
}

std::string trimmed(const std::string& text) {
    const std::size_t first = text.find_first_not_of(' ');
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

std::vector<std::string> words_of(const std::string& text) {
    std::istringstream in(text);
    std::vector<std::string> words;
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}

/// Returns by how many semitones a key signature raises each letter.
std::array<int, 7> signature_of(const std::string& key, const std::string& place) {
    constexpr std::string_view kFifths = "FCGDAEB";
    const std::map<std::string, int> modes{{"", 0},     {"m", -3},   {"min", -3}, {"mix", -1},
                                           {"dor", -2}, {"phr", -4}, {"lyd", 1}};
    const std::size_t tonic = kFifths.find(key.empty() ? ' ' : key[0]);
    std::size_t at = 1;
    int sharps = static_cast<int>(tonic) - 1;
    if (key.size() > 1 && key[1] == '#') sharps += 7, ++at;
    if (key.size() > 1 && key[1] == 'b') sharps -= 7, ++at;
    const auto mode = modes.find(key.size() > at ? key.substr(at) : "");
    if (tonic == kFifths.npos || mode == modes.end()) fail(place, "unknown key " + key);
    sharps += mode->second;
    std::array<int, 7> signature{};
    for (int i = 0; i < std::abs(sharps); ++i) {
        const char letter = sharps > 0 ? kFifths[i % 7] : kFifths[6 - i % 7];
        signature[kLetters.find(letter)] += sharps > 0 ? 1 : -1;
    }
    return signature;
}

/// A chord. Voices that follow the chords are written as if each chord were C, and transposed to
/// the current chord.
struct Chord {
    double start = 0;
    int root = 0, bass = 0;      ///< semitones from C, up or down, whichever is closer
    std::array<int, 7> steps{};  ///< semitones above the root for C D E F G A B
};

int nearest(int semitones) { return (semitones + 5 + 24) % 12 - 5; }

/// Reads a root such as "F#" at the start of a chord symbol and moves `at` behind it. `letter` is
/// set to the index of the root's letter.
int read_root(const std::string& text, std::size_t& at, std::size_t& letter,
              const std::string& place) {
    letter = at < text.size() ? kLetters.find(text[at]) : kLetters.npos;
    if (letter == kLetters.npos) fail(place, "unknown chord " + text);
    int root = kScale[letter];
    ++at;
    if (at < text.size() && text[at] == '#') ++root, ++at;
    if (at < text.size() && text[at] == 'b') --root, ++at;
    return root;
}

Chord read_chord(const std::string& text, double start, const std::array<int, 7>& signature,
                 const std::string& place) {
    struct Kind {
        int third, fifth, seventh;
    };
    const std::map<std::string, Kind> kinds{
        {"", {4, 7, 12}},     {"m", {3, 7, 12}},     {"7", {4, 7, 10}},   {"m7", {3, 7, 10}},
        {"maj7", {4, 7, 11}}, {"dim", {3, 6, 9}},    {"aug", {4, 8, 12}}, {"sus4", {5, 7, 12}},
        {"sus2", {2, 7, 12}}, {"m7b5", {3, 6, 10}},  {"6", {4, 7, 9}},    {"m6", {3, 7, 9}},
        {"add9", {4, 7, 14}}, {"7sus4", {5, 7, 10}}, {"5", {7, 7, 12}},   {"mmaj7", {3, 7, 11}},
    };
    std::size_t at = 0, letter = 0;
    const int root = read_root(text, at, letter, place);
    const std::size_t slash = text.find('/');
    const auto kind = kinds.find(text.substr(at, slash == text.npos ? slash : slash - at));
    if (kind == kinds.end()) fail(place, "unknown chord " + text);

    Chord chord{start, nearest(root), nearest(root), {}};
    for (std::size_t step = 0; step < 7; ++step) {  // the scale from the root, in this key
        const std::size_t other = (letter + step) % 7;
        chord.steps[step] = (kScale[other] + signature[other] - root + 24) % 12;
    }
    chord.steps[0] = 0;
    chord.steps[2] = kind->second.third;
    chord.steps[4] = kind->second.fifth;
    chord.steps[6] = kind->second.seventh;
    if (slash != text.npos) {
        at = slash + 1;
        chord.bass = nearest(read_root(text, at, letter, place));
    }
    return chord;
}

/// The text of a voice with its macros expanded, and the source line of each character.
struct Voice {
    enum class Follow { nothing, chords, close, bass };

    std::string name;
    Instrument sound;
    Follow follow = Follow::nothing;
    std::vector<std::pair<std::string, std::string>> macros;  ///< newest first
    std::string text;
    std::vector<int> lines;

    void append(const std::string& more, int line, int depth = 0) {
        for (std::size_t at = 0; at < more.size();) {
            const auto macro = std::ranges::find_if(macros, [&](const auto& candidate) {
                return more.compare(at, candidate.first.size(), candidate.first) == 0;
            });
            if (macro != macros.end() && depth < 8) {
                append(macro->second, line, depth + 1);
                at += macro->first.size();
                continue;
            }
            // Copy chord symbols and decorations without expanding macros.
            std::size_t end = at + 1;
            if (more[at] == '"' || more[at] == '!') end = more.find(more[at], at + 1) + 1;
            if (end == 0) end = more.size();
            text.append(more, at, end - at);
            lines.resize(text.size(), line);
            at = end;
        }
    }
};

/// The data that all voices share. Times are in whole notes until the piece has been read
/// completely.
struct Score {
    std::string file;
    double unit = 0.125, bar = 1;
    std::array<int, 7> signature{};
    std::vector<Chord> chords;
    std::map<double, double> tempos{{0, 0.5}};  ///< start time -> whole notes per second

    const Chord* chord_at(double time) const {
        const Chord* found = nullptr;
        for (const Chord& chord : chords) {
            if (chord.start <= time + 1e-6) found = &chord;
        }
        return found;
    }
    double seconds_at(double time) const {
        double seconds = 0;
        for (auto tempo = tempos.begin(); tempo != tempos.end(); ++tempo) {
            const auto next = std::next(tempo);
            const double until = next == tempos.end() ? time : std::min(time, next->first);
            if (until > tempo->first) seconds += (until - tempo->first) / tempo->second;
        }
        return seconds;
    }
};

double fraction_of(const std::string& text) {
    const std::size_t slash = text.find('/');
    const double upper = std::atof(text.c_str());
    return slash == text.npos ? upper : upper / std::atof(text.c_str() + slash + 1);
}

/// Converts a tempo such as "1/4=120" to whole notes per second.
double tempo_of(const std::string& text, const std::string& place) {
    const std::size_t equals = text.find('=');
    if (equals == text.npos) fail(place, "expected a tempo such as 1/4=120, not " + text);
    return fraction_of(text) * std::atof(text.c_str() + equals + 1) / 60;
}

/// Reads the text of a voice and collects its notes.
class Reader {
  public:
    Reader(Score& score, Voice& voice) : score_(score), voice_(voice) {}

    double read() {
        while (at_ < voice_.text.size()) step();
        if (beyond_bar_ > 1e-6) fail(place(), "the last bar has no bar line");
        std::ranges::stable_sort(voice_.sound.notes, {}, &Note::start);
        return now_;
    }

  private:
    struct Pitch {
        std::size_t letter = 0;
        int octave = 0, key = 0;
    };

    char peek() const { return at_ < voice_.text.size() ? voice_.text[at_] : '\0'; }
    std::string place() const {
        const int line =
            voice_.lines.empty() ? 0 : voice_.lines[std::min(at_, voice_.lines.size() - 1)];
        return score_.file + ":" + std::to_string(line) + " (" + voice_.name + ")";
    }
    bool skip(char c) {
        if (peek() != c) return false;
        ++at_;
        return true;
    }
    std::string until(char end) {
        const std::size_t found = voice_.text.find(end, at_);
        if (found == std::string::npos) fail(place(), std::string("missing ") + end);
        const std::string inside = voice_.text.substr(at_, found - at_);
        at_ = found + 1;
        return inside;
    }
    int number(int otherwise) {
        if (!std::isdigit(peek())) return otherwise;
        int value = 0;
        while (std::isdigit(peek())) value = value * 10 + (voice_.text[at_++] - '0');
        return value;
    }
    /// Reads a length such as "3", "/2", "3/2", "/" or nothing, in unit notes.
    double length() {
        double length = number(1);
        while (skip('/')) length /= number(2);
        return length * score_.unit;
    }

    void step() {
        const char c = peek();
        if (c == ' ' || c == '\n' || c == '\\') {
            ++at_;
        } else if (c == '|' || c == ':') {
            bar_line();
        } else if (skip('"')) {
            const std::string chord = until('"');
            score_.chords.push_back(read_chord(chord, now_, score_.signature, place()));
        } else if (skip('!')) {
            dynamics(until('!'));
        } else if (skip('(')) {
            tuplet_ = tuplet_left_ = number(3);
        } else if (skip('.')) {
            short_ = true;
        } else if (skip('Z')) {
            now_ += number(1) * score_.bar;
            beyond_bar_ += score_.bar;
        } else if (c == '[' && at_ + 2 < voice_.text.size() && voice_.text[at_ + 2] == ':') {
            inline_field();
        } else {
            notes();
        }
    }

    void bar_line() {
        const bool repeat = skip(':');
        if (!skip('|')) fail(place(), "expected \"|\" after \":\"");
        skip('|'), skip(']');
        if (beyond_bar_ > 1e-6 && std::abs(beyond_bar_ - score_.bar) > 1e-6) {
            fail(place(), "bar " + std::to_string(bars_ + 1) + " lasts " +
                              std::to_string(beyond_bar_ / score_.unit) + " units, not " +
                              std::to_string(score_.bar / score_.unit));
        }
        if (beyond_bar_ > 0) ++bars_;
        beyond_bar_ = 0;
        accidentals_.clear();
        if (repeat && !repeated_) {
            at_ = repeat_from_;
            repeated_ = true;
            return;
        }
        const bool opens = skip(':');
        if (repeat || opens) {
            repeat_from_ = at_;
            repeated_ = false;
        }
    }

    void dynamics(const std::string& mark) {
        const std::map<std::string, int> forces{{"ppp", 30}, {"pp", 42}, {"p", 54},   {"mp", 66},
                                                {"mf", 78},  {"f", 92},  {"ff", 106}, {"fff", 120}};
        const auto force = forces.find(mark);
        if (force != forces.end()) {
            force_ = force->second;
        } else if (mark == ">") {
            accent_ = true;
        } else {
            fail(place(), "unknown mark !" + mark + "!");
        }
    }

    void inline_field() {
        const char field = voice_.text[at_ + 1];
        at_ += 3;
        const std::string value = until(']');
        if (field == 'Q') {
            score_.tempos[now_] = tempo_of(value, place());
        } else if (field == 'K') {
            score_.signature = signature_of(value, place());
        } else {
            fail(place(), std::string("the field ") + field + ": can't change within a voice");
        }
    }

    Pitch pitch() {
        int raised = 0;
        bool marked = false;
        for (; peek() == '^' || peek() == '_' || peek() == '='; ++at_, marked = true) {
            if (peek() != '=') raised += peek() == '^' ? 1 : -1;
        }
        const char c = peek();
        const std::size_t letter = kLetters.find(static_cast<char>(std::toupper(c)));
        if (c == '\0' || letter == kLetters.npos) {
            fail(place(), std::string("unexpected ") + (c ? c : '?'));
        }
        ++at_;
        int octave = std::islower(c) ? 1 : 0;
        for (; peek() == '\'' || peek() == ','; ++at_) octave += peek() == '\'' ? 1 : -1;
        if (marked) accidentals_[letter] = raised;
        const bool plain =
            voice_.follow != Voice::Follow::nothing || voice_.sound.channel == kDrumChannel;
        if (!marked) {
            const auto known = accidentals_.find(letter);
            raised = known != accidentals_.end() ? known->second
                     : plain                     ? 0
                                                 : score_.signature[letter];
        }
        return {letter, octave, kMiddleC + kScale[letter] + raised + 12 * octave};
    }

    /// Returns the key that sounds for a written note. Voices that follow the chords are transposed
    /// to the current chord.
    int sounding(const Pitch& pitch) const {
        if (voice_.follow == Voice::Follow::nothing) return pitch.key;
        const Chord* chord = score_.chord_at(now_);
        if (!chord) fail(place(), "this voice follows the chords, but no chord has been given yet");
        const int written = kMiddleC + kScale[pitch.letter] + 12 * pitch.octave;
        const bool bass = voice_.follow == Voice::Follow::bass && pitch.letter == 0;
        return kMiddleC + 12 * pitch.octave + (bass ? chord->bass : chord->root) +
               chord->steps[pitch.letter] + (pitch.key - written);
    }

    void notes() {
        std::vector<int> keys;
        double each = 1;
        if (skip('[')) {
            while (!skip(']')) keys.push_back(sounding(pitch()));
            if (voice_.follow == Voice::Follow::close) keys = nearest_to_last(std::move(keys));
        } else if (!skip('z')) {
            keys.push_back(sounding(pitch()));
        }
        each = length();
        if (tuplet_left_ > 0) {
            // n notes take the time of the next lower power of two; two notes take the time of
            // three.
            const double time = tuplet_ == 2 ? 3 : tuplet_ > 4 ? 4 : 2;
            each *= time / tuplet_;
            --tuplet_left_;
        }
        each *= broken();
        for (const int key : keys) sound(key, each);
        tied_.clear();
        if (skip('-')) tied_ = keys;
        now_ += each;
        beyond_bar_ += each;
        short_ = accent_ = false;
    }

    /// Returns the inversion of a chord that is closest to the previous chord. The distance from
    /// the written notes counts as well, so that the chords don't drift away.
    std::vector<int> nearest_to_last(std::vector<int> keys) {
        std::ranges::sort(keys);
        const std::vector<int> written = keys;
        if (last_chord_.size() != keys.size()) last_chord_ = keys;
        const auto distance = [](const std::vector<int>& a, const std::vector<int>& b) {
            int sum = 0;
            for (std::size_t i = 0; i < a.size(); ++i) sum += std::abs(a[i] - b[i]);
            return sum;
        };
        const auto cost = [&](const std::vector<int>& chord) {
            return 3 * distance(chord, last_chord_) + distance(chord, written);
        };
        std::vector<int> best = written, down = written;
        for (std::size_t i = 1; i < keys.size(); ++i) {
            keys.front() += 12;
            std::ranges::sort(keys);
            if (cost(keys) < cost(best)) best = keys;
            down.back() -= 12;
            std::ranges::sort(down);
            if (cost(down) < cost(best)) best = down;
        }
        return last_chord_ = best;
    }

    /// Reads a broken rhythm: "a>b" makes `a` 1.5 times and `b` 0.5 times as long, "a<b" the
    /// reverse.
    double broken() {
        const double from_before = std::exchange(next_factor_, 1);
        while (peek() == ' ') ++at_;
        if (skip('>')) return next_factor_ = 0.5, 1.5;
        if (skip('<')) return next_factor_ = 1.5, 0.5;
        return from_before;
    }

    void sound(int key, double length) {
        std::vector<Note>& notes = voice_.sound.notes;
        if (std::ranges::find(tied_, key) != tied_.end()) {
            const auto before = std::find_if(notes.rbegin(), notes.rend(),
                                             [&](const Note& note) { return note.key == key; });
            before->length += length;
            return;
        }
        const double in_beat = std::fmod(beyond_bar_ + 1e-9, 0.25);
        const int lift = accent_ ? 16 : beyond_bar_ < 1e-6 ? 5 : in_beat < 1e-6 ? 0 : -6;
        notes.push_back({now_, short_ ? length * 0.5 : length, key, std::min(force_ + lift, 127)});
    }

    Score& score_;
    Voice& voice_;
    std::size_t at_ = 0, repeat_from_ = 0;
    bool repeated_ = false, short_ = false, accent_ = false;
    int bars_ = 0, force_ = 80, tuplet_ = 0, tuplet_left_ = 0;
    double now_ = 0, beyond_bar_ = 0, next_factor_ = 1;
    std::map<std::size_t, int> accidentals_;
    std::vector<int> tied_, last_chord_;
};

void read_directive(const std::string& line, Voice& voice, const std::string& place) {
    const std::vector<std::string> words = words_of(line);
    const auto value = [&](std::size_t i) {
        if (i >= words.size()) fail(place, "a number is missing");
        return std::atoi(words[i].c_str());
    };
    const std::string what = words.size() > 1 ? words[1] : "";
    if (words[0] == "%%MIDI" && what == "program") {
        voice.sound.program = value(2);
    } else if (words[0] == "%%MIDI" && what == "channel") {
        voice.sound.channel = value(2) - 1;
    } else if (words[0] == "%%MIDI" && what == "control") {
        voice.sound.controls.emplace_back(value(2), value(3));
    } else if (words[0] == "%%follow" && (what == "chords" || what == "close" || what == "bass")) {
        voice.follow = what == "bass"    ? Voice::Follow::bass
                       : what == "close" ? Voice::Follow::close
                                         : Voice::Follow::chords;
    } else {
        fail(place, "unknown directive " + line);
    }
}

/// Returns the voice with this name. A new one starts with the settings in `shared`.
Voice& voice_named(const std::string& name, std::deque<Voice>& voices, const Voice& shared) {
    for (Voice& voice : voices) {
        if (voice.name == name) return voice;
    }
    voices.push_back(shared);
    voices.back().name = name;
    return voices.back();
}

/// A piece before its notes have been read.
struct Piece {
    Score score;
    Voice shared;              ///< settings before the first voice, which apply to all voices
    std::deque<Voice> voices;  ///< a deque, so that pointers to voices stay valid
    double level = 0;
};

void add_macro(const std::string& text, Voice& voice, const std::string& place) {
    const std::size_t equals = text.find('=');
    if (equals == text.npos) fail(place, "expected a macro such as ~a=C2 E2, not " + text);
    voice.macros.insert(voice.macros.begin(),
                        {trimmed(text.substr(0, equals)), trimmed(text.substr(equals + 1))});
}

/// Reads a field such as "K:Am". Returns the voice to which the next lines belong.
Voice* read_field(const std::string& line, Piece& piece, Voice* voice, const std::string& place) {
    // Fields that don't affect the sound: number, title, composer, notes.
    constexpr std::string_view kForPeople = "XTCN";
    const std::string value = trimmed(line.substr(2));
    switch (line[0]) {
        case 'M':
            piece.score.bar = fraction_of(value);
            break;
        case 'L':
            piece.score.unit = fraction_of(value);
            break;
        case 'Q':
            piece.score.tempos[0] = tempo_of(value, place);
            break;
        case 'K':
            piece.score.signature = signature_of(value, place);
            break;
        case 'V':
            return &voice_named(value, piece.voices, piece.shared);
        case 'm':
            add_macro(value, *voice, place);
            break;
        default:
            if (kForPeople.find(line[0]) == kForPeople.npos) fail(place, "unknown field " + line);
    }
    return voice;
}

Piece read_piece(const std::filesystem::path& file) {
    constexpr std::string_view kLevel = "%%level ";
    Piece piece;
    piece.score.file = file.string();
    Voice* voice = &piece.shared;
    std::istringstream in(read_file(file));
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        const std::string place = piece.score.file + ":" + std::to_string(++number);
        if (line.starts_with(kLevel)) {
            piece.level = std::atof(line.c_str() + kLevel.size());
            continue;
        }
        if (line.starts_with("%%")) {
            read_directive(line, *voice, place);
            continue;
        }
        line = line.substr(0, line.find('%'));
        if (line.size() >= 2 && line[1] == ':' && line[0] != '|') {
            voice = read_field(line, piece, voice, place);
        } else if (voice != &piece.shared) {
            voice->append(line + ' ', number);
        }
    }
    return piece;
}

/// Reads the notes of all voices: first the voices that define the chords, then those that follow
/// them. Returns the length of the piece in whole notes.
double read_voices(Score& score, std::deque<Voice>& voices) {
    const std::array<int, 7> signature = score.signature;
    double end = 0;
    for (const bool following : {false, true}) {
        std::ranges::stable_sort(score.chords, {}, &Chord::start);
        for (Voice& voice : voices) {
            if ((voice.follow != Voice::Follow::nothing) != following) continue;
            score.signature = signature;
            const double length = Reader(score, voice).read();
            if (end > 0 && length > 0 && std::abs(length - end) > 1e-6) {
                fail(score.file, "the voice " + voice.name + " ends after " +
                                     std::to_string(length / score.bar) +
                                     " bars, but the others end after " +
                                     std::to_string(end / score.bar));
            }
            end = std::max(end, length);
        }
    }
    return end;
}

/// Gives each voice its own channel, except for drums, which share one.
void share_out_channels(std::deque<Voice>& voices) {
    int next = 0;
    for (Voice& voice : voices) {
        if (voice.sound.channel == kDrumChannel) continue;
        if (next == kDrumChannel) ++next;
        voice.sound.channel = next++;
    }
}

}  // namespace

Tune read_abc(const std::filesystem::path& file) {
    Piece piece = read_piece(file);
    const Score& score = piece.score;
    const double end = read_voices(piece.score, piece.voices);
    share_out_channels(piece.voices);

    Tune tune{.instruments = {}, .seconds = score.seconds_at(end), .level = piece.level};
    for (Voice& voice : piece.voices) {
        for (Note& note : voice.sound.notes) {
            const double start = score.seconds_at(note.start);
            note.length = score.seconds_at(note.start + note.length) - start;
            note.start = start;
        }
        tune.instruments.push_back(std::move(voice.sound));
    }
    return tune;
}

}  // namespace bake
