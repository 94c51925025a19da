#pragma once

#include <string>

#include "runtime/routine.h"

// Downloads data bundles from a file server. The host starts the tasks (`HostLoad`), and each task
// stores its result in `data_download_end_flg`.

namespace seirinki {
struct GameLib;

enum DownloadResult : int {
    kDownloadRunning = 0,
    kDownloadDone = 1,
    kTransferFailed = 2,
    kStoringFailed = 3
};

/// Whether a file server is set.
bool has_file_server(const GameLib& app);

/// Starts measuring how long the player waits for the server.
void start_wait_timer(const GameLib& app);
/// Whether the player has waited too long for a server that sends nothing, or almost nothing.
bool has_timed_out(const GameLib& app);

/// Selects the copy of a bundle from which files are read: the one in the storage folder if it is
/// intact, or else the installed one. Returns false if neither is intact.
bool select_bundle_copy(GameLib& app, int bundle);
/// Starts computing the digests of all bundles in the background.
void start_digests(const GameLib& app);
/// Whether there is a copy of any bundle, corrupted or not.
bool has_any_bundle(const GameLib& app);
/// Deletes the stored copy of the server's digest for every bundle that doesn't match it. Without
/// this digest, an older installed copy counts as valid again.
void delete_stale_digests(GameLib& app);

/// Downloads bundle `data_download_tbl[data_download_idx]`. It is only stored if it matches its
/// digest.
rt::Routine data_download_task(GameLib& app);
/// Downloads the newest digest of bundle `data_download_idx`.
rt::Routine data_chk_task(GameLib& app);
/// Downloads the text file `download_file_name` into `download_text`.
rt::Routine ver_download_task(GameLib& app);

}  // namespace seirinki
