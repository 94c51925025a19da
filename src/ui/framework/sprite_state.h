#pragma once

#include <map>
#include <string>
#include <vector>

#include "runtime/ui/sprite.h"

namespace seirinki::XdGUI {

using rt::ui::SpritePtr;

/// Glyphs of a row of digits: 0 to 9, 10 blank, then signs.
using GlyphSet = std::vector<SpritePtr>;

/// Sheets that screens have loaded.
struct SpriteState {
    struct TextureCut {
        std::shared_ptr<rt::Texture> m_Texture;
        std::string table;  ///< list of its patterns; empty when it is one picture
    };
    std::map<std::string, TextureCut, std::less<>> mTexDict;
    std::shared_ptr<rt::Texture> faces;  ///< large, and wanted with every look into the menu
};

}  // namespace seirinki::XdGUI
