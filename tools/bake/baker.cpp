#include "bake/baker.h"

#include <fcntl.h>
#include <md5.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <thread>
#include <utility>

namespace bake {
namespace {

std::string digest(std::string_view bytes) {
    MD5_CTX context;
    MD5Init(&context);
    MD5Update(&context, reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
    char text[MD5_DIGEST_STRING_LENGTH];
    return MD5End(&context, text);
}

/// Digests of the files that jobs read. If a file's size and time haven't changed since the last
/// run, its stored digest is used, because reading all files takes longer than running one job.
class Digests {
  public:
    explicit Digests(fs::path file) : file_(std::move(file)) {
        std::ifstream in(file_);
        CachedDigest cached;
        for (std::string path; in >> cached.digest >> cached.size >> cached.time &&
                               std::getline(in >> std::ws, path);)
            cache_[path] = cached;
    }

    std::string digest_of(const fs::path& file) {
        const std::uintmax_t size = fs::file_size(file);
        const std::int64_t time = fs::last_write_time(file).time_since_epoch().count();
        {
            const std::lock_guard hold(lock_);
            if (const auto cached = cache_.find(file); cached != cache_.end() &&
                                                       cached->second.size == size &&
                                                       cached->second.time == time) {
                cached->second.is_used = true;
                return cached->second.digest;
            }
        }
        const std::string found = digest(read_file(file));
        const std::lock_guard hold(lock_);
        cache_[file] = {found, size, time, true};
        return found;
    }

    /// Saves the digests that this run has used.
    void save() const {
        std::string text;
        for (const auto& [path, cached] : cache_)
            if (cached.is_used)
                text += cached.digest + ' ' + std::to_string(cached.size) + ' ' +
                        std::to_string(cached.time) + ' ' + path + '\n';
        write_file(file_, text);
    }

  private:
    struct CachedDigest {
        std::string digest;
        std::uintmax_t size = 0;
        std::int64_t time = 0;
        bool is_used = false;
    };
    std::mutex lock_;
    fs::path file_;
    std::map<std::string, CachedDigest> cache_;
};

/// Returns a digest of everything that the job's result depends on.
std::string job_stamp(const Job& job, const std::string& baker_digest, Digests& digests) {
    std::string all = job.settings + '\n';
    const auto add = [&](const fs::path& file) {
        all += file.filename().string() + ' ' + digests.digest_of(file) + '\n';
    };
    std::ranges::for_each(job.inputs, add);
    // An installed baker has no source files next to it. The program itself is used instead.
    if (job.code.empty() ||
        !std::ranges::all_of(job.code, [](const fs::path& file) { return fs::exists(file); })) {
        return digest(baker_digest + all);
    }
    std::ranges::for_each(job.code, add);
    return digest(all);
}

/// Like `job_stamp`, but includes the outputs of earlier stages that the job has read.
std::string add_dynamic_inputs(const Job& job, const std::string& stamp, Digests& digests) {
    if (!job.dynamic_inputs) return stamp;
    std::string all = stamp;
    for (const fs::path& file : job.dynamic_inputs())
        all += ' ' + file.filename().string() + ' ' +
               (fs::exists(file) ? digests.digest_of(file) : "-");
    return digest(all);
}

using Stamps = std::map<std::string, std::string>;  // output path -> stamp of the job that wrote it
constexpr const char* kInProgress = "-";  // written instead of the stamp while the job is running

Stamps read_stamps(const fs::path& file) {
    Stamps stamps;
    std::ifstream in(file);
    for (std::string stamp, path; in >> stamp && std::getline(in >> std::ws, path);) {
        stamps[path] = stamp;
    }
    return stamps;
}

/// Adds the size of the output to its stamp, because a power failure can leave recently written
/// files empty or truncated.
std::string output_stamp(const fs::path& output, const std::string& stamp) {
    std::error_code missing;
    return stamp + ':' + std::to_string(fs::file_size(output, missing));
}

bool is_up_to_date(const Job& job, const std::string& stamp, const Stamps& stamps,
                   const fs::path& assets) {
    return std::all_of(job.outputs.begin(), job.outputs.end(), [&](const fs::path& output) {
        const auto previous = stamps.find(output.lexically_relative(assets).string());
        if (previous == stamps.end() || !fs::exists(output)) return false;
        // Stamps of older builds don't include the size.
        return previous->second == output_stamp(output, stamp) || previous->second == stamp;
    });
}

/// Returns how many jobs may run in parallel. Each one takes up to half a gigabyte of memory, so
/// the build sets a limit on machines with little memory, such as small boards.
unsigned worker_count() {
    const unsigned core_count = std::max(1u, std::thread::hardware_concurrency());
    const char* const limit_text = std::getenv("CMAKE_BUILD_PARALLEL_LEVEL");
    const int limit = limit_text ? std::atoi(limit_text) : 0;
    return limit > 0 ? std::min(core_count, static_cast<unsigned>(limit)) : core_count;
}

/// Locks the folder for one run, because two runs at the same time would overwrite each other's
/// files. A build, `--watch` and a manual `bake` wait for each other.
class RunLock {
  public:
    explicit RunLock(const fs::path& folder) {
        fs::create_directories(folder);
        // Not the folder itself, because NFS gives an exclusive lock only on a file that is open
        // for writing.
        file_ = open((folder / ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
        if (flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
        std::fprintf(stderr, "another bake is running in %s; waiting until it is finished\n",
                     folder.c_str());
        while (flock(file_, LOCK_EX) != 0 && errno == EINTR) {
        }
    }
    ~RunLock() { close(file_); }
    RunLock(const RunLock&) = delete;
    RunLock& operator=(const RunLock&) = delete;

  private:
    int file_;
};

/// Runs all jobs that are out of date, one stage after the other.
class BakeRun {
  public:
    BakeRun(const fs::path& folder, const std::vector<Job>& jobs)
        : folder_(folder),
          jobs_(jobs),
          previous_stamps_(read_stamps(folder / kStamps)),
          journal_(folder / kStamps, std::ios::app),
          digests_(folder / ".digests"),
          baker_digest_(digests_.digest_of(fs::read_symlink("/proc/self/exe"))) {}

    int run_all() {
        std::set<int> stages;
        for (const Job& job : jobs_) stages.insert(job.stage);
        for (const int stage : stages) run_stage(stage);
        if (failed_count_ == 0) {
            remove_obsolete_outputs();
        } else {
            // Keep all other outputs on the list, so that the next run makes them, or removes those
            // that no job makes any more.
            for (const auto& [path, stamp] : read_stamps(folder_ / kStamps))
                new_stamps_.emplace(path, kInProgress);
        }
        std::string text;
        for (const auto& [path, stamp] : new_stamps_) text += stamp + ' ' + path + '\n';
        write_file(folder_ / kStamps, text);
        digests_.save();
        return failed_count_;
    }

  private:
    static constexpr const char* kStamps = ".stamps";

    void run_stage(int stage) {
        std::atomic<std::size_t> next = 0;
        const auto take_jobs = [&] {
            for (std::size_t i = next++; i < jobs_.size(); i = next++) {
                const Job& job = jobs_[i];
                if (job.stage != stage) continue;
                if (job.is_skipped)
                    keep_previous_stamps(job);
                else
                    run_job(job);
            }
        };
        std::vector<std::jthread> workers(worker_count());
        for (std::jthread& worker : workers) worker = std::jthread(take_jobs);
    }

    /// Keeps the stamps of a job that is skipped, so that the next run can tell whether its outputs
    /// are up to date.
    void keep_previous_stamps(const Job& job) {
        const std::lock_guard hold(lock_);
        for (const fs::path& output : job.outputs) {
            const auto previous = previous_stamps_.find(output.lexically_relative(folder_));
            if (previous != previous_stamps_.end()) new_stamps_.insert(*previous);
        }
    }

    void run_job(const Job& job) try {
        const std::string base_stamp = job_stamp(job, baker_digest_, digests_);
        std::string stamp = add_dynamic_inputs(job, base_stamp, digests_);
        const bool up_to_date = is_up_to_date(job, stamp, previous_stamps_, folder_);
        if (!up_to_date) {
            save_stamp(job, kInProgress);
            job.run();
            // The job may have read other files than in the previous run.
            stamp = add_dynamic_inputs(job, base_stamp, digests_);
            save_stamp(job, stamp);
        }
        const std::lock_guard hold(lock_);
        if (!up_to_date) std::printf("baked %s\n", job.name.c_str());
        for (const fs::path& output : job.outputs)
            new_stamps_[output.lexically_relative(folder_).string()] = output_stamp(output, stamp);
    } catch (const std::exception& error) {
        ++failed_count_;
        const std::lock_guard hold(lock_);
        std::fflush(stdout);  // otherwise the error might not start on a new line
        std::fprintf(stderr, "%s: %s\n", job.name.c_str(), error.what());
    }

    /// Saves a job's stamp immediately, because the run may be interrupted.
    void save_stamp(const Job& job, const std::string& stamp) {
        std::string lines;
        for (const fs::path& output : job.outputs)
            lines += output_stamp(output, stamp) + ' ' +
                     output.lexically_relative(folder_).string() + '\n';
        const std::lock_guard hold(lock_);
        journal_ << lines << std::flush;
    }

    /// Deletes the outputs that no job makes any more.
    void remove_obsolete_outputs() const {
        for (const auto& [path, stamp] : previous_stamps_) {
            if (!new_stamps_.contains(path)) fs::remove(folder_ / path);
        }
    }

    const fs::path& folder_;
    const std::vector<Job>& jobs_;
    const Stamps previous_stamps_;
    std::ofstream journal_;  ///< records the stamps of this run immediately
    Digests digests_;
    const std::string baker_digest_;
    Stamps new_stamps_;
    std::mutex lock_;
    std::atomic<int> failed_count_ = 0;
};

}  // namespace

int run_jobs(const fs::path& folder, const std::vector<Job>& jobs) {
    const RunLock lock(folder);
    return BakeRun(folder, jobs).run_all();
}

std::vector<fs::path> files_below(const fs::path& folder,
                                  const std::vector<std::string>& extensions) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        const std::string ending = entry.path().extension().string();
        if (entry.is_regular_file() && std::ranges::find(extensions, ending) != extensions.end()) {
            files.push_back(entry.path());
        }
    }
    std::ranges::sort(files);
    return files;
}

std::vector<fs::path> code_files(const std::vector<std::string>& names) {
    std::vector<fs::path> files;
    for (const std::string& name : names) files.push_back(fs::path(BAKER_SOURCES) / name);
    return files;
}

std::vector<fs::path> code_files_with_prefix(std::string_view prefix) {
    std::vector<fs::path> files = files_below(BAKER_SOURCES, {".cpp", ".h"});
    std::erase_if(
        files, [&](const fs::path& file) { return !file.filename().string().starts_with(prefix); });
    return files;
}

std::string read_file(const fs::path& file) {
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    std::string bytes(static_cast<std::size_t>(in.tellg()), '\0');
    in.seekg(0).read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    return bytes;
}

void write_file(const fs::path& file, std::string_view bytes) {
    fs::create_directories(file.parent_path());
    const fs::path temporary = file.string() + ".new";
    {
        std::ofstream out(temporary, std::ios::binary);
        out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
        if (!out.flush())
            throw std::runtime_error("cannot write " + temporary.string() + ": " +
                                     std::strerror(errno));
    }
    fs::rename(temporary, file);
}

}  // namespace bake
