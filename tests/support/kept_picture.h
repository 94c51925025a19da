#pragma once

#include <string>

#include "runtime/image.h"

/// Compares a picture with the one kept as tests/ROOM/pictures/NAME.png, up to what another
/// graphics driver may round differently. With KEEP_PICTURES=1 in the environment it takes the
/// other's place: look at it before you commit it.
void expect_picture(const std::string& room, const std::string& name, const rt::Image& seen);
