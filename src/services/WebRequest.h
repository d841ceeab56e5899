#pragma once

#include "engine/Routine.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <stop_token>
#include <string>
#include <string_view>

namespace drevan {

/// The head of a server's answer, which comes before the body.
struct WebHead {
    static constexpr int kPartialContent = 206;
    static constexpr int kRangeNotSatisfiable = 416;

    int status = 0;
    int64_t length = -1;    ///< size of the body; -1 if the server doesn't say
    int64_t firstByte = -1; ///< where the body begins in the file, if only a part was requested
    int64_t total = -1;     ///< size of the whole file, if only a part was requested
    std::string tag;        ///< ETag, which changes with the file; empty if the server doesn't say
};

/// A request for a file on a web server. The connection has to be encrypted, and the server needs a valid certificate.
/// Only servers on this machine may do without encryption.
struct WebRequest {
    /// A file with the trusted certificates; empty for those of the system.
    static inline std::string trusted;

    std::string address;
    int64_t firstByte = 0;                        ///< if above 0, the file is requested only from this byte on
    std::string tag;                              ///< if set, the whole file is sent when its ETag has changed
    std::chrono::milliseconds idleTimeout{30000}; ///< how long the server may send nothing
    std::chrono::milliseconds timeout{0};         ///< how long the whole request may take; 0 for no limit
    size_t maxHeadBytes = 1 << 18;
    int64_t maxBodyBytes = INT64_MAX;
    std::stop_token stop;

    std::function<bool(const WebHead&)> onHead;   ///< returns false if the body isn't needed
    std::function<bool(std::string_view)> onBody; ///< gets the body piece by piece; returns false to give up
};

/// Escapes a text for use in an address. Characters in `plain` stay as they are, such as the slashes of a path.
std::string Escaped(std::string_view text, std::string_view plain = {});

/// Carries out a request on this thread. Returns what went wrong, such as a refusal or a body that ends early; empty if
/// everything that was wanted has arrived.
std::string Fetch(const WebRequest& request);

/// A server's answer to a request for a text.
struct WebText {
    static inline std::chrono::milliseconds timeout{30000}; ///< how long the request may take

    std::string text;
    std::string problem; ///< what went wrong; empty if nothing did
};
/// Fetches a text over several frames. It fails if the text has more than `maxBytes` bytes or takes too long.
engine::Routine FetchText(std::string address, size_t maxBytes, WebText& answer);
/// Fetches a file over several frames. The file appears only once it is complete; `problem` is empty then.
engine::Routine FetchFile(std::string address, std::string file, std::string& problem);

/// Asks a web or FTP server for the size of a file, which is 0 if the server doesn't say. Returns what went wrong;
/// empty if nothing did.
std::string FetchSize(const WebRequest& request, int64_t& bytes);

} // namespace drevan
