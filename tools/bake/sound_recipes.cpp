/*
 * Turns text recipes into sampled sounds. Reading only splits the lines into words and remembers
 * where each came from; the meaning of a line is checked when its recipe is rendered, so errors in
 * a layer appear then. Rendering starts with a buffer of fixed length, and the lines add to it in
 * the order of the recipe: synthesised layers sample by sample through oscillator, filters and
 * envelope, instrument layers as a small tune that is rendered and mixed in. An echo works on what
 * the buffer holds at that point. Trimming and then volume adjustment come last, because both
 * depend on the complete mix.
 */
#include "bake/sound_recipes.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"

namespace bake {
namespace {

constexpr double kFullCircle = 2 * std::numbers::pi;

/// A value that changes during a layer and passes through several points: "880>1760".
struct Curve {
    std::vector<double> points{0};

    // The points are spread evenly over the layer, with straight lines between them. For points 0,
    // 10 and 20, a fraction of 0.75 gives position 1.5, which is halfway from 10 to 20, so 15.
    // There must be at least one point, which parse_curve ensures.
    double at(double fraction) const {
        const double position =
            std::clamp(fraction, 0.0, 1.0) * static_cast<double>(points.size() - 1);
        const auto first = static_cast<std::size_t>(position);
        // At fraction 1, and for a curve with a single point, there is no next point to
        // interpolate to.
        if (first + 1 >= points.size()) return points.back();
        return std::lerp(points[first], points[first + 1], position - static_cast<double>(first));
    }
};

double parse_number(const std::string& word, const std::string& location) {
    char* end = nullptr;
    const double number = std::strtod(word.c_str(), &end);
    // The whole word must be used up, so "1.5x" is an error and not 1.5.
    if (word.empty() || *end)
        throw std::runtime_error(location + ": expected a number, not " + word);
    return number;
}

Curve parse_curve(const std::string& word, const std::string& location) {
    // Starts without points, because the default of the type is a single 0 that would otherwise
    // come before the parsed ones.
    Curve curve{{}};
    std::istringstream in(word);
    for (std::string point; std::getline(in, point, '>');) {
        curve.points.push_back(parse_number(point, location));
    }
    if (curve.points.empty()) curve.points = {0};
    return curve;
}

/// One line of a recipe.
struct Layer {
    std::string source;
    Curve pitch;
    double start = 0, length = 0.2, attack = 0.002, fade = 2;
    double volume = 1, pan = 0;
    Curve low_pass{{20000}}, high_pass{{0}};  ///< cutoff frequencies of the filters in Hz
    double vibrato = 0, vibrato_rate = 6;     ///< semitones
    double tremolo = 0, tremolo_rate = 12;    ///< 0 to 1
    // The ratio is relative to the pitch of the layer, so the second oscillator follows its glides
    // and vibrato. The modulation has no effect while the depth is 0.
    double ratio = 0, depth = 0;  ///< of a second oscillator that modulates the first one
    int repetitions = 1;
    double repeat_seconds = 0.1;  ///< between the repetitions
    double repeat_semitones = 0;  ///< from one repetition to the next
    int program = 0;              ///< instrument of the soundfont
};

// After the source and the pitch, the words are pairs of a key and a value in any order. If a key
// occurs twice, the later value counts. The name of the source is not checked here, but in wave().
Layer read_layer(const Recipe::Line& line) {
    const std::vector<std::string>& words = line.words;
    const std::string& location = line.location;
    if (words.size() < 2)
        throw std::runtime_error(location +
                                 ": a layer needs a source and a pitch, such as \"sine 440\"");
    Layer layer;
    layer.source = words[0];
    layer.pitch = parse_curve(words[1], location);
    // The pointers lead into the local layer, so that one lookup both recognises a key and finds
    // the field to fill. They must not be kept after this function.
    const std::map<std::string, double*> numbers{
        {"at", &layer.start},
        {"for", &layer.length},
        {"attack", &layer.attack},
        {"fade", &layer.fade},
        {"loud", &layer.volume},
        {"pan", &layer.pan},
        {"vibrato", &layer.vibrato},
        {"vibrato-rate", &layer.vibrato_rate},
        {"tremolo", &layer.tremolo},
        {"tremolo-rate", &layer.tremolo_rate},
        {"ratio", &layer.ratio},
        {"depth", &layer.depth},
        {"every", &layer.repeat_seconds},
        {"step", &layer.repeat_semitones},
    };
    for (std::size_t i = 2; i < words.size(); i += 2) {
        const std::string& key = words[i];
        if (i + 1 >= words.size())
            throw std::runtime_error(location + ": a value is missing after " + key);
        const std::string& value = words[i + 1];
        if (const auto found = numbers.find(key); found != numbers.end()) {
            *found->second = parse_number(value, location);
        } else if (key == "low" || key == "high") {
            (key == "low" ? layer.low_pass : layer.high_pass) = parse_curve(value, location);
        } else if (key == "times") {
            // Fractions are cut off, so 2.9 gives two repetitions. With 0 or less, the layer adds
            // no sound.
            layer.repetitions = static_cast<int>(parse_number(value, location));
        } else if (key == "program") {
            layer.program = static_cast<int>(parse_number(value, location));
        } else {
            throw std::runtime_error(location + ": unknown word " + key);
        }
    }
    return layer;
}

/// Noise that is the same in each run.
class Noise {
  public:
    double next() {
        // Relies on unsigned arithmetic wrapping around at 32 bits. Changing the constants or the
        // initial state changes every sound with noise.
        state_ = state_ * 1664525u + 1013904223u;
        // The upper 24 bits, divided by 2^23, give values from 0 to just below 2, which are then
        // moved to the range from -1 to just below 1.
        return static_cast<double>(state_ >> 8) / (1 << 23) - 1;
    }

  private:
    std::uint32_t state_ = 1;
};

// The phase counts in cycles, not radians. Square and saw reach only 0.6, while sine and triangle
// reach 1. Noise ignores the phase and thus the pitch.
double wave(const std::string& source, double phase, Noise& noise, const std::string& location) {
    // Rounding down also works for a negative phase, which modulation can cause: -0.25 becomes
    // 0.75.
    const double cycle = phase - std::floor(phase);
    if (source == "sine") return std::sin(kFullCircle * cycle);
    if (source == "triangle") return 1 - 4 * std::abs(cycle - 0.5);
    if (source == "square") return cycle < 0.5 ? 0.6 : -0.6;
    if (source == "saw") return 1.2 * cycle - 0.6;
    if (source == "noise") return noise.next();
    throw std::runtime_error(location + ": unknown source " + source);
}

/// A low-pass or high-pass filter with 12 dB per octave.
class Filter {
  public:
    // Two smoothing steps in a row, each moving its state towards its input by the same weight.
    // The state carries over from sample to sample, so an object must serve only one signal and
    // only one of the two filter types.
    double low_pass(double in, double hertz) {
        const double weight = filter_weight(hertz);
        first_ += weight * (in - first_);
        second_ += weight * (first_ - second_);
        return second_;
    }
    // Subtracts the low frequencies from the input. A cutoff of 0 passes the input through
    // unchanged.
    double high_pass(double in, double hertz) { return hertz <= 0 ? in : in - low_pass(in, hertz); }

  private:
    static double filter_weight(double hertz) {
        return 1 - std::exp(-kFullCircle * std::min(hertz, 20000.0) / kSoundRate);
    }
    double first_ = 0, second_ = 0;
};

/// Adds a sample to both channels. `pan` is -1 for only the left channel, 1 for only the right one,
/// and 0 for both.
void add_sample(Sound& sound, double start, std::size_t i, double value, double pan) {
    // Samples of the two channels alternate, so a frame takes two of them. What reaches past the
    // end of the buffer is dropped.
    const std::size_t frame = static_cast<std::size_t>(start * kSoundRate) + i;
    if (frame >= sound.frames()) return;
    // In the middle, both channels get the full value. Panning only makes the opposite side
    // quieter: 0.5 gives 0.5 on the left and 1 on the right.
    sound.samples[2 * frame] += static_cast<float>(value * std::min(1.0, 1 - pan));
    sound.samples[2 * frame + 1] += static_cast<float>(value * std::min(1.0, 1 + pan));
}

/// Adds one repetition of a layer.
void add_repetition(Sound& sound, const Layer& layer, int repetition, const std::string& location) {
    const double start = layer.start + repetition * layer.repeat_seconds;
    const double transposed = std::exp2(repetition * layer.repeat_semitones / 12);
    // Noise, filters and phases start afresh, so each repetition has the same noise and no
    // remainder of the one before.
    Noise noise;
    Filter low_filter, high_filter;
    double phase = 0, modulation_phase = 0;
    const auto count = static_cast<std::size_t>(layer.length * kSoundRate);
    for (std::size_t i = 0; i < count; ++i) {
        const double seconds = static_cast<double>(i) / kSoundRate,
                     fraction = seconds / layer.length;
        const double vibrato =
            std::exp2(layer.vibrato * std::sin(kFullCircle * layer.vibrato_rate * seconds) / 12);
        const double hertz = layer.pitch.at(fraction) * transposed * vibrato;
        modulation_phase += hertz * layer.ratio / kSoundRate;
        // The phase is summed up from the current pitch instead of multiplying pitch by time,
        // which would make the wave jump whenever the pitch changes.
        phase += hertz / kSoundRate;
        // The depth is in radians and is divided by a full circle to match the phase in cycles. It
        // falls to 0 over the layer, so the tone becomes purer towards its end.
        const double modulation =
            layer.depth * (1 - fraction) * std::sin(kFullCircle * modulation_phase) / kFullCircle;
        double value = wave(layer.source, phase + modulation, noise, location);
        value = high_filter.high_pass(low_filter.low_pass(value, layer.low_pass.at(fraction)),
                                      layer.high_pass.at(fraction));
        // A linear rise followed by a falling power curve: with a fade of 2, a quarter of the
        // volume is left halfway. The order of the arguments of min matters for an attack of 0,
        // where the first sample computes 0 / 0: a NaN as the second argument yields 1.
        value *= std::min(1.0, seconds / layer.attack) * std::pow(1 - fraction, layer.fade);
        // The factor swings between 1 - tremolo and 1, so tremolo only ever lowers the volume if
        // it is from 0 to 1.
        value *=
            1 - layer.tremolo * (0.5 + 0.5 * std::sin(kFullCircle * layer.tremolo_rate * seconds));
        add_sample(sound, start, i, value * layer.volume, layer.pan);
    }
}

/// Adds notes of a real instrument. Their pitch is a MIDI note number.
void add_instrument_notes(Sound& sound, const Layer& layer) {
    constexpr int kVelocity = 100;
    constexpr double kLeft = -1, kRight = 1;
    Tune tune;
    Instrument& instrument = tune.instruments.emplace_back();
    instrument.program = layer.program;
    for (int repetition = 0; repetition < layer.repetitions; ++repetition) {
        const double start = layer.start + repetition * layer.repeat_seconds;
        // The points of the pitch are not a glide here but notes that start together: "60>64>67"
        // is a chord.
        for (const double key : layer.pitch.points) {
            const int rounded_key =
                static_cast<int>(std::lround(key + repetition * layer.repeat_semitones));
            instrument.notes.push_back({start, layer.length, rounded_key, kVelocity});
        }
    }
    const Sound instrument_sound =
        render_tune(tune, static_cast<double>(sound.frames()) / kSoundRate, Playback::once);
    // Scales the notes so that their loudest sample gets the volume of the layer, however loud the
    // instrument is. The tiny initial value avoids a division by zero if the result is silent.
    float loudest = 1e-6f;
    for (const float sample : instrument_sound.samples)
        loudest = std::max(loudest, std::abs(sample));
    for (std::size_t i = 0; i < std::min(instrument_sound.frames(), sound.frames()); ++i) {
        // The start is 0 because the tune already contains the start times. Each call fills just
        // one channel, which keeps the stereo image of the instrument.
        add_sample(sound, 0, i, instrument_sound.samples[2 * i] * layer.volume / loudest, kLeft);
        add_sample(sound, 0, i, instrument_sound.samples[2 * i + 1] * layer.volume / loudest,
                   kRight);
    }
}

/// Adds an echo that gets quieter.
void add_echo(Sound& sound, double delay, double volume) {
    // A whole number of frames, so that left samples are echoed on the left and right ones on the
    // right.
    const std::size_t shift = kChannels * static_cast<std::size_t>(delay * kSoundRate);
    for (std::size_t i = shift; i < sound.samples.size(); ++i) {
        // Going forwards in place, the earlier sample already contains its own echo, so the echoes
        // repeat: a volume of 0.5 gives 0.5, 0.25, 0.125 and so on.
        sound.samples[i] += static_cast<float>(volume) * sound.samples[i - shift];
    }
}

/// Cuts off the silence at the end and fades out the last part.
void trim_silence(Sound& sound) {
    float loudest = 0;
    for (const float sample : sound.samples) loudest = std::max(loudest, std::abs(sample));
    const float silence = loudest * 0.015f;
    std::size_t end = sound.samples.size();
    // Removes whole frames, and only if both channels are quieter than 1.5% of the peak. At least
    // one frame remains. In a completely silent sound the limit is 0 and no sample is below it, so
    // it keeps its length.
    while (end > kChannels && std::abs(sound.samples[end - 1]) < silence &&
           std::abs(sound.samples[end - 2]) < silence) {
        end -= kChannels;
    }
    sound.samples.resize(end);
    // Must follow the cut, since it is the new end that has to fade.
    fade_out(sound, 0.01);
}

}  // namespace

// Leaves out the locations, and comments and spacing are already gone after reading. The text
// therefore stays the same when a recipe merely moves within its file.
std::string Recipe::text() const {
    std::string all = name;
    for (const Line& line : layers) {
        all += '\n';
        for (const std::string& word : line.words) all += word + ' ';
    }
    return all;
}

bool Recipe::is_background() const { return name.starts_with("air_"); }

// Looks for the word alone, so even "pan 0" makes a sound stereo.
int Recipe::channel_count() const {
    const auto is_panned = [](const Line& line) {
        return std::ranges::count(line.words, "pan") > 0;
    };
    return std::ranges::any_of(layers, is_panned) ? 2 : 1;
}

std::vector<Recipe> read_recipes(const std::filesystem::path& file) {
    std::vector<Recipe> recipes;
    std::istringstream in(read_file(file));
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        // Counts empty lines and comments too, so that the number matches the line in an editor.
        const std::string location = file.string() + ":" + std::to_string(++number);
        std::istringstream rest(line.substr(0, line.find('#')));
        std::vector<std::string> words;
        for (std::string word; rest >> word;) words.push_back(word);
        if (words.empty()) continue;
        if (words[0] == "sound" && words.size() == 2) {
            recipes.push_back({words[1], {}});
        } else if (recipes.empty()) {
            throw std::runtime_error(location + ": a sound must start with \"sound NAME\"");
        } else {
            recipes.back().layers.push_back({location, std::move(words)});
        }
    }
    return recipes;
}

// An echo applies only to the lines above it. The level may stand anywhere, and the last one
// counts.
Sound render_recipe(const Recipe& recipe) {
    constexpr double kMaxSeconds = 6, kBackgroundSeconds = 10;  // before the silence is cut off
    constexpr double kHeadroom = 15;                            // decibels
    constexpr double kLoudest = 1;  // the volume of the loudest part counts
    Sound sound;
    sound.resize(recipe.is_background() ? kBackgroundSeconds : kMaxSeconds);
    double level = 0;
    for (const Recipe::Line& line : recipe.layers) {
        const std::vector<std::string>& words = line.words;
        if (words[0] == "echo" && words.size() == 3) {
            add_echo(sound, parse_number(words[1], line.location),
                     parse_number(words[2], line.location));
            continue;
        }
        if (words[0] == "level" && words.size() == 2) {
            level = parse_number(words[1], line.location);
            continue;
        }
        const Layer layer = read_layer(line);
        if (layer.source == "play") {
            add_instrument_notes(sound, layer);
            continue;
        }
        for (int repetition = 0; repetition < layer.repetitions; ++repetition)
            add_repetition(sound, layer, repetition, line.location);
    }
    trim_silence(sound);
    // Runs after trimming, so the removed end does not influence the measurement. A level of 3
    // reduces the headroom from 15 to 12 decibels.
    normalise_volume(sound, kHeadroom - level, kLoudest);
    return sound;
}

}  // namespace bake
