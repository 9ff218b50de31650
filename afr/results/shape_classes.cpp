/*
 * Picks the AFS class that suits the shapes at a feature's ends and keeps their measures as
 * members. Each constructor calls its class's init after the base is built. A re_init lets
 * AFS::re_init go first and then reads the measures again. The dump_param methods print them as
 * text separated by `#`, led by the number of named entries that follow.
 */
#include "afr/results/shape_classes.h"

#include <cmath>
#include <cstdarg>
#include <cstdio>

namespace {

/// The text in an array of its own, of at least `least` characters.
char* Print(std::size_t least, const char* format, ...) {
  // The first vsnprintf only measures and uses up `values`, so the second needs its own copy.
  va_list values, again;
  va_start(values, format);
  va_copy(again, values);
  // The length plus one for the closing zero, but at least `least`: a text of 60 characters with a
  // least of 200 gets 200. The rest is zeros, and the caller has to free it with delete[].
  const std::size_t size = std::max(static_cast<std::size_t>(std::vsnprintf(nullptr, 0, format, values)) + 1, least);
  char* const text = new char[size]();
  std::vsnprintf(text, size, format, again);
  va_end(again);
  va_end(values);
  return text;
}

void PutLongerFirst(double& length, double& width) {
  if (width > length) std::swap(length, width);
}

// -1 stands for a missing radius, as no real one is negative.
double RadiusOf(const SHAPE* shape) {
  return shape && !shape->parameters.empty() ? shape->parameters[0].value : -1.0;
}

// Gives the constructors, whose address can't be taken, a common function type for the table
// below.
template <class Shaped>
AFS* Make(ATOMIC_FORM_FEATURE* feature, SHAPE* first, SHAPE* second) {
  return new Shaped(feature, first, second);
}

}  // namespace

AFS* make_afs_for_shapes(ATOMIC_FORM_FEATURE* feature, SHAPE* first, SHAPE* second) {
  constexpr struct {
    const char* name;
    AFS* (*make)(ATOMIC_FORM_FEATURE*, SHAPE*, SHAPE*);
  } kClasses[] = {
      {"OBROUND", Make<OBROUND_SHP_AFS>}, {"RECTANGLE", Make<RECTANGULAR_SHP_AFS>},
      {"CIRCLE", Make<CIRCULAR_SHP_AFS>}, {"U", Make<U_SHP_AFS>},
      {"TEE", Make<TEE_SHP_AFS>},         {"IRREGULAR", Make<IRREGULAR_SHP_AFS>},
  };
  // A missing shape agrees with any class, but one of the two has to be there. CIRCLE with no
  // second shape gives CIRCULAR_SHP_AFS, while CIRCLE with RECTANGLE matches no entry and gives a
  // plain AFS.
  for (const auto& entry : kClasses)
    if ((first || second) && (!first || first->name == entry.name) && (!second || second->name == entry.name))
      return entry.make(feature, first, second);
  return new AFS(feature, first, second);
}

RECTANGULAR_SHP_AFS::RECTANGULAR_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2)
    : AFS(feature, shape1, shape2) {
  init();
}

// The longer side becomes the length whichever way the shape gives them: measures of 4 and 9 are
// kept as length 9 and width 4.
void RECTANGULAR_SHP_AFS::init() {
  m_length = Measure(0);
  m_width = Measure(1);
  m_corner = Measure(2);
  PutLongerFirst(m_length, m_width);
}

void RECTANGULAR_SHP_AFS::re_init(const MOD_FACE& end1, const MOD_FACE& end2) {
  AFS::re_init(end1, end2);
  // Without a first shape the old measures stay.
  if (get_shape1()) init();
}

char* RECTANGULAR_SHP_AFS::dump_param() const {
  return Print(200, "%d#Length#%.6f#Width#%.6f#Corner#%.6f", 3, m_length, m_width, m_corner);
}

CIRCULAR_SHP_AFS::CIRCULAR_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2)
    : AFS(feature, shape1, shape2) {
  init();
}

void CIRCULAR_SHP_AFS::init() {
  m_radii[0] = RadiusOf(get_shape1());
  m_radii[1] = RadiusOf(get_shape2());
}

void CIRCULAR_SHP_AFS::re_init(const MOD_FACE& end1, const MOD_FACE& end2) {
  AFS::re_init(end1, end2);
  // Needs no test for a shape, since RadiusOf copes with null.
  init();
}

int CIRCULAR_SHP_AFS::cylinder() const {
  // With radii of 5 and 5 this is 1. If one shape is missing, 5 and -1 differ by 6 and it is 0.
  return std::abs(m_radii[0] - m_radii[1]) < FR_RESABS;
}

char* CIRCULAR_SHP_AFS::dump_param() const {
  if (!get_shape1() && !get_shape2()) return AFS::dump_param();
  const bool hasSecond = get_shape2() != nullptr;
  // Without a second shape the far end is reckoned from the first: a centroid at the origin, an
  // axis along z and a depth of 5 give (0, 0, 5).
  const FRPosition at = hasSecond ? get_centroid2() : get_centroid1() + get_axis() * AFS::get_depth();
  // `hasSecond` also serves as the index of the radius. Location is one entry with three numbers,
  // so the count is 3.
  return Print(100, "%d#Radius#%.6f#Depth#%.6f#Location#%.6f %.6f %.6f", 3, m_radii[hasSecond], AFS::get_depth(),
               at.x(), at.y(), at.z());
}

IRREGULAR_SHP_AFS::IRREGULAR_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2)
    : AFS(feature, shape1, shape2) {
  init();
}

/// The shapes report the extents of the solid as well, rather than those of their faces.
void IRREGULAR_SHP_AFS::init() {
  m_corner = Measure(2);
  if (!get_shape1() || !get_feature()) return;
  // Aligning works on a copy, which is deleted before either way out, so the feature's own solid
  // stays where it is.
  MOD_BODY solid = get_feature()->get_solid().copy();
  FRTransf toOrigin, toX;
  const bool isAligned =
      parallel(get_axis(), FRXAxis) != 0 || solid.alignToAxis(FRPosition(), get_axis(), toOrigin, toX);
  const FRBox box = solid.get_box();
  solid.delete_body();
  if (!isAligned) return;
  // With the axis along x, y and z span the cross-section. A box of 2 by 30 by 50 gives length 50
  // and width 30; the 2 is the extent along the axis.
  m_length = box.y_range().length();
  m_width = box.z_range().length();
  PutLongerFirst(m_length, m_width);
  for (SHAPE* shape : {get_shape1(), get_shape2()}) {
    // Parameters 0 and 1 are overwritten in place, so both have to exist.
    if (!shape || shape->name != "IRREGULAR" || shape->parameters.size() < 2) continue;
    shape->parameters[0] = {"BOUNDLENGTH", m_length};
    shape->parameters[1] = {"BOUNDWIDTH", m_width};
  }
}

void IRREGULAR_SHP_AFS::re_init(const MOD_FACE& end1, const MOD_FACE& end2) {
  AFS::re_init(end1, end2);
  // Takes the measures as they come, without the box and the sorting of init.
  m_length = Measure(0);
  m_width = Measure(1);
  m_corner = Measure(2);
}

OBROUND_SHP_AFS::OBROUND_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2)
    : AFS(feature, shape1, shape2) {
  init();
}

void OBROUND_SHP_AFS::init() {
  m_length = Measure(0);
  m_width = Measure(1);
  m_corner = Measure(2);
  PutLongerFirst(m_length, m_width);
}

void OBROUND_SHP_AFS::re_init(const MOD_FACE& end1, const MOD_FACE& end2) {
  AFS::re_init(end1, end2);
  if (get_shape1()) init();
}

char* OBROUND_SHP_AFS::dump_param() const {
  return Print(100, "%d#Length#%.6f#Width#%.6f#Corner#%.6f", 3, m_length, m_width, m_corner);
}

U_SHP_AFS::U_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2) : AFS(feature, shape1, shape2) {
  init();
}

void U_SHP_AFS::init() {
  // The index of a measure fixes its name in dump_param, so the two have to change together.
  for (int i = 0; i < 8; ++i) m_values[i] = Measure(i);
}

void U_SHP_AFS::re_init(const MOD_FACE& end1, const MOD_FACE& end2) {
  AFS::re_init(end1, end2);
  if (get_shape1()) init();
}

char* U_SHP_AFS::dump_param() const {
  const double* v = m_values;
  return Print(200,
               "%d#Width#%.6f#Height#%.6f#FirstAngle#%.6f#SecondAngle#%.6f#FirstRadius#%.6f#SecondRadius#%.6f"
               "#ThirdRadius#%.6f#FourthRadius#%.6f",
               8, v[0], v[1], v[2], v[3], v[4], v[5], v[6], v[7]);
}

TEE_SHP_AFS::TEE_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2) : AFS(feature, shape1, shape2) {
  init();
}

void TEE_SHP_AFS::init() {
  // Thirteen measures, again in the order in which dump_param names them.
  for (int i = 0; i < 13; ++i) m_values[i] = Measure(i);
}

void TEE_SHP_AFS::re_init(const MOD_FACE& end1, const MOD_FACE& end2) {
  AFS::re_init(end1, end2);
  if (get_shape1()) init();
}

char* TEE_SHP_AFS::dump_param() const {
  const double* v = m_values;
  return Print(400,
               "%d#Width#%.6f#CrossBarWidth#%.6f#Depth#%.6f#CrossBarDepth#%.6f#Offset#%.6f#FirstRadius#%.6f"
               "#SecondRadius#%.6f#ThirdRadius#%.6f#FourthRadius#%.6f#FifthRadius#%.6f#SixthRadius#%.6f"
               "#SeventhRadius#%.6f#EighthRadius#%.6f",
               13, v[0], v[1], v[2], v[3], v[4], v[5], v[6], v[7], v[8], v[9], v[10], v[11], v[12]);
}
