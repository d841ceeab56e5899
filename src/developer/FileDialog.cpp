/*
 * Shows the contents of a folder as a list and reports the file that is picked. Open fills `paths`
 * and refreshes the list, whose rows refer to `paths` by index. A click leads to Choose, which
 * either opens a folder in the same window or closes the window and passes on the file.
 */
#include "developer/FileDialog.h"

#include "engine/SceneObject.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "ui/Layout.h"

#include <algorithm>

namespace drevan {

namespace fs = std::filesystem;

namespace {

/// True for a folder, unless it can't be accessed.
bool IsFolder(const fs::path& path)
{
    std::error_code error;
    return fs::is_directory(path, error);
}

} // namespace

void FileDialog::GetOpenFileName(engine::SceneObject& screen, const fs::path& folder,
                                 std::function<void(const std::string&)> chosen)
{
    Layout(screen, "ui://Tools/FileDialog").Object().AddComponent<FileDialog>(folder, std::move(chosen));
}

void FileDialog::OnCreate()
{
    Layout layout(Object());
    list = &layout.Get<stage::List>("Files/content");
    list->onShow = [this](int index, engine::SceneObject& row) {
        const fs::path& path = paths[size_t(index)];
        const bool isAbove = path == folder.parent_path();
        const std::string name = isAbove ? ".." : path.filename().string();
        if (auto* label = row.FindComponent<stage::Label>("text"))
            label->text = isAbove || IsFolder(path) ? name + "/" : name;
    };
    list->onClickItem = [this](int index) { Choose(index); };
    layout.Get<stage::Button>("Close").onClick = [this] { Object().Destroy(); };
    Open(folder);
}

void FileDialog::Open(const fs::path& next)
{
    folder = next;
    paths.clear();
    std::error_code error; // a folder that can't be read looks empty
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
        paths.push_back(entry.path());
    // False sorts before true, so the negation puts folders first. Within each group the paths are
    // in order.
    std::ranges::sort(paths, {}, [](const fs::path& path) { return std::pair(!IsFolder(path), path); });
    // Inserted after sorting to keep it at the top. A root such as "/" has no relative path and
    // gets no such entry.
    if (folder.has_relative_path()) paths.insert(paths.begin(), folder.parent_path());
    list->count = int(paths.size());
    list->selected = -1;
    list->Refresh();
    list->ScrollTo(0);
}

void FileDialog::Choose(int index)
{
    // This has to be a copy, since Open clears `paths` while it still needs the folder's path for
    // its rows.
    const fs::path path = paths[size_t(index)];
    if (IsFolder(path)) return Open(path);
    Object().Destroy();
    chosen(path.string());
}

} // namespace drevan
