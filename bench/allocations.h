#pragma once

/// Number of memory allocations in this thread. After warming up, a frame of the engine doesn't
/// allocate memory. Images are loaded in other threads, which this number doesn't include.
extern thread_local long allocations;
