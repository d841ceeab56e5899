#pragma once

#include "data/AppConst.h"
#include "engine/Routine.h"
#include "ui/View.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// The publisher's notices to the users: a list, and the text of the selected notice.
class NoticePanelView : public View {
public:
    /// A notice, written as "{<name>..</name><title>..</title><content>..</content>}". The title is optional.
    struct NoticeEntry {
        std::string name, title, content;
        friend bool operator==(const NoticeEntry&, const NoticeEntry&) = default;
    };
    /// Reads all notices in a text. Skips those without a name or content.
    static std::vector<NoticeEntry> Parse(std::string_view text);

    NoticePanelView();
    ~NoticePanelView() override;
    /// The open panel, or null if there is none.
    static NoticePanelView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;
    /// Closes the panel as its buttons do, and logs into the channel if the user hasn't done so yet.
    void CloseView();

    std::string noticeUrl = AppConst::NoticeUrl; ///< web address of the notices; empty to show the packaged ones

protected:
    void OnLateFrame() override;

private:
    struct Parts;

    engine::Routine Load();
    std::string ReadPackaged() const;
    void Fill(std::string_view text);
    void ShowEntry(int index);

    static inline engine::Handle<NoticePanelView> instance;
    std::unique_ptr<Parts> parts; ///< null before Init
    std::vector<NoticeEntry> entries;
};

} // namespace drevan
