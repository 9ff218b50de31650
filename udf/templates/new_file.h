#pragma once

#include <cstdio>
#include <filesystem>

/// A file that takes its place only when it is complete. Until then an older one stays as it is.
class NewFile {
 public:
  explicit NewFile(const char* path);
  /// Leaves nothing behind, unless the file has taken its place.
  ~NewFile();
  NewFile(const NewFile&) = delete;
  NewFile& operator=(const NewFile&) = delete;

  /// Null when there can be no such file.
  FILE* stream() const { return m_stream; }
  /// False when it is empty or couldn't be written to its end.
  bool TakePlace();

 private:
  std::filesystem::path m_path, m_draft;
  FILE* m_stream = nullptr;
};
