#include "support/web_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace {

/// Waits until there is data to read or the other side has closed the connection. Returns false if
/// nothing happens for 20 ms.
bool wait_for(int socket) {
    pollfd waiting{socket, POLLIN, 0};
    return poll(&waiting, 1, 20) > 0;
}

}  // namespace

WebServer::WebServer(Answerer answer) : answer_(std::move(answer)) {
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    auto* any = reinterpret_cast<sockaddr*>(&place);
    if (bind(listener_, any, size) != 0 || listen(listener_, 16) != 0 ||
        getsockname(listener_, any, &size) != 0) {
        throw std::runtime_error("cannot start a web server");
    }
    address_ = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port)) + "/";
    acceptor_ = std::thread([this] { accept_all(); });
}

WebServer::~WebServer() {
    ending_ = true;
    acceptor_.join();
    for (std::thread& connection : connections_) connection.join();
    close(listener_);
}

void WebServer::accept_all() {
    while (!ending_) {
        if (!wait_for(listener_)) continue;
        const int connection = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection >= 0) connections_.emplace_back([this, connection] { serve(connection); });
    }
}

void WebServer::serve(int connection) {
    std::string request;
    char buffer[1024];
    while (!ending_ && request.find("\r\n\r\n") == std::string::npos) {
        if (!wait_for(connection)) continue;
        const ssize_t got = read(connection, buffer, sizeof buffer);
        if (got <= 0) break;
        request.append(buffer, static_cast<std::size_t>(got));
    }
    const std::size_t path = request.find('/');
    if (path != std::string::npos) {
        ++requests_;
        const WebAnswer answer =
            answer_(request.substr(path + 1, request.find(' ', path) - path - 1));
        const std::string all = "HTTP/1.1 " + std::to_string(answer.status) +
                                " answer\r\nConnection: close\r\nContent-Length: " +
                                std::to_string(answer.body.size()) + "\r\n\r\n" +
                                answer.body.substr(0, answer.cut_at);
        for (std::size_t sent = 0; sent < all.size();) {
            const ssize_t n = send(connection, all.data() + sent, all.size() - sent, MSG_NOSIGNAL);
            if (n <= 0) break;
            sent += static_cast<std::size_t>(n);
        }
        while (answer.hang && !ending_ && !wait_for(connection)) {
        }
    }
    close(connection);
}
