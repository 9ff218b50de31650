/*
 * Writes to a draft beside the target and renames it over the target once it is complete. A draft
 * that TakePlace never took up is removed by the destructor.
 */
#include "udf/templates/new_file.h"

#include <utility>

namespace fs = std::filesystem;

NewFile::NewFile(const char* path) : m_path(path) {
  constexpr int kMostDrafts = 100;
  std::error_code error;
  // A link goes on pointing to the file.
  if (const fs::path target = fs::canonical(m_path, error); !error) m_path = target;
  // For `a.txt` the drafts tried are `a.txt.new1`, `a.txt.new2` and so on; after 100 failures the
  // stream stays null.
  for (int i = 1; !m_stream && i <= kMostDrafts; ++i) {
    m_draft = m_path;
    m_draft += ".new" + std::to_string(i);
    m_stream = std::fopen(m_draft.string().c_str(), "wx");  // never over a file of the host
  }
}

NewFile::~NewFile() {
  if (!m_stream) return;
  std::fclose(m_stream);
  std::error_code error;
  fs::remove(m_draft, error);
}

bool NewFile::TakePlace() {
  if (!m_stream || std::ftell(m_stream) <= 0 || std::fflush(m_stream) != 0 || std::ferror(m_stream)) return false;
  std::error_code error;
  // The rename brings the draft's own permissions along, so it first takes on those of the older
  // file.
  if (const fs::file_status older = fs::status(m_path, error); fs::exists(older))
    fs::permissions(m_draft, older.permissions(), error);
  // Emptied before closing, so the destructor won't close the stream a second time.
  FILE* const stream = std::exchange(m_stream, nullptr);
  const bool isClosed = std::fclose(stream) == 0;
  if (isClosed) fs::rename(m_draft, m_path, error);
  if (isClosed && !error) return true;
  fs::remove(m_draft, error);
  return false;
}
