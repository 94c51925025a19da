#pragma once

namespace seirinki {

/// Puts fields back to the empty value of their type.
template <class... Field>
void clear(Field&... fields) {
    ((fields = Field{}), ...);
}

}  // namespace seirinki
