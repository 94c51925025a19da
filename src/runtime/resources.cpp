/*
 * Resolves asset names to files below one folder and turns them into shared objects. Each typed
 * loader hands `load` an extension and a function that reads the file; `load` looks in the cache,
 * asks `find` for the path, calls the function, and turns an exception into a log entry and a null
 * result. The cache holds weak pointers, so callers keep the objects alive. Models and effects
 * receive this `Resources` object when they are built, and a material requests its texture through
 * the same cache.
 */
#include "runtime/resources.h"

#include <stdexcept>

#include "runtime/animator.h"
#include "runtime/audio/audio.h"
#include "runtime/effect.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/log.h"
#include "runtime/material.h"
#include "runtime/model.h"
#include "runtime/texture.h"

namespace rt {

std::filesystem::path Resources::find(std::string_view name, std::string_view extension) const {
    const std::filesystem::path relative(name);
    // Joining an absolute path to `folder_` with `/` would discard `folder_` and use the name
    // alone.
    if (relative.is_absolute()) return {};
    for (const auto& step : relative) {
        if (step == "..") return {};
    }
    std::filesystem::path file = folder_ / relative;
    // With an error code, `is_regular_file` returns false on a failure instead of throwing.
    std::error_code ignored;
    if (std::filesystem::is_regular_file(file, ignored)) return file;
    // `+=` appends text and doesn't replace an existing extension: "rock.v2" with ".png" becomes
    // "rock.v2.png".
    file += extension;
    return std::filesystem::is_regular_file(file, ignored) ? file : std::filesystem::path();
}

std::vector<std::byte> Resources::bytes(std::string_view name, std::string_view extension) const {
    FileContent content = read_file(find(name, extension));
    if (!content) log_once("missing file: " + std::string(name) + std::string(extension));
    return std::move(content.bytes);
}

std::string Resources::text(std::string_view name, std::string_view extension) const {
    return std::string(as_text(bytes(name, extension)));
}

template <class T>
std::shared_ptr<T> Resources::load(
    std::string_view name, std::string_view extension,
    const std::function<std::shared_ptr<T>(const std::filesystem::path&)>& read) {
    // The extension keeps different kinds apart: "stone" is cached as "stone.png" for a texture
    // and as "stone.material" for a material. It also ties each key to one type `T`, which the
    // unchecked cast from `void` below depends on.
    const std::string key = std::string(name) + std::string(extension);
    if (const auto found = loaded_.find(key); found != loaded_.end()) {
        if (const auto cached = found->second.lock()) {
            return std::const_pointer_cast<T>(std::static_pointer_cast<const T>(cached));
        }
    }
    const std::filesystem::path file = find(name, extension);
    if (file.empty()) {
        log_once("missing file: " + key);
        return nullptr;
    }
    try {
        std::shared_ptr<T> loaded = read(file);
        // Replaces an expired entry, which `insert` would leave in place. If `read` throws,
        // nothing is stored, so the next request tries the file again.
        loaded_.insert_or_assign(key, loaded);
        return loaded;
    } catch (const std::exception& error) {
        const std::string message = error.what();
        log_once(message.starts_with(file.string()) ? message : file.string() + ": " + message);
        return nullptr;
    }
}

std::shared_ptr<Texture> Resources::texture(std::string_view name) {
    return load<Texture>(name, ".png", [&](const std::filesystem::path& file) {
        // `file` is captured by copy, because the texture can read its image after `load` has
        // returned, when a reference would be invalid.
        return create_texture(
            [file](std::size_t max_size) { return read_start(file, max_size).bytes; });
    });
}

std::shared_ptr<Texture> Resources::create_texture(const PngSource& file) const {
    auto texture = std::make_shared<Texture>(file);
    if (image_loading == ImageLoading::in_background) texture->read_in_background();
    return texture;
}

std::shared_ptr<Model> Resources::model(std::string_view name) {
    return load<Model>(name, ".glb", [&](const std::filesystem::path&) {
        // Uses the name instead of the path, so `bytes` resolves the file a second time.
        return std::make_shared<Model>(bytes(name, ".glb"), std::string(name), *this);
    });
}

std::shared_ptr<const Clip> Resources::sound(std::string_view name) {
    return load<const Clip>(name, ".ogg",
                            [](const std::filesystem::path& file) { return Clip::load(file); });
}

std::shared_ptr<Effect> Resources::effect(std::string_view name) {
    return load<Effect>(name, ".effect", [&](const std::filesystem::path& file) {
        return std::make_shared<Effect>(text(name, ".effect"), file.string(), *this);
    });
}

std::shared_ptr<Material> Resources::material(std::string_view name) {
    return load<Material>(name, ".material", [&](const std::filesystem::path& file) {
        // A file without a `shader` line keeps "model".
        auto material = std::make_shared<Material>("model");
        material->name = file.stem().string();
        for_each_line(text(name, ".material"), file.string(), [&](Words words, int) {
            if (words[0] == "shader") {
                if (!Material::shader_exists(word_at(words, 1)))
                    throw std::runtime_error("unknown shader");
                material->set_shader(words[1]);
            } else if (words[0] == "texture") {
                // A missing picture doesn't reject the material; its texture is then set to null.
                // The filter is set on the shared texture, so it also affects other users of the
                // same picture.
                const auto picture = texture(word_at(words, 1));
                if (picture) picture->set_filter(Filter::smooth);
                material->set_texture(picture);
            } else if (words.size() == 2) {
                // The word count selects the kind of value: `_Size 2` has two words and sets a
                // single number, while `_Tint 1 0 0 1` takes the branch below, which reads words 1
                // to 4 into a vector.
                material->parameters.set(words[0], number_at(words, 1));
            } else {
                Vec4 value(0);
                for (int i = 0; i < 4; ++i)
                    value[i] = number_at(words, static_cast<std::size_t>(i) + 1);
                material->parameters.set(words[0], value);
            }
        });
        return material;
    });
}

std::shared_ptr<const AnimatorPlan> Resources::animator_plan(std::string_view name) {
    return load<const AnimatorPlan>(name, ".animator", [&](const std::filesystem::path& file) {
        return AnimatorPlan::read(text(name, ".animator"), file.string());
    });
}

}  // namespace rt
