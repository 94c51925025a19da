/*
 * Assembles small glTF binary files in memory, so that tests need no model on disk. The JSON text
 * and the floats become the two chunks of the container behind a common header. The sample model
 * passes its JSON and a flat list of floats through the same builder, and the JSON addresses these
 * floats by byte offset. The two therefore have to be changed together.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>
#include <vector>

/// Builds a glTF binary from its JSON text and its numbers.
inline std::vector<std::byte> make_glb(std::string json, const std::vector<float>& numbers) {
    // Chunks of a glTF binary have to end on a multiple of 4 bytes, and spaces are harmless at the
    // end of JSON. A text of 5 bytes grows to (5 + 3) / 4 * 4 = 8.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    std::vector<std::byte> bytes;
    const auto append = [&](const void* data, std::size_t size) {
        const auto* first = static_cast<const std::byte*>(data);
        bytes.insert(bytes.end(), first, first + size);
    };
    // Copies the number in the byte order of the machine. The format wants little-endian, so this
    // relies on such a machine.
    const auto append_uint32 = [&](std::size_t value) {
        const auto number = static_cast<std::uint32_t>(value);
        append(&number, sizeof number);
    };
    // Floats have 4 bytes, so this chunk needs no padding.
    const std::size_t data = numbers.size() * sizeof(float);
    // The total counts the header of 12 bytes, two chunk headers of 8 bytes and both contents. The
    // comma operator runs the calls from left to right, which fixes the order of the bytes.
    append("glTF", 4), append_uint32(2), append_uint32(12 + 8 + json.size() + 8 + data);
    append_uint32(json.size()), append("JSON", 4), append(json.data(), json.size());
    append_uint32(data), append("BIN\0", 4), append(numbers.data(), data);
    return bytes;
}

/// A square body of 2 × 2 at the height 1 with a square arm of 1 × 1 at its right (our left, from
/// the front), and an animation "wave" of one second that lifts the arm by 1 and hides it at the
/// end.
inline std::vector<std::byte> waving_glb() {
    // The arm is a child of the body and inherits its scale of 2: its own 0.5 gives a width of 1,
    // and its x of -1 puts it at -2.
    const std::string json = R"({
"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0],"extras":{"animator":"mon/waver"}}],
"nodes":[{"name":"body","translation":[0,1,0],"scale":[2,2,1],"mesh":0,"children":[1]},
         {"name":"arm","translation":[-1,0,0.1],"scale":[0.5,0.5,1],"mesh":1}],
"meshes":[{"primitives":[{"attributes":{"POSITION":0,"TEXCOORD_0":1},"material":0}]},
          {"primitives":[{"attributes":{"POSITION":0,"TEXCOORD_0":1},"material":1}]}],
"materials":[{"name":"skin","alphaMode":"BLEND","pbrMetallicRoughness":{"baseColorFactor":[1,0,0,1]}},
             {"name":"sleeve","alphaMode":"BLEND","pbrMetallicRoughness":{"baseColorFactor":[0,1,0,1]}}],
"accessors":[{"bufferView":0,"componentType":5126,"count":6,"type":"VEC3"},
             {"bufferView":1,"componentType":5126,"count":6,"type":"VEC2"},
             {"bufferView":2,"componentType":5126,"count":2,"type":"SCALAR"},
             {"bufferView":3,"componentType":5126,"count":2,"type":"VEC3"},
             {"bufferView":4,"componentType":5126,"count":2,"type":"VEC3"}],
"bufferViews":[{"buffer":0,"byteOffset":0,"byteLength":72},{"buffer":0,"byteOffset":72,"byteLength":48},
               {"buffer":0,"byteOffset":120,"byteLength":8},{"buffer":0,"byteOffset":128,"byteLength":24},
               {"buffer":0,"byteOffset":152,"byteLength":24}],
"buffers":[{"byteLength":176}],
"animations":[{"name":"wave","channels":[{"sampler":0,"target":{"node":1,"path":"translation"}},
                                        {"sampler":1,"target":{"node":1,"path":"scale"}}],
               "samplers":[{"input":2,"output":3},{"input":2,"output":4,"interpolation":"STEP"}]}]})";
    // The order has to match the buffer views: 18 floats of positions (72 bytes), 12 of uv (48), 2
    // of seconds (8), then 6 and 6 for the arm (24 each), 176 bytes in all.
    return make_glb(json,
                    {-.5f, -.5f, 0,   .5f, -.5f, 0,   .5f, .5f, 0, .5f, .5f, 0, -.5f, .5f, 0,
                     -.5f, -.5f, 0,   0,   1,    1,   1,   1,   0, 1,   0,   0, 0,    0,   1,  // uv
                     0,    1,                          // seconds
                     -1,   0,    .1f, -1,  .5f,  .1f,  // positions of the arm
                     .5f,  .5f,  1,   0,   0,    0});  // scales of the arm
}
