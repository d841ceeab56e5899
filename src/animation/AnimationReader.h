#pragma once

#include <span>
#include <string_view>

namespace drevan {

class HumanoidAnimation;

/// Reads the text of a clip file into a clip. After each other come a line for every track, "extension" lines, "ikclip"
/// lines, and an XML block "prop" with the properties. Values in a line are separated by commas.
class AnimationReader {
public:
    explicit AnimationReader(HumanoidAnimation& clip) : clip(clip) {}

    /// False when the text is malformed.
    bool Read(std::string_view text);

    // What was wrong, and in which line.
    std::string_view Complaint() const { return complaint; }
    int Line() const { return line; }

private:
    bool ReadTrack(std::string_view text);
    bool ReadExtension(std::string_view text);
    bool ReadIKClips(std::string_view text);
    bool ReadPropertyBlock(std::span<const std::string_view> block);
    bool ReadProperty(std::string_view name, std::string_view value);
    bool CheckContact();
    bool Reject(std::string_view why);

    HumanoidAnimation& clip;
    int line = 0;
    int extensionLine = 0;
    std::string_view complaint;
};

} // namespace drevan
