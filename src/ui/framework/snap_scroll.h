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

    /// Told the first and last item in view after a move by key.
    std::function<void(int first, int last)> ActionDrag;

    void Setup(int itemMax, int viewMax, int index);
    void SetItemMax(int itemMax, int index);
    /// Jumps to an item.
    void SetIndex(int index, bool isCallActionDrag = false);

    int m_Index = 0;  ///< the first item in view
    int ViewMax() const { return m_ViewMax; }
    bool IsDrag() const { return view_ && view_->dragging(); }
    bool IsInertia() const { return m_IsInertia; }
    bool IsNotScroll() const { return m_ViewMax >= m_ItemMax; }
    bool IsTop() const { return IsNotScroll() || ScrollPos() >= 1; }
    bool IsBottom() const { return IsNotScroll() || ScrollPos() <= 0; }
    /// 1 at the top, 0 at the bottom.
    float ScrollPos() const { return view_ ? view_->place().y : 1; }

  protected:
    void created() override;
    void animate() override;

  private:
    int steps() const { return m_ItemMax > m_ViewMax ? m_ItemMax - m_ViewMax : 0; }
    int CalcIndex() const;
    float GetSnapPos() const;

    Handle<rt::ui::ScrollView> view_;
    int m_ItemMax = 1, m_ViewMax = 1;
    float m_TargetPos = 1;
    bool m_IsInertia = false;
};

}  // namespace seirinki::XdGUI
