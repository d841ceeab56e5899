-- What the application tells the scripts.

Game = {}

function Game.OnDestroy()
end

function Game.ResumeMatchLoading()
end
