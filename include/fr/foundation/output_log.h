#pragma once

#include <fstream>
#include <memory>
#include <string>

#include "fr/export.h"

/// A text file in which a host logs notifications. Copies write to the same file. It closes
/// with FRCallbackEnd, or with the last copy.
class FR_API FRCallbackOutput {
 public:
  FRCallbackOutput();
  virtual ~FRCallbackOutput();

  /// Opens the file anew. The directory ends in its separator. 0 when open, 1 when not.
  int FRCallbackStart(const char* directory, const char* name);
  /// 0 when no file is open.
  int FRCallbackLog(const char* text);
  int FRCallbackEnd();

  /// Joins directory and name again.
  int FRMakeFileName();

 private:
  std::shared_ptr<std::ofstream> m_file;
  std::string m_directory;
  std::string m_name;
  std::string m_path;
};

enum FROutputType : int {};
enum FRMessageType : int {};

/// A log for all that a host wants to note; neither type is told apart yet.
class FR_API FROutputLogManager {
 public:
  virtual ~FROutputLogManager();

  /// Writes the text as it is, without formatting. 0 when no file is open.
  int FRLogOutput(FROutputType, FRMessageType, const char* text, ...);
  int FRLogOutputStart(const char* directory, const char* name);
  int FRLogOutputEnd();

  /// A name that the host wants to find again with its log; it opens no file.
  int NameOfFile(const char* name);
  const char* GetNameOfFile() const { return m_name.c_str(); }

 private:
  FRCallbackOutput m_output;
  std::string m_name;
};
