#include "runtime/texture.h"

#include <algorithm>

namespace rt {

struct Texture::Memory {
    Image image;
};

Texture::Texture(Image image, Filter filter)
    : width_(image.width),
      height_(image.height),
      filter_(filter),
      memory_(new Memory{std::move(image)}) {}

Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::target(int width, int height, Filter filter) {
    return std::make_shared<Texture>(Image(width, height), filter);
}

void Texture::set_filter(Filter filter) { filter_ = filter; }
void Texture::set_repeat(bool) {}

void Texture::update(int x, int y, const Image& part) {
    const int left = std::max(x, 0), right = std::min(x + part.width, width_);
    for (int row = std::max(y, 0); row < std::min(y + part.height, height_); ++row) {
        for (int column = left; column < right; ++column) {
            memory_->image.at(column, row) = part.at(column - x, row - y);
        }
    }
}

Image Texture::read() const { return memory_->image; }

}  // namespace rt
