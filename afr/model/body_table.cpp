/*
 * Writes the numbers and types of a body's faces as a table to the debug file, one row per face
 * between ruled lines, and does nothing when there is no such file. A separate check tells whether
 * the fillet data can be dumped.
 */
#include "afr/model/face_lists.h"

namespace {

constexpr char kTitle[] = "%-4s : %-5s : %-24s   %-25s  %-4s %-s\n";
constexpr char kTitleWithoutTag[] = "%-4s : %-24s   %-25s  %-4s %-s\n";
// The 13 conversions have to stay in step with the arguments in PrintRow in number, order and
// type, and the widths with the two titles above.
constexpr char kRow[] = "%-4d : %-5s : \t%-4d %-4d %-4d %-4d %-4d   %-4d %-4d %-7d %-7d  %-4d %d\n";

void PrintLine(FILE* file) {
  for (int i = 0; i < 81; ++i) std::fputc('-', file);
  std::fputc('\n', file);
}

/// Faces have no names of their own: their kind tells them apart best.
const char* TagOf(const AFR_FACE& face) {
  switch (face.get_mil_face_type()) {
    case mil_surf_type::plane:
      return "plane";
    case mil_surf_type::cone:
      return "cone";
    case mil_surf_type::sphere:
      return "ball";
    case mil_surf_type::torus:
      return "torus";
    default:
      return "other";
  }
}

void PrintRow(FILE* file, const AFR_FACE& face) {
  std::fprintf(file, kRow, face.get_id(), TagOf(face), face.get_dts1(), face.get_dts3(), face.get_dts4(),
               face.get_dts5(), face.get_dts6(), face.get_dfs0(), face.get_dfs1(), face.get_dfs3_cx(),
               face.get_dfs3_cv(), face.get_face_type(), face.get_clue_type());
}

}  // namespace

void AFR_BODY::print() const {
  FILE* const file = glob_afr_debug_file;
  if (!file) return;
  constexpr char kDts[] = "dts1 dts3 dts4 dts5 dts6", kDfs[] = "dfs0 dfs1 dfs3_cx dfs3_cv";
  PrintLine(file);
  std::fputs("DTS/DFS TABLE FOR AFR FACES IN AFR BODY\n", file);
  PrintLine(file);
  std::fprintf(file, kTitle, "iD", "Tag", "DTS Nos.", "DFS Nos.", "Face", "Clue");
  std::fprintf(file, kTitle, "No", "     ", "\tdts1 dts3 dts4 dts5 dts6", kDfs, "type", "type");
  std::fprintf(file, kTitleWithoutTag, "No", kDts, kDfs, "type", "type");
  PrintLine(file);
  for (const AFR_FACE* face : FacesOf(m_faces)) PrintRow(file, *face);
  PrintLine(file);
}

int AFR_BODY::dump_fillet_data() const {
  // Writes nothing: 1 means that fillets are switched on and no entry of the list is null, which
  // also holds for an empty body.
  if (!afr_controls::m_bFilletedFeature) return 0;
  for (int i = 0; i < no_of_faces(); ++i)
    if (!m_faces[i]) return 0;
  return 1;
}
