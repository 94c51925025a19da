/*
 * Moves floating characters up and down with a phase, a time and a height kept for each character
 * in app.sys. StartGchrFloating clears the time and begins the rise. UpdateGchrFloating then
 * advances the time, derives the height from it and changes the phase near the top or the ground.
 */
#include "field/actors/floating.h"

#include "field/actors/character_flags.h"
#include "input/key_masks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr float kFrameTime = 1.0f / 60, kCrestMargin = 1;
constexpr float kMaxFloatHeight = FieldWork::AmpMaxHighGchrFloating,
                kMinFloatHeight = FieldWork::AmpMinHighGchrFloating;

/// Returns the lowest point of the up-and-down movement in a phase.
float lowest_height(PhaseGchrFloating phase) {
    // The movement swings from -20 to 20 pixels here, so the character stays on the ground until
    // the height passes 0.
    if (phase == PhaseGchrFloating::Start) return -kMaxFloatHeight;
    return phase == PhaseGchrFloating::Down ? 0 : kMinFloatHeight;
}

}  // namespace

void ResetGchrFloating(GameLib& app, int num) {
    ChangePhaseGchrFloating(app, num, PhaseGchrFloating::Stop);
    app.sys->m_TimeGchrFloating[num] = 0;
    app.sys->m_HeightGchrFloating[num] = 0;
}

void StartGchrFloating(GameLib& app, int num) {
    ResetGchrFloating(app, num);
    ChangePhaseGchrFloating(app, num, PhaseGchrFloating::Start);
}

void ChangePhaseGchrFloating(GameLib& app, int num, PhaseGchrFloating phase) {
    app.sys->m_PhaseGchrFloating[num] = phase;
}

bool IsEnableGchrFloating(const GameLib& app, int num) {
    return app.sys->m_PhaseGchrFloating[num] != PhaseGchrFloating::Stop;
}

int GetHeightGchrFloating(const GameLib& app, int num) {
    return app.sys->m_HeightGchrFloating[num];
}

void UpdateGchrFloating(GameLib& app, int num) {
    using enum PhaseGchrFloating;
    PhaseGchrFloating& phase = app.sys->m_PhaseGchrFloating[num];
    if (phase == Stop) return;
    // During a pause, time and height stand still, so the bobbing resumes from the stored time.
    if (phase == Pause) {
        const bool has_finished_hops = app.gchr_old_z[num] == 0;
        if (has_finished_hops) phase = Active;
        return;
    }
    float& time = app.sys->m_TimeGchrFloating[num];
    time += kFrameTime;
    float height = getAmplitude(app, lowest_height(phase), kMaxFloatHeight,
                                FieldWork::AmpTimeGchrFloating, time);
    // The ranges of all phases share the same top, so a phase can change there without a visible
    // jump. The margin is needed because a frame rarely hits the exact crest.
    const bool at_crest = height > kMaxFloatHeight - kCrestMargin;
    if (phase == Start && height <= 0) return;  // it rises once the movement is above the ground
    if (phase == Start && at_crest) phase = Active;
    if (phase == End && at_crest) {
        phase = Down;
    } else if (phase == Down && height < kCrestMargin) {
        phase = Stop;
        // The remaining height is below 1 pixel, and 0 lands the character exactly on the ground.
        height = 0;
    }
    app.gchr_z[num] = app.sys->m_HeightGchrFloating[num] = static_cast<int>(height * kHeightUnit);
}

}  // namespace seirinki
