/*
 * Holds the tables that turn an effect's number into particles, a sound and a place to stand. A
 * number is looked up in kNumbers, which gives a name, and the name in kLooks, which gives the
 * streams of particles. Both searches fall back to the first row of kLooks, so a caller always
 * gets a usable look. The tables are constant and exist for the whole program, so the returned
 * references and spans stay valid.
 */
#include "effects/looks.h"

#include <algorithm>

namespace seirinki {
namespace {

using enum Grain;

// clang-format off

//                          grain  count start over life  size   end   colour    end colour  around out  up  fall spin
constexpr Shower kSparkle[]{{star,  14, 0,    0.3f, 0.5f, 0.25f, 0,     0xffffff, 0xffe7a0, 0.4f, 0.3f, 0.4f, 0, 0.3f},
                            {glow,   1, 0,    0,    0.4f, 0.4f,  1.2f,  0x8c8469, 0x8c6934}};
// The sparks come 0.05 s after the blade and fly out at 2.2 heights a second, about 0.66 in their
// 0.3 s.
constexpr Shower kSlash[]{  {slash,  1, 0,    0,    0.22f, 1.2f, 1.7f,  0xffffff, 0xb8d8ff},
                            {star,  10, 0.05f, 0,   0.3f, 0.2f,  0,     0xffffff, 0xffd070, 0.2f, 2.2f},
                            {glow,   1, 0.04f, 0,   0.2f, 0.9f,  0.3f,  0x8c8c8c, 0x46608c}};
// Values are assigned by position, so the zeros before a spin have to be written out. The stones
// rise at 1.2 and lose 6 a second, so they turn after 0.2 s and end slightly below their start.
constexpr Shower kStrike[]{ {star,   1, 0,    0,    0.25f, 1.5f, 0.4f,  0xffffff, 0xffb040, 0, 0, 0, 0, 0.4f},
                            {ring,   1, 0,    0,    0.3f, 0.3f,  1.8f,  0xffe0a0, 0xff8020},
                            {stone,  8, 0,    0,    0.5f, 0.12f, 0.05f, 0xc8a070, 0x806040, 0.2f, 2, 1.2f, 6, 2, false}};
constexpr Shower kFist[]{   {ring,   2, 0,    0.1f, 0.25f, 0.3f, 1.3f,  0xffffff, 0xffd080, 0.15f},
                            {star,   3, 0,    0.1f, 0.25f, 0.9f, 0.2f,  0xffffff, 0xff9050, 0.25f}};
// The smoke covers instead of adding light and lasts until 0.05 + 0.1 + 0.6 = 0.75 s, long after
// the drops are gone at 0.25 s.
constexpr Shower kShot[]{   {drop,   5, 0,    0.1f, 0.15f, 0.9f, 0.4f,  0xffffff, 0xfff080, 0.1f, 3},
                            {glow,   1, 0,    0,    0.2f, 0.5f,  1.1f,  0x8c8c8c, 0x8c581a},
                            {smoke,  5, 0.05f, 0.1f, 0.6f, 0.3f, 0.8f,  0x9098a8, 0x606878, 0.2f, 0.3f, 0.5f, 0, 0.1f, false}};
// The rays are dim because their light adds up: three times 0x58 is already just over 0xff.
constexpr Shower kClaw[]{   {ray,    3, 0,    0.1f, 0.35f, 1.7f, 1.9f,  0x585858, 0x58161c, 0.4f, 0.1f, 0.1f},
                            {star,   8, 0.05f, 0.1f, 0.3f, 0.2f, 0,     0xffc0c0, 0xe04040, 0.3f, 1.6f}};

// A negative fall speeds the flames up on their way. They start half a height below the effect's
// place, and the smoke outlasts them, until 1.7 s.
constexpr Shower kFire[]{   {glow,  70, 0,    0.7f, 0.55f, 0.75f, 0.15f, 0xffa040, 0xd01808, 0.4f, 0.15f, 1.8f, -1, 0, true, 0.5f},
                            {smoke, 10, 0.3f, 0.5f, 0.9f, 0.4f,  1,     0x704038, 0x302028, 0.4f, 0.2f, 1.6f, 0, 0.1f, false},
                            {star,  14, 0.1f, 0.6f, 0.6f, 0.12f, 0,     0xffffa0, 0xff8000, 0.4f, 1, 2.5f, 1}};
// The drops make an arc: 2.6 upwards against a fall of 8 peaks after about 0.33 s, and at 0.6 s
// they are almost back at their starting height.
constexpr Shower kWater[]{  {drop,  30, 0,    0.4f, 0.6f, 0.35f, 0.15f, 0xd8f4ff, 0x3090ff, 0.3f, 1.4f, 2.6f, 8, 0, true, 0.3f},
                            {ring,   3, 0,    0.4f, 0.5f, 0.2f,  1.7f,  0xa0e0ff, 0x2060e0},
                            {glow,  12, 0,    0.5f, 0.5f, 0.5f,  0.2f,  0x70c8ff, 0x2050d0, 0.4f, 0.4f, 0.6f}};
// Thrown up at 3.4 against a fall of 9, the stones peak after about 0.38 s and end just below
// where they started.
constexpr Shower kEarth[]{  {stone, 22, 0,    0.3f, 0.8f, 0.3f,  0.2f,  0xd8a868, 0x785030, 0.5f, 0.8f, 3.4f, 9, 1, false, 0.5f},
                            {smoke, 16, 0,    0.5f, 0.8f, 0.4f,  1.1f,  0xc0a080, 0x806850, 0.6f, 0.7f, 0.4f, 0, 0.1f, false, 0.5f},
                            {glow,   1, 0,    0,    0.4f, 1.6f,  0.4f,  0x8c6934, 0x462308}};
// Three turns a second for 0.3 s sweep each blade through nearly a full circle.
constexpr Shower kWind[]{   {slash,  7, 0,    0.5f, 0.3f, 0.7f,  1.5f,  0xe8fff0, 0x40d0a0, 0.3f, 0.3f, 0, 0, 3},
                            {leaf,  16, 0,    0.5f, 0.7f, 0.16f, 0.1f,  0xb0ffc0, 0x30b080, 0.4f, 1.4f, 1.2f, 0, 2, false},
                            {ring,   2, 0.1f, 0.3f, 0.4f, 0.3f,  1.8f,  0xc0ffe0, 0x208060}};
// The twelve rays overlap, so they have dim colours; the negative `up` lets them sink by 0.15 in
// their life.
constexpr Shower kLight[]{  {ray,   12, 0,    0.5f, 0.5f, 2,     2.6f,  0x585546, 0x433210, 0.5f, 0, -0.3f},
                            {star,  22, 0.1f, 0.6f, 0.5f, 0.35f, 0,     0xffffff, 0xffd860, 0.6f, 0.5f, 0.5f, 0, 0.3f},
                            {glow,   1, 0,    0,    0.9f, 0.6f,  2.2f,  0x8c8872, 0x8c6923}};
// A negative outwards speed pulls the particles inwards. The smoke covers 0.9 * 0.7 = 0.63 of the
// 0.7 it may start away from the middle. The ring waits until 0.6 s, when no new smoke appears,
// and then spreads.
constexpr Shower kDark[]{   {smoke, 26, 0,    0.6f, 0.7f, 0.9f,  0.2f,  0x50207a, 0x140820, 0.7f, -0.9f, 0.2f, 0, 0.5f, false},
                            {glow,  14, 0.1f, 0.6f, 0.5f, 0.5f,  0.1f,  0xc060ff, 0x400080, 0.7f, -1.2f},
                            {ring,   1, 0.6f, 0,    0.4f, 0.2f,  2,     0xd080ff, 0x300060}};
// Flash and stones come first; the smoke starts at 0.1 s and is the last to go, at 1.3 s.
constexpr Shower kBurst[]{  {glow,  14, 0,    0.15f, 0.55f, 0.7f, 1.5f, 0xffa050, 0xc02008, 0.4f, 0.9f},
                            {stone, 16, 0,    0.1f, 0.8f, 0.14f, 0.06f, 0xffc070, 0x604030, 0.2f, 3.2f, 1.5f, 6, 2, false},
                            {smoke, 12, 0.1f, 0.2f, 1,    0.6f,  1.5f,  0x605058, 0x302830, 0.5f, 0.6f, 0.8f, 0, 0.1f, false}};

// `light` is written out here only to reach `low`, the field after it. The stars climb 1.4 * 0.6 =
// 0.84 from half a height below the effect's place.
constexpr Shower kHeal[]{   {star,  24, 0,    0.7f, 0.6f, 0.28f, 0.05f, 0xffffff, 0x70f0a0, 0.5f, 0, 1.4f, 0, 0.3f, true, 0.5f},
                            {ring,   2, 0,    0.4f, 0.7f, 0.5f,  1.6f,  0xb0ffd0, 0x30c070},
                            {glow,   1, 0,    0,    1,    1.1f,  1.5f,  0x4f8c69, 0x11462c}};
// The drops climb 2.4 * 0.5 = 1.2, from 0.6 below the effect's place to 0.6 above it.
constexpr Shower kRise[]{   {drop,  20, 0,    0.6f, 0.5f, 0.5f,  0.2f,  0xfff0c0, 0xff9040, 0.5f, 0, 2.4f, 0, 0, true, 0.6f},
                            {ring,   1, 0,    0,    0.5f, 1.4f,  0.6f,  0xffd090, 0xff6020}};
// Mirrors kRise: a negative `low` starts the drops 0.6 above the place and a negative `up` brings
// them down to 0.6 below it. The ring grows where the other one shrinks.
constexpr Shower kLower[]{  {drop,  20, 0,    0.6f, 0.5f, 0.5f,  0.2f,  0xc0d8ff, 0x4060d0, 0.5f, 0, -2.4f, 0, 0, true, -0.6f},
                            {ring,   1, 0.3f, 0,    0.5f, 0.6f,  1.4f,  0x90b0ff, 0x2030a0}};
constexpr Shower kSpeed[]{  {drop,  14, 0,    0.5f, 0.35f, 0.6f, 0.2f,  0xffffff, 0x60e0ff, 0.5f, 2.4f},
                            {ring,   3, 0,    0.4f, 0.35f, 0.4f, 1.5f,  0xa0f0ff, 0x2080c0}};
// The small rings rise by 0.8 * 0.5 = 0.4 like bubbles, in front of or behind smoke that covers
// rather than shines.
constexpr Shower kAiling[]{ {smoke, 16, 0,    0.6f, 0.8f, 0.3f,  0.6f,  0xb070d0, 0x502070, 0.4f, 0.1f, 0.9f, 0, 0.2f, false},
                            {ring,   8, 0,    0.7f, 0.5f, 0.1f,  0.25f, 0xd0a0ff, 0x8040c0, 0.45f, 0, 0.8f}};
constexpr Shower kGuard[]{  {ring,   3, 0,    0.2f, 0.5f, 1.7f,  1.9f,  0xd0e8ff, 0x4080ff},
                            {star,  10, 0,    0.3f, 0.4f, 0.25f, 0,     0xffffff, 0x80b0ff, 0.85f}};
// The leaves start 0.9 above the effect's place and sink by 0.6 in their one second, so they
// vanish before they reach it. The last is gone at 0.2 + 0.8 + 1 = 2 s.
constexpr Shower kRevive[]{ {ray,   12, 0,    0.8f, 0.8f, 2,     2.6f,  0x585448, 0x3d2f16, 0.45f, 0, 0.2f},
                            {leaf,  14, 0.2f, 0.8f, 1,    0.2f,  0.15f, 0xffffff, 0xffe8b0, 0.6f, 0.3f, -0.6f, 0, 0.5f, false, -0.9f},
                            {ring,   3, 0,    0.9f, 0.7f, 0.3f,  1.8f,  0xfff0c0, 0xffb040}};

// The glow is drawn inwards by 2.2 * 0.4 = 0.88, less than the distance of 1 within which it
// starts, and the rings shrink with it.
constexpr Shower kCharge[]{ {glow,  26, 0,    0.5f, 0.4f, 0.35f, 0.05f, 0xffffff, 0x70b0ff, 1, -2.2f},
                            {ring,   2, 0.2f, 0.3f, 0.4f, 2,     0.3f,  0x80c0ff, 0xffffff, 0, 0, 0, 0, 0, true, 0.4f}};
// Moves like kCharge but in red and from slightly further out, which tells the two apart.
constexpr Shower kThreat[]{ {glow,  26, 0,    0.5f, 0.4f, 0.4f,  0.05f, 0xffd0d0, 0xd02040, 1.1f, -2.2f},
                            {ring,   2, 0.2f, 0.3f, 0.4f, 2.2f,  0.3f,  0xff6070, 0x600020}};
// Dust has to cover what is behind it, so it doesn't add light.
constexpr Shower kDash[]{   {smoke, 10, 0,    0.2f, 0.4f, 0.25f, 0.6f,  0xe0d8c8, 0xb0a898, 0.3f, 0.4f, 0.2f, 0, 0.2f, false}};

// What falls from an enemy, by how rare it is.
constexpr Shower kFind1[]{  {star,   9, 0,    0.5f, 0.5f, 0.3f,  0,     0xffffff, 0xc8d8f0, 0.3f, 0.3f, 0.8f, 0, 0.3f},
                            {glow,   1, 0,    0,    0.8f, 0.6f,  0.9f,  0x7b818c, 0x465369}};
// Rarer finds get more stars and last longer: 9, 16 and 28 stars, and 1, 1.2 and 1.6 s.
constexpr Shower kFind2[]{  {star,  16, 0,    0.6f, 0.6f, 0.35f, 0,     0xffffff, 0x60b8ff, 0.4f, 0.5f, 1, 0, 0.3f},
                            {ring,   2, 0,    0.4f, 0.5f, 0.3f,  1.3f,  0x90d0ff, 0x2060d0},
                            {glow,   1, 0,    0,    1,    0.7f,  1.2f,  0x4f728c, 0x1a3469}};
// The rays are reserved for this rarest step; the two below it have none.
constexpr Shower kFind3[]{  {star,  28, 0,    0.9f, 0.7f, 0.45f, 0,     0xffffff, 0xffc840, 0.5f, 0.8f, 1.2f, 0, 0.3f},
                            {ray,    9, 0,    0.7f, 0.6f, 1.8f,  2.2f,  0x58513d, 0x3d2a0b, 0.35f, 0, 0.2f},
                            {ring,   3, 0,    0.6f, 0.6f, 0.3f,  1.8f,  0xffe090, 0xff9020}};

// The rings and stars are spread over 0.8 s, which keeps the marker from pulsing all at once. It
// is the look that loops.
constexpr Shower kMarker[]{ {ring,   2, 0,    0.8f, 0.8f, 0.5f,  1.1f,  0xfff0b0, 0xffb040},
                            {star,   6, 0,    0.8f, 0.6f, 0.15f, 0,     0xffffff, 0xffd070, 0.45f, 0, 0.8f}};
constexpr Shower kTouch[]{  {ring,   1, 0,    0,    0.3f, 0.1f,  0.6f,  0xfff0c0, 0xffc060},
                            {star,   6, 0,    0,    0.35f, 0.16f, 0,    0xffffff, 0xffe090, 0.05f, 1.1f, 0, 0, 0.4f}};
// Stars appear up to 1.6 heights from the middle, far wider than in the other looks, and hardly
// move.
constexpr Shower kBanner[]{ {star,  20, 0,    1.2f, 0.9f, 0.2f,  0,     0xffffff, 0xffe090, 1.6f, 0.1f, 0.2f, 0, 0.2f}};
// The rays start at once, the rings and glow at 0.2 s and the stars at 0.3 s; the stars are the
// last to go, at 2 s.
constexpr Shower kJudge[]{  {ray,   22, 0,    0.9f, 0.6f, 3,     4.2f,  0x585443, 0x382a0e, 1, 0, -0.4f},
                            {ring,   5, 0.2f, 0.8f, 0.8f, 0.4f,  3.4f,  0xffffff, 0xffb030},
                            {star,  40, 0.3f, 1,    0.7f, 0.5f,  0,     0xffffff, 0xffd040, 0.8f, 2.2f, 0, 0, 0.4f},
                            {glow,   1, 0.2f, 0,    1.4f, 1,     4.5f,  0x8c8c8c, 0x8c581a}};

// The first row must stay the plain sparkle, since it stands in for unknown names and numbers. The
// names are the keys that kNumbers uses, so renaming one here means changing it there too. A row
// that leaves out the sound is silent.
constexpr EffectLook kLooks[]{
    {"sparkle", kSparkle},
    {"slash", kSlash, 41}, {"strike", kStrike, 42}, {"fist", kFist, 45}, {"shot", kShot, 46},
    {"claw", kClaw, 47},
    {"fire", kFire, 64}, {"water", kWater, 66}, {"earth", kEarth, 70}, {"wind", kWind, 68},
    {"light", kLight, 72}, {"dark", kDark, 74}, {"burst", kBurst, 76},
    {"heal", kHeal, 55}, {"rise", kRise, 57}, {"lower", kLower, 59}, {"speed", kSpeed, 57},
    {"ailing", kAiling, 60}, {"guard", kGuard, 50}, {"revive", kRevive, 54},
    {"charge", kCharge, 63}, {"threat", kThreat, 63}, {"dash", kDash, 0, Stand::feet},
    {"find 1", kFind1}, {"find 2", kFind2, 58}, {"find 3", kFind3, 80},
    {"marker", kMarker, 0, Stand::feet, true}, {"touch", kTouch}, {"banner", kBanner},
    {"judgement", kJudge, 73},
};

struct Numbers {
    // Both ends belong to the range; a single number has the same value twice.
    int first, last;
    // Has to match a name in kLooks exactly; a misspelt one shows the sparkle without any error.
    std::string_view look;
};

/// The first row that holds a number counts.
constexpr Numbers kNumbers[]{
    // Plain attacks of the six, of a called companion, and the one that is always shown.
    {0, 0, "slash"}, {1, 1, "slash"}, {2, 2, "strike"}, {3, 3, "fist"}, {4, 4, "strike"},
    {16, 16, "shot"}, {88, 88, "slash"}, {250, 250, "claw"}, {271, 272, "claw"}, {704, 704, "dash"},
    // Before a skill: the party, then enemies.
    {5, 5, "charge"}, {8, 8, "charge"}, {705, 706, "threat"},
    {438, 439, "guard"}, {441, 442, "marker"}, {484, 487, "marker"},
    // Marks of a blow: critical, more than enough, weak point, blocked.
    {85, 86, "burst"}, {703, 703, "burst"}, {488, 488, "burst"}, {998, 998, "guard"},
    {471, 471, "lower"}, {473, 473, "speed"}, {474, 474, "speed"}, {564, 564, "burst"},
    {787, 787, "revive"}, {779, 783, "judgement"},
    // What is found, by rarity: items, each kind of weapon, armour, accessories, keys.
    {18, 18, "find 1"}, {19, 19, "find 2"}, {20, 20, "find 3"},
    {400, 400, "find 1"}, {401, 401, "find 2"}, {402, 402, "find 3"},
    {403, 403, "find 1"}, {404, 404, "find 2"}, {405, 405, "find 3"},
    {451, 451, "find 1"}, {452, 452, "find 2"}, {453, 453, "find 3"},
    {454, 454, "find 1"}, {455, 455, "find 2"}, {456, 456, "find 3"},
    {457, 457, "find 1"}, {458, 458, "find 2"}, {459, 459, "find 3"},
    {460, 460, "find 1"}, {461, 461, "find 2"}, {462, 462, "find 3"},
    {463, 463, "find 1"}, {464, 464, "find 2"}, {465, 465, "find 3"},
    {466, 466, "find 1"}, {467, 467, "find 2"}, {468, 468, "find 3"},
    {477, 477, "find 1"}, {478, 478, "find 2"}, {479, 479, "find 3"},
    {480, 480, "find 1"}, {481, 481, "find 2"}, {482, 482, "find 3"},
    // Drawing a prize: the wheel, then what it shows.
    {417, 417, "charge"}, {406, 410, "find 2"}, {426, 430, "find 3"},
    {990, 991, "burst"}, {1050, 1060, "banner"},
    // Skills and items, see `skill_effects`.
    {2000, 2000, "fire"}, {2001, 2001, "water"}, {2002, 2002, "earth"}, {2003, 2003, "wind"},
    {2004, 2004, "light"}, {2005, 2005, "dark"}, {2006, 2006, "slash"}, {2007, 2007, "heal"},
    {2008, 2008, "rise"}, {2009, 2009, "lower"}, {2010, 2010, "ailing"}, {2011, 2011, "guard"},
    {2012, 2012, "revive"}, {2013, 2013, "burst"}, {2014, 2014, "judgement"}, {2015, 2015, "claw"},
};

// clang-format on

}  // namespace

// Compares whole names, including case and spaces, so "find 1" is found but "find1" gives the
// sparkle.
const EffectLook& look_named(std::string_view name) {
    const auto found = std::ranges::find(kLooks, name, &EffectLook::name);
    return found == std::end(kLooks) ? kLooks[0] : *found;
}

const EffectLook& look_of_effect(int number) {
    // Tests the rows in order: 706 lies in 705 to 706 and gives "threat", while 7 lies in no row
    // and sparkles. A special case for a number inside a wider range must therefore stand before
    // that range.
    const auto found = std::ranges::find_if(
        kNumbers, [&](const Numbers& n) { return number >= n.first && number <= n.last; });
    return found == std::end(kNumbers) ? kLooks[0] : look_named(found->look);
}

std::span<const EffectLook> all_looks() { return kLooks; }

// The streams run side by side, so the longest one decides and not their sum. For a look that
// loops, this is only the length of one run.
float seconds_of(const EffectLook& look) {
    // Stays 0 for a look without streams.
    float seconds = 0;
    for (const Shower& stream : look.streams) {
        // The last particle appears at start + over and then lives its full life. For "fire" this
        // gives 1.25, 1.7 and 1.3 s, so the result is 1.7.
        seconds = std::max(seconds, stream.start + stream.over + stream.life);
    }
    return seconds;
}

}  // namespace seirinki
