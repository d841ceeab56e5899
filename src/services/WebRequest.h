#pragma once

#include "engine/Routine.h"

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

/// A request for a file on a web server. The connection is encrypted, and the server has to prove who it is; only those
/// on this machine may do without.
struct WebRequest {
    /// A file with the certificates that vouch for servers; empty for those of the system.
    static inline std::string trusted;

    std::string address;
    int64_t firstByte = 0;                     ///< more than 0 asks for the rest of the file only,
    std::string tag;                           ///< or for all of it when it doesn't bear this tag any more
    std::chrono::milliseconds patience{30000}; ///< how long the server may send nothing
    std::chrono::milliseconds longest{0};      ///< how long the whole may take; 0 for any time
    size_t longestHead = 1 << 18;              ///< in bytes
    int64_t longestBody = INT64_MAX;
    std::stop_token stop;

    std::function<bool(const WebHead&)> onHead;   ///< false when the body isn't wanted
    std::function<bool(std::string_view)> onBody; ///< false to give up
};

/// A text as addresses hold it. What `plain` lists stays as it is, such as the slashes of a path.
std::string Escaped(std::string_view text, std::string_view plain = {});

/// Carries the request out on this thread. Returns what went wrong, be it that the server refuses or that the body ends
/// early; empty when all that was wanted has come.
std::string Fetch(const WebRequest& request);

/// What a server answers that is asked for a text.
struct WebText {
    static inline std::chrono::milliseconds longest{30000}; ///< that it may take

    std::string text;
    std::string problem; ///< empty when all went well
};
/// Fetches a text while frames pass. What is longer than so many bytes is a problem, and so is one that takes too long.
engine::Routine FetchText(std::string address, size_t most, WebText& answer);
/// Fetches a file while frames pass. It is in its place once it is whole; `problem` is empty then.
engine::Routine FetchFile(std::string address, std::string file, std::string& problem);

/// Asks a web or FTP server for the size of a file; a server that doesn't tell gives 0. Returns what went wrong.
std::string FetchSize(const WebRequest& request, int64_t& bytes);

} // namespace drevan
