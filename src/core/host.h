#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>

#include "platform/settings.h"

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;
struct gameSystem;

/// Runs the game on a machine: creates the one engine object, runs one or more engine passes per
/// displayed frame, and restores picture, sound and play time after a pause.
class Host {
  public:
    struct Settings {
        std::filesystem::path storage;      ///< folder of the records
        std::optional<std::uint32_t> seed;  ///< makes the random numbers reproducible
        GameSettings game{};                ///< contents of the settings file
    };

    Host(rt::Machine& machine, const Settings& settings);
    ~Host();
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;

    GameLib& app();

  private:
    void run_frame();
    void on_focus_changed(bool focused);
    void pause();
    void resume();

    rt::Machine& machine_;
    std::unique_ptr<gameSystem> sys_;
};

}  // namespace seirinki
