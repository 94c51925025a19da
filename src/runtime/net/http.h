#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

#include "runtime/files/files.h"

namespace rt {

struct HttpLimits {
    double seconds = 30;             ///< from start to end; 0 for no limit
    std::size_t bytes = 256u << 20;  ///< a longer answer counts as failed
};

/// One GET request over HTTP or HTTPS that runs in the background: start it, ask `done` once a
/// frame, then take the answer. Destroying the object cancels it.
class HttpRequest {
  public:
    explicit HttpRequest(const std::string& address, HttpLimits limits = {});
    ~HttpRequest();
    HttpRequest(const HttpRequest&) = delete;
    HttpRequest& operator=(const HttpRequest&) = delete;

    bool done() const;
    /// Why there is no answer (unreachable, too late, too long, a status other than 2xx); empty
    /// when all is well so far.
    std::string error() const;

    float progress() const;        ///< 0 to 1; stays 0 while the length is unknown
    std::size_t received() const;  ///< bytes of the answer so far

    /// The answer, once done without an error.
    const Bytes& bytes() const;
    std::string_view text() const { return as_text(bytes()); }

  private:
    struct Transfer;
    std::unique_ptr<Transfer> transfer_;
};

/// Text as part of an address: everything but letters, digits and "-._~" as %XX.
std::string escape_uri(std::string_view text);

}  // namespace rt
