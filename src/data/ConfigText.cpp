/*
 * Reads a folder of edited text files into one Table. Each file goes through Parse, which yields a
 * grid of cells, and FileReader, which turns the grid upright if needed, matches the first line to
 * fields and converts each further line to a row. Generic code does this for all tables through
 * the schema. The first error ends the whole load, so a partly filled table never reaches the
 * caller. The indexes are built last, when the lists no longer grow.
 */
#include "data/ConfigText.h"

#include "data/ConfigSchema.h"
#include "engine/Files.h"
#include "engine/Text.h"
#include "math/GameLog.h"

#include <algorithm>
#include <filesystem>

namespace drevan::Config {

namespace {

struct Cell {
    std::string text;
    // Counted from 1. Each cell has its own, because after transposing, the cells of one row come
    // from different lines.
    int line = 0;
};
using Grid = std::vector<std::vector<Cell>>;

/// Removes the next cell from the line, together with the comma behind it, and returns its text.
std::string TakeCell(std::string_view& line)
{
    std::string cell;
    bool quoted = false;
    size_t i = 0;
    // A comma ends the cell only outside quotes. From `"a,""b""",5` this collects a,"b" and leaves
    // 5: the first quote opens, each doubled one adds a quote, and the single one before the last
    // comma closes.
    for (; i < line.size() && (quoted || line[i] != ','); ++i) {
        if (line[i] != '"')
            cell += line[i];
        else if (quoted && line.substr(i + 1).starts_with('"'))
            cell += line[++i];
        else
            quoted = !quoted;
    }
    // The last cell has no comma behind it, and `i + 1` would then be past the end of the line.
    line.remove_prefix(std::min(i + 1, line.size()));
    return std::string(engine::Trimmed(cell));
}

Grid Parse(std::string_view text)
{
    Grid grid;
    engine::TextFields lines(text, '\n');
    int number = 0;
    for (std::string_view line; lines.Next(line);) {
        // Counts skipped lines, too, so that the numbers in error messages match the file.
        ++number;
        line = engine::Trimmed(line);
        if (line.empty() || line.starts_with('#')) continue;
        auto& cells = grid.emplace_back();
        // A comma at the end of a line adds no empty cell, so lines can differ in length even if
        // their commas look complete.
        while (!line.empty())
            cells.push_back({TakeCell(line), number});
    }
    return grid;
}

Grid Transposed(const Grid& grid)
{
    Grid transposed;
    for (size_t y = 0; y < grid.size(); ++y) {
        // New rows get their full width of blank cells at once. Lines of 2 and 3 cells become 3
        // rows of 2, and the first cell of the last row stays blank.
        transposed.resize(std::max(transposed.size(), grid[y].size()), std::vector<Cell>(grid.size()));
        for (size_t x = 0; x < grid[y].size(); ++x)
            transposed[x][y] = grid[y][x];
    }
    return transposed;
}

/// Converts the text of a cell to the type of a field. `valid` turns false if that fails.
struct ParseValue {
    std::string_view text;
    bool valid = true;

    void operator()(int32_t& value) { valid &= engine::ParseNumber(text, value); }
    void operator()(float& value) { valid &= engine::ParseNumber(text, value); }
    void operator()(bool& value)
    {
        value = text == "yes";
        valid &= value || text == "no";
    }
    void operator()(std::string& value) { value = text; }
    template <class T>
    void operator()(std::vector<T>& list)
    {
        // The splitter starts from the whole cell; then `text` is reused for each element, where
        // the overloads for single values find it. "1|2|5" appends three numbers, and one bad
        // element makes the whole cell invalid.
        engine::TextFields elements(text, '|');
        while (elements.Next(text))
            (*this)(list.emplace_back());
    }
};

/// Reads one file into its table.
class FileReader {
public:
    FileReader(const std::filesystem::path& file, const TableSchema& schema, Table& table)
        : file(file), schema(schema), table(table)
    {
    }

    bool Read()
    {
        Grid grid = Parse(engine::ReadFile(file).value_or(""));
        if (grid.empty()) {
            GameLog::Error("{}: the file is empty or can't be read", file.string());
            return false;
        }
        // In an upright file this cell is a value of the first column, so that value mustn't equal
        // a field name.
        if (grid.size() > 1 && FindField(grid[1][0].text)) grid = Transposed(grid);

        // Maps each column to its field, so a file can list the fields in any order and leave some
        // out.
        std::vector<const Field*> columns;
        for (const Cell& cell : grid[0]) {
            columns.push_back(FindField(cell.text));
            if (!columns.back()) return Fail(cell, "isn't a field of this table");
        }
        return std::all_of(grid.begin() + 1, grid.end(), [&](const auto& cells) { return ReadRow(columns, cells); });
    }

private:
    const Field* FindField(std::string_view name) const
    {
        const auto found = std::ranges::find(schema.fields, name, &Field::name);
        return found == schema.fields.end() ? nullptr : &*found;
    }

    bool ReadRow(const std::vector<const Field*>& columns, const std::vector<Cell>& cells)
    {
        void* row = schema.addRow(table);
        for (size_t i = 0; i < cells.size(); ++i) {
            const Cell& cell = cells[i];
            // Comes before the check of the column, so that surplus cells at the end of a line are
            // accepted as long as they are empty.
            if (cell.text.empty()) continue;
            if (i >= columns.size()) return Fail(cell, "is beyond the last column");
            ParseValue parse{cell.text};
            columns[i]->Visit(row, parse);
            if (!parse.valid) return Fail(cell, fmt::format("isn't a valid value for {}", columns[i]->name));
        }
        return true;
    }

    // Returns false in every case, so that callers can log and leave in one statement.
    bool Fail(const Cell& cell, std::string_view reason) const
    {
        GameLog::Error("{}:{}: \"{}\" {}", file.string(), cell.line, cell.text, reason);
        return false;
    }

    const std::filesystem::path& file;
    const TableSchema& schema;
    Table& table;
};

} // namespace

std::shared_ptr<Table> ReadTextTables(const std::string& folder)
{
    auto table = std::make_shared<Table>();
    // With an error code the iterator doesn't throw for a bad folder: the loop has no entries, and
    // the error is reported below.
    std::error_code unreadable;
    for (const auto& entry : std::filesystem::directory_iterator(folder, unreadable)) {
        const auto& file = entry.path();
        if (file.extension() != ".csv") continue;
        // The file name without its extension must be exactly the name of a table. A table without
        // a file just stays empty.
        const auto schema = std::ranges::find(Schema(), file.stem().string(), &TableSchema::name);
        if (schema == Schema().end()) {
            GameLog::Error("{}: there is no such table", file.string());
            return nullptr;
        }
        if (!FileReader(file, *schema, *table).Read()) return nullptr;
    }
    std::string error = unreadable ? unreadable.message() : table->BuildIndex();
    if (error.empty()) return table;
    GameLog::Error("{}: {}", folder, error);
    return nullptr;
}

} // namespace drevan::Config
