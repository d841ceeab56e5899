-- Where the scripts begin: the application runs this file, then calls Main.

require "logic/Game"
require "logic/MatchModule"
require "logic/Network"
require "logic/Scenes"
require "view/Panels"
require "view/Guide"

function Main()
end
