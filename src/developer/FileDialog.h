#pragma once

#include "engine/Component.h"
#include "stage/screen/List.h"

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace drevan {

/// A window in which a developer chooses a file.
class FileDialog : public engine::Component {
public:
    /// Opens the dialog on a screen. Calls `chosen` with the path, or not at all if the dialog is closed without a
    /// choice.
    static void GetOpenFileName(engine::SceneObject& screen, const std::filesystem::path& folder,
                                std::function<void(const std::string& path)> chosen);

    FileDialog(std::filesystem::path folder, std::function<void(const std::string&)> chosen)
        : folder(std::move(folder)), chosen(std::move(chosen))
    {
    }

protected:
    void OnCreate() override;

private:
    void Open(const std::filesystem::path& next);
    void Choose(int index);

    std::filesystem::path folder;
    std::function<void(const std::string&)> chosen;
    std::vector<std::filesystem::path> paths; ///< the parent folder, then folders, then files
    stage::List* list = nullptr;
};

} // namespace drevan
