#pragma once

// Some twenty messages are Russian, as they have always been: whoever reads logs knows them by their words,
// so they are not translated. This lists them: git grep -P '".*\p{Cyrillic}' -- '*.cpp' ':!*test*'
namespace Tovaru {

// The framework's log. The tag says who speaks: Logger::Log("Save Feature", "Initialized").
namespace Logger {

void Log(std::string_view tag, std::string_view message);
void Warning(std::string_view tag, std::string_view message);
void Error(std::string_view tag, std::string_view message);

// Failures that the game survives, but that its makers should hear of. Players' keys and codes stay out of
// them.
void Exception(std::string_view text);
void Exception(const std::exception& error);

}  // namespace Logger

// The game's log, with the name of the class that speaks as tag. It can be switched off.
namespace DebugUtils {

void SetDebugState(bool on);  // silences the whole log, the framework's lines too

void Log(std::string_view tag, std::string_view message);
void Warning(std::string_view tag, std::string_view message);
void Error(std::string_view tag, std::string_view message);

void Exception(std::string_view text);  // reaches the makers also when the log is off
void Exception(const std::exception& error);

}  // namespace DebugUtils

}  // namespace Tovaru
