#pragma once
#include "engine/core/context.h"

namespace engine {

// The ways out of the game. Links also come from servers, so only web pages and mails are ever opened.
class Links {
 public:
  virtual ~Links() = default;

  // With the desktop's own program for it. False for anything but http, https and mailto, or when there is
  // none.
  virtual bool Open(std::string_view address);
  // A new mail for the player to read over and send.
  bool WriteMail(std::string_view to, std::string_view subject, std::string_view text = {});
  // Desktops have no common way to share: the text is put on the clipboard, ready to be pasted.
  virtual void Share(std::string_view text);
  virtual bool OpenNotificationSettings();
};

}  // namespace engine
