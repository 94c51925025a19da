#pragma once

/// Number of memory allocations in this thread. After warming up, a frame of the engine doesn't
/// allocate; images are loaded in the background.
extern thread_local long allocations;
