#pragma once

#include <cstdint>
#include <future>
#include <optional>
#include <string>
#include <vector>

// Finds the addresses of a host name while the game goes on: the name service may take long to answer. A dotted address
// is its own answer at once.
class HostLookup {
public:
    HostLookup() = default; // of nothing
    explicit HostLookup(const std::string& name);

    bool IsPending() const { return answer.valid(); } // until the answer is taken
    // As LookUpHost has them, the best first; none for an unknown name. Empty while there is no answer.
    std::optional<std::vector<std::uint32_t>> Take();

private:
    std::future<std::vector<std::uint32_t>> answer;
};
