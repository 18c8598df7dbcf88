/*
 * Stands in for the vision library's modules in tests. ScriptedModules writes a short text for
 * each wanted module, which the library reads back as an exa_Scripted that knows its FaceModule
 * number. When the detector runs it, it looks up its step under that number and approves or
 * refuses the face accordingly. exa_initLib must have registered the classes before such a text
 * can be read.
 */
#pragma once

#include <functional>
#include <iterator>
#include <map>
#include <string>
#include <vector>

#include "ebs_Fields.h"
#include "editing/face_detection/face_modules.h"
#include "egp_SpatialGraph.h"
#include "epi_Module.h"
#include "ets_FloatRect.h"
#include "evc_Cue.h"
#include "vtk_Module.h"

namespace brisel_editing_face_detection {

// Does in place of one of the face detector's modules what the test says.
class exa_Scripted : public epi_Module {
  K_COPIED(exa_Scripted, epi_Module)
  exa_Scripted() { processApprovedOnlyE = true; }
  // Counts copies, so that a test can show that the detector makes none.
  exa_Scripted(const exa_Scripted& other) : ert_RefCounter(), epi_Module(other), moduleE(other.moduleE) { ++copies; }
  // Names the field in the stored text, so it must match what ScriptedModules writes.
  void fields(ebs_Fields& f) override { f("module = ", moduleE); }

  bool isCommand(const ebs_String& command) const override { return commands.count(command.text()); }
  using epi_Module::execute;
  // Takes as many floats as the command's entry already holds, for the pointer carries no length.
  // A command without an entry makes at() throw.
  const void* execute(const ebs_String& command, const void* arguments) override {
    const auto* const floats = static_cast<const float*>(arguments);
    auto& taken = commands.at(command.text());
    std::copy_n(floats, taken.size(), taken.begin());
    return nullptr;
  }

  // What each does with the carrier, and whether it approves. The finder is asked again for each face.
  inline static std::map<int, std::function<bool(epi_CommonDCR&)>> steps;
  inline static std::map<std::string, std::vector<float>> commands;  // that are known, with the arguments that came
  inline static int copies = 0;

 protected:
  // The finder is fed once and asked for many faces, so its step belongs to the output; the others
  // act once on what comes in. A loaded module without a step makes at() throw when it runs.
  void inProcess() const override {
    if (moduleE != kFaceFinder) dcr().setApproved(steps.at(moduleE)(dcr()));
  }
  void outProcess() const override {
    if (moduleE == kFaceFinder) dcr().setApproved(steps.at(moduleE)(dcr()));
  }

 private:
  int32 moduleE = 0;
};

// A template of two words.
class exa_Template : public evc_Cue {
  K_OBJECT(exa_Template, evc_Cue)
  int32 exportSize() const override { return 2; }
  // Two words of four bytes, so the detector sees a template of 8 bytes.
  int32 exportArr(uint32* words, int32) const override {
    words[0] = 7;
    words[1] = 8;
    return 2;
  }
};

// The library number 5 sits above the low 12 bits, the class index in them. record() below picks
// entries by position, so their order matters.
inline ebs_ClassId exa_classIds[] = {{5 << 12, "exa_NoClass", "exa_NoClass"},
                                     {5 << 12 | 1, "exa_Scripted", "epi_Module"},
                                     {5 << 12 | 2, "exa_Template", "evc_Cue"}};
inline const ebs_ClassId& exa_Scripted::record() { return exa_classIds[1]; }
inline const ebs_ClassId& exa_Template::record() { return exa_classIds[2]; }

inline void exa_initLib() {
  vtk_initSdk();
  // Each test's fixture calls this, but the classes may be registered just once in a process.
  if (ebs_isRegistered(exa_Scripted::record().id())) return;
  ebs_registerLib(5, exa_classIds, std::size(exa_classIds), [](uint32 id) -> ebs_Object* {
    if (id == exa_Template::record().id()) return new exa_Template;
    return new exa_Scripted;
  });
}

inline std::vector<uint8_t> BytesOf(const std::string& text) { return {text.begin(), text.end()}; }

inline FaceModuleData ScriptedModules(std::initializer_list<FaceModule> modules) {
  FaceModuleData data;
  // For kAge, the fifth enumerator, this gives "exa_Scripted module = 4". Modules that aren't
  // named stay empty and so count as not there.
  for (const FaceModule module : modules) data[module] = BytesOf("exa_Scripted module = " + std::to_string(module));
  return data;
}

}  // namespace brisel_editing_face_detection
