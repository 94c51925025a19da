/*
 * Turns the outputs of the other jobs into numbered bundles, each with a digest file beside it.
 * `bundle_jobs` looks up the names in the game's lists among those outputs and makes one job per
 * list. Nothing is read at that point: packing and hashing happen when a job runs, so the packed
 * files must exist by then.
 */
#include <md5.h>

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <map>

#include "bake/baker.h"
#include "data/engine/bundles.h"
#include "runtime/files/bundle.h"

namespace bake {
namespace {

namespace table = seirinki::SYSDAT;

// Appends the lowest `byte_count` bytes of `number`, lowest byte first: 300 in two bytes becomes
// 0x2c 0x01. Higher bytes are dropped without an error.
void append_number(std::string& bytes, std::size_t number, int byte_count) {
    for (int i = 0; i < byte_count; ++i) bytes += static_cast<char>(number >> (8 * i) & 0xff);
}

/// Packs files in the format described in `runtime/files/bundle.h`.
std::string pack_bundle(const std::map<std::string, fs::path>& files) {
    constexpr int kNumberBytes = 4, kNameLengthBytes = 2;
    constexpr int kEntryBytes = 2 * kNumberBytes + kNameLengthBytes;  // without the name
    std::string list(rt::Bundle::kMagic), contents;
    // Positions count from the start of the bundle, so the size of the whole list must be known
    // before the first entry is written. A file named "ab" adds 10 + 2 bytes to it.
    std::size_t contents_start = list.size() + kNumberBytes;
    for (const auto& [name, file] : files) contents_start += kEntryBytes + name.size();
    append_number(list, files.size(), kNumberBytes);
    for (const auto& [name, file] : files) {
        const std::string bytes = read_file(file);
        // `contents` doesn't include this file yet, so its size is the file's offset. If the
        // contents start at 100 and the first file has 30 bytes, the second one starts at 130.
        append_number(list, contents_start + contents.size(), kNumberBytes);
        append_number(list, bytes.size(), kNumberBytes);
        append_number(list, name.size(), kNameLengthBytes);
        list += name;
        contents += bytes;
    }
    return list + contents;
}

// Returns the 16 raw bytes of the MD5 digest, not hexadecimal text.
std::string digest(const std::string& bytes) {
    std::string digest(MD5_DIGEST_LENGTH, '\0');
    MD5_CTX context;
    MD5Init(&context);
    MD5Update(&context, reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
    MD5Final(reinterpret_cast<std::uint8_t*>(digest.data()), &context);
    return digest;
}

/// Creates a bundle and a file with its digest, which the game uses to detect a corrupted bundle.
Job bundle_job(const Folders& folders, int number, const std::map<std::string, fs::path>& files) {
    const fs::path stem = folders.assets / "bundles" / ("data0" + std::to_string(number));
    const fs::path bundle = stem.string() + ".bin", digest_file = stem.string() + "_hs.bin";
    Job job{bundle.filename().string(), {}, {bundle, digest_file}, {}};
    for (const auto& [name, file] : files) {
        job.inputs.push_back(file);
        job.settings += name + ' ';
    }
    // Captures copies, because the job runs after this function has returned.
    job.run = [=] {
        const std::string bytes = pack_bundle(files);
        write_file(bundle, bytes);
        write_file(digest_file, digest(bytes));
    };
    job.stage = 2;  // after all other jobs, including the mini maps
    job.code = code_files({"bundles.cpp"});
    return job;
}

}  // namespace

/// The game's lists decide which file goes into which bundle. Music that isn't in any list goes
/// into the first one.
std::vector<Job> bundle_jobs(const Folders& folders, const std::vector<Job>& other_jobs) {
    std::map<std::string, fs::path> files_by_name;
    for (const Job& job : other_jobs) {
        // If two outputs differ only in folder or extension, the first one is kept.
        for (const fs::path& file : job.outputs) files_by_name.emplace(file.stem().string(), file);
    }
    std::vector<Job> jobs;
    std::vector<std::map<std::string, fs::path>> bundles;
    for (const auto& lists : {table::bgm_in_bundle_tbl, table::data_in_bundle_tbl}) {
        for (int i = 0; i < lists.size(); ++i) {
            auto& bundle = bundles.emplace_back();
            for (const char* name : lists[i]) {
                // Listed names that no job makes are left out of the bundle.
                const auto found = files_by_name.find(name);
                if (found != files_by_name.end()) bundle.insert(*found);
            }
        }
    }
    for (const auto& [name, file] : files_by_name) {
        const bool is_listed =
            std::ranges::any_of(bundles, [&](const auto& bundle) { return bundle.contains(name); });
        if (name.starts_with("bgm_") && !is_listed) bundles.front().emplace(name, file);
    }
    for (std::size_t i = 0; i < bundles.size(); ++i) {
        jobs.push_back(bundle_job(folders, static_cast<int>(i), bundles[i]));
    }
    return jobs;
}

}  // namespace bake
