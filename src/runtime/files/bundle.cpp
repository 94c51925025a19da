/*
 * Reads the list of files at the start of a bundle once, and afterwards finds and loads single
 * files by name. `open` walks the list with a `Reader`, checks each entry against the size of the
 * bundle and sorts the entries. `find` searches that sorted list for the other methods. Contents
 * stay on disk until `read` fetches them or `file_range` tells the caller where they are.
 */
#include "runtime/files/bundle.h"

#include <algorithm>
#include <fstream>

#include "runtime/log.h"

namespace rt {
namespace {

/// Reads consecutive little-endian numbers and strings from the start of a file. `good` becomes
/// false if a read goes past the end of the file.
class Reader {
  public:
    explicit Reader(const std::filesystem::path& file)
        : in_(file, std::ios::binary | std::ios::ate) {
        if (in_) size_ = static_cast<std::uint64_t>(in_.tellg());
        // `ate` opened the file at its end to learn the size, so go back to the start before
        // parsing.
        in_.seekg(0);
    }

    std::uint64_t size() const { return size_; }
    bool good() const { return in_.good(); }
    std::string read_text(std::size_t length) {
        std::string text(length, '\0');
        in_.read(text.data(), static_cast<std::streamsize>(length));
        return text;
    }
    std::uint32_t read_integer(std::size_t length) {
        std::uint32_t number = 0;
        const std::string bytes = read_text(length);
        for (std::size_t i = 0; i < length; ++i) {
            // The cast keeps bytes from 0x80 up from becoming negative where `char` is signed. The
            // bytes 2C 01 give 0x2C + 0x01 * 256 = 300.
            number |= std::uint32_t{static_cast<unsigned char>(bytes[i])} << (8 * i);
        }
        return number;
    }

  private:
    std::ifstream in_;
    std::uint64_t size_ = 0;
};

}  // namespace

std::unique_ptr<Bundle> Bundle::open(const std::filesystem::path& file) {
    Reader reader(file);
    const auto reject = [&](const char* why) {
        log_once(file.string() + ": " + why);
        return nullptr;
    };
    if (!reader.good()) return reject("no such bundle");
    if (reader.read_text(kMagic.size()) != kMagic) return reject("not a bundle");

    auto bundle = std::make_unique<Bundle>();
    bundle->file_ = file;
    // Checking `good` stops a damaged count from running billions of rounds past the end.
    for (std::uint32_t left = reader.read_integer(4); left > 0 && reader.good(); --left) {
        Entry entry;
        entry.start = reader.read_integer(4);
        entry.size = reader.read_integer(4);
        entry.name = reader.read_text(reader.read_integer(2));
        // Adds in 64 bits: in 32 bits, start 0xFFFFFFFF and size 1 would wrap to 0 and pass.
        if (std::uint64_t{entry.start} + entry.size > reader.size())
            return reject("the file ends too early");
        bundle->entries_.push_back(std::move(entry));
    }
    if (!reader.good()) return reject("its list of files is damaged");
    std::ranges::sort(bundle->entries_, {}, &Entry::name);
    return bundle;
}

const Bundle::Entry* Bundle::find(std::string_view name) const {
    // Gives the first name not less than `name`. With "a" and "c", a search for "b" lands on "c",
    // hence the comparison below.
    const auto found = std::ranges::lower_bound(entries_, name, {}, &Entry::name);
    return found != entries_.end() && found->name == name ? &*found : nullptr;
}

bool Bundle::has(std::string_view name) const { return find(name) != nullptr; }

FileContent Bundle::read(std::string_view name, std::size_t max_size) const {
    const Entry* entry = find(name);
    if (!entry) return {};
    Bytes bytes(std::min<std::size_t>(entry->size, max_size));
    std::ifstream in(file_, std::ios::binary);
    in.seekg(entry->start);
    in.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    // Getting fewer bytes than requested also sets the fail bit.
    if (!in) return {FileContent::Outcome::failed};
    return {FileContent::Outcome::read, std::move(bytes)};
}

std::optional<FileRange> Bundle::file_range(std::string_view name) const {
    const Entry* entry = find(name);
    if (!entry) return {};
    return FileRange{file_, entry->start, entry->size};
}

std::vector<std::string> Bundle::names() const {
    std::vector<std::string> names;
    for (const Entry& entry : entries_) names.push_back(entry.name);
    return names;
}

}  // namespace rt
