#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "bake/music_renderer.h"

namespace bake {

/// A sound effect that consists of layers. content/sounds/README.md describes the keywords of a
/// layer.
struct Recipe {
    struct Line {
        std::string location;  ///< file and line, for error messages
        std::vector<std::string> words;
    };

    std::string name;
    std::vector<Line> layers;

    /// Returns everything that affects the sound, as text.
    std::string text() const;
    /// Whether this is a background noise, which is longer and repeats.
    bool is_background() const;
    /// Returns 2 if any layer is panned to one side, else 1.
    int channel_count() const;
};

std::vector<Recipe> read_recipes(const std::filesystem::path& file);

Sound render_recipe(const Recipe& recipe);

}  // namespace bake
