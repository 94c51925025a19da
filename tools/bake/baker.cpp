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
    explicit Digests(fs::path kept) : kept_(std::move(kept)) {
        std::ifstream in(kept_);
        Known known;
        for (std::string path;
             in >> known.digest >> known.size >> known.time && std::getline(in >> std::ws, path);)
            known_[path] = known;
    }

    std::string of(const fs::path& file) {
        const std::uintmax_t size = fs::file_size(file);
        const std::int64_t time = fs::last_write_time(file).time_since_epoch().count();
        {
            const std::lock_guard hold(lock_);
            if (const auto known = known_.find(file);
                known != known_.end() && known->second.size == size && known->second.time == time) {
                known->second.used = true;
                return known->second.digest;
            }
        }
        const std::string found = digest(read_file(file));
        const std::lock_guard hold(lock_);
        known_[file] = {found, size, time, true};
        return found;
    }

    void keep() const {
        std::string text;
        for (const auto& [path, known] : known_)
            if (known.used)
                text += known.digest + ' ' + std::to_string(known.size) + ' ' +
                        std::to_string(known.time) + ' ' + path + '\n';
        write_file(kept_, text);
    }

  private:
    struct Known {
        std::string digest;
        std::uintmax_t size = 0;
        std::int64_t time = 0;
        bool used = false;
    };
    std::mutex lock_;
    fs::path kept_;
    std::map<std::string, Known> known_;
};

/// Returns a digest of everything that the job's result depends on.
std::string stamp_of(const Job& job, const std::string& baker, Digests& digests) {
    std::string all = job.settings + '\n';
    const auto add = [&](const fs::path& file) {
        all += file.filename().string() + ' ' + digests.of(file) + '\n';
    };
    std::ranges::for_each(job.inputs, add);
    // An installed baker has no source files next to it. The program itself is used instead.
    if (job.code.empty() ||
        !std::ranges::all_of(job.code, [](const fs::path& file) { return fs::exists(file); })) {
        return digest(baker + all);
    }
    std::ranges::for_each(job.code, add);
    return digest(all);
}

/// Like `stamp_of`, but includes the outputs of earlier stages that the job has read.
std::string with_found(const Job& job, const std::string& stamp, Digests& digests) {
    if (!job.found) return stamp;
    std::string all = stamp;
    for (const fs::path& file : job.found())
        all += ' ' + file.filename().string() + ' ' + (fs::exists(file) ? digests.of(file) : "-");
    return digest(all);
}

using Stamps = std::map<std::string, std::string>;  // output path -> stamp of the job that wrote it
constexpr const char* kInWork = "-";  // written instead of the stamp while the job is running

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
std::string stamp_for(const fs::path& output, const std::string& stamp) {
    std::error_code missing;
    return stamp + ':' + std::to_string(fs::file_size(output, missing));
}

bool up_to_date(const Job& job, const std::string& stamp, const Stamps& stamps,
                const fs::path& assets) {
    return std::all_of(job.outputs.begin(), job.outputs.end(), [&](const fs::path& output) {
        const auto known = stamps.find(output.lexically_relative(assets).string());
        if (known == stamps.end() || !fs::exists(output)) return false;
        // Stamps of older builds don't include the size.
        return known->second == stamp_for(output, stamp) || known->second == stamp;
    });
}

/// Returns how many jobs may run in parallel. Each one takes up to half a gigabyte of memory, so
/// the build sets a limit on machines with little memory, such as small boards.
unsigned number_of_hands() {
    const unsigned all = std::max(1u, std::thread::hardware_concurrency());
    const char* const said = std::getenv("CMAKE_BUILD_PARALLEL_LEVEL");
    const int few = said ? std::atoi(said) : 0;
    return few > 0 ? std::min(all, static_cast<unsigned>(few)) : all;
}

/// Locks the folder for one run, because two runs at the same time would overwrite each other's
/// files. A build, `--watch` and a manual `bake` wait for each other.
class Turn {
  public:
    explicit Turn(const fs::path& folder) {
        fs::create_directories(folder);
        folder_ = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
        std::fprintf(stderr, "another bake is running in %s; waiting until it is finished\n",
                     folder.c_str());
        while (flock(folder_, LOCK_EX) != 0 && errno == EINTR) {
        }
    }
    ~Turn() { close(folder_); }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

  private:
    int folder_;
};

/// Runs all jobs that are out of date, one stage after the other.
class Run {
  public:
    Run(const fs::path& folder, const std::vector<Job>& jobs)
        : folder_(folder),
          jobs_(jobs),
          old_(read_stamps(folder / kStamps)),
          journal_(folder / kStamps, std::ios::app),
          digests_(folder / ".digests"),
          baker_(digests_.of(fs::read_symlink("/proc/self/exe"))) {}

    int work() {
        std::set<int> stages;
        for (const Job& job : jobs_) stages.insert(job.stage);
        for (const int stage : stages) work_through(stage);
        if (failed_ == 0) {
            remove_forgotten();
        } else {
            // A job has failed. Keep all other outputs on the list, so that the next run makes
            // them, or removes those that no job makes any more.
            for (const auto& [path, stamp] : read_stamps(folder_ / kStamps))
                now_.emplace(path, kInWork);
        }
        std::string text;
        for (const auto& [path, stamp] : now_) text += stamp + ' ' + path + '\n';
        write_file(folder_ / kStamps, text);
        digests_.keep();
        return failed_;
    }

  private:
    static constexpr const char* kStamps = ".stamps";

    void work_through(int stage) {
        std::atomic<std::size_t> next = 0;
        const auto take_jobs = [&] {
            for (std::size_t i; (i = next++) < jobs_.size();) {
                const Job& job = jobs_[i];
                if (job.stage == stage) job.left_out ? leave(job) : make(job);
            }
        };
        std::vector<std::jthread> hands(number_of_hands());
        for (std::jthread& hand : hands) hand = std::jthread(take_jobs);
    }

    void leave(const Job& job) {
        const std::lock_guard hold(lock_);
        for (const fs::path& output : job.outputs) {
            const auto known = old_.find(output.lexically_relative(folder_));
            if (known != old_.end()) now_.insert(*known);
        }
    }

    void make(const Job& job) try {
        const std::string inputs = stamp_of(job, baker_, digests_);
        std::string stamp = with_found(job, inputs, digests_);
        const bool fresh = up_to_date(job, stamp, old_, folder_);
        if (!fresh) {
            note(job, kInWork);
            job.make();
            stamp = with_found(job, inputs, digests_);
            note(job, stamp);
        }
        const std::lock_guard hold(lock_);
        if (!fresh) std::printf("baked %s\n", job.name.c_str());
        for (const fs::path& output : job.outputs)
            now_[output.lexically_relative(folder_).string()] = stamp_for(output, stamp);
    } catch (const std::exception& error) {
        ++failed_;
        const std::lock_guard hold(lock_);
        std::fflush(stdout);  // otherwise the error might not start on a new line
        std::fprintf(stderr, "%s: %s\n", job.name.c_str(), error.what());
    }

    /// Saves a job's stamp immediately, because the run may be interrupted.
    void note(const Job& job, const std::string& stamp) {
        std::string lines;
        for (const fs::path& output : job.outputs)
            lines +=
                stamp_for(output, stamp) + ' ' + output.lexically_relative(folder_).string() + '\n';
        const std::lock_guard hold(lock_);
        journal_ << lines << std::flush;
    }

    /// Deletes the outputs that no job makes any more.
    void remove_forgotten() const {
        for (const auto& [path, stamp] : old_) {
            if (!now_.contains(path)) fs::remove(folder_ / path);
        }
    }

    const fs::path& folder_;
    const std::vector<Job>& jobs_;
    const Stamps old_;
    std::ofstream journal_;  ///< records the stamps of this run immediately
    Digests digests_;
    const std::string baker_;
    Stamps now_;
    std::mutex lock_;
    std::atomic<int> failed_ = 0;
};

}  // namespace

int run(const fs::path& folder, const std::vector<Job>& jobs) {
    const Turn turn(folder);
    return Run(folder, jobs).work();
}

std::vector<fs::path> files_below(const fs::path& folder, const std::vector<std::string>& endings) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        const std::string ending = entry.path().extension().string();
        if (entry.is_regular_file() && std::ranges::find(endings, ending) != endings.end()) {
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

std::vector<fs::path> code_about(std::string_view subject) {
    std::vector<fs::path> files = files_below(BAKER_SOURCES, {".cpp", ".h"});
    std::erase_if(files, [&](const fs::path& file) {
        return !file.filename().string().starts_with(subject);
    });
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
    const fs::path fresh = file.string() + ".new";
    {
        std::ofstream out(fresh, std::ios::binary);
        out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
        if (!out.flush())
            throw std::runtime_error("cannot write " + fresh.string() + ": " +
                                     std::strerror(errno));
    }
    fs::rename(fresh, file);
}

}  // namespace bake
