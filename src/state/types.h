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
enum class ObjectId : std::uint64_t;  // identifies an object in the runtime's scene
}

// Basic types used by the structs of the game state.

namespace seirinki {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Quat = glm::quat;
using Colour = glm::vec4;  ///< red, green, blue, opacity, each from 0 to 1

/// Identifies an object in the scene. Materials and particle systems are identified by the object
/// that they belong to.
using ObjectRef = rt::ObjectId;

/// Logs an access outside an array. Aborts the program if the standard library's assertions are
/// enabled.
void report_bad_index(std::ptrdiff_t index, std::size_t size);

/// An array of `Size` values. An index outside the array accesses a spare value that nothing else
/// uses, so that a corrupted save or a faulty script can't access memory outside the array.
template <class T, std::size_t Size>
struct CheckedArray : std::array<T, Size> {
    constexpr T& operator[](std::ptrdiff_t index) {
        return static_cast<std::size_t>(index) < Size ? this->data()[index] : spare(index);
    }
    constexpr const T& operator[](std::ptrdiff_t index) const {
        return static_cast<std::size_t>(index) < Size ? this->data()[index] : spare(index);
    }

  private:
    [[gnu::cold, gnu::noinline]] static T& spare(std::ptrdiff_t index) {
        static T value;
        report_bad_index(index, Size);
        return value = T{};
    }
};

template <class T, std::size_t First, std::size_t... Rest>
struct NestedArray {
    using type = CheckedArray<typename NestedArray<T, Rest...>::type, First>;
};
template <class T, std::size_t Last>
struct NestedArray<T, Last> {
    using type = CheckedArray<T, Last>;
};

/// `Array<int, 9, 21>` has 9 rows of 21 numbers each: `a[row][column]`.
template <class T, std::size_t... Sizes>
using Array = typename NestedArray<T, Sizes...>::type;

/// Returns an array whose elements are all `value`.
template <class Row>
constexpr Row filled(typename Row::value_type value) {
    Row row{};
    row.fill(value);
    return row;
}

/// A request to play an animation of an object in the battle.
struct ObjAniReq {
    int obj_idx = 0;  ///< slot of the object, -1 = unused entry
    int mode = 0;
    int wait = 0;  ///< frames until the animation starts
    std::string ani_name;
};

}  // namespace seirinki

/// Allows structured bindings, as with other arrays: `const auto& [end, start] = values;`.
template <class T, std::size_t Size>
struct std::tuple_size<seirinki::CheckedArray<T, Size>>
    : std::integral_constant<std::size_t, Size> {};
template <std::size_t Index, class T, std::size_t Size>
struct std::tuple_element<Index, seirinki::CheckedArray<T, Size>> {
    using type = T;
};
