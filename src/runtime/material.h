#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "runtime/math.h"

namespace rt {

class Texture;

enum class Blend {
    none,      ///< replaces what is behind it
    alpha,     ///< mixes with what is behind it by opacity
    additive,  ///< adds its colour to what is behind it
    multiply,  ///< multiplies what is behind it by its colour
};
enum class Cull { none, back, front };

/// Values for the parameters of a shader, by name. Names that the shader doesn't have are ignored.
class Parameters {
  public:
    using Value = std::variant<float, Vec4, std::shared_ptr<Texture>>;

    void set(std::string_view name, float value) { put(name, value); }
    void set(std::string_view name, const Vec4& value) { put(name, value); }
    void set(std::string_view name, const Colour& c) { put(name, Vec4(c.r, c.g, c.b, c.a)); }
    void set(std::string_view name, std::shared_ptr<Texture> texture) {
        put(name, std::move(texture));
    }

    bool has(std::string_view name) const { return find(name) != nullptr; }
    Colour colour(std::string_view name, const Colour& fallback = {}) const;
    void clear() { values_.clear(); }

    /// Returns the value set under this name, or null.
    const Value* find(std::string_view name) const;

  private:
    struct Named {
        std::string name;
        Value value;
    };
    void put(std::string_view name, Value value);

    std::vector<Named> values_;
};

/// How a surface is drawn: a shader and its parameters. A copy is independent of the original.
///
/// Every shader has the parameters "_MainTex" (white if not set) and "_Color".
class Material {
  public:
    /// Creates a material with the shader's default blending, culling and depth settings.
    explicit Material(std::string_view shader);

    /// Whether there is a shader with this name.
    static bool shader_exists(std::string_view shader);

    const std::string& shader() const { return shader_; }
    /// Changes the shader and applies its default settings. The parameters are kept.
    void set_shader(std::string_view shader);

    std::string name;
    Parameters parameters;
    Blend blend = Blend::alpha;
    Cull cull = Cull::none;
    bool depth_test = false;
    bool depth_write = false;

    void set_texture(std::shared_ptr<Texture> texture) {
        parameters.set("_MainTex", std::move(texture));
    }

  private:
    std::string shader_;
};

}  // namespace rt
