#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace bake {

/// A note, or a change of a voice's sound, at its place in seconds.
struct Note {
    double start = 0, length = 0;
    int key = 60;  ///< MIDI note number
    int force = 80;
};

/// One voice on its MIDI channel.
struct Instrument {
    int channel = 0, program = 0;
    std::vector<std::pair<int, int>> controls;  ///< MIDI controller, value
    std::vector<Note> notes;
};

struct Tune {
    std::vector<Instrument> instruments;
    double seconds = 0;  ///< length up to the last bar line
    double level = 0;    ///< decibels louder than other pieces
};

/// Reads a piece in ABC notation. content/music/README.md says which parts of it are understood,
/// and describes two extensions of our own. Throws std::runtime_error with file and line where
/// something is wrong.
Tune read_abc(const std::filesystem::path& file);

}  // namespace bake
