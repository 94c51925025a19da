/*
 * Plays the clips of a state machine on a tree of objects. `AnimatorPlan::read` turns text into
 * parameters, states and transitions that refer to each other by index. An `Animator` only reads
 * this plan and keeps the parameter values and playback times itself. `on_created` has to run
 * before `animate`, since it collects the nodes and their rest pose. In each frame, `animate`
 * advances the times, takes at most one transition, samples the current state, mixes in the
 * previous one during a fade and writes the result to the nodes.
 */
#include "runtime/animator.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "runtime/line_reader.h"

namespace rt {
namespace {

using ParameterType = AnimatorPlan::ParameterType;

ParameterType parse_parameter_type(const std::string& name) {
    if (name == "trigger") return ParameterType::trigger;
    if (name == "bool") return ParameterType::boolean;
    if (name == "int") return ParameterType::integer;
    if (name == "float") return ParameterType::floating_point;
    throw std::runtime_error("the type of a parameter must be trigger, bool, int or float, not \"" +
                             name + "\"");
}

/// Reads a line `state NAME [clip CLIP] [loop] [speed S] [note WORD …]`.
AnimatorPlan::State read_state(Words words) {
    AnimatorPlan::State state{word_at(words, 1), {}};
    for (std::size_t i = 2; i < words.size(); ++i) {
        // `clip` and `speed` also consume the word after them, so a clip may even be called
        // `loop`.
        if (words[i] == "clip")
            state.motion = word_at(words, ++i);
        else if (words[i] == "loop")
            state.loop = true;
        else if (words[i] == "speed")
            state.speed = number_at(words, ++i);
        else if (words[i] == "note") {
            // A note takes the rest of the line and therefore has to come last: in `note step
            // loop`, `loop` belongs to the note.
            state.notes.assign(words.begin() + static_cast<std::ptrdiff_t>(i) + 1, words.end());
            break;
        } else
            throw std::runtime_error("unknown word in a state: \"" + words[i] + "\"");
    }
    return state;
}

/// Reads a condition: `NAME`, `!NAME`, or a comparison such as `NAME=3`.
AnimatorPlan::Condition read_condition(const std::string& word, const AnimatorPlan& plan) {
    using Test = AnimatorPlan::Condition::Test;
    AnimatorPlan::Condition condition;
    std::string name = word;
    if (name[0] == '!') {
        condition.test = Test::is_off;
        name.erase(0, 1);
    } else if (const std::size_t at = name.find_first_of("=<>"); at != name.npos) {
        // `hp<10` gives the parameter `hp`, the test `<` and the value 10. The cast relies on the
        // enumerators for comparisons having these characters as their values.
        condition.test = Test(name[at]);
        condition.value = parse_number(name.substr(at + 1));
        name.resize(at);
    }
    const auto found = std::ranges::find(plan.parameters, name, &AnimatorPlan::Parameter::name);
    if (found == plan.parameters.end())
        throw std::runtime_error("there is no parameter \"" + name + "\"");
    // `Animator` uses the same index for its list of values. The search covers just the lines read
    // so far, so parameters have to be declared above the transitions that use them. The same goes
    // for states.
    condition.parameter = static_cast<std::size_t>(found - plan.parameters.begin());
    return condition;
}

/// Reads a line `go FROM TO [when CONDITION …] [at end] [fade SECONDS]`.
AnimatorPlan::Transition read_transition(Words words, const AnimatorPlan& plan) {
    const auto state = [&](const std::string& name) {
        const int found = plan.state_index(name);
        if (found < 0) throw std::runtime_error("there is no state \"" + name + "\"");
        return found;
    };
    constexpr int kAnyState = -1;
    AnimatorPlan::Transition transition{
        word_at(words, 1) == "any" ? kAnyState : state(words[1]), state(word_at(words, 2)), {}};
    for (std::size_t i = 3; i < words.size(); ++i) {
        // `when` has no effect of its own. Words that don't belong to `fade` or `at end` are read
        // as conditions, with or without it.
        if (words[i] == "when") continue;
        if (words[i] == "fade") {
            transition.fade_seconds = number_at(words, ++i);
        } else if (words[i] == "at" && word_at(words, i + 1) == "end") {
            transition.at_end = true;
            ++i;
        } else {
            transition.conditions.push_back(read_condition(words[i], plan));
        }
    }
    return transition;
}

/// Returns the value of a channel at a given time, interpolated between its keys.
Vec4 sample(const Motion::Channel& channel, float seconds) {
    // There must be at least one key, and the times must ascend. Before the first key and after
    // the last one, the value of that key is held.
    const auto& times = channel.times;
    const bool cubic = channel.interpolation == Motion::Interpolation::cubic;
    // With cubic interpolation, each key has three values: incoming tangent, value, outgoing
    // tangent.
    const auto value = [&](std::size_t key) { return channel.values[cubic ? key * 3 + 1 : key]; };
    // Finds the first key after `seconds`. With keys at 0, 1 and 2, a time of 1 gives `next` = 2
    // and `previous` = 1, so `span` can't be 0 below.
    const auto later = std::ranges::upper_bound(times, seconds);
    if (later == times.begin()) return value(0);
    const std::size_t next = static_cast<std::size_t>(later - times.begin()), previous = next - 1;
    if (next == times.size() || channel.interpolation == Motion::Interpolation::step)
        return value(previous);

    const float span = times[next] - times[previous];
    const float t = (seconds - times[previous]) / span;
    if (cubic) {
        // This is a cubic Hermite curve. Tangents are per second, hence the factor `span`. At t =
        // 0.5 both values have the weight 0.5, the outgoing tangent span / 8 and the incoming one
        // -span / 8.
        const float t2 = t * t, t3 = t2 * t;
        const Vec4 &outgoing_tangent = channel.values[previous * 3 + 2],
                   &incoming_tangent = channel.values[next * 3];
        return value(previous) * (2 * t3 - 3 * t2 + 1) +
               outgoing_tangent * (span * (t3 - 2 * t2 + t)) + value(next) * (3 * t2 - 2 * t3) +
               incoming_tangent * (span * (t3 - t2));
    }
    // A quaternion and its negative represent the same rotation. Picks the sign that gives the
    // shorter rotation.
    const bool is_opposite = channel.property == Motion::Property::rotation &&
                             glm::dot(value(previous), value(next)) < 0;
    // Mixing the components changes the length of a quaternion, so `sample_pose` normalises it
    // afterwards.
    return glm::mix(value(previous), is_opposite ? -value(next) : value(next), t);
}

}  // namespace

std::shared_ptr<const AnimatorPlan> AnimatorPlan::read(std::string_view text,
                                                       std::string_view file) {
    auto plan = std::make_shared<AnimatorPlan>();
    for_each_line(text, file, [&](Words words, int) {
        if (words[0] == "parameter") {
            plan->parameters.push_back({word_at(words, 1), ParameterId(words[1]),
                                        parse_parameter_type(word_at(words, 2)),
                                        words.size() > 3 ? number_at(words, 3) : 0});
        } else if (words[0] == "state") {
            plan->states.push_back(read_state(words));
        } else if (words[0] == "go") {
            plan->transitions.push_back(read_transition(words, *plan));
        } else {
            throw std::runtime_error("a line must start with parameter, state or go, not \"" +
                                     words[0] + "\"");
        }
    });
    // `Animator` indexes the states without a check, and `restart` enters the first one, so a plan
    // needs at least one.
    if (plan->states.empty())
        throw std::runtime_error(std::string(file) + ": the file has no state");
    return plan;
}

int AnimatorPlan::state_index(std::string_view name) const {
    const auto found = std::ranges::find(states, name, &State::name);
    return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}

Animator::Animator(std::shared_ptr<const AnimatorPlan> plan, Motions motions)
    : plan_(std::move(plan)), motions_(std::move(motions)) {
    // `state_motions_` and `values_` run parallel to the states and parameters of the plan. The
    // pointers refer to elements of `*motions_`, which must stay in place while they are used. A
    // state without a matching clip gets null.
    for (const AnimatorPlan::State& state : plan_->states) {
        const auto found = std::ranges::find(*motions_, state.motion, &Motion::name);
        state_motions_.push_back(found == motions_->end() ? nullptr : &*found);
    }
    for (const AnimatorPlan::Parameter& parameter : plan_->parameters)
        values_.push_back(parameter.start);
}

void Animator::on_created() {
    const std::vector<Object*> tree = object().tree();
    // Channels refer to nodes by their position in the tree. Nodes without a channel stay null, so
    // `animate` doesn't touch them.
    nodes_.assign(tree.size(), nullptr);
    for (const Motion& motion : *motions_) {
        for (const Motion::Channel& channel : motion.channels) {
            const std::size_t node = static_cast<std::size_t>(channel.node);
            if (node < tree.size()) nodes_[node] = tree[node];
        }
    }
    // Has an entry for each node of the tree, animated or not, so that its indices match those of
    // `nodes_`.
    rest_pose_.clear();
    for (const Object* node : tree)
        rest_pose_.push_back({node->position(), node->rotation(), node->scale()});
}

void Animator::set(ParameterId id, float value) {
    for (std::size_t i = 0; i < values_.size(); ++i) {
        const AnimatorPlan::Parameter& parameter = plan_->parameters[i];
        if (parameter.id != id) continue;
        // 2.7 becomes 2 and -2.7 becomes -2, so that the exact comparison in `is_met` suits
        // integers.
        values_[i] = parameter.kind == ParameterType::integer ? std::trunc(value) : value;
    }
}

float Animator::value(ParameterId id) const {
    const auto found = std::ranges::find(plan_->parameters, id, &AnimatorPlan::Parameter::id);
    return found == plan_->parameters.end()
               ? 0
               : values_[static_cast<std::size_t>(found - plan_->parameters.begin())];
}

void Animator::play(std::string_view name, float start_seconds) {
    const int state = plan_->state_index(name);
    constexpr float kFadeSeconds = 0;
    // An unknown name changes nothing. The current state's own name starts it again.
    if (state >= 0) enter_state(state, start_seconds, kFadeSeconds);
}

void Animator::restart() {
    // This also clears pending triggers. It comes first so that the listeners called by
    // `enter_state` find the start values.
    for (std::size_t i = 0; i < values_.size(); ++i) values_[i] = plan_->parameters[i].start;
    constexpr int kFirstState = 0;
    constexpr float kStartSeconds = 0, kFadeSeconds = 0;
    enter_state(kFirstState, kStartSeconds, kFadeSeconds);
}

float Animator::progress() const {
    const Motion* motion = this->motion(current_.state);
    // The result goes beyond 1 in a loop: 3 seconds of a 2 second clip give 1.5. Without a clip it
    // is the time in seconds, so `at end` is reached after 1 second.
    return motion && motion->seconds > 0 ? current_.seconds / motion->seconds : current_.seconds;
}

void Animator::enter_state(int state, float start_seconds, float fade_seconds) {
    // The old state keeps its time and plays on during the fade. Just one is remembered: entering
    // C while A fades into B starts from B's own pose.
    previous_ = current_;
    current_ = {state, start_seconds};
    fade_seconds_ = fade_seconds;
    fade_elapsed_ = 0;
    for (const auto& component : object().components()) {
        if (auto* listener = dynamic_cast<StateListener*>(component.get())) {
            listener->on_state_entered(*this, plan_->states[static_cast<std::size_t>(state)]);
        }
    }
}

bool Animator::is_met(const AnimatorPlan::Condition& condition) const {
    const float value = values_[condition.parameter];
    switch (condition.test) {
        using enum AnimatorPlan::Condition::Test;
        case is_on:
            return value != 0;
        case is_off:
            return value == 0;
        case equal:
            return value == condition.value;
        case less:
            return value < condition.value;
        case greater:
            return value > condition.value;
    }
    return false;
}

const AnimatorPlan::Transition* Animator::find_transition() const {
    // The order in the plan is the priority, as the first transition that fits is taken.
    for (const AnimatorPlan::Transition& transition : plan_->transitions) {
        const bool has_trigger =
            std::ranges::any_of(transition.conditions, [&](const auto& condition) {
                return plan_->parameters[condition.parameter].kind == ParameterType::trigger;
            });
        // A transition from any state only restarts the current state if it has a trigger.
        const bool is_from_any_state = transition.from < 0;
        // Otherwise a transition from any state whose condition stays true would enter its target
        // again in each frame and hold it at its start. A trigger is used up and can't cause this.
        const bool starts_here =
            transition.from == current_.state ||
            (is_from_any_state && (transition.to != current_.state || has_trigger));
        if (!starts_here || (transition.at_end && progress() < 1)) continue;
        if (std::ranges::all_of(transition.conditions,
                                [&](const auto& condition) { return is_met(condition); }))
            return &transition;
    }
    return nullptr;
}

void Animator::take_transition() {
    const AnimatorPlan::Transition* transition = find_transition();
    if (!transition) return;
    // Only the transition that is taken uses up its triggers; others stay set. Clearing them
    // before `enter_state` preserves a trigger that a listener sets there.
    for (const AnimatorPlan::Condition& condition : transition->conditions) {
        if (plan_->parameters[condition.parameter].kind == ParameterType::trigger)
            values_[condition.parameter] = 0;
    }
    constexpr float kStartSeconds = 0;
    enter_state(transition->to, kStartSeconds, transition->fade_seconds);
}

void Animator::blend_with_previous_pose(float fraction) {
    // Expects the current state's pose in `pose_` and overwrites it with the mixture. At a
    // fraction of 0.25, a position that changes from 0 to 8 is at 2.
    sample_pose(previous_, previous_pose_);
    for (std::size_t i = 0; i < nodes_.size(); ++i) {
        if (!nodes_[i]) continue;
        const Transform& old = previous_pose_[i];
        Transform& transform = pose_[i];
        // Parts that appear or disappear do so immediately instead of growing or shrinking.
        const bool stays_visible = old.scale != Vec3(0) && transform.scale != Vec3(0);
        transform = {
            glm::mix(old.position, transform.position, fraction),
            blend(old.rotation, transform.rotation, fraction),
            stays_visible ? glm::mix(old.scale, transform.scale, fraction) : transform.scale};
    }
}

void Animator::animate() {
    // The animator's `speed` applies to fades as well, whereas the speed of a state affects just
    // its own clip.
    const float seconds = scene().clock.delta * speed;
    current_.seconds += seconds * plan_->states[static_cast<std::size_t>(current_.state)].speed;
    previous_.seconds += seconds * plan_->states[static_cast<std::size_t>(previous_.state)].speed;
    fade_elapsed_ += seconds;

    // The times have to be advanced before this, so that a clip that ends in this frame can
    // trigger `at end` now. Sampling comes later, so that a new state already counts in this
    // frame.
    take_transition();

    sample_pose(current_, pose_);
    // A fade of 0.2 seconds is at 0.25 after 0.05 seconds. A fade of 0 gives 1 immediately and
    // isn't divided by.
    const float fraction = fade_seconds_ > 0 ? std::min(fade_elapsed_ / fade_seconds_, 1.0f) : 1;
    if (fraction < 1) blend_with_previous_pose(fraction);
    for (std::size_t i = 0; i < nodes_.size(); ++i) {
        Object* node = nodes_[i].get();
        if (!node) continue;
        node->set_position(pose_[i].position);
        node->set_rotation(pose_[i].rotation);
        node->set_scale(pose_[i].scale);
    }
}

void Animator::sample_pose(const Playback& playback, std::vector<Transform>& pose) const {
    // Channels overwrite just the properties they animate. Starting from the rest pose undoes what
    // another state has changed in the others.
    pose = rest_pose_;
    const Motion* motion = this->motion(playback.state);
    if (!motion) return;
    float time = playback.seconds;
    if (plan_->states[static_cast<std::size_t>(playback.state)].loop && motion->seconds > 0) {
        // 5 seconds in a 2 second clip become 1. Without `loop`, the time runs on and `sample`
        // holds the last key.
        time = std::fmod(time, motion->seconds);
    }
    for (const Motion::Channel& channel : motion->channels) {
        if (static_cast<std::size_t>(channel.node) >= pose.size()) continue;
        Transform& transform = pose[static_cast<std::size_t>(channel.node)];
        const Vec4 value = sample(channel, time);
        switch (channel.property) {
            case Motion::Property::position:
                transform.position = Vec3(value);
                break;
            case Motion::Property::rotation:
                // The channel stores w last, but the constructor takes it first.
                transform.rotation = glm::normalize(Quat(value.w, value.x, value.y, value.z));
                break;
            case Motion::Property::scale:
                transform.scale = Vec3(value);
                break;
        }
    }
}

}  // namespace rt
