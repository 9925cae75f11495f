#pragma once

namespace engine {

// Text as it may stand inside an address or a form: everything but letters, digits and -_.~ becomes %XX.
std::string PercentEncode(std::string_view text);

// The other way round; what is no proper %XX stays as it is. In forms a plus means a blank.
std::string PercentDecode(std::string_view text, bool plusIsBlank = false);

// "name=value&name=value", in the order given.
std::string EncodeForm(const std::vector<std::pair<std::string, std::string>>& fields);

}  // namespace engine
