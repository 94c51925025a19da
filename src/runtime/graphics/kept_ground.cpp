/*
 * Reuses a background from earlier frames through a texture. The order in a frame is begin_frame,
 * show, and, if that returns false, drawing and then keep. The picture is copied once two
 * successive calls of keep receive equal looks.
 */
#include "runtime/graphics/kept_ground.h"

#include <utility>

namespace rt {
namespace {

void copy(const KeptGround::Place& from, const KeptGround::Place& to) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.framebuffer);
    const glm::ivec2 end = from.corner + from.size, to_end = to.corner + to.size;
    glBlitFramebuffer(from.corner.x, from.corner.y, end.x, end.y, to.corner.x, to.corner.y,
                      to_end.x, to_end.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

KeptGround::Place whole(const Texture& picture) {
    return {gl::framebuffer_of(picture, false), {0, 0}, {picture.width(), picture.height()}};
}

}  // namespace

void KeptGround::begin_frame() {
    // Clears the flag for the new frame while testing its old value. The comma puts both resets
    // under the condition.
    if (!std::exchange(seen_, false)) look_ = {}, kept_ = nullptr;
}

bool KeptGround::show(const Look& wanted, const Place& at) {
    if (wanted != look_ || !kept_ || whole(*kept_).size != at.size) return false;
    copy(whole(*kept_), at);
    return seen_ = true;
}

void KeptGround::keep(const Look& painted, const Place& at) {
    seen_ = true;
    kept_ = nullptr;
    // Stores the new look even when it differs, so that the next frame can match it.
    if (std::exchange(look_, painted) != painted) return;
    kept_ = Texture::target(at.size.x, at.size.y);
    copy(at, whole(*kept_));
    glBindFramebuffer(GL_FRAMEBUFFER, at.framebuffer);
}

}  // namespace rt
