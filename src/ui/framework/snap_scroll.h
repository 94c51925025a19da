#pragma once

#include <functional>

#include "runtime/ui/scroll.h"

namespace seirinki::XdGUI {

using rt::Handle;

/// Keeps a list of equal items in its scroll view at whole items: after a drag or a flick the view
/// glides to the nearest one. It belongs on the view's object.
class SnapScroll : public rt::Component {
  public:
    SnapScroll() = default;
    SnapScroll(const SnapScroll&) = delete;

    /// Told the first and last item in view when a finger, a bar or a key has brought others there.
    std::function<void(int first, int last)> ActionDrag;

    void Setup(int itemMax, int viewMax, int index);
    /// As many rows are in view as fit whole.
    void Setup(int itemMax, float itemSize, float viewSize, int index);
    /// For views that end within an item: every step still begins with a whole one. 0 measures it.
    void SetViewSize(float viewSize);
    /// How fast the view glides, and below which speed a flick gives way to it.
    void SetSmooth(float smooth) { m_Smooth = smooth; }
    void SetVelocityLimit(float limit) { m_VelocityLimit = limit > 1 ? limit : m_VelocityLimit; }
    void SetItemMax(int itemMax, int index);
    /// Jumps to an item.
    void SetIndex(int index, bool isCallActionDrag = false);

    int m_Index = 0;  ///< the first item in view
    int ViewMax() const { return m_ViewMax; }
    bool IsDrag() const { return view_ && view_->dragging(); }
    bool IsInertia() const { return m_IsInertia; }
    bool IsNotScroll() const { return m_ViewMax >= m_ItemMax; }
    bool IsTop() const { return IsNotScroll() || Passed() <= 0; }
    bool IsBottom() const { return IsNotScroll() || Passed() >= 1; }
    /// 1 at the top, 0 at the bottom; across, 0 at the left and 1 at the right.
    float ScrollPos() const { return view_ ? view_->place()[axis()] : 1; }

  protected:
    void created() override;
    void animate() override;

  private:
    int steps() const { return m_ItemMax > m_ViewMax ? m_ItemMax - m_ViewMax : 0; }
    int axis() const { return view_ && view_->horizontal ? 0 : 1; }
    /// How much of the list lies before the view, from 0 to 1.
    float Passed() const { return axis() ? 1 - ScrollPos() : ScrollPos(); }
    float PerItem() const;
    int CalcIndex() const;
    float GetSnapPos() const;
    void MoveTo(float pos);
    void moved();

    Handle<rt::ui::ScrollView> view_;
    int m_ItemMax = 1, m_ViewMax = 1;
    float m_TargetPos = 1, m_ViewSize = 0, m_Smooth = 10, m_VelocityLimit = 200;
    bool m_IsInertia = false, own_move_ = false;
    double waits_until_ = 0;  ///< for the rest of a way that has not reached another item yet
};

}  // namespace seirinki::XdGUI
