#pragma once

/// How often this thread has asked for memory. A warm engine pass never does; pictures are read beside it.
extern thread_local long allocations;
