#include "bake/abc.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "bake/baker.h"

namespace bake {
namespace {

constexpr std::string_view kLetters = "CDEFGAB";
constexpr std::array<int, 7> kScale{0, 2, 4, 5, 7, 9, 11};  ///< semitones from C to each letter
constexpr int kMiddleC = 60, kDrumChannel = 9;
constexpr int kOctave = 12;          ///< semitones
constexpr double kTolerance = 1e-6;  ///< for comparing times, which have rounding errors

[[noreturn]] void fail(const std::string& location, const std::string& message) {
    throw std::runtime_error(location + ": " + message);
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

/// Reads a "#" or "b" and moves `at` behind it. Returns 1 for a sharp, -1 for a flat, or 0 if there
/// is neither.
int read_accidental(const std::string& text, std::size_t& at) {
    if (at >= text.size() || (text[at] != '#' && text[at] != 'b')) return 0;
    const bool is_sharp = text[at] == '#';
    ++at;
    return is_sharp ? 1 : -1;
}

/// Returns by how many semitones a key signature raises each letter.
std::array<int, 7> key_signature(const std::string& key, const std::string& location) {
    constexpr std::string_view kFifths = "FCGDAEB";
    // How many more sharps a mode has than major.
    const std::map<std::string, int> modes{{"", 0},     {"m", -3},   {"min", -3}, {"mix", -1},
                                           {"dor", -2}, {"phr", -4}, {"lyd", 1}};
    const std::size_t tonic = key.empty() ? kFifths.npos : kFifths.find(key[0]);
    if (tonic == kFifths.npos) fail(location, "unknown key " + key);
    std::size_t at = 1;
    const int accidental = read_accidental(key, at);
    const auto mode = modes.find(key.substr(at));
    if (mode == modes.end()) fail(location, "unknown key " + key);
    // C, the second letter, has no sharps. Each fifth up adds one. Negative numbers are flats.
    const int sharps = static_cast<int>(tonic) - 1 + 7 * accidental + mode->second;
    std::array<int, 7> signature{};
    // Sharps are added in the order of the fifths, flats in the opposite order.
    for (int i = 0; i < std::abs(sharps); ++i) {
        const char letter = sharps > 0 ? kFifths[i % 7] : kFifths[6 - i % 7];
        signature[kLetters.find(letter)] += sharps > 0 ? 1 : -1;
    }
    return signature;
}

/// A chord symbol.
struct Chord {
    double start = 0;
    int root = 0, bass = 0;          ///< semitones from C, up or down, whichever is closer
    std::array<int, 7> intervals{};  ///< semitones above the root for C D E F G A B
};

/// Moves an interval by octaves into the range from 5 semitones down to 6 semitones up.
int nearest_octave(int semitones) { return (semitones + 5 + 2 * kOctave) % kOctave - 5; }

struct Root {
    std::size_t letter;  ///< index in `kLetters`
    int semitones;       ///< above C
};

/// Reads a root such as "F#" in a chord symbol and moves `at` behind it.
Root read_root(const std::string& text, std::size_t& at, const std::string& location) {
    const std::size_t letter = at < text.size() ? kLetters.find(text[at]) : kLetters.npos;
    if (letter == kLetters.npos) fail(location, "unknown chord " + text);
    ++at;
    return {letter, kScale[letter] + read_accidental(text, at)};
}

Chord read_chord(const std::string& text, double start, const std::array<int, 7>& signature,
                 const std::string& location) {
    // Semitones above the root. Chords without a seventh have another note in its place.
    struct ChordType {
        int third, fifth, seventh;
    };
    const std::map<std::string, ChordType> chord_types{
        {"", {4, 7, 12}},     {"m", {3, 7, 12}},     {"7", {4, 7, 10}},   {"m7", {3, 7, 10}},
        {"maj7", {4, 7, 11}}, {"dim", {3, 6, 9}},    {"aug", {4, 8, 12}}, {"sus4", {5, 7, 12}},
        {"sus2", {2, 7, 12}}, {"m7b5", {3, 6, 10}},  {"6", {4, 7, 9}},    {"m6", {3, 7, 9}},
        {"add9", {4, 7, 14}}, {"7sus4", {5, 7, 10}}, {"5", {7, 7, 12}},   {"mmaj7", {3, 7, 11}},
    };
    std::size_t at = 0;
    const auto [letter, root] = read_root(text, at, location);
    const std::size_t slash = text.find('/');
    const auto chord_type = chord_types.find(text.substr(0, slash).substr(at));
    if (chord_type == chord_types.end()) fail(location, "unknown chord " + text);

    Chord chord{start, nearest_octave(root), nearest_octave(root), {}};
    for (std::size_t step = 0; step < 7; ++step) {  // the scale from the root, in this key
        const std::size_t other = (letter + step) % 7;
        chord.intervals[step] = (kScale[other] + signature[other] - root + 2 * kOctave) % kOctave;
    }
    // The notes of the chord replace those of the scale.
    chord.intervals[0] = 0;
    chord.intervals[2] = chord_type->second.third;
    chord.intervals[4] = chord_type->second.fifth;
    chord.intervals[6] = chord_type->second.seventh;
    if (slash != text.npos) {
        at = slash + 1;
        chord.bass = nearest_octave(read_root(text, at, location).semitones);
    }
    return chord;
}

/// How a voice is transposed to the current chord. Transposed voices are written as if each chord
/// were C.
enum class Transposition {
    none,
    to_chord,
    to_closest_inversion,  ///< moves each note of a chord as little as possible
    to_bass,               ///< like `to_chord`, but C is the bass note of a chord such as "D/F#"
};

/// The text of a voice with its macros expanded, and the source line of each character.
struct Voice {
    std::string name;
    Instrument instrument;
    Transposition transposition = Transposition::none;
    std::vector<std::pair<std::string, std::string>> macros;  ///< newest first
    std::string text;
    std::vector<int> lines;

    /// Appends a line of source and replaces the macros in it.
    void append(const std::string& source, int line, int depth = 0) {
        constexpr int kMaxDepth = 8;  // of macros that contain macros
        for (std::size_t at = 0; at < source.size();) {
            const auto macro = std::ranges::find_if(macros, [&](const auto& candidate) {
                return source.compare(at, candidate.first.size(), candidate.first) == 0;
            });
            if (macro != macros.end() && depth < kMaxDepth) {
                append(macro->second, line, depth + 1);
                at += macro->first.size();
                continue;
            }
            // Copy chord symbols and decorations without expanding macros.
            std::size_t end = at + 1;
            if (source[at] == '"' || source[at] == '!') {
                const std::size_t closing = source.find(source[at], end);
                end = closing == source.npos ? source.size() : closing + 1;
            }
            text.append(source, at, end - at);
            lines.resize(text.size(), line);
            at = end;
        }
    }
};

/// The data that all voices share. Times are in whole notes until the piece has been read
/// completely.
struct Score {
    std::string file_name;
    double unit_length = 0.125, bar_length = 1;
    std::array<int, 7> signature{};  ///< see `key_signature`
    std::vector<Chord> chords;
    std::map<double, double> tempos{{0, 0.5}};  ///< start time -> whole notes per second

    /// Returns the last chord that has begun at this time, or null.
    const Chord* chord_at(double time) const {
        const Chord* found = nullptr;
        for (const Chord& chord : chords) {
            if (chord.start <= time + kTolerance) found = &chord;
        }
        return found;
    }
    /// Converts a time in whole notes to seconds.
    double seconds_at(double time) const {
        double seconds = 0;
        for (auto tempo = tempos.begin(); tempo != tempos.end(); ++tempo) {
            const auto& [start, notes_per_second] = *tempo;
            const auto next = std::next(tempo);
            const double end = next == tempos.end() ? time : std::min(time, next->first);
            if (end > start) seconds += (end - start) / notes_per_second;
        }
        return seconds;
    }
};

double read_fraction(const std::string& text) {
    const std::size_t slash = text.find('/');
    const double numerator = std::atof(text.c_str());
    return slash == text.npos ? numerator : numerator / std::atof(text.c_str() + slash + 1);
}

/// Converts a tempo such as "1/4=120" to whole notes per second.
double read_tempo(const std::string& text, const std::string& location) {
    const std::size_t equals = text.find('=');
    if (equals == text.npos) fail(location, "expected a tempo such as 1/4=120, not " + text);
    return read_fraction(text) * std::atof(text.c_str() + equals + 1) / 60;
}

/// Reads the text of a voice and collects its notes.
class VoiceReader {
  public:
    VoiceReader(Score& score, Voice& voice) : score_(score), voice_(voice) {}

    /// Reads the whole voice and returns its length in whole notes.
    double read_notes() {
        while (at_ < voice_.text.size()) read_symbol();
        if (bar_position_ > kTolerance) fail(location(), "the last bar has no bar line");
        std::ranges::stable_sort(voice_.instrument.notes, {}, &Note::start);
        return time_;
    }

  private:
    /// A written note.
    struct Pitch {
        std::size_t letter;  ///< index in `kLetters`
        int accidental;      ///< semitones up
        int octave;          ///< above the one that begins with middle C
    };

    char peek() const { return at_ < voice_.text.size() ? voice_.text[at_] : '\0'; }
    std::string location() const {
        const int line =
            voice_.lines.empty() ? 0 : voice_.lines[std::min(at_, voice_.lines.size() - 1)];
        return score_.file_name + ":" + std::to_string(line) + " (" + voice_.name + ")";
    }
    bool skip(char c) {
        if (peek() != c) return false;
        ++at_;
        return true;
    }
    std::string read_until(char end) {
        const std::size_t found = voice_.text.find(end, at_);
        if (found == std::string::npos) fail(location(), std::string("missing ") + end);
        const std::string inside = voice_.text.substr(at_, found - at_);
        at_ = found + 1;
        return inside;
    }
    int read_number(int fallback) {
        if (!std::isdigit(peek())) return fallback;
        int value = 0;
        for (; std::isdigit(peek()); ++at_) value = value * 10 + (peek() - '0');
        return value;
    }
    /// Reads a length such as "3", "/2", "3/2", "/" or nothing, in unit notes.
    double read_length() {
        double length = read_number(1);
        while (skip('/')) length /= read_number(2);
        return length * score_.unit_length;
    }

    void read_symbol() {
        const char c = peek();
        if (c == ' ' || c == '\n' || c == '\\') {
            ++at_;
        } else if (c == '|' || c == ':') {
            read_bar_line();
        } else if (skip('"')) {
            const std::string chord = read_until('"');
            score_.chords.push_back(read_chord(chord, time_, score_.signature, location()));
        } else if (skip('!')) {
            read_dynamics(read_until('!'));
        } else if (skip('(')) {
            tuplet_size_ = tuplet_remaining_ = read_number(3);
        } else if (skip('.')) {
            is_staccato_ = true;
        } else if (skip('Z')) {
            time_ += read_number(1) * score_.bar_length;
            bar_position_ += score_.bar_length;  // several bars of rest share one bar line
        } else if (is_inline_field()) {
            read_inline_field();
        } else {
            read_notes_or_rest();
        }
    }

    void read_bar_line() {
        const bool ends_repeat = skip(':');
        if (!skip('|')) fail(location(), "expected \"|\" after \":\"");
        // Double bar lines mean the same.
        skip('|');
        skip(']');
        end_bar();
        if (ends_repeat && !has_repeated_) {
            at_ = repeat_from_;
            has_repeated_ = true;
            return;
        }
        const bool starts_repeat = skip(':');
        if (ends_repeat || starts_repeat) {
            repeat_from_ = at_;
            has_repeated_ = false;
        }
    }

    /// Fails if the bar is neither empty nor complete.
    void end_bar() {
        if (bar_position_ > kTolerance &&
            std::abs(bar_position_ - score_.bar_length) > kTolerance) {
            fail(location(), "bar " + std::to_string(bars_ + 1) + " lasts " +
                                 std::to_string(bar_position_ / score_.unit_length) +
                                 " units, not " +
                                 std::to_string(score_.bar_length / score_.unit_length));
        }
        if (bar_position_ > 0) ++bars_;
        bar_position_ = 0;
        accidentals_.clear();
    }

    void read_dynamics(const std::string& name) {
        const std::map<std::string, int> velocities{{"ppp", 30}, {"pp", 42},  {"p", 54},
                                                    {"mp", 66},  {"mf", 78},  {"f", 92},
                                                    {"ff", 106}, {"fff", 120}};
        const auto velocity = velocities.find(name);
        if (velocity != velocities.end()) {
            velocity_ = velocity->second;
        } else if (name == ">") {
            is_accented_ = true;
        } else {
            fail(location(), "unknown mark !" + name + "!");
        }
    }

    /// Whether a field such as "[K:Am]" follows, and not a chord such as "[CEG]".
    bool is_inline_field() const {
        return peek() == '[' && at_ + 2 < voice_.text.size() && voice_.text[at_ + 2] == ':';
    }

    void read_inline_field() {
        skip('[');
        const char field = voice_.text[at_++];
        skip(':');
        const std::string value = read_until(']');
        if (field == 'Q') {
            score_.tempos[time_] = read_tempo(value, location());
        } else if (field == 'K') {
            score_.signature = key_signature(value, location());
        } else {
            fail(location(), std::string("the field ") + field + ": can't change within a voice");
        }
    }

    Pitch read_pitch() {
        std::optional<int> accidental;
        for (; peek() == '^' || peek() == '_' || peek() == '='; ++at_) {
            if (!accidental) accidental = 0;
            if (peek() == '^') ++*accidental;
            if (peek() == '_') --*accidental;
        }
        const char c = peek();
        const std::size_t letter = kLetters.find(static_cast<char>(std::toupper(c)));
        if (c == '\0' || letter == kLetters.npos) {
            fail(location(), std::string("unexpected ") + (c ? c : '?'));
        }
        ++at_;
        int octave = std::islower(c) ? 1 : 0;
        for (; peek() == '\'' || peek() == ','; ++at_) octave += peek() == '\'' ? 1 : -1;
        if (accidental) accidentals_[letter] = *accidental;
        return {letter, current_accidental(letter), octave};
    }

    /// Returns by how many semitones a letter is raised: by its last accidental in the bar, or else
    /// according to the key.
    int current_accidental(std::size_t letter) const {
        const auto last = accidentals_.find(letter);
        if (last != accidentals_.end()) return last->second;
        // Transposed voices are written in C, and drums have no key.
        const bool has_key_signature = voice_.transposition == Transposition::none &&
                                       voice_.instrument.channel != kDrumChannel;
        return has_key_signature ? score_.signature[letter] : 0;
    }

    /// Returns the MIDI number of a written note, after its transposition to the current chord.
    int sounding_key(const Pitch& pitch) const {
        const int octave_start = kMiddleC + kOctave * pitch.octave;
        if (voice_.transposition == Transposition::none)
            return octave_start + kScale[pitch.letter] + pitch.accidental;
        const Chord* chord = score_.chord_at(time_);
        if (!chord)
            fail(location(), "this voice follows the chords, but no chord has been given yet");
        const bool is_root = pitch.letter == 0;  // written as C
        const bool is_bass = is_root && voice_.transposition == Transposition::to_bass;
        return octave_start + (is_bass ? chord->bass : chord->root) +
               chord->intervals[pitch.letter] + pitch.accidental;
    }

    /// Reads the keys of a chord in brackets or of a single note. Returns none for a rest.
    std::vector<int> read_keys() {
        if (skip('z')) return {};
        if (!skip('[')) return {sounding_key(read_pitch())};
        std::vector<int> keys;
        while (!skip(']')) keys.push_back(sounding_key(read_pitch()));
        if (voice_.transposition == Transposition::to_closest_inversion) {
            keys = closest_inversion(std::move(keys));
            last_chord_ = keys;
        }
        return keys;
    }

    void read_notes_or_rest() {
        const std::vector<int> keys = read_keys();
        double duration = read_length();
        if (tuplet_remaining_ > 0) {
            duration *= tuplet_factor(tuplet_size_);
            --tuplet_remaining_;
        }
        duration *= read_broken_rhythm();
        for (const int key : keys) add_note(key, duration);
        tied_keys_.clear();
        if (skip('-')) tied_keys_ = keys;
        time_ += duration;
        bar_position_ += duration;
        is_staccato_ = is_accented_ = false;
    }

    /// Returns the factor for the length of a tuplet's notes: they take the time of the next lower
    /// power of two, but two notes take the time of three.
    static double tuplet_factor(int notes) {
        if (notes == 2) return 1.5;
        return (notes > 4 ? 4.0 : 2.0) / notes;
    }

    /// Returns the inversion of a chord that is closest to the previous chord. The distance from
    /// the written notes counts as well, so that the chords don't drift away.
    std::vector<int> closest_inversion(std::vector<int> written) const {
        std::ranges::sort(written);
        const std::vector<int>& previous =
            last_chord_.size() == written.size() ? last_chord_ : written;
        const auto distance = [](const std::vector<int>& a, const std::vector<int>& b) {
            int sum = 0;
            for (std::size_t i = 0; i < a.size(); ++i) sum += std::abs(a[i] - b[i]);
            return sum;
        };
        const auto cost = [&](const std::vector<int>& chord) {
            return 3 * distance(chord, previous) + distance(chord, written);
        };
        std::vector<int> best = written, raised = written, lowered = written;
        for (std::size_t i = 1; i < written.size(); ++i) {
            raised.front() += kOctave;
            std::ranges::sort(raised);
            if (cost(raised) < cost(best)) best = raised;
            lowered.back() -= kOctave;
            std::ranges::sort(lowered);
            if (cost(lowered) < cost(best)) best = lowered;
        }
        return best;
    }

    /// Reads a broken rhythm: "a>b" makes `a` 1.5 times and `b` 0.5 times as long, "a<b" the
    /// reverse. Returns the factor for the note in front of the sign.
    double read_broken_rhythm() {
        const double current_factor = std::exchange(next_factor_, 1);
        while (peek() == ' ') ++at_;
        if (skip('>')) {
            next_factor_ = 0.5;
            return 1.5;
        }
        if (skip('<')) {
            next_factor_ = 1.5;
            return 0.5;
        }
        return current_factor;
    }

    /// Adds a note, or lengthens the previous note of this key if they are tied.
    void add_note(int key, double length) {
        std::vector<Note>& notes = voice_.instrument.notes;
        if (std::ranges::find(tied_keys_, key) != tied_keys_.end()) {
            const auto tied_note = std::find_if(notes.rbegin(), notes.rend(),
                                                [&](const Note& note) { return note.key == key; });
            tied_note->length += length;
            return;
        }
        notes.push_back({time_, is_staccato_ ? length * 0.5 : length, key,
                         std::min(velocity_ + emphasis(), 127)});
    }

    /// Returns how much louder the current note is than written: accented notes and those at the
    /// start of a bar are louder, those between the beats are quieter.
    int emphasis() const {
        constexpr int kAccent = 16, kFirstBeat = 5, kOffBeat = -6;
        constexpr double kBeat = 0.25;
        // Added so that a beat isn't taken for the end of the previous one.
        constexpr double kRounding = 1e-9;
        if (is_accented_) return kAccent;
        if (bar_position_ < kTolerance) return kFirstBeat;
        const double beat_position = std::fmod(bar_position_ + kRounding, kBeat);
        return beat_position < kTolerance ? 0 : kOffBeat;
    }

    Score& score_;
    Voice& voice_;
    std::size_t at_ = 0, repeat_from_ = 0;
    bool has_repeated_ = false, is_staccato_ = false, is_accented_ = false;
    int bars_ = 0, velocity_ = 80, tuplet_size_ = 0, tuplet_remaining_ = 0;
    double time_ = 0, bar_position_ = 0, next_factor_ = 1;
    std::map<std::size_t, int> accidentals_;
    std::vector<int> tied_keys_, last_chord_;
};

void read_directive(const std::string& line, Voice& voice, const std::string& location) {
    const std::map<std::string, Transposition> transpositions{
        {"chords", Transposition::to_chord},
        {"close", Transposition::to_closest_inversion},
        {"bass", Transposition::to_bass}};
    const std::vector<std::string> words = words_of(line);
    const auto number = [&](std::size_t i) {
        if (i >= words.size()) fail(location, "a number is missing");
        return std::atoi(words[i].c_str());
    };
    const std::string keyword = words.size() > 1 ? words[1] : "";
    if (words[0] == "%%MIDI" && keyword == "program") {
        voice.instrument.program = number(2);
    } else if (words[0] == "%%MIDI" && keyword == "channel") {
        voice.instrument.channel = number(2) - 1;
    } else if (words[0] == "%%MIDI" && keyword == "control") {
        voice.instrument.controls.emplace_back(number(2), number(3));
    } else if (words[0] == "%%follow" && transpositions.contains(keyword)) {
        voice.transposition = transpositions.at(keyword);
    } else {
        fail(location, "unknown directive " + line);
    }
}

/// Returns the voice with this name. A new one starts with the settings in `shared`.
Voice& find_or_add_voice(const std::string& name, std::deque<Voice>& voices, const Voice& shared) {
    for (Voice& voice : voices) {
        if (voice.name == name) return voice;
    }
    voices.push_back(shared);
    voices.back().name = name;
    return voices.back();
}

/// A piece before its notes have been read.
struct ParsedTune {
    Score score;
    Voice defaults;            ///< settings before the first voice, which apply to all voices
    std::deque<Voice> voices;  ///< a deque, so that pointers to voices stay valid
    double volume_db = 0;
};

void add_macro(const std::string& text, Voice& voice, const std::string& location) {
    const std::size_t equals = text.find('=');
    if (equals == text.npos) fail(location, "expected a macro such as ~a=C2 E2, not " + text);
    voice.macros.insert(voice.macros.begin(),
                        {trimmed(text.substr(0, equals)), trimmed(text.substr(equals + 1))});
}

/// Reads a field such as "K:Am". Returns the voice to which the next lines belong.
Voice* read_field(const std::string& line, ParsedTune& piece, Voice* voice,
                  const std::string& location) {
    // Fields that don't affect the sound: number, title, composer, notes.
    constexpr std::string_view kIgnoredFields = "XTCN";
    const std::string value = trimmed(line.substr(2));
    switch (line[0]) {
        case 'M':
            piece.score.bar_length = read_fraction(value);
            break;
        case 'L':
            piece.score.unit_length = read_fraction(value);
            break;
        case 'Q':
            piece.score.tempos[0] = read_tempo(value, location);
            break;
        case 'K':
            piece.score.signature = key_signature(value, location);
            break;
        case 'V':
            return &find_or_add_voice(value, piece.voices, piece.defaults);
        case 'm':
            add_macro(value, *voice, location);
            break;
        default:
            if (kIgnoredFields.find(line[0]) == kIgnoredFields.npos)
                fail(location, "unknown field " + line);
    }
    return voice;
}

ParsedTune read_piece(const std::filesystem::path& file) {
    constexpr std::string_view kVolumeDirective = "%%level ";
    ParsedTune piece;
    piece.score.file_name = file.string();
    Voice* voice = &piece.defaults;
    std::istringstream in(read_file(file));
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        const std::string location = piece.score.file_name + ":" + std::to_string(++number);
        if (line.starts_with(kVolumeDirective)) {
            piece.volume_db = std::atof(line.c_str() + kVolumeDirective.size());
            continue;
        }
        if (line.starts_with("%%")) {
            read_directive(line, *voice, location);
            continue;
        }
        const bool is_in_header = voice == &piece.defaults;
        line = line.substr(0, line.find('%'));
        if (line.size() >= 2 && line[1] == ':' && line[0] != '|') {
            voice = read_field(line, piece, voice, location);
        } else if (!is_in_header) {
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
    for (const bool is_transposed : {false, true}) {
        std::ranges::stable_sort(score.chords, {}, &Chord::start);
        for (Voice& voice : voices) {
            if ((voice.transposition != Transposition::none) != is_transposed) continue;
            score.signature = signature;  // the previous voice may have changed the key
            const double length = VoiceReader(score, voice).read_notes();
            if (end > 0 && length > 0 && std::abs(length - end) > kTolerance) {
                fail(score.file_name, "the voice " + voice.name + " ends after " +
                                          std::to_string(length / score.bar_length) +
                                          " bars, but the others end after " +
                                          std::to_string(end / score.bar_length));
            }
            end = std::max(end, length);
        }
    }
    return end;
}

/// Gives each voice its own channel, except for drums, which share one.
void assign_channels(std::deque<Voice>& voices) {
    int next = 0;
    for (Voice& voice : voices) {
        if (voice.instrument.channel == kDrumChannel) continue;
        if (next == kDrumChannel) ++next;
        voice.instrument.channel = next++;
    }
}

}  // namespace

Tune read_abc(const std::filesystem::path& file) {
    ParsedTune piece = read_piece(file);
    const Score& score = piece.score;
    const double end = read_voices(piece.score, piece.voices);
    assign_channels(piece.voices);

    Tune tune{.instruments = {}, .seconds = score.seconds_at(end), .volume_db = piece.volume_db};
    for (Voice& voice : piece.voices) {
        for (Note& note : voice.instrument.notes) {
            const double start = score.seconds_at(note.start);
            note.length = score.seconds_at(note.start + note.length) - start;
            note.start = start;
        }
        tune.instruments.push_back(std::move(voice.instrument));
    }
    return tune;
}

}  // namespace bake
