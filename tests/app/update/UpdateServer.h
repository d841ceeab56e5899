#pragma once

#include "app/TestServer.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "engine/TestFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <mutex>

namespace drevan {

/// An update server that offers the files in its folder, and gives wrong answers where a test wants them.
class UpdateServer {
public:
    explicit UpdateServer(const TestTls* tls = nullptr)
        : server([this](const std::string& request, std::iostream& client) { Answer(request, client); }, "", tls)
    {
    }

    /// Offers a version with these files. Programs with the major version 1 look for it in the folder "1".
    void Offer(const std::string& version, const std::map<std::string, std::string>& files)
    {
        std::string list;
        for (const auto& [name, bytes] : files) {
            Put("1/" + version + "/" + name, bytes);
            list += fmt::format("{}|{}|{}\n", name, bytes.size(), engine::Md5(bytes));
        }
        Put("1/" + version + "/files.txt", list);
        Put("1/Version.txt", version);
    }
    void Put(const std::string& file, const std::string& bytes) const { engine::WriteFile(folder.path / file, bytes); }

    /// Replaces the answer to requests for files whose path ends with `pathEnd`. An empty `answer` ends that.
    void ReplaceAnswer(const std::string& pathEnd, TestServer::Answer answer)
    {
        const std::lock_guard lock(mutex);
        replacedPathEnd = pathEnd;
        replacement = std::move(answer);
    }
    /// Returns how often a file was requested.
    int Requests(const std::string& file)
    {
        const std::lock_guard lock(mutex);
        return requests[file];
    }

    const TestFolder folder;

private:
    void Answer(const std::string& request, std::iostream& client)
    {
        const size_t start = request.find(' ') + 2, end = request.find_first_of("? ", start);
        std::string path = request.substr(start, end - start);
        EXPECT_TRUE(path.ends_with(".apk") || request.substr(end).starts_with("?v=20"))
            << "a cache might answer with an old " << path;
        if (const size_t space = path.find("%20"); space != std::string::npos) path.replace(space, 3, " ");
        TestServer::Answer custom;
        {
            const std::lock_guard lock(mutex);
            ++requests[path];
            if (replacement && path.ends_with(replacedPathEnd)) custom = replacement;
        }
        if (custom) return custom(request, client);
        const auto bytes = engine::ReadFile(folder.path / path);
        client << (bytes ? fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", bytes->size(), *bytes)
                         : "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    }

    std::mutex mutex;
    std::map<std::string, int> requests;
    std::string replacedPathEnd;
    TestServer::Answer replacement;

public:
    TestServer server; ///< last, as it answers requests as soon as it exists
};

} // namespace drevan
