#pragma once

namespace seirinki {

/// Puts fields back to the empty value of their type.
template <class... Field>
void clear(Field&... fields) {
    ((fields = Field{}), ...);
}

/// Sets a part of the game's state back to what its declaration says: `begin<OneTurn>(app)`.
template <class Part>
void begin(Part& part) {
    part = Part{};
}

}  // namespace seirinki
