#pragma once

#include <memory>
#include <string>

namespace drevan::Config {

class Table;

/// Reads the tables from the text files that people edit, `<folder>/<Table>.csv`. If a file has an error, logs it with
/// its line and returns null.
///
/// The first line contains the names of the fields, and each further line is a row. If the second line starts with a
/// field name, too, the file is transposed: each line is a field, and each column after the first is a row. Missing and
/// empty fields keep their defaults. A cell that contains commas or quotes is put in quotes, and its own quotes are
/// doubled. The elements of a list are separated by "|", booleans are "yes" and "no", and lines that start with "#" are
/// comments.
std::shared_ptr<Table> ReadTextTables(const std::string& folder);

} // namespace drevan::Config
