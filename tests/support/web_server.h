#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <vector>

/// The server's response. If `cut_at` is set, the response stops after that many bytes of its body:
/// the server closes the connection or, with `hang`, keeps it open without sending anything more.
struct WebAnswer {
    std::string body;
    int status = 200;
    std::size_t cut_at = std::string::npos;
    bool hang = false;
};

/// A small web server on this machine that runs during the lifetime of the object. `answer`
/// receives the path and query without the leading "/". It is called from other threads.
class WebServer {
  public:
    using Answerer = std::function<WebAnswer(const std::string& path)>;

    explicit WebServer(Answerer answer);
    ~WebServer();
    WebServer(const WebServer&) = delete;
    WebServer& operator=(const WebServer&) = delete;

    /// "http://127.0.0.1:PORT/"
    const std::string& address() const { return address_; }
    int requests() const { return requests_; }

  private:
    void accept_all();
    void serve(int connection);

    Answerer answer_;
    std::string address_;
    int listener_;
    std::atomic<int> requests_ = 0;
    std::atomic<bool> ending_ = false;
    std::vector<std::thread> connections_;
    std::thread acceptor_;
};
