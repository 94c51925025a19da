#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <glm/ext/quaternion_float.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <string>

namespace rt {
enum class ObjectId : std::uint64_t;  // the runtime's own name for an object of its scene
}

// Types that the records are made of.

namespace seirinki {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Quat = glm::quat;
using Colour = glm::vec4;  ///< red, green, blue, opacity, each from 0 to 1

/// An object of the scene; a material or particle system is named by the object that carries it.
using ObjectRef = rt::ObjectId;

/// Tells the developer about a place that isn't there; where library assertions are on, the program
/// ends.
void tell_no_place(std::ptrdiff_t place, std::size_t size);

/// So many values, by whole number. A number outside reads and writes a spare value that nobody
/// else has, so that a damaged saved game or a wrong script never reaches foreign memory.
template <class T, std::size_t Size>
struct Values : std::array<T, Size> {
    constexpr T& operator[](std::ptrdiff_t place) {
        return static_cast<std::size_t>(place) < Size ? this->data()[place] : spare(place);
    }
    constexpr const T& operator[](std::ptrdiff_t place) const {
        return static_cast<std::size_t>(place) < Size ? this->data()[place] : spare(place);
    }

  private:
    [[gnu::cold, gnu::noinline]] static T& spare(std::ptrdiff_t place) {
        static T value;
        tell_no_place(place, Size);
        return value = T{};
    }
};

template <class T, std::size_t First, std::size_t... Rest>
struct ArrayOf {
    using type = Values<typename ArrayOf<T, Rest...>::type, First>;
};
template <class T, std::size_t Last>
struct ArrayOf<T, Last> {
    using type = Values<T, Last>;
};

/// `Array<int, 9, 21>` holds nine rows of 21 numbers: `a[row][column]`.
template <class T, std::size_t... Sizes>
using Array = typename ArrayOf<T, Sizes...>::type;

/// A row with the same value everywhere.
template <class Row>
constexpr Row filled(typename Row::value_type value) {
    Row row{};
    row.fill(value);
    return row;
}

/// An animation that a battle object shall play soon.
struct ObjAniReq {
    int obj_idx = 0;  ///< slot of the object, -1 while the entry is free
    int mode = 0;
    int wait = 0;  ///< frames until it starts
    std::string ani_name;
};

}  // namespace seirinki

/// `const auto& [end, start] = values;` works as with any array.
template <class T, std::size_t Size>
struct std::tuple_size<seirinki::Values<T, Size>> : std::integral_constant<std::size_t, Size> {};
template <std::size_t Place, class T, std::size_t Size>
struct std::tuple_element<Place, seirinki::Values<T, Size>> {
    using type = T;
};
