#include "ui/screens/records/received_goods.h"

#include "features/purchase.h"
#include "ui/framework/bridge.h"
#include "ui/framework/effect.h"
#include "ui/screens/page_table.h"

namespace seirinki::XdGUI {

std::string show_received(GameLib& app, Received how, std::string no_room) {
    constexpr int kLight = 495;
    switch (how) {
        case Received::no_room:
            return no_room;
        case Received::not_stored:
            return std::string(kNotStored);
        case Received::taken:
            Bridge::Effect::Request(app, Bridge::ScreenCenterX, Bridge::ScreenCenterY, kLight);
            open_page(app, Page::rewards);
    }
    return "";
}

}  // namespace seirinki::XdGUI
