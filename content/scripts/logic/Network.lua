-- The scripts' end of the connection to the servers.

Network = {}

function Network.Start()
end

function Network.Unload()
end

-- A message of the server has come.
function Network.OnSocket(id, buffer)
end
