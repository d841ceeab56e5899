#pragma once

#include <memory>
#include <string>

namespace drevan::Config {

class Table;

/// Reads the tables in the form that people edit: one file for each, `<folder>/<Table>.csv`. Gives none when something
/// is wrong in them; the log then says what and where.
///
/// The first line names the fields, each further one is a row. Where the second line begins with a field too, the file
/// is turned: each line is a field, and each column after the first a row. Fields that are left out or empty keep their
/// defaults. A cell with commas or quotes in it stands in quotes, with its own quotes doubled. Lists are separated by
/// "|", truth values are "yes" and "no", and lines that begin with "#" are remarks.
std::shared_ptr<Table> ReadTextTables(const std::string& folder);

} // namespace drevan::Config
