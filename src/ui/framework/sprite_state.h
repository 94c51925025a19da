#pragma once

#include <map>
#include <string>
#include <vector>

#include "runtime/ui/sprite.h"

namespace seirinki::XdGUI {

using rt::ui::SpritePtr;

/// The images of glyphs: the digits 0 to 9, a blank (10), and then the signs.
using GlyphSet = std::vector<SpritePtr>;

/// The sprite sheets that screens have loaded.
struct SpriteState {
    struct TextureCut {
        std::shared_ptr<rt::Texture> m_Texture;
        /// The name of the sheet's list of patterns, or empty if the sheet is a single image.
        std::string table;
    };
    std::map<std::string, TextureCut, std::less<>> mTexDict;
    /// The sheet of faces. It stays loaded, because it is large and every visit to the menu needs
    /// it.
    std::shared_ptr<rt::Texture> face_sheet;
};

}  // namespace seirinki::XdGUI
