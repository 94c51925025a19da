#pragma once

#include <functional>

#include "runtime/ui/scroll.h"

namespace seirinki::XdGUI {

using rt::Handle;

/// Aligns a scroll view to the items of its list, which all have the same size. After a drag or a
/// flick, the view glides to the nearest item. Add this component to the object of the scroll view.
class SnapScroll : public rt::Component {
  public:
    SnapScroll() = default;
    SnapScroll(const SnapScroll&) = delete;

    /// Called with the first and the last visible item when touch, the scroll bar or a key has
    /// changed them.
    std::function<void(int first, int last)> ActionDrag;

    void Setup(int itemMax, int viewMax, int index);
    /// Sets the number of visible items to the number that fits completely.
    void Setup(int itemMax, float itemSize, float viewSize, int index);
    /// Call this if the size of the view isn't a multiple of the size of an item. The view then
    /// stops exactly at the start of an item, so that the first visible item isn't cut off.
    /// `viewSize` is the size of the view in pixels; 0 means the size of the scroll view.
    void SetViewSize(float viewSize);
    /// `SetSmooth` sets how fast the view glides to an item. `SetVelocityLimit` sets the speed
    /// below which a flick ends and the view starts to glide.
    void SetSmooth(float smooth) { m_Smooth = smooth; }
    void SetVelocityLimit(float limit) { m_VelocityLimit = limit > 1 ? limit : m_VelocityLimit; }
    void SetItemMax(int itemMax, int index);
    /// Jumps to an item. With `kCallsActionDrag`, this counts as a move by the player.
    void SetIndex(int index, bool isCallActionDrag = false);
    static constexpr bool kCallsActionDrag = true;

    int m_Index = 0;  ///< the first visible item
    int ViewMax() const { return m_ViewMax; }
    bool IsDrag() const { return view_ && view_->is_dragging(); }
    bool IsInertia() const { return m_IsInertia; }
    bool IsNotScroll() const { return m_ViewMax >= m_ItemMax; }
    bool IsTop() const { return IsNotScroll() || ScrolledFraction() <= 0; }
    bool IsBottom() const { return IsNotScroll() || ScrolledFraction() >= 1; }
    /// 1 at the top and 0 at the bottom. In a horizontal list, 0 at the left and 1 at the right.
    float ScrollPos() const { return view_ ? view_->scroll_position()[axis()] : 1; }

  protected:
    void on_created() override;
    void animate() override;

  private:
    int max_index() const { return m_ItemMax > m_ViewMax ? m_ItemMax - m_ViewMax : 0; }
    bool is_vertical() const { return !view_ || !view_->horizontal; }
    int axis() const { return is_vertical() ? 1 : 0; }  ///< index of the coordinate in a `Vec2`
    /// Returns how much of the list is before the visible part, from 0 to 1.
    float ScrolledFraction() const { return is_vertical() ? 1 - ScrollPos() : ScrollPos(); }
    float ItemFraction() const;
    int CalcIndex() const;
    float GetSnapPos() const;
    void MoveTo(float pos);
    void on_moved();

    Handle<rt::ui::ScrollView> view_;
    int m_ItemMax = 1, m_ViewMax = 1;
    float m_TargetPos = 1, m_ViewSize = 0, m_Smooth = 10, m_VelocityLimit = 200;
    bool m_IsInertia = false, is_own_move_ = false;
    /// Until this time, the view may stay between two items, because small steps may still add up
    /// to a whole item.
    double snap_after_ = 0;
};

}  // namespace seirinki::XdGUI
