#pragma once

#include "engine/Component.h"
#include "stage/screen/List.h"

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace drevan {

/// A window with the folders and files of the machine, in which a developer chooses one.
class FileDialog : public engine::Component {
public:
    /// Opens it on a screen. `chosen` gets the path; nothing is called when it is closed without one.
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
    std::vector<std::filesystem::path> paths; ///< the folder above, then folders, then files
    stage::List* list = nullptr;
};

} // namespace drevan
