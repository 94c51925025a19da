#pragma once

#include <string>
#include <string_view>

#include "common/text.h"

namespace seirinki {

/// A sentence of `content/texts/messages` with placeholders for names and numbers; calling it fills
/// them in: `message::learned(skill)`.
template <int placeholders>
struct Sentence {
    const char* text;

    template <class... Texts>
    std::string operator()(const Texts&... texts) const {
        static_assert(
            sizeof...(texts) == placeholders,
            "pass one text for each placeholder of the sentence in content/texts/messages");
        return Format(text, {std::string_view(texts)...});
    }
};

}  // namespace seirinki
