#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/device.h"
#include "platform/settings.h"

namespace seirinki {

/// The device, and the game's own window that replaces one of the device's.
struct DeviceWork {
    enum class Window { none, pages };

    GameSettings settings;
    std::unique_ptr<Device> device;

    Window window = Window::none;
    std::vector<std::vector<std::string>> pages{};  ///< what `Window::pages` shows
    int page = 0;
    bool just_opened = false;
    float map_zoom = 0;  ///< zoom of the map below, while a window is open

    void open(Window which) {
        window = which;
        just_opened = true;
    }

    bool adverts = false;     ///< the device has advertisements, and moments for them are counted
    bool advert_due = false;  ///< an advertisement is shown with the next frame

    ~DeviceWork();
};

}  // namespace seirinki
