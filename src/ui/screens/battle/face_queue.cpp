/*
 * Shows the faces of the battlers in turn order and lets them glide to their places. Each battler
 * keeps its own plate, which `Sort` moves a part of the way on each call, so a change of order
 * appears as movement. `OtherInit` has to run before `Sort`, and `hide` marks the plates as new
 * for the next time.
 */
#include "ui/screens/battle/face_queue.h"

#include <algorithm>

#include "battle/flow/battlers.h"
#include "state/game_lib.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {

void UiActQueTbl::OtherInit() {
    plates_ = Layout::Make<Plate>(app, m_Mapper, "plate", kBattlers);
    // Remembered now, because `Sort` moves this plate later.
    first_position_ = rt::ui::box_of(*plates_.front()->Root()).position;
    hide();
}

void UiActQueTbl::hide() {
    Root()->set_active(false);
    for (const auto& plate : plates_) plate->is_visible = false;
}

void UiActQueTbl::Sort() {
    constexpr float kFaceWidth = 60, kStartHeight = 90, kSlideFactor = 0.25f;
    const std::vector<int> order = battlers_in_turn_order(app);
    const float available_width = rt::ui::box_of(*Root()).size().x;
    // Faces move closer together when space is short: 8 battlers in a width of 400 get a step of
    // 50 and a scale of about 0.83. The minimum of 1 avoids a division by zero for an empty order.
    const float step =
        std::min(kFaceWidth, available_width / static_cast<float>(std::max<int>(order.size(), 1)));
    Root()->set_active(true);
    // Plates of battlers that are no longer in the order stay off.
    for (const auto& plate : plates_) plate->Root()->set_active(false);
    rt::Vec2 target = first_position_;
    for (const int battler : order) {
        Plate& plate = *plates_[battler];
        plate.Root()->set_active(true);
        plate.Root()->set_scale(rt::Vec3(step / kFaceWidth));
        const CharQueData face = turn_order_icon(app, battler);
        plate.SetChara(face.chrIconID, face.monIconID);
        plate.show_planned_action(battler);
        rt::Vec2& position = rt::ui::box_of(*plate.Root()).position;
        if (!plate.is_visible) position = target + rt::Vec2(0, kStartHeight);
        plate.is_visible = true;
        // Each call covers a quarter of the remaining way, so a new face is 67.5 from its place
        // after the first call and about 50.6 after the second.
        position += (target - position) * kSlideFactor;
        target.x += step;
    }
}

}  // namespace seirinki::XdGUI
