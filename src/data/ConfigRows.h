#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace drevan::Config {

// One plain struct for each table, named after it: the rows of `PlayerBuff` are `PlayerBuffDefine`.
#define TABLE(name, ...)                                                                                               \
    struct name##Define {                                                                                              \
        __VA_ARGS__                                                                                                    \
    };
#define INT(name) int32_t name = 0;
#define INT_FROM(name, value) int32_t name = value;
#define FLOAT(name) float name = 0;
#define BOOL(name) bool name = false;
#define TEXT(name) std::string name;
#define KEY(name) TEXT(name)
#define INTS(name) std::vector<int32_t> name;
#define TEXTS(name) std::vector<std::string> name;
#include "data/ConfigSchema.inc"

/// Returns the first number of a list, or 0 if the list is empty.
inline int32_t First(const std::vector<int32_t>& list) { return list.empty() ? 0 : list.front(); }

} // namespace drevan::Config
