#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/device.h"
#include "platform/settings.h"

namespace seirinki {

/// The device, and the window that shows pages of text, such as the terms of use.
struct DeviceWork {
    enum class Window { none, pages };

    GameSettings settings;
    std::unique_ptr<Device> device;

    Window window = Window::none;
    std::vector<std::vector<std::string>> pages{};  ///< what `Window::pages` shows
    int page = 0;
    bool just_opened = false;
    float map_zoom = 0;  ///< zoom of the map before a window was opened, or 0

    void open(Window which) {
        window = which;
        just_opened = true;
    }

    bool adverts = false;     ///< whether the device has advertisements
    bool advert_due = false;  ///< whether the next frame shows an advertisement

    ~DeviceWork();
};

}  // namespace seirinki
