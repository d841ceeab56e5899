#pragma once

#include <string>

namespace drevan::Config {

class Table;

/// The bytes of the configuration file that holds these tables.
std::string WriteConfigFile(const Table& table);

} // namespace drevan::Config
