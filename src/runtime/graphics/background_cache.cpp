/*
 * Saves redrawing a still background by blitting a texture copy of it. After begin_frame, the
 * caller tries draw_if_cached, and on false draws the background and calls store_if_unchanged. The
 * first store normally just records the state. A second one with an equal state makes the copy,
 * which later frames can use.
 */
#include "runtime/graphics/background_cache.h"

#include <utility>

namespace rt {
namespace {

void copy_region(const BackgroundCache::Region& from, const BackgroundCache::Region& to) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.framebuffer);
    const glm::ivec2 end = from.corner + from.size, to_end = to.corner + to.size;
    glBlitFramebuffer(from.corner.x, from.corner.y, end.x, end.y, to.corner.x, to.corner.y,
                      to_end.x, to_end.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

BackgroundCache::Region whole_region(const Texture& picture) {
    return {gl::framebuffer_of(picture, gl::kWithoutDepth),
            {0, 0},
            {picture.width(), picture.height()}};
}

}  // namespace

void BackgroundCache::begin_frame() {
    if (!was_used_) {
        state_ = {};
        cached_ = nullptr;
    }
    was_used_ = false;
}

bool BackgroundCache::draw_if_cached(const DrawState& state, const Region& region) {
    // A different size counts as a miss, because the blit would stretch the picture.
    if (state != state_ || !cached_ || whole_region(*cached_).size != region.size) return false;
    copy_region(whole_region(*cached_), region);
    was_used_ = true;
    return true;
}

void BackgroundCache::store_if_unchanged(const DrawState& state, const Region& region) {
    was_used_ = true;
    cached_ = nullptr;
    const bool is_unchanged = state_ == state;
    state_ = state;
    if (!is_unchanged) return;
    cached_ = Texture::create_render_target(region.size.x, region.size.y);
    copy_region(region, whole_region(*cached_));
    // copy_region leaves the cache bound for drawing, so later drawing would end up in it.
    glBindFramebuffer(GL_FRAMEBUFFER, region.framebuffer);
}

}  // namespace rt
