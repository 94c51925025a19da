#include "ui/framework/snap_scroll.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace seirinki::XdGUI {

void SnapScroll::on_created() {
    constexpr float kDeceleration = 0.025f;
    view_ = object().get<rt::ui::ScrollView>();
    if (!view_) return;
    view_->deceleration = kDeceleration;
    view_->on_drag.add([self = Handle<SnapScroll>(this)](bool begins) {
        if (self) self->m_IsInertia = !begins && self->max_index() > 0;
    });
    // When something else moves the view, such as its scroll bar, update the index.
    view_->on_change.add([self = Handle<SnapScroll>(this)](rt::Vec2) {
        if (self && !self->is_own_move_) self->on_moved();
    });
}

void SnapScroll::Setup(int itemMax, int viewMax, int index) {
    m_ViewMax = std::max(1, viewMax);
    SetItemMax(itemMax, index);
}

void SnapScroll::Setup(int itemMax, float itemSize, float viewSize, int index) {
    Setup(itemMax, itemSize > 0 ? static_cast<int>(viewSize / itemSize) : 1, index);
}

void SnapScroll::SetItemMax(int itemMax, int index) {
    m_ItemMax = std::max(1, itemMax);
    SetIndex(index);
}

void SnapScroll::SetViewSize(float viewSize) {
    if (viewSize <= 0 && view_) viewSize = rt::ui::box_of(view_->object()).size()[axis()];
    m_ViewSize = viewSize;
}

void SnapScroll::SetIndex(int index, bool isCallActionDrag) {
    const int old_index = m_Index;
    m_Index = std::clamp(index, 0, m_ItemMax - 1);
    m_IsInertia = false;
    if (view_) view_->stop();
    MoveTo(GetSnapPos());
    m_TargetPos = GetSnapPos();
    const int new_index = std::min(m_Index, max_index());
    if (isCallActionDrag && max_index() > 0 && ActionDrag && new_index != old_index) {
        ActionDrag(new_index, new_index + m_ViewMax - 1);
    }
}

/// Returns the distance between two items as a share of the whole distance that the view can
/// scroll.
float SnapScroll::ItemFraction() const {
    if (max_index() == 0) return 0;
    const float list_size = view_ && view_->content ? view_->content->size()[axis()] : 0;
    const bool are_sizes_known = m_ViewSize > 0 && list_size > m_ViewSize;
    if (!are_sizes_known) return 1 / static_cast<float>(max_index());  // if whole items are visible
    const float item_size = list_size / static_cast<float>(m_ItemMax);
    const float scrollable_distance = list_size - m_ViewSize;
    return item_size / scrollable_distance;
}

/// Returns the item nearest to the start of the view. Halfway between two items, it returns the
/// even one.
int SnapScroll::CalcIndex() const {
    if (max_index() == 0) return 0;
    return std::clamp(static_cast<int>(std::nearbyint(ScrolledFraction() / ItemFraction())), 0,
                      max_index());
}

float SnapScroll::GetSnapPos() const {
    const float fraction = std::clamp(static_cast<float>(m_Index) * ItemFraction(), 0.0f, 1.0f);
    return is_vertical() ? 1 - fraction : fraction;  // the top has the position 1
}

/// Updates the index after the player has moved the view. A touchpad scrolls a list by a tenth of a
/// row at a time, so the view waits before it glides back to the previous item.
void SnapScroll::on_moved() {
    constexpr double kSnapDelaySeconds = 0.2;
    const int old_index = m_Index;
    m_Index = CalcIndex();
    snap_after_ = m_Index == old_index ? scene().clock.real_now + kSnapDelaySeconds : 0;
    m_TargetPos = GetSnapPos();
    if (m_Index != old_index && max_index() > 0 && ActionDrag)
        ActionDrag(m_Index, m_Index + m_ViewMax - 1);
}

/// Moves the view without treating this as a move by the player.
void SnapScroll::MoveTo(float pos) {
    if (!view_) return;
    is_own_move_ = true;
    rt::Vec2 position = view_->scroll_position();
    position[axis()] = pos;
    view_->set_scroll_position(position);
    is_own_move_ = false;
}

void SnapScroll::animate() {
    constexpr float kSnapTolerance = 0.0001f;
    if (!view_ || IsDrag()) return;
    if (m_IsInertia) {
        if (std::abs(view_->velocity()[axis()]) >= m_VelocityLimit) return;
        m_IsInertia = false;
        snap_after_ = 0;
        view_->stop();
        m_Index = CalcIndex();
        m_TargetPos = GetSnapPos();
    }
    const float remaining = m_TargetPos - ScrollPos();
    if (remaining == 0 || max_index() == 0 || scene().clock.real_now < snap_after_) return;
    const float fraction = std::clamp(m_Smooth * scene().clock.delta, 0.0f, 1.0f);
    MoveTo(std::abs(remaining) <= kSnapTolerance ? m_TargetPos
                                                 : ScrollPos() + remaining * fraction);
}

}  // namespace seirinki::XdGUI
