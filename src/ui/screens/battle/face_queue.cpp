#include "ui/screens/battle/face_queue.h"

#include <algorithm>
#include <utility>

#include "battle/flow/battlers.h"
#include "state/game_lib.h"
#include "ui/framework/layout.h"

namespace seirinki::XdGUI {

void UiActQueTbl::OtherInit() {
    plates_ = Layout::Make<Plate>(app, m_Mapper, "plate", kBattlers);
    first_ = rt::ui::box_of(*plates_.front()->Root()).position;
    hide();
}

void UiActQueTbl::hide() {
    Root()->set_active(false);
    for (const auto& plate : plates_) plate->shown = false;
}

void UiActQueTbl::Sort() {
    constexpr float kWide = 60, kAbove = 90, kGlides = 0.25f;
    const std::vector<int> order = next_turns(app);
    const float room = rt::ui::box_of(*Root()).size().x;
    const float step = std::min(kWide, room / static_cast<float>(std::max<int>(order.size(), 1)));
    Root()->set_active(true);
    for (const auto& plate : plates_) plate->Root()->set_active(false);
    rt::Vec2 place = first_;
    for (const int battler : order) {
        Plate& plate = *plates_[battler];
        plate.Root()->set_active(true);
        plate.Root()->set_scale(rt::Vec3(step / kWide));
        const CharQueData face = face_of(app, battler);
        plate.SetChara(face.chrIconID, face.monIconID);
        plate.SetPlan(battler);
        rt::Vec2& now = rt::ui::box_of(*plate.Root()).position;
        if (!std::exchange(plate.shown, true)) now = place + rt::Vec2(0, kAbove);
        now += (place - now) * kGlides;
        place.x += step;
    }
}

}  // namespace seirinki::XdGUI
