#pragma once

/// How often the program has asked for memory. A warm engine pass never does.
extern long allocations;
