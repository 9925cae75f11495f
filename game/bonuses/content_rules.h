#pragma once

namespace Tovaru::Game {

struct BonusPropertiesConfig;
struct LabPropertiesConfig;
struct MainConfig;
struct UnitPropertiesConfig;

// What is wrong with bonuses or laboratories although every single field in them is right. One sentence for
// each fault.
std::vector<std::string> FindFaults(const BonusPropertiesConfig& bonuses,
                                    const UnitPropertiesConfig& properties, const MainConfig& main);
std::vector<std::string> FindFaults(const LabPropertiesConfig& labs, const UnitPropertiesConfig& properties);

}  // namespace Tovaru::Game
