#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace bake {

/// A note, with its start and length in seconds.
struct Note {
    double start = 0, length = 0;
    int key = 60;  ///< MIDI note number
    int velocity = 80;
};

/// A voice and its MIDI channel.
struct Instrument {
    int channel = 0, program = 0;
    std::vector<std::pair<int, int>> controls;  ///< MIDI controller, value
    std::vector<Note> notes;
};

struct Tune {
    std::vector<Instrument> instruments;
    double seconds = 0;    ///< length up to the last bar line
    double volume_db = 0;  ///< volume in decibels relative to other pieces
};

/// Reads a piece in ABC notation. content/music/README.md lists the supported parts of the notation
/// and describes two extensions of our own. Throws std::runtime_error with the file and line of an
/// error.
Tune read_abc(const std::filesystem::path& file);

}  // namespace bake
