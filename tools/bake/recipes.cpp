/*
 * Synthesises sound effects from a text file. Reading only splits the text into recipes with lines
 * of words. The words get their meaning when a recipe is cooked, so mistakes in a layer surface
 * there, with the file and line they come from. Cooking goes through the lines from top to bottom
 * and mixes each layer into one stereo buffer, either sample by sample from an oscillator or with
 * an instrument. At the end, the buffer is trimmed and levelled.
 */
#include "bake/recipes.h"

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

constexpr double kTurn = 2 * std::numbers::pi;

/// A value that changes during a layer and passes through several points: "880>1760".
struct Glide {
    std::vector<double> points{0};

    // Interpolates linearly between evenly spaced points. With three points, part 0.75 gives place
    // 1.5, halfway from the second to the third. The list must not be empty.
    double at(double part) const {
        const double place = std::clamp(part, 0.0, 1.0) * static_cast<double>(points.size() - 1);
        const auto first = static_cast<std::size_t>(place);
        if (first + 1 >= points.size()) return points.back();
        return std::lerp(points[first], points[first + 1], place - static_cast<double>(first));
    }
};

double number_of(const std::string& word, const std::string& place) {
    char* end = nullptr;
    const double number = std::strtod(word.c_str(), &end);
    if (word.empty() || *end) throw std::runtime_error(place + ": expected a number, not " + word);
    return number;
}

Glide glide_of(const std::string& word, const std::string& place) {
    // Starts without the default point 0, which would otherwise come before the others.
    Glide glide{{}};
    std::istringstream in(word);
    for (std::string point; std::getline(in, point, '>');) {
        glide.points.push_back(number_of(point, place));
    }
    if (glide.points.empty()) glide.points = {0};
    return glide;
}

/// One line of a recipe.
struct Layer {
    std::string source;
    // In Hz for the oscillators. For the source "play", the points are MIDI keys that sound
    // together.
    Glide pitch;
    // The times are in seconds, but fade is an exponent: with 2, a quarter of the amplitude is
    // left after half of the length.
    double start = 0, length = 0.2, attack = 0.002, fade = 2;
    double loud = 1, pan = 0;
    Glide low{{20000}}, high{{0}};          ///< cutoff frequencies of the filters in Hz
    double vibrato = 0, vibrato_rate = 6;   ///< semitones
    double tremolo = 0, tremolo_rate = 12;  ///< 0 to 1
    double ratio = 0, depth = 0;            ///< of a second oscillator that modulates the first one
    int times = 1;
    double every = 0.1,
           step = 0;  ///< of repetitions: seconds between them, and semitones from one to the next
    int program = 0;  ///< instrument of the soundfont
};

Layer layer_of(const Recipe::Line& line) {
    const std::vector<std::string>& words = line.words;
    const std::string& place = line.place;
    if (words.size() < 2)
        throw std::runtime_error(place +
                                 ": a layer needs a source and a pitch, such as \"sine 440\"");
    Layer layer;
    layer.source = words[0];
    layer.pitch = glide_of(words[1], place);
    const std::map<std::string, double*> plain{
        {"at", &layer.start},        {"for", &layer.length},
        {"attack", &layer.attack},   {"fade", &layer.fade},
        {"loud", &layer.loud},       {"pan", &layer.pan},
        {"vibrato", &layer.vibrato}, {"vibrato-rate", &layer.vibrato_rate},
        {"tremolo", &layer.tremolo}, {"tremolo-rate", &layer.tremolo_rate},
        {"ratio", &layer.ratio},     {"depth", &layer.depth},
        {"every", &layer.every},     {"step", &layer.step},
    };
    for (std::size_t i = 2; i < words.size(); i += 2) {
        const std::string& key = words[i];
        if (i + 1 >= words.size())
            throw std::runtime_error(place + ": a value is missing after " + key);
        const std::string& value = words[i + 1];
        if (const auto found = plain.find(key); found != plain.end()) {
            *found->second = number_of(value, place);
        } else if (key == "low" || key == "high") {
            (key == "low" ? layer.low : layer.high) = glide_of(value, place);
        } else if (key == "times") {
            // Fractions are cut off. With 0 or less, the layer is silent.
            layer.times = static_cast<int>(number_of(value, place));
        } else if (key == "program") {
            layer.program = static_cast<int>(number_of(value, place));
        } else {
            throw std::runtime_error(place + ": unknown word " + key);
        }
    }
    return layer;
}

/// Noise that is the same in each run.
class Noise {
  public:
    double next() {
        state_ = state_ * 1664525u + 1013904223u;
        // The upper 24 bits, divided by 2^23, give 0 to just below 2, which becomes -1 to just
        // below 1. The lowest bits of such a generator repeat after a few steps.
        return static_cast<double>(state_ >> 8) / (1 << 23) - 1;
    }

  private:
    std::uint32_t state_ = 1;
};

double wave(const std::string& source, double phase, Noise& noise, const std::string& place) {
    const double part = phase - std::floor(phase);
    if (source == "sine") return std::sin(kTurn * part);
    if (source == "triangle") return 1 - 4 * std::abs(part - 0.5);
    if (source == "square") return part < 0.5 ? 0.6 : -0.6;
    if (source == "saw") return 1.2 * part - 0.6;
    if (source == "noise") return noise.next();
    throw std::runtime_error(place + ": unknown source " + source);
}

/// A low-pass or high-pass filter with 12 dB per octave.
class Filter {
  public:
    // Two smoothing steps in a row: each moves its value towards its input by the same share. The
    // values carry over from sample to sample, so each signal needs its own filter.
    double low(double in, double hertz) {
        const double share = share_of(hertz);
        first_ += share * (in - first_);
        second_ += share * (first_ - second_);
        return second_;
    }
    double high(double in, double hertz) { return hertz <= 0 ? in : in - low(in, hertz); }

  private:
    static double share_of(double hertz) {
        return 1 - std::exp(-kTurn * std::min(hertz, 20000.0) / kSoundRate);
    }
    double first_ = 0, second_ = 0;
};

// Panning only turns down the opposite side: 0.5 gives half the value on the left and all of it on
// the right. Whatever lies beyond the end of the sound is dropped.
void add(Sound& sound, double start, std::size_t i, double value, double pan) {
    const std::size_t frame = static_cast<std::size_t>(start * kSoundRate) + i;
    if (frame >= sound.frames()) return;
    sound.samples[2 * frame] += static_cast<float>(value * std::min(1.0, 1 - pan));
    sound.samples[2 * frame + 1] += static_cast<float>(value * std::min(1.0, 1 + pan));
}

/// Adds one repetition of a layer.
void strike(Sound& sound, const Layer& layer, int time, const std::string& place) {
    const double start = layer.start + time * layer.every;
    // Twelve semitones double the pitch. With a step of 6, the third repetition has time 2 and
    // sounds an octave higher.
    const double transposed = std::exp2(time * layer.step / 12);
    // Fresh noise, filters and phases make the repetitions alike except for their pitch.
    Noise noise;
    Filter lows, highs;
    double phase = 0, bend_phase = 0;
    const auto count = static_cast<std::size_t>(layer.length * kSoundRate);
    for (std::size_t i = 0; i < count; ++i) {
        const double seconds = static_cast<double>(i) / kSoundRate, part = seconds / layer.length;
        const double bent =
            std::exp2(layer.vibrato * std::sin(kTurn * layer.vibrato_rate * seconds) / 12);
        const double hertz = layer.pitch.at(part) * transposed * bent;
        // The phases add up from sample to sample, because the pitch can change. Pitch times
        // elapsed time would give wrong frequencies during a glide.
        bend_phase += hertz * layer.ratio / kSoundRate;
        phase += hertz / kSoundRate;
        // Depth is the largest shift of the phase in radians, divided by kTurn to get turns. It
        // shrinks to 0 towards the end, so the overtones fade faster than the tone itself.
        const double bend = layer.depth * (1 - part) * std::sin(kTurn * bend_phase) / kTurn;
        double value = wave(layer.source, phase + bend, noise, place);
        value = highs.high(lows.low(value, layer.low.at(part)), layer.high.at(part));
        value *= std::min(1.0, seconds / layer.attack) * std::pow(1 - part, layer.fade);
        // A tremolo of 0.4 swings the volume between 0.6 and 1.
        value *= 1 - layer.tremolo * (0.5 + 0.5 * std::sin(kTurn * layer.tremolo_rate * seconds));
        add(sound, start, i, value * layer.loud, layer.pan);
    }
}

/// Adds notes of a real instrument. Their pitch is a MIDI note number.
void play(Sound& sound, const Layer& layer) {
    Tune tune;
    Instrument& instrument = tune.instruments.emplace_back();
    instrument.program = layer.program;
    for (int time = 0; time < layer.times; ++time) {
        const double start = layer.start + time * layer.every;
        for (const double key : layer.pitch.points) {
            const int sounding = static_cast<int>(std::lround(key + time * layer.step));
            instrument.notes.push_back({start, layer.length, sounding, 100});
        }
    }
    const Sound played = perform(tune, static_cast<double>(sound.frames()) / kSoundRate, false);
    // The loudest sample is scaled to the layer's loudness, whatever the instrument's own volume.
    // The tiny minimum avoids a division by 0 for silence.
    float loudest = 1e-6f;
    for (const float sample : played.samples) loudest = std::max(loudest, std::abs(sample));
    for (std::size_t i = 0; i < std::min(played.frames(), sound.frames()); ++i) {
        // A pan of -1 or 1 writes to one side only, which keeps the stereo image of the
        // instrument.
        add(sound, 0, i, played.samples[2 * i] * layer.loud / loudest, -1);
        add(sound, 0, i, played.samples[2 * i + 1] * layer.loud / loudest, 1);
    }
}

/// Adds an echo that gets quieter.
void echo(Sound& sound, double after, double loud) {
    const std::size_t shift = 2 * static_cast<std::size_t>(after * kSoundRate);
    for (std::size_t i = shift; i < sound.samples.size(); ++i) {
        // The earlier samples already contain their echo, so it repeats: with 0.5, the volumes are
        // 0.5, 0.25, 0.125 and so on. It only gets quieter with a factor below 1.
        sound.samples[i] += static_cast<float>(loud) * sound.samples[i - shift];
    }
}

/// Cuts off the silence at the end and fades out the last part.
void trim(Sound& sound) {
    float loudest = 0;
    for (const float sample : sound.samples) loudest = std::max(loudest, std::abs(sample));
    // In a silent sound this is 0. No sample is below that, so nothing is cut off.
    const float silence = loudest * 0.015f;
    std::size_t end = sound.samples.size();
    while (end > 2 && std::abs(sound.samples[end - 1]) < silence &&
           std::abs(sound.samples[end - 2]) < silence) {
        end -= 2;
    }
    sound.samples.resize(end);
    // This is 10 ms of both channels. The last sample becomes 0, so that the cut doesn't click.
    constexpr std::size_t kFade = 2 * 441;
    for (std::size_t i = 0; i < std::min(kFade, end); ++i) {
        sound.samples[end - 1 - i] *= static_cast<float>(i) / kFade;
    }
}

}  // namespace

// The place is left out, so moving a recipe within its file doesn't change its text.
std::string Recipe::text() const {
    std::string all = name;
    for (const Line& line : layers) {
        all += '\n';
        for (const std::string& word : line.words) all += word + ' ';
    }
    return all;
}

int Recipe::channels() const {
    const auto aside = [](const Line& line) { return std::ranges::count(line.words, "pan") > 0; };
    return std::ranges::any_of(layers, aside) ? 2 : 1;
}

std::vector<Recipe> read_recipes(const std::filesystem::path& file) {
    std::vector<Recipe> recipes;
    std::istringstream in(read_file(file));
    int number = 0;
    for (std::string line; std::getline(in, line);) {
        const std::string place = file.string() + ":" + std::to_string(++number);
        std::istringstream rest(line.substr(0, line.find('#')));
        std::vector<std::string> words;
        for (std::string word; rest >> word;) words.push_back(word);
        if (words.empty()) continue;
        if (words[0] == "sound" && words.size() == 2) {
            recipes.push_back({words[1], {}});
        } else if (recipes.empty()) {
            throw std::runtime_error(place + ": a sound must start with \"sound NAME\"");
        } else {
            recipes.back().layers.push_back({place, std::move(words)});
        }
    }
    return recipes;
}

Sound cook(const Recipe& recipe) {
    Sound sound;
    // Layers, repetitions and echoes can't go beyond this length.
    sound.resize(recipe.name.starts_with("air") ? 10 : 6);
    double level = 0;
    for (const Recipe::Line& line : recipe.layers) {
        const std::vector<std::string>& words = line.words;
        if (words[0] == "echo" && words.size() == 3) {
            // Only the layers above this line get the echo. Later ones are added without it.
            echo(sound, number_of(words[1], line.place), number_of(words[2], line.place));
            continue;
        }
        if (words[0] == "level" && words.size() == 2) {
            level = number_of(words[1], line.place);
            continue;
        }
        const Layer layer = layer_of(line);
        if (layer.source == "play") {
            play(sound, layer);
            continue;
        }
        for (int time = 0; time < layer.times; ++time) strike(sound, layer, time, line.place);
    }
    trim(sound);
    level_out(sound, 15 - level, 1);
    return sound;
}

}  // namespace bake
