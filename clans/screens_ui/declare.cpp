/*
 * Declares the screens of the clans and the widgets and chats they are built with, all from one
 * function that calls the declare function of each area in turn; an area that is not called there
 * stays undeclared by it.
 */
#include "clans/screens_ui/declare.h"

#include "clans/chat_ui/declare.h"
#include "clans/screens_ui/badges/declare.h"
#include "clans/screens_ui/cards/cards.h"
#include "clans/screens_ui/clan_page/clan_page.h"
#include "clans/screens_ui/editor/clan_editor.h"
#include "clans/screens_ui/landing/landing_panel.h"
#include "clans/screens_ui/profile/profile_fragment.h"
#include "clans/screens_ui/sharing/invites.h"
#include "clans/screens_ui/tops/top_fragment.h"
#include "clans/widgets/clan_screens.h"

namespace Tovaru::Clans {

void DeclareClanScreens() {
  DeclareClanWidgets();
  DeclareChats();
  DeclareClanLanding();
  DeclareClanCards();
  Badges::DeclareBadgeScreens();
  DeclareClanTops();
  DeclareClanPage();
  DeclareClanEditor();
  DeclareClanProfile();
  DeclareClanSharing();
}

}  // namespace Tovaru::Clans
