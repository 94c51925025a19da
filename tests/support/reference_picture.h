#pragma once

#include <string>

#include "runtime/image.h"

/// Compares an image with the reference image tests/ROOM/pictures/NAME.png. Small differences are
/// allowed, because graphics drivers round differently. If the environment variable KEEP_PICTURES
/// is set, the new image replaces the reference: look at it before you commit it.
void expect_reference_image(const std::string& test_folder, const std::string& name,
                            const rt::Image& image);
