#include "ui/framework/snap_scroll.h"

#include <algorithm>
#include <cmath>

namespace seirinki::XdGUI {

void SnapScroll::created() {
    constexpr float kDeceleration = 0.025f;
    view_ = object().get<rt::ui::ScrollView>();
    if (!view_) return;
    view_->deceleration = kDeceleration;
    view_->on_drag.add([self = Handle<SnapScroll>(this)](bool begins) {
        if (self) self->m_IsInertia = !begins && self->steps() > 0;
    });
    // Whoever else moves the view, such as its bar, finds it where it put it.
    view_->on_change.add([self = Handle<SnapScroll>(this)](rt::Vec2) {
        if (!self) return;
        self->m_Index = self->CalcIndex();
        self->m_TargetPos = self->GetSnapPos();
    });
}

void SnapScroll::Setup(int itemMax, int viewMax, int index) {
    m_ViewMax = std::max(1, viewMax);
    SetItemMax(itemMax, index);
}

void SnapScroll::SetItemMax(int itemMax, int index) {
    m_ItemMax = std::max(1, itemMax);
    SetIndex(index);
}

void SnapScroll::SetIndex(int index, bool isCallActionDrag) {
    const int before = m_Index;
    m_Index = std::clamp(index, 0, m_ItemMax - 1);
    m_IsInertia = false;
    if (view_) {
        view_->stop();
        const int chosen = m_Index;
        view_->set_place({view_->place().x, GetSnapPos()});
        m_Index = chosen;
    }
    m_TargetPos = GetSnapPos();
    const int now = std::min(m_Index, steps());
    if (isCallActionDrag && steps() > 0 && ActionDrag && now != before) {
        ActionDrag(now, now + m_ViewMax - 1);
    }
}

/// Halves go to the even neighbour.
int SnapScroll::CalcIndex() const {
    const float step = (1 - ScrollPos()) * static_cast<float>(steps());
    return std::clamp(static_cast<int>(std::nearbyint(step)), 0, steps());
}

float SnapScroll::GetSnapPos() const {
    if (steps() == 0) return 1;
    return std::clamp(1 - static_cast<float>(m_Index) / static_cast<float>(steps()), 0.0f, 1.0f);
}

void SnapScroll::animate() {
    constexpr float kVelocityLimit = 200, kSmooth = 10, kClose = 0.0001f;
    if (!view_ || IsDrag()) return;
    if (m_IsInertia) {
        if (std::abs(view_->velocity().y) >= kVelocityLimit) return;
        m_IsInertia = false;
        view_->stop();
        m_Index = CalcIndex();
        m_TargetPos = GetSnapPos();
    }
    const rt::Vec2 place = view_->place();
    const float rest = m_TargetPos - place.y;
    if (rest == 0 || steps() == 0) return;
    const int index = m_Index;
    const float target = m_TargetPos;
    const float share = std::clamp(kSmooth * scene().clock.delta, 0.0f, 1.0f);
    view_->set_place({place.x, std::abs(rest) <= kClose ? target : place.y + rest * share});
    m_Index = index;
    m_TargetPos = target;
}

}  // namespace seirinki::XdGUI
