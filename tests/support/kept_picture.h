#pragma once

#include <string>

#include "runtime/image.h"

/// Compares a picture with the one kept as tests/ROOM/pictures/NAME.png. Small differences pass,
/// since graphics drivers round differently. With KEEP_PICTURES=1 in the environment, the new
/// picture replaces the kept one: look at it before you commit it.
void expect_picture(const std::string& room, const std::string& name, const rt::Image& seen);
