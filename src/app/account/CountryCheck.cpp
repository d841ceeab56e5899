/*
 * Fetches the machine's address, has its country looked up and sets AppConst::isKR if the code is
 * "KR". An unusable answer ends the routine without touching the flag.
 */
#include "app/account/CountryCheck.h"

#include "data/AppConst.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "services/WebRequest.h"

#include <arpa/inet.h>

#include <array>

namespace drevan {

namespace {

constexpr size_t kLongestAnswer = 256;

bool IsIpAddress(const std::string& text)
{
    // in6_addr is the larger of the two address types, so the buffer holds either result.
    std::array<unsigned char, sizeof(in6_addr)> address;
    return inet_pton(AF_INET, text.c_str(), address.data()) == 1 ||
           inet_pton(AF_INET6, text.c_str(), address.data()) == 1;
}

} // namespace

engine::Routine CheckCountry()
{
    if (AppConst::IpLookup.empty() || AppConst::CountryLookup.empty()) co_return;
    WebText answer;
    for (int attempt = 0; attempt < 3; ++attempt) {
        co_await FetchText(AppConst::IpLookup, kLongestAnswer, answer);
        const std::string address(engine::Trimmed(answer.text));
        // The address becomes part of the next request's path, so text that isn't an address, such
        // as an error page, must stop here.
        if (!answer.problem.empty() || !IsIpAddress(address)) co_return;
        co_await FetchText(AppConst::CountryLookup + "/line/" + address + "?fields=status,countryCode", kLongestAnswer,
                           answer);
        engine::TextFields lines(answer.text, '\n');
        std::string_view status, country;
        if (!answer.problem.empty() || !lines.Next(status) || !lines.Next(country)) co_return;
        if (status == "success") {
            if (country == "KR") AppConst::isKR = true;
            engine::Log::Report("The user's country is {}", country);
            co_return;
        }
        // The service has answered, but without success, so both requests are repeated after a
        // second, with three attempts in all.
        co_await engine::RealSeconds(1);
    }
}

} // namespace drevan
