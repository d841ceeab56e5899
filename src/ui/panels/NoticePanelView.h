#pragma once

#include "data/AppConst.h"
#include "engine/Routine.h"
#include "ui/View.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// What the publisher has to say: a list of notices, and the one that is selected.
class NoticePanelView : public View {
public:
    /// In the text each stands as "{<name>..</name><title>..</title><content>..</content>}"; the title may be missing.
    struct NoticeEntry {
        std::string name, title, content;
        friend bool operator==(const NoticeEntry&, const NoticeEntry&) = default;
    };
    /// Those that are whole.
    static std::vector<NoticeEntry> Parse(std::string_view text);

    NoticePanelView();
    ~NoticePanelView() override;
    /// Null without one.
    static NoticePanelView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;
    /// As its buttons do: now the channel's login may come.
    void CloseView();

    std::string noticeUrl = AppConst::NoticeUrl; ///< of the text; without one that of the UI package is shown

protected:
    void OnLateFrame() override;

private:
    struct Parts;

    engine::Routine Load();
    std::string ReadPackaged() const;
    void Fill(std::string_view text);
    void ShowEntry(int index);

    static inline engine::Handle<NoticePanelView> instance;
    std::unique_ptr<Parts> parts; ///< from Init on
    std::vector<NoticeEntry> entries;
};

} // namespace drevan
