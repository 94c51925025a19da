#include "runtime/resources.h"

#include <cstring>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "runtime/log.h"
#include "runtime/texture.h"

namespace rt {

std::filesystem::path Resources::find(std::string_view name, std::string_view ending) const {
    const std::filesystem::path relative(name);
    if (relative.is_absolute()) return {};
    for (const auto& step : relative) {
        if (step == "..") return {};
    }
    std::filesystem::path file = folder_ / relative;
    std::error_code ignored;
    if (std::filesystem::is_regular_file(file, ignored)) return file;
    file += ending;
    return std::filesystem::is_regular_file(file, ignored) ? file : std::filesystem::path();
}

std::string Resources::text(std::string_view name, std::string_view ending) const {
    const std::filesystem::path file = find(name, ending);
    if (file.empty()) {
        log_once("missing file: " + std::string(name) + std::string(ending));
        return {};
    }
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

std::vector<std::byte> Resources::bytes(std::string_view name, std::string_view ending) const {
    const std::string content = text(name, ending);
    std::vector<std::byte> bytes(content.size());
    if (!bytes.empty()) std::memcpy(bytes.data(), content.data(), bytes.size());
    return bytes;
}

std::shared_ptr<Texture> Resources::texture(std::string_view name) {
    const auto known = textures_.find(name);
    if (known != textures_.end()) {
        if (auto texture = known->second.lock()) return texture;
    }
    const std::filesystem::path file = find(name, ".png");
    if (file.empty()) {
        log_once("missing picture: " + std::string(name));
        return nullptr;
    }
    try {
        auto texture = std::make_shared<Texture>(read_png(file));
        textures_.insert_or_assign(std::string(name), texture);
        return texture;
    } catch (const std::runtime_error& error) {
        log_once(error.what());
        return nullptr;
    }
}

}  // namespace rt
