#pragma once

#include <string>

namespace drevan::Config {

class Table;

/// Returns the content of a configuration file with these tables.
std::string WriteConfigFile(const Table& table);

} // namespace drevan::Config
