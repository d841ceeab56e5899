#pragma once

namespace drevan::script {

class State;

/// Opens the libraries that scripts find under `require "cjson"` and so on.
void OpenModules(State& state);

// Those of our own, as global tables.

/// Turns tables into protocol buffers and back, by schemas that come as FileDescriptorSets.
void OpenProtobuf(State& state);
/// Does the same with sproto structs.
void OpenSproto(State& state);
/// Encodings, digests and the cipher of the game servers.
void OpenCrypt(State& state);

} // namespace drevan::script
