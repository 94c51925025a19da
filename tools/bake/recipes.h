#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "bake/band.h"

namespace bake {

/// A sound effect put together from layers. The words that a layer knows stand in
/// content/sounds/README.md.
struct Recipe {
    struct Line {
        std::string place;  ///< file and line, for complaints
        std::vector<std::string> words;
    };

    std::string name;
    std::vector<Line> layers;

    /// Everything that decides how the effect sounds.
    std::string text() const;
    /// 2 if any layer lies to one side, else 1.
    int channels() const;
};

std::vector<Recipe> read_recipes(const std::filesystem::path& file);

Sound cook(const Recipe& recipe);

}  // namespace bake
