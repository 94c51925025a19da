#pragma once

/// How many times this thread has allocated memory. Once warm, a frame of the engine never does;
/// pictures are loaded in the background.
extern thread_local long allocations;
