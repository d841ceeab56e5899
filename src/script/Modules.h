#pragma once

namespace drevan::script {

class State;

/// Loads the libraries that scripts get with `require "cjson"` and so on.
void OpenModules(State& state);

// Our own libraries. Each of these functions creates a global table.

/// Converts tables to protocol buffers and back, with schemas in the form of FileDescriptorSets.
void OpenProtobuf(State& state);
/// Converts tables to sproto structs and back.
void OpenSproto(State& state);
/// Provides encodings, digests and the cipher of the game servers.
void OpenCrypt(State& state);

} // namespace drevan::script
