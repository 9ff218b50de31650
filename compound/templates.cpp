/*
 * Makes, extends, reads and deletes the lists of templates that a host holds as untyped pointers.
 * Default templates are chosen by number, and user templates are given as symbols or as faces that
 * are first spelled as symbols. A user template's check and measure are AskHost and
 * LetHostMeasure, which pass the call on to the host's callbacks. A list owns its templates, and
 * until the host has it a TemplateList guards both.
 */
#include <memory>

#include "afr/session/guarded.h"
#include "compound/default_templates.h"
#include "compound/face_template.h"
#include "fr/compound.h"

// Making and deleting lists of templates.

namespace {

AFR_Lin_List* ListOf(void* templates) {
  return static_cast<AFR_Lin_List*>(templates);
}

// Released only once the list has the pointer, so a push that throws doesn't leak the template.
void Add(AFR_Lin_List& list, std::unique_ptr<COMPFEAT_TEMPLATE> added) {
  list.push(added.get());
  added.release();
}

void DeleteTemplates(AFR_Lin_List* list) {
  // The list holds untyped pointers, so the cast is what lets the right destructor run.
  for (int i = 0; i < list->num_entry(); ++i) delete static_cast<COMPFEAT_TEMPLATE*>((*list)[i]);
  delete list;
}

struct TemplateDeleter {
  void operator()(AFR_Lin_List* list) const { DeleteTemplates(list); }
};
using TemplateList = std::unique_ptr<AFR_Lin_List, TemplateDeleter>;

/// In a list of their own, so that a bad name leaves the host's list as it was.
TemplateList ChosenDefaults(int count, const int* numbers, const char* const* names) {
  TemplateList list(new AFR_Lin_List);
  // Without numbers the list stays empty, and a number that yields no template is passed over.
  for (int i = 0; numbers && i < count; ++i)
    if (auto made = MakeDefaultTemplate(numbers[i], names ? names[i] : nullptr)) Add(*list, std::move(made));
  return list;
}

int AskHost(TXHoleInfoInterface*, AFR_Lin_List& members, FRUnitVector&, COMPFEAT_TEMPLATE* pattern) {
  if (!pattern) return 0;
  // Without a callback the answer is 1, the only one that the matching accepts, so the fit of the
  // symbols decides alone.
  return pattern->CallCCBK() ? pattern->CallCCBK()(&members) : 1;
}

int LetHostMeasure(TXHoleInfoInterface*, COMPOUND_FEATURE& feature, COMPFEAT_TEMPLATE* pattern) {
  if (!pattern) return 0;
  // What the callback returns is ignored.
  if (pattern->CallACBK()) pattern->CallACBK()(&feature);
  return 1;
}

}  // namespace

int afr_make_default_comphole_templates(void*& templates) {
  return AfrGuarded(0, [&] {
    TemplateList list(new AFR_Lin_List);
    for (int number = 1; number <= kDefaultTemplates; ++number) Add(*list, MakeDefaultTemplate(number));
    // Set only when the list is complete, so the host never sees half of one.
    templates = list.release();
    return 1;
  });
}

// Replaces whatever `templates` held; afr_make_default_comphole_templates2 is the one that adds to
// a list.
int afr_make_default_comphole_templates(void*& templates, int count, const int* numbers, const char* const* names) {
  return AfrGuarded(0, [&] {
    templates = ChosenDefaults(count, numbers, names).release();
    return 1;
  });
}

int afr_make_default_comphole_templates2(void*& templates, int count, const int* numbers, const char* const* names) {
  return AfrGuarded(0, [&] {
    TemplateList added = ChosenDefaults(count, numbers, names);
    if (!templates) {
      templates = added.release();
      return 1;
    }
    ListOf(templates)->push(*added);
    // The templates belong to the host's list now, so only the emptied shell may go. Letting
    // `added` run its own deleter would delete them as well.
    delete added.release();
    return 1;
  });
}

int afr_make_user_comphole_templates(void*& templates, const char* name, const char* const* symbols, int count,
                                     FRCompHoleUserCallback check, FRCompHoleUserCallback measure,
                                     int allowAsSubChain) {
  return AfrGuarded(0, [&] {
    // There has to be a list already, since none is made here.
    if (!templates) return 0;
    auto made = std::make_unique<COMPFEAT_TEMPLATE>(name, symbols, count, AskHost, LetHostMeasure, allowAsSubChain);
    made->SetCallbacks(check, measure);
    Add(*ListOf(templates), std::move(made));
    return 1;
  });
}

int afr_make_user_comphole_templates2(void*& templates, const char* name, const AFREntList<FRFACE>& faces,
                                      int allowAsSubChain) {
  return AfrGuarded(0, [&] {
    HoleWord word;
    if (!templates || !SpellHoleWithFaces(faces, word)) return 0;
    // With no callbacks given, AskHost accepts every hole whose symbols fit.
    return afr_make_user_comphole_templates(templates, name, word.data(), static_cast<int>(word.size()), nullptr,
                                            nullptr, allowAsSubChain);
  });
}

int afr_delete_comphole_templates(void*& templates) {
  return AfrGuarded(0, [&] {
    if (!templates) return 0;
    DeleteTemplates(ListOf(templates));
    return 1;
  });
}

// Default and user templates are kept in the same kind of list, so one way of deleting serves
// both.
int afr_delete_default_comphole_templates(void*& templates) {
  return afr_delete_comphole_templates(templates);
}

int afr_get_comphole_template(const void* templates, int i, void*& found, const char*& name) {
  return AfrGuarded(0, [&] {
    const auto* list = static_cast<const AFR_Lin_List*>(templates);
    // Counts from 0, unlike the numbers of the default templates.
    if (!list || i < 0 || i >= list->num_entry()) return 0;
    found = (*list)[i];
    // An empty entry still gives 1, with `found` null and `name` as it was.
    if (found) name = static_cast<const COMPFEAT_TEMPLATE*>(found)->get_template_name();
    return 1;
  });
}
