#include "fr/foundation/output_log.h"

FRCallbackOutput::FRCallbackOutput() = default;
FRCallbackOutput::~FRCallbackOutput() = default;

int FRCallbackOutput::FRCallbackStart(const char* directory, const char* name) {
  m_directory = directory ? directory : "";
  m_name = name ? name : "";
  FRMakeFileName();
  m_file = std::make_shared<std::ofstream>(m_path);
  return m_file->is_open() ? 0 : 1;
}

int FRCallbackOutput::FRCallbackLog(const char* text) {
  if (!text || !m_file || !m_file->is_open()) return 0;
  *m_file << text;
  return 1;
}

int FRCallbackOutput::FRCallbackEnd() {
  if (!m_file || !m_file->is_open()) return 0;
  m_file->close();
  return 1;
}

int FRCallbackOutput::FRMakeFileName() {
  m_path = m_directory + m_name;
  return 1;
}

FROutputLogManager::~FROutputLogManager() = default;

int FROutputLogManager::FRLogOutput(FROutputType, FRMessageType, const char* text, ...) {
  return m_output.FRCallbackLog(text);
}

int FROutputLogManager::FRLogOutputStart(const char* directory, const char* name) {
  m_output.FRCallbackStart(directory, name);
  return 1;
}

int FROutputLogManager::FRLogOutputEnd() {
  return m_output.FRCallbackEnd();
}

int FROutputLogManager::NameOfFile(const char* name) {
  m_name = name ? name : "";
  return 1;
}
