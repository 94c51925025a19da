/*
 * Reads the text of an effect into a tree of template objects with particles, trails and sounds.
 * The constructor passes the lines in order to an `EffectReader`, which remembers the current part
 * and the style being set. The meaning of a line therefore depends on those above it: `part`
 * starts an object, `particles` or `trail` adds a component to it, and the next lines set that
 * component. Words added with `Effect::add_command` must be there before an effect that uses them
 * is constructed.
 */
#include "runtime/effect.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "runtime/particles.h"
#include "runtime/resources.h"
#include "runtime/sound_source.h"

namespace rt {
namespace {

// A single number gives a range of just that value: `life 2` is 2 to 2, and `life 1 3` is 1 to 3.
FloatRange read_range(Words words) {
    const float low = number_at(words, 1);
    return {low, words.size() > 2 ? number_at(words, 2) : low};
}

Vec3 read_vector(Words words) {
    return {number_at(words, 1), number_at(words, 2), number_at(words, 3)};
}

/// Reads the numbers after the first word. Throws std::runtime_error if there is none.
std::vector<float> read_numbers(Words words) {
    std::vector<float> numbers{number_at(words, 1)};
    for (std::size_t i = 2; i < words.size(); ++i) numbers.push_back(number_at(words, i));
    return numbers;
}

/// Reads the colours after the first word. Throws std::runtime_error if there is none.
std::vector<Colour> read_colours(Words words) {
    std::vector<Colour> colours{colour_at(words, 1)};
    for (std::size_t i = 2; i < words.size(); ++i) colours.push_back(colour_at(words, i));
    return colours;
}

int read_cell_count(Words words, std::size_t index) {
    const float count = number_at(words, index);
    // The fraction is cut off after this check, so 64.5 is rejected and 1.9 counts as 1.
    if (count < 1 || count > 64)
        throw std::runtime_error("the number of columns or rows must be from 1 to 64");
    return static_cast<int>(count);
}

/// Handles the lines that set the material. Particles and trails have them in common.
void apply_material_command(std::shared_ptr<Material>& material, Words words,
                            Resources& resources) {
    if (words[0] == "picture") material->set_texture(resources.texture(word_at(words, 1)));
    if (words[0] == "additive") material->blend = Blend::additive;
}
// `execute` asks this before it calls `apply_material_command`, so a new material word has to be
// added to both.
bool is_material_command(const std::string& word) {
    return word == "picture" || word == "additive";
}

// Maps a word to the function that applies it. The functions are plain pointers that get only the
// target and the words, so `picture` and `sound`, which need `Resources`, are handled outside the
// tables.
template <class Style>
using Commands = std::map<std::string, void (*)(Style&, Words), std::less<>>;

// `rate` and `burst` are limited to 0 to 10000: `burst 20000` gives 10000, and `burst 2.7` gives
// 2.
const Commands<ParticleStyle> kParticleCommands{
    {"delay", [](ParticleStyle& s, Words w) { s.delay = number_at(w, 1); }},
    {"emits", [](ParticleStyle& s, Words w) { s.emit_seconds = number_at(w, 1); }},
    {"loop", [](ParticleStyle& s, Words) { s.loop = true; }},
    {"rate",
     [](ParticleStyle& s, Words w) { s.rate = std::clamp(number_at(w, 1), 0.0f, 10000.0f); }},
    {"burst",
     [](ParticleStyle& s, Words w) {
         s.burst = static_cast<int>(std::clamp(number_at(w, 1), 0.0f, 10000.0f));
     }},
    {"life", [](ParticleStyle& s, Words w) { s.lifetime = read_range(w); }},
    {"speed", [](ParticleStyle& s, Words w) { s.speed = read_range(w); }},
    {"spread", [](ParticleStyle& s, Words w) { s.spread = number_at(w, 1); }},
    {"area", [](ParticleStyle& s, Words w) { s.area = read_vector(w); }},
    {"flat", [](ParticleStyle& s, Words) { s.flat = true; }},
    {"radius", [](ParticleStyle& s, Words w) { s.radius = read_range(w); }},
    {"rise", [](ParticleStyle& s, Words w) { s.upward_speed = read_range(w); }},
    {"fall", [](ParticleStyle& s, Words w) { s.gravity = number_at(w, 1); }},
    {"orbit", [](ParticleStyle& s, Words w) { s.orbit = number_at(w, 1); }},
    {"drag", [](ParticleStyle& s, Words w) { s.drag = number_at(w, 1); }},
    {"size", [](ParticleStyle& s, Words w) { s.size = read_range(w); }},
    {"wide", [](ParticleStyle& s, Words w) { s.aspect = number_at(w, 1); }},
    {"angle", [](ParticleStyle& s, Words w) { s.rotation = read_range(w); }},
    {"spin", [](ParticleStyle& s, Words w) { s.spin = read_range(w); }},
    {"stretch", [](ParticleStyle& s, Words w) { s.stretch = number_at(w, 1); }},
    {"lies", [](ParticleStyle& s, Words) { s.lies_flat = true; }},
    {"stays", [](ParticleStyle& s, Words) { s.stays_in_world = true; }},
    {"tints", [](ParticleStyle& s, Words w) { s.tints = read_colours(w); }},
    {"colours", [](ParticleStyle& s, Words w) { s.colours = read_colours(w); }},
    {"grow", [](ParticleStyle& s, Words w) { s.scales = read_numbers(w); }},
    {"cells", [](ParticleStyle& s,
                 Words w) { s.columns = read_cell_count(w, 1), s.rows = read_cell_count(w, 2); }},
};

// The lower limits keep `seconds` and `step` above zero: `seconds 0` becomes 0.01.
const Commands<Trail::Style> kTrailCommands{
    {"seconds", [](Trail::Style& s, Words w) { s.seconds = std::max(number_at(w, 1), 0.01f); }},
    {"width", [](Trail::Style& s, Words w) { s.widths = read_numbers(w); }},
    {"colours", [](Trail::Style& s, Words w) { s.colours = read_colours(w); }},
    {"step", [](Trail::Style& s, Words w) { s.step = std::max(number_at(w, 1), 0.001f); }},
};

const Commands<Object> kPartCommands{
    {"at", [](Object& o, Words w) { o.set_position(read_vector(w)); }},
    {"turn", [](Object& o, Words w) { o.set_rotation(quat_of_euler(read_vector(w))); }},
    {"scale", [](Object& o, Words w) { o.set_scale(read_vector(w)); }},
    {"order",
     [](Object& o, Words w) {
         // This reaches only the renderers that the object has when the line is read, so `order`
         // has to come after the lines that add them.
         for (Renderer* renderer : o.all<Renderer>())
             renderer->sort_order = static_cast<int>(number_at(w, 1));
     }},
};

// The map is created on first use, so `add_command` also works from the initialisers of static
// objects in other source files.
std::map<std::string, std::function<void(Object&, Words)>, std::less<>>& custom_commands() {
    static std::map<std::string, std::function<void(Object&, Words)>, std::less<>> commands;
    return commands;
}

/// The object and the component to which the next lines of the effect file apply.
struct EffectReader {
    Resources& resources;
    Object* part;
    std::shared_ptr<ParticleStyle> particles;
    std::shared_ptr<Trail::Style> trail;

    void start_part(Object& new_part) {
        part = &new_part;
        particles = nullptr;
        trail = nullptr;
    }
    void start_particles() {
        particles = std::make_shared<ParticleStyle>();
        trail = nullptr;
        particles->material = std::make_shared<Material>("picture");
        // The component is added while its style still has the default values. The following lines
        // change the style through `particles`.
        part->add<Particles>(particles);
    }
    void start_trail() {
        trail = std::make_shared<Trail::Style>();
        // At most one of the two styles is set at a time. This decides what `colours` applies to,
        // as both tables have that word.
        particles = nullptr;
        trail->material = std::make_shared<Material>("picture");
        part->add<Trail>(trail);
    }

    void add_sound(Words words) const {
        SoundSource& source = part->add<SoundSource>(resources.sound(word_at(words, 1)));
        source.start_delay = words.size() > 2 ? number_at(words, 2) : 0;
    }

    template <class Style>
    static bool apply(const Commands<Style>& commands, Style& style, Words words) {
        const auto command = commands.find(words[0]);
        if (command == commands.end()) return false;
        command->second(style, words);
        return true;
    }

    void execute(Words words) {
        if (words[0] == "particles") return start_particles();
        if (words[0] == "trail") return start_trail();
        // The order decides which command wins if a word has several meanings. A custom command
        // can't replace the words of the current style or of the part, but it does replace
        // `sound`. Unless a custom command has that name, `seconds` after `particles` matches
        // nothing and ends in the exception.
        if (particles && apply(kParticleCommands, *particles, words)) return;
        if (trail && apply(kTrailCommands, *trail, words)) return;
        if (particles && is_material_command(words[0]))
            return apply_material_command(particles->material, words, resources);
        if (trail && is_material_command(words[0]))
            return apply_material_command(trail->material, words, resources);
        if (apply(kPartCommands, *part, words)) return;
        const auto custom = custom_commands().find(words[0]);
        if (custom != custom_commands().end()) return custom->second(*part, words);
        if (words[0] == "sound") return add_sound(words);
        throw std::runtime_error("\"" + words[0] +
                                 "\" isn't a command, or can't be used in this part");
    }
};

}  // namespace

Effect::Effect(std::string_view text, const std::string& file, Resources& resources) {
    const std::size_t name = file.rfind('/') + 1;  // 0 if there is no slash
    // Removes the directory and the extension: `effects/fire.txt` gives `fire`, from position 8
    // with the length 12 - 8 = 4. Without a dot, the length is so large that `substr` stops at the
    // end of the name.
    root_ = &template_scene_.create(file.substr(name, file.rfind('.') - name));
    // Commands above the first `part` line apply to the root.
    EffectReader reader{resources, root_, nullptr, nullptr};
    for_each_line(text, file, [&](Words words, int) {
        if (words[0] != "part") return reader.execute(words);
        Object* parent = root_;
        // The parent is looked up among the objects created so far, so a part has to come after
        // the one that it is in. Without `in`, the parent is the root.
        if (words.size() > 2 && words[2] == "in") parent = root_->find(word_at(words, 3));
        if (!parent)
            throw std::runtime_error("there is no part \"" + words[3] + "\" above this line");
        reader.start_part(template_scene_.create(word_at(words, 1), parent));
    });
}

void Effect::add_command(std::string word, std::function<void(Object&, Words)> read) {
    custom_commands()[std::move(word)] = std::move(read);
}

}  // namespace rt
