#pragma once

namespace QuenlorNet::UserInterface {

// Makes this room's components, data assets and services known. Once, before the first scene.
void RegisterUserInterface();

}  // namespace QuenlorNet::UserInterface
