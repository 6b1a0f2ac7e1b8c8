#pragma once
// A file for each request, in the folder "logBackend" of the player's profile, while "backendfilelog" is configured.
// Secrets stay out of them, and a file that cannot be written is no more than a warning.

#include <string>

#include "sdk/backend/request_types.h"

namespace services {
struct Execution;
struct HttpAnswer;
struct HttpRequest;
template <class T>
class Outcome;
}  // namespace services

namespace Kalvon::SDK {

class Core;

void LogToFile(Core& core, const CloudScriptRequest& request, const services::Outcome<services::Execution>& outcome);
void LogToFile(Core& core, const services::HttpRequest& request, const services::HttpAnswer& answer);

std::string WriteHTTPGetLog(Core& core, std::string_view title, std::string_view content);  // gives the file's name

enum class StampZone { Utc, Local };
std::string FileNameStamp(StampZone zone);  // now, as "20240131_235959"

}  // namespace Kalvon::SDK
