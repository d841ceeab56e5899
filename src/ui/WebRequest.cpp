/*
 * Carries out one download at a time with libcurl, blocking the calling thread until it ends, is
 * stopped or falls silent. Fetch builds a Transfer, whose constructor turns the request into curl
 * options; Run then drives the transfer while curl calls back with head lines and body bytes. When
 * a final head is complete, the request's onHead decides whether the body is wanted. Errors travel
 * as text, and an empty string means success.
 */
#include "ui/WebRequest.h"

#include "engine/Text.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

namespace drevan {

namespace {

using SteadyClock = std::chrono::steady_clock;

// Holds a reference to the request, which must outlive it. Curl stores the address of this object
// and of its error buffer, so it must stay where it was built.
class Transfer {
public:
    explicit Transfer(const WebRequest& request) : request(request)
    {
        Set(CURLOPT_URL, request.address.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https,ftp");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 4L);
        Set(CURLOPT_QUICK_EXIT, 1L); // a stop doesn't wait for the name of a server
        Set(CURLOPT_ERRORBUFFER, message);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &OnHeadLine);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &OnBody);
        if (request.firstByte == 0) return;
        // Curl copies string options, so this temporary may go at once; 500 becomes "500-", all
        // from byte 500 on. A header list isn't copied, which is why the lines are kept in a
        // member.
        Set(CURLOPT_RANGE, (std::to_string(request.firstByte) + "-").c_str());
        if (request.tag.empty()) return;
        // If the tag no longer fits, the server ignores the range and sends the whole file with
        // status 200, so onHead must look at the status before new bytes are appended to old ones.
        lines.reset(curl_slist_append(nullptr, ("If-Range: " + request.tag).c_str()));
        Set(CURLOPT_HTTPHEADER, lines.get());
    }

    // curl_easy_setopt is variadic and converts nothing, so the value must have the exact type the
    // option expects; hence 1L and not 1.
    template <class Value>
    void Set(CURLoption option, Value value)
    {
        curl_easy_setopt(easy.get(), option, value);
    }

    std::string Run()
    {
        curl_multi_add_handle(multi.get(), easy.get());
        const std::string error = Wait();
        curl_multi_remove_handle(multi.get(), easy.get());
        return error.empty() ? "" : request.address + ": " + error;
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
        // Runs on the thread that requests the stop. A wakeup that comes between the test below
        // and the poll makes that poll return at once, so the stop isn't slept through.
        const std::stop_callback wake(request.stop, [this] { curl_multi_wakeup(multi.get()); });
        for (int running = 1;;) {
            curl_multi_perform(multi.get(), &running);
            if (request.stop.stop_requested()) return "given up";
            if (running == 0) return Result();

            // Each head line or piece of body moves lastByte, so patience limits silence and not
            // the whole duration. Rounding up matters: with 0.4 ms left, rounding down would give
            // 0 and end the transfer too early.
            const auto left =
                std::chrono::ceil<std::chrono::milliseconds>(lastByte + request.patience - SteadyClock::now());
            if (left.count() <= 0) return "the server sends nothing any more";
            curl_multi_poll(multi.get(), nullptr, 0, static_cast<int>(left.count()), nullptr);
        }
    }

    std::string Result() const
    {
        int others = 0;
        const CURLMsg* end = curl_multi_info_read(multi.get(), &others);
        const CURLcode code = end ? end->data.result : CURLE_FAILED_INIT;
        // Stopping on purpose makes curl report a write error, so enough is tested along with the
        // code. For the same reason a refusal noted here comes before curl's own message, which
        // would only tell that a callback failed.
        if (code == CURLE_OK || enough) return {};
        if (!refusal.empty()) return refusal;
        return message[0] ? message : curl_easy_strerror(code);
    }

    /// The lines of one or more heads: a redirection has one too. An empty line ends each. Some come after the body.
    static size_t OnHeadLine(const char* bytes, size_t, size_t count, Transfer* self)
    {
        self->lastByte = SteadyClock::now();
        self->headBytes += count;
        if (self->headBytes > self->request.longestHead) {
            self->refusal = "the head of the answer is too long";
            return 0;
        }
        // Lines after the body are trailers; inBody keeps an empty one from being taken for the
        // end of a head.
        const bool ends = !self->inBody && engine::Trimmed({bytes, count}).empty();
        // Any result other than count makes curl abort the transfer.
        return !ends || self->OnHead() ? count : 0;
    }

    bool OnHead()
    {
        WebHead head;
        long status = 0;
        curl_easy_getinfo(easy.get(), CURLINFO_RESPONSE_CODE, &status);
        // Interim answers such as 100 and redirections such as 302 with a Location are followed by
        // another head. A 304 without a Location is final. The byte count starts again, so
        // longestHead applies to each head by itself.
        const bool another = status < 200 || (status >= 300 && status < 400 && !HeadLine("Location").empty());
        if (another) {
            headBytes = 0;
            return true;
        }
        inBody = true;

        head.status = static_cast<int>(status);
        engine::ParseNumber(HeadLine("Content-Length"), head.length);
        const std::string_view range = HeadLine("Content-Range"); // "bytes 5-9/10" or "bytes */10"
        // From "bytes 5-9/10" this leaves "bytes 5", then "5", and the part after the slash is
        // "10". Without the header, find and rfind give npos, and npos + 1 wraps to 0, so the
        // numbers are parsed from empty text.
        const std::string_view first = range.substr(0, range.find('-'));
        engine::ParseNumber(first.substr(first.find(' ') + 1), head.firstByte);
        engine::ParseNumber(range.substr(range.rfind('/') + 1), head.total);
        head.tag = HeadLine("ETag");

        // The caller is asked before the status is judged, so it can decline a 404 or 416 and have
        // Fetch report success. If it wants the body of such an answer, the transfer fails.
        enough = request.onHead && !request.onHead(head);
        if (!enough && status >= 400) refusal = "the server answers with status " + std::to_string(status);
        return !enough && refusal.empty();
    }

    std::string_view HeadLine(const char* name) const
    {
        curl_header* line = nullptr;
        // The -1 selects the last request of a chain of redirections. The text belongs to curl and
        // may change with the next call, so it must be used up or copied before that.
        return curl_easy_header(easy.get(), name, 0, CURLH_HEADER, -1, &line) == CURLHE_OK ? line->value : "";
    }

    static size_t OnBody(const char* bytes, size_t, size_t count, Transfer* self)
    {
        self->lastByte = SteadyClock::now();
        // Without onBody the bytes are dropped and the transfer goes on.
        if (!self->request.onBody || self->request.onBody({bytes, count})) return count;
        self->refusal = "what has come can't be written";
        return 0;
    }

    const WebRequest& request;
    // Declared before the easy handle and so destroyed after it.
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{curl_multi_init(), &curl_multi_cleanup};
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> easy{curl_easy_init(), &curl_easy_cleanup};
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> lines{nullptr, &curl_slist_free_all};
    char message[CURL_ERROR_SIZE] = "";
    SteadyClock::time_point lastByte = SteadyClock::now();
    size_t headBytes = 0;
    bool inBody = false;
    bool enough = false;
    std::string refusal;
};

} // namespace

std::string Fetch(const WebRequest& request) { return Transfer(request).Run(); }

std::string FetchSize(const WebRequest& request, int64_t& bytes)
{
    int64_t length = 0;
    // The copy keeps the caller's address, patience and stop while its own onHead replaces the
    // caller's. It has to live as long as the transfer, which refers to it.
    WebRequest headOnly = request;
    headOnly.longestHead = 4096;
    headOnly.onHead = [&](const WebHead& head) {
        length = head.length;
        // False ends a good answer before its body, which counts as success.
        return head.status >= 400; // goes on only to fail
    };
    Transfer transfer(headOnly);
    const bool ftp = engine::ToLower(request.address).starts_with("ftp:");
    if (ftp) transfer.Set(CURLOPT_NOBODY, 1L);
    std::string error = transfer.Run();
    // FTP has no such head to read the length from, so curl is asked afterwards. An unknown length
    // of -1 becomes 0.
    bytes = std::max<int64_t>(ftp ? transfer.StatedLength() : length, 0);
    return error;
}

} // namespace drevan
