#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <stop_token>
#include <string>
#include <string_view>

namespace drevan {

/// What a server says before it sends the body.
struct WebHead {
    static constexpr int kPartialContent = 206;
    static constexpr int kRangeNotSatisfiable = 416;

    int status = 0;
    int64_t length = -1;    ///< of the body; -1 when the server doesn't tell
    int64_t firstByte = -1; ///< of the part that is sent, when only a part was asked for
    int64_t total = -1;     ///< of the whole file then
    std::string tag;        ///< changes with the file; empty when the server doesn't tell
};

/// A request for a file on a web server.
struct WebRequest {
    std::string address;
    int64_t firstByte = 0;                     ///< more than 0 asks for the rest of the file only,
    std::string tag;                           ///< or for all of it when it doesn't bear this tag any more
    std::chrono::milliseconds patience{30000}; ///< how long the server may send nothing
    size_t longestHead = 1 << 18;              ///< in bytes
    std::stop_token stop;

    std::function<bool(const WebHead&)> onHead;   ///< false when the body isn't wanted
    std::function<bool(std::string_view)> onBody; ///< false to give up
};

/// Carries the request out on this thread. Returns what went wrong, be it that the server refuses or that the body ends
/// early; empty when all that was wanted has come.
std::string Fetch(const WebRequest& request);

/// Asks a web or FTP server for the size of a file; a server that doesn't tell gives 0. Returns what went wrong.
std::string FetchSize(const WebRequest& request, int64_t& bytes);

} // namespace drevan
