#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "runtime/line_reader.h"
#include "runtime/scene.h"

namespace rt {

class Resources;

/// A template made of particles, trails and components added by the game.
/// `scene.clone(effect.root())` shows an instance.
///
/// It is read from text. `part NAME [in PART]` starts an object. `at X Y Z`, `turn X Y Z` and
/// `scale X Y Z` set its position, rotation and scale. `sound NAME [SECONDS]` plays a sound after
/// that time. `particles` or `trail` adds that component, and the lines after it set its
/// properties. The tables in effect.cpp list all kinds of lines.
class Effect {
  public:
    /// Throws std::runtime_error with the file name and line number if the text is invalid.
    Effect(std::string_view text, const std::string& file, Resources& resources);

    const Object& root() const { return *root_; }

    /// Registers a kind of line for effect files, which starts with `word`. `read` receives the
    /// current part and the words of the line, and changes the part accordingly.
    static void add_command(std::string word, std::function<void(Object& part, Words words)> read);

  private:
    Scene template_scene_{Scene::Kind::templates};
    Object* root_;
};

}  // namespace rt
