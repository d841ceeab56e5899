/*
 * Carries out web and FTP requests with curl, using a new Transfer for each. Fetch blocks its
 * thread: Run drives curl in a loop, and curl calls back into the Transfer, which hands heads and
 * body to the request's `onHead` and `onBody`. A callback that has to give up stores its reason in
 * `refusal`, and Result picks the message in the end. FetchText and FetchFile run Fetch on a
 * thread of its own and wait over several frames, so their `onBody` runs on that thread.
 */
#include "services/WebRequest.h"

#include "engine/FileWriter.h"
#include "engine/Text.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <memory>
#include <thread>

namespace drevan {

namespace {

using SteadyClock = std::chrono::steady_clock;

/// Returns an address without its query and user name, which may be secret, for the log.
std::string ShownAddress(std::string address)
{
    // The query goes first, so that an '@' in it isn't taken for the end of the user name.
    address.resize(std::min(address.find_first_of("?#"), address.size()));
    const size_t host = address.find("://") + 3, at = address.rfind('@');
    if (at != std::string::npos && host < at) address.erase(host, at + 1 - host);
    return address;
}

/// Carries out one WebRequest with curl.
class Transfer {
public:
    // The request is kept by reference and must outlive the transfer.
    explicit Transfer(const WebRequest& request) : request(request)
    {
        // A lost connection mustn't end the program. Curl itself only prevents it while a single transfer runs.
        std::signal(SIGPIPE, SIG_IGN);
        Set(CURLOPT_URL, request.address.c_str());
        // The colon keeps "https:" from matching, and a scheme may be written in capitals.
        const bool isPlain = engine::ToLower(request.address).starts_with("http:");
        Set(CURLOPT_PROTOCOLS_STR, "http,https,ftp");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, isPlain ? "http,https" : "https");
        Set(CURLOPT_PREREQDATA, this);
        Set(CURLOPT_PREREQFUNCTION, &OnConnected);
        if (isPlain) Set(CURLOPT_PROXY, ""); // a proxy would hide which machine answers
        if (!WebRequest::trusted.empty()) Set(CURLOPT_CAINFO, WebRequest::trusted.c_str());
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 4L);
        Set(CURLOPT_QUICK_EXIT, 1L); // a stop doesn't wait for a name look-up
        Set(CURLOPT_ERRORBUFFER, message);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &OnHeadLine);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &OnBody);
        if (request.firstByte == 0) return;
        // A first byte of 500 gives "500-", from there to the end. Curl copies text options, so
        // the temporary string may go.
        Set(CURLOPT_RANGE, (std::to_string(request.firstByte) + "-").c_str());
        if (request.tag.empty()) return;
        // With If-Range, a server sends the part only if the tag still matches, otherwise the
        // whole file, so `onHead` has to look at which one came. Curl doesn't copy the list;
        // `lines` keeps it alive.
        lines.reset(curl_slist_append(nullptr, ("If-Range: " + request.tag).c_str()));
        Set(CURLOPT_HTTPHEADER, lines.get());
    }

    // Curl reads the value as the type that the option demands, without conversion, so numbers
    // have to be passed as long, such as 1L.
    template <class Value>
    void Set(CURLoption option, Value value)
    {
        curl_easy_setopt(easy.get(), option, value);
    }

    // Serves for one run, as times and counters aren't reset. Wait reads the result before the
    // handle is removed, because curl's message is invalid afterwards. The easy handle stays, so
    // StatedLength can follow.
    std::string Run()
    {
        curl_multi_add_handle(multi.get(), easy.get());
        const std::string error = Wait();
        curl_multi_remove_handle(multi.get(), easy.get());
        return error.empty() ? "" : ShownAddress(request.address) + ": " + error;
    }

    int64_t StatedLength() const
    {
        curl_off_t length = -1;
        curl_easy_getinfo(easy.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        return length;
    }

private:
    std::string Wait()
    {
        // curl_multi_wakeup may be called from another thread, so a stop ends the poll below at
        // once.
        const std::stop_callback wake(request.stop, [this] { curl_multi_wakeup(multi.get()); });
        for (int running = 1;;) {
            curl_multi_perform(multi.get(), &running);
            if (request.stop.stop_requested()) return "cancelled";
            if (running == 0) return Result();

            // Callbacks move `lastByte` during curl_multi_perform, so the deadline is worked out
            // anew in each round. With an idleTimeout of 30 s, a timeout of 60 s and the last byte
            // at 40 s, it is 60 s, not 70.
            SteadyClock::time_point end = lastByte + request.idleTimeout;
            if (request.timeout.count() > 0) end = std::min(end, start + request.timeout);
            // Rounding up keeps a remaining 0.4 ms from becoming 0 and ending the request early.
            const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - SteadyClock::now());
            if (left.count() <= 0) return "the server is too slow";
            curl_multi_poll(multi.get(), nullptr, 0, static_cast<int>(left.count()), nullptr);
        }
    }

    std::string Result() const
    {
        int others = 0;
        const CURLMsg* end = curl_multi_info_read(multi.get(), &others);
        const CURLcode code = end ? end->data.result : CURLE_FAILED_INIT;
        // If `onHead` didn't want the body, curl reports the stop as an error, although all that
        // was wanted has arrived.
        if (code == CURLE_OK || enough) return {};
        if (!refusal.empty()) return refusal;
        return message[0] ? message : curl_easy_strerror(code);
    }

    /// Refuses unencrypted web connections to other machines. FTP, which is never encrypted here, is allowed. Called
    /// before each request is sent, also after a redirection.
    static int OnConnected(Transfer* self, const char* server, const char*, int, int)
    {
        const char* address = "";
        curl_easy_getinfo(self->easy.get(), CURLINFO_EFFECTIVE_URL, &address);
        // The address of the actual connection decides, not the host name.
        const std::string_view ip = server;
        const bool isHere = ip.starts_with("127.") || ip == "::1";
        if (isHere || !engine::ToLower(address).starts_with("http:")) return CURL_PREREQFUNC_OK;
        self->refusal = "the connection isn't encrypted";
        return CURL_PREREQFUNC_ABORT;
    }

    /// Called for each header line. There may be several heads, since a redirection has one, too; an empty line ends
    /// each of them. The body may be followed by more header lines.
    static size_t OnHeadLine(const char* bytes, size_t, size_t count, Transfer* self)
    {
        self->lastByte = SteadyClock::now();
        self->headBytes += count;
        if (self->headBytes > self->request.maxHeadBytes) {
            self->refusal = "the response header is too long";
            return 0;
        }
        // After the last head, an empty line belongs to the lines behind the body and mustn't
        // start OnHead again.
        const bool ends = !self->inBody && engine::Trimmed({bytes, count}).empty();
        return !ends || self->OnHead() ? count : 0;
    }

    bool OnHead()
    {
        WebHead head;
        long status = 0;
        curl_easy_getinfo(easy.get(), CURLINFO_RESPONSE_CODE, &status);
        // Statuses below 200 are interim answers and redirections lead on, so `onHead` sees
        // neither. A 304 without a Location is final. The size limit starts anew with each head.
        const bool anotherFollows = status < 200 || (status >= 300 && status < 400 && !HeadLine("Location").empty());
        if (anotherFollows) {
            headBytes = 0;
            return true;
        }
        inBody = true;

        head.status = static_cast<int>(status);
        engine::ParseNumber(HeadLine("Content-Length"), head.length);
        const std::string_view range = HeadLine("Content-Range"); // "bytes 5-9/10" or "bytes */10"
        const std::string_view first = range.substr(0, range.find('-'));
        engine::ParseNumber(first.substr(first.find(' ') + 1), head.firstByte);
        engine::ParseNumber(range.substr(range.rfind('/') + 1), head.total);
        head.tag = HeadLine("ETag");

        // `onHead` is asked before the status is judged: if it returns false for an error status
        // such as 416, the request still succeeds.
        enough = request.onHead && !request.onHead(head);
        if (!enough && status >= 400) refusal = "the server answered with status " + std::to_string(status);
        return !enough && refusal.empty();
    }

    // Returns the first header line of that name in the latest answer, or an empty text. The text
    // belongs to curl, so what has to last must be copied.
    std::string_view HeadLine(const char* name) const
    {
        curl_header* line = nullptr;
        return curl_easy_header(easy.get(), name, 0, CURLH_HEADER, -1, &line) == CURLHE_OK ? line->value : "";
    }

    static size_t OnBody(const char* bytes, size_t, size_t count, Transfer* self)
    {
        self->lastByte = SteadyClock::now();
        self->bodyBytes += static_cast<int64_t>(count);
        // Checked before the piece is passed on, so `onBody` never gets more than the limit in
        // total.
        if (self->bodyBytes > self->request.maxBodyBytes) {
            self->refusal = "the response is too long";
            return 0;
        }
        if (!self->request.onBody || self->request.onBody({bytes, count})) return count;
        self->refusal = "the received data can't be written";
        return 0;
    }

    const WebRequest& request;
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{curl_multi_init(), &curl_multi_cleanup};
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> easy{curl_easy_init(), &curl_easy_cleanup};
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> lines{nullptr, &curl_slist_free_all};
    char message[CURL_ERROR_SIZE] = "";
    const SteadyClock::time_point start = SteadyClock::now();
    // Begins at the start, so that connecting counts as idle time.
    SteadyClock::time_point lastByte = start;
    size_t headBytes = 0;
    int64_t bodyBytes = 0;
    bool inBody = false; ///< the last head is complete
    bool enough = false; ///< `onHead` doesn't want the body
    std::string refusal; ///< why a callback has stopped the transfer; empty if none has
};

/// Carries out a request on a thread of its own, over several frames.
engine::Routine FetchInBackground(WebRequest& request, std::string& problem)
{
    // Declared before the thread: if the routine is destroyed early, the jthread requests a stop
    // and joins while `isOver` still exists.
    std::atomic<bool> isOver = false;
    const std::jthread transfer([&](const std::stop_token& stop) {
        request.stop = stop;
        problem = Fetch(request);
        // Set last, so that `problem` is complete when the waiting side sees it.
        isOver = true;
    });
    co_await engine::Until([&] { return isOver.load(); });
}

} // namespace

// Works byte by byte, so a space becomes %20 and a two-byte UTF-8 character two escapes. Unless
// `plain` has it, '%' is escaped too, so escaping twice changes the text again.
std::string Escaped(std::string_view text, std::string_view plain)
{
    std::string escaped;
    for (const char c : text) {
        const bool isPlain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                             std::string_view("-_.~").find(c) != std::string_view::npos ||
                             plain.find(c) != std::string_view::npos;
        escaped += isPlain ? std::string(1, c) : fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
    return escaped;
}

std::string Fetch(const WebRequest& request) { return Transfer(request).Run(); }

engine::Routine FetchText(std::string address, size_t maxBytes, WebText& answer)
{
    WebRequest request;
    request.address = std::move(address);
    request.maxBodyBytes = static_cast<int64_t>(maxBytes);
    request.timeout = WebText::timeout;
    std::string text, problem;
    request.onBody = [&](std::string_view bytes) {
        text += bytes;
        return true;
    };
    co_await FetchInBackground(request, problem);
    // The list is evaluated from left to right, so `problem` is tested before it is moved away. A
    // text cut short by a failure is dropped.
    answer = {problem.empty() ? std::move(text) : "", std::move(problem)};
}

engine::Routine FetchFile(std::string address, std::string file, std::string& problem)
{
    engine::FileWriter writer(std::move(file));
    // No overall timeout is set, so a large file may take long as long as bytes keep coming.
    WebRequest request;
    request.address = std::move(address);
    request.onBody = [&](std::string_view bytes) { return writer.Write(bytes); };
    co_await FetchInBackground(request, problem);
    if (problem.empty() && !writer.Finish()) problem = "the file can't be written";
}

std::string FetchSize(const WebRequest& request, int64_t& bytes)
{
    int64_t length = 0;
    WebRequest headOnly = request;
    headOnly.maxHeadBytes = 4096;
    headOnly.onHead = [&](const WebHead& head) {
        length = head.length;
        // For other statuses, false ends the transfer after the head without an error.
        return head.status >= 400; // continuing reports the failure
    };
    Transfer transfer(headOnly);
    const bool ftp = engine::ToLower(request.address).starts_with("ftp:");
    // FTP has no such head, so curl leaves out the body and is asked for the size afterwards.
    if (ftp) transfer.Set(CURLOPT_NOBODY, 1L);
    std::string error = transfer.Run();
    // An unknown length of -1 becomes 0. After an error status this may be the length of the error
    // page, so look at the returned text first.
    bytes = std::max<int64_t>(ftp ? transfer.StatedLength() : length, 0);
    return error;
}

} // namespace drevan
