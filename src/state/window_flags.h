#pragma once

/// Flags in `SHARED_DATA::sys_window_flg`. They show the on-screen keys what is happening.
namespace seirinki::window_flag {

enum : int {
    tap_anywhere = 0x1,  ///< a tap anywhere below the top bar counts as the confirm key
    booting = 0x2,
    title_loading = 0x4,
    title = 0x10,
    field_covered = 0x20,  ///< by a loading screen, a battle or the history
    script_running = 0x100,
    cleared_every_pass = 0x391,  ///< these flags have to be set again in each pass
};

}  // namespace seirinki::window_flag
