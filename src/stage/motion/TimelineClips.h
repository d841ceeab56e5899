#pragma once

#include "engine/Subsystem.h"
#include "stage/motion/Timeline.h"
#include "stage/XmlFile.h"

#include <map>

namespace drevan::stage {

/// The classes of clips that timelines can use, by name. Higher layers add their own.
class TimelineClips : public engine::Subsystem {
public:
    explicit TimelineClips(engine::Engine& engine);

    template <class T>
    void Add(std::string name)
    {
        readers[std::move(name)] = [](XmlFile& file, pugi::xml_node element) -> std::unique_ptr<TimelineClip> {
            std::unique_ptr<T> clip = Timeline::Make<T>();
            std::set<std::string_view> known = file.ReadKnownFields<TimelineClip>(element, *clip);
            known.merge(file.ReadKnownFields(element, *clip));
            file.ReportUnknown(element, known);
            return clip;
        };
    }
    /// Returns null if the name of the element is unknown.
    std::unique_ptr<TimelineClip> Read(XmlFile& file, pugi::xml_node element) const;

private:
    using Reader = std::unique_ptr<TimelineClip> (*)(XmlFile& file, pugi::xml_node element);
    std::map<std::string, Reader, std::less<>> readers;
};

} // namespace drevan::stage
