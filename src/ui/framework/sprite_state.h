#pragma once

#include <map>
#include <string>
#include <vector>

#include "runtime/ui/sprite.h"

namespace seirinki::XdGUI {

using rt::ui::SpritePtr;

/// Pictures for numbers: the digits 0 to 9, a blank (10), then signs.
using GlyphSet = std::vector<SpritePtr>;

/// The texture sheets that screens have loaded.
struct SpriteState {
    struct TextureCut {
        std::shared_ptr<rt::Texture> m_Texture;
        /// Name of the list of its patterns; empty if the sheet is a single picture.
        std::string table;
    };
    std::map<std::string, TextureCut, std::less<>> mTexDict;
    /// The sheet of faces: it is large and every visit to the menu needs it, so it stays loaded.
    std::shared_ptr<rt::Texture> faces;
};

}  // namespace seirinki::XdGUI
