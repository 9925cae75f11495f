#pragma once

namespace engine::audio {

// Plays a sound of the interface once, by its name: PlaySound("tap"). It is kept from its first use on.
void PlaySound(const std::string& name);

}  // namespace engine::audio
