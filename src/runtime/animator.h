#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene.h"

namespace rt {

/// An animation: the positions, rotations and scales of a model's parts over time.
struct Motion {
    enum class Property { position, rotation, scale };
    enum class Interpolation { step, linear, cubic };

    struct Channel {
        int node = 0;  ///< index in the list that `Object::tree` returns
        Property property = Property::position;
        Interpolation interpolation = Interpolation::linear;
        std::vector<float> times;
        /// Rotations are stored as x, y, z, w. With cubic interpolation, each key has three values:
        /// incoming tangent, value, outgoing tangent.
        std::vector<Vec4> values;
    };

    std::string name;
    float seconds = 0;
    std::vector<Channel> channels;
};

/// The hash of a parameter's name. Comparing hashes is faster than comparing names in every frame.
struct ParameterId {
    std::uint32_t hash = 2166136261u;

    constexpr ParameterId(std::string_view name) {
        for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    }
    constexpr ParameterId(const char* name) : ParameterId(std::string_view(name)) {}
    ParameterId(const std::string& name) : ParameterId(std::string_view(name)) {}
    friend constexpr bool operator==(ParameterId, ParameterId) = default;
};

/// The states of a model, the motion played in each state, and the transitions between states. Read
/// from a text file with these kinds of lines:
///
///     parameter NAME trigger|bool|int|float [START]
///     state NAME [clip CLIP] [loop] [speed S] [note WORD …]   the first state is the initial one
///     go FROM TO [when CONDITION …] [at end] [fade SECONDS]    FROM can be "any"
///
/// Examples of conditions: Attack (a trigger or a bool), !Auto, weapon=3, time>0.5, time<0.5. The
/// first transition in the file whose conditions are all true is taken. This resets the triggers
/// among its conditions.
struct AnimatorPlan {
    enum class ParameterType { trigger, boolean, integer, floating_point };

    struct Parameter {
        std::string name;
        ParameterId id;
        ParameterType kind;
        float start = 0;
    };
    struct State {
        std::string name;
        std::string motion;
        bool loop = false;
        float speed = 1;
        std::vector<std::string> notes;  ///< words after `note`, for `StateListener` components
    };
    struct Condition {
        enum class Test : char { is_on, is_off = '!', equal = '=', less = '<', greater = '>' };

        std::size_t parameter = 0;
        Test test = Test::is_on;
        float value = 0;
    };
    struct Transition {
        /// The state from which the transition starts, or -1 for any state. If the animator is
        /// already in the state `to`, a transition from any state only restarts that state if one
        /// of its conditions is a trigger.
        int from;
        int to;
        std::vector<Condition> conditions;
        bool at_end = false;
        float fade_seconds = 0;
    };

    std::vector<Parameter> parameters;
    std::vector<State> states;
    std::vector<Transition> transitions;

    /// Throws std::runtime_error with the line number if the text is invalid.
    static std::shared_ptr<const AnimatorPlan> read(std::string_view text, std::string_view file);
    int state_index(std::string_view name) const;  ///< -1 if there is none
};

/// Animates the parts of a model according to a plan. Setting a parameter that the plan lacks does
/// nothing.
class Animator : public Component {
  public:
    using Motions = std::shared_ptr<const std::vector<Motion>>;
    Animator(std::shared_ptr<const AnimatorPlan> plan, Motions motions);

    float speed = 1;

    void fire(ParameterId trigger) { set(trigger, 1); }
    void reset(ParameterId trigger) { set(trigger, 0); }
    void set(ParameterId parameter, float value);
    void set(ParameterId parameter, int value) { set(parameter, static_cast<float>(value)); }
    void set(ParameterId parameter, bool value) { set(parameter, value ? 1.0f : 0.0f); }
    float value(ParameterId parameter) const;
    const std::vector<AnimatorPlan::Parameter>& parameters() const { return plan_->parameters; }

    /// Switches to a state immediately, starting `start_seconds` into its motion.
    void play(std::string_view state, float start_seconds = 0);
    /// Returns to the first state and resets all parameters to their start values.
    void restart();

    const AnimatorPlan::State& state() const {
        return plan_->states[static_cast<std::size_t>(current_.state)];
    }
    /// Returns the progress of the state's motion: 1 at its end, more than 1 in later rounds of a
    /// loop. In a state without a motion, returns the seconds since the state began.
    float progress() const;

  protected:
    void on_created() override;
    void animate() override;

  private:
    struct Transform {
        Vec3 position;
        Quat rotation;
        Vec3 scale;
    };
    struct Playback {
        int state = 0;
        float seconds = 0;
    };

    void enter_state(int state, float start_seconds, float fade_seconds);
    const AnimatorPlan::Transition* find_transition() const;
    bool is_met(const AnimatorPlan::Condition& condition) const;
    const Motion* motion(int state) const {
        return state_motions_[static_cast<std::size_t>(state)];
    }
    /// Enters the next state if the conditions of a transition are met, and resets the triggers
    /// among them.
    void take_transition();
    /// Blends `pose_` with the pose of the previous state. `fraction` is the share of `pose_`.
    void blend_with_previous_pose(float fraction);
    void sample_pose(const Playback& playback, std::vector<Transform>& pose) const;

    std::shared_ptr<const AnimatorPlan> plan_;
    Motions motions_;
    /// Motion of each state, or null for a state without one.
    std::vector<const Motion*> state_motions_;
    std::vector<float> values_;  ///< the current value of each parameter
    /// The objects of the model in tree order, or null for those that no motion moves.
    std::vector<Handle<Object>> nodes_;
    std::vector<Transform> rest_pose_;
    std::vector<Transform> pose_, previous_pose_;
    Playback current_;
    Playback previous_;
    float fade_seconds_ = 0;
    float fade_elapsed_ = 0;
};

/// A component on the animator's object that is notified when a state begins.
class StateListener {
  public:
    virtual ~StateListener() = default;
    virtual void on_state_entered(Animator& animator, const AnimatorPlan::State& state) = 0;
};

}  // namespace rt
