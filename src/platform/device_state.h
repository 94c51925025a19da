#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/device.h"
#include "platform/settings.h"

namespace seirinki {

/// The device, and the window that shows pages of text, such as the terms of use.
struct DeviceState {
    enum class Window { none, pages };

    GameSettings settings;
    std::unique_ptr<Device> device;

    Window window = Window::none;
    std::vector<std::vector<std::string>> pages{};  ///< what `Window::pages` shows
    int page = 0;
    bool is_just_opened = false;
    std::optional<float> zoom_to_restore;  ///< zoom of the map before the window was opened

    void open_window(Window which) {
        window = which;
        is_just_opened = true;
    }

    bool has_adverts = false;    ///< whether the device has advertisements
    bool is_advert_due = false;  ///< whether the next frame shows an advertisement

    ~DeviceState();
};

}  // namespace seirinki
