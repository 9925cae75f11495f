/*
 * Offers the two calls that register the settings feature, its components and its pages with the
 * catalogues.
 */
#pragma once
#include "framework/ui/panels/fragments_system.h"

namespace Tovaru::GameCore::Features::Settings {

void DeclareSettings();
void AddSettingsFragments(Screens::FragmentCatalogue& catalogue, const std::string& settings,
                          const std::string& languages);  // with these templates

}  // namespace Tovaru::GameCore::Features::Settings
