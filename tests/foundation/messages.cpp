#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

#include "fr/foundation.h"

namespace {

template <class Said>
std::string DebugText(const Said& said) {
  char* text = nullptr;
  std::size_t size = 0;
  FILE* file = open_memstream(&text, &size);
  said.debug(file);
  std::fclose(file);
  const std::string copy(text, size);
  std::free(text);
  return copy;
}

TEST(Messages, KeepTheCodesThatHostsCompare) {
  // The ends of all catalogues: a row too many or too few anywhere shows.
  const struct {
    const FRMessageModule& module;
    const char* module_name;
    int last_code;
    const char* last_row;
    const char* text;
  } cases[] = {
      {FRAFRCallBack, "AFR", 114, "PRESUPPRESS_ATOMIC_FORM_FEATURE", ""},
      {FRQVBCallBack, "QVB", 205, "QVB_POST_LAYER_SUPPRESS", ""},
      {FRCFLCallBack, "CFL", 314, "CFL_PRE_SUPPRESS_CHAIN", ""},
      {FRCflError, "CFL", 412, "CFL_SUPPRESSION_CLIFF_EDGE_FILLET_FAILED", "Could not suppress cliff edge fillet"},
      {FRCommonCallBack, "Common", 515, "ABORT_STATUS", ""},
      {FRErrorModule, "FR_BASE", 601, "FR_EXCEPTION", "An unknown exception occured during execution"},
      {FRMilError, "MIL", 702, "MIL_ERROR_BOOLEAN_FAILED", "Suppression using Boolean operation failed"},
      {FRSuppressionCallback, "FRUtil", 800, "FR_SUPPRESSION_POST_SUPPRESS", "The feature has been suppressed"},
      {FRSuppressionError, "CFL", 913, "FR_SUPPRESSION_DEGENERACY_FAILED", "Degeneracy making/breaking failed"},
      {FRHoleCallBack, "QVB", 1013, "FRHOLE_COAXCHAIN_CREATED", ""},
      {FRHoleError, "QVB", 1101, "FRHOLE_ERROR_termination", "Process has been Terminated/Abort by User"},
      {FRIfrError, "Ifr", 1207, "IFR_ERROR_deletefaces_volume_check_failed",
       "IFR_ERROR_deletefaces_volume_check_failed"},
      {FRMcPocketCallBack, "MCPOCKET", 1307, "FRMCPOCKET_POST_FEAT_SUPPRESS", ""},
      {FRMcPocketError, "MCPOCKET", 1401, "MCPOCKET_RECOGNITION_FAILED_insufficient_data",
       "Could not recognize due to insufficient data"},
      {FRRibCallBack, "RFR", 1505, "RFR_END", ""},
      {FRRibError, "RFR", 1605, "RIB_MODULE_TERMINATE_FAILED", "An unknown exception occured in module termination"},
      {FRUDFCallBack, "UDF", 1706, "UDF_END", ""},
      {FRUdfError, "UDF", 1809, "UDF_ERROR_terminate_failed", "Failed in terminating UDF"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(FRGetModule(c.last_code), &c.module) << c.last_code;
    EXPECT_STREQ(c.module.GetModuleName(), c.module_name);
    EXPECT_EQ(c.module.MessageCode(c.module.GetMessageCnt() - 1), c.last_code);
    EXPECT_STREQ(FRGetMessage(c.last_code).name, c.last_row);
    EXPECT_STREQ(FRGetMessage(c.last_code).text, c.text);
    EXPECT_EQ(FRGetMessage(c.last_code + 1).name, nullptr);
  }
}

TEST(Messages, AreFoundByTheirSymbols) {
#define FR_CATALOGUE(object, name)
#define FR_MESSAGE(code, row, text) EXPECT_STREQ(FRGetMessage(FRMessageCode(FRMsg::row)).name, #row);
#define FR_CATALOGUE_END()
#include "fr/foundation/messages.def"
}

TEST(Messages, HaveNoneForUnknownCodes) {
  for (const int code : {99, -1, -300, 1102, 1550, 1900, 1 << 30}) {
    EXPECT_EQ(FRGetMessage(code).name, nullptr) << code;
    EXPECT_EQ(FRGetMessage(code).text, nullptr) << code;
    EXPECT_EQ(FROutcome(code).error_details(), nullptr) << code;
  }
  EXPECT_EQ(FRGetModule(1550), &FRRibCallBack);
  EXPECT_EQ(FRGetModule(1900), nullptr);
  EXPECT_EQ(FRGetModule(0), nullptr);
  EXPECT_EQ(FRHoleError.GetMsg(-1).name, nullptr);
  EXPECT_EQ(FRHoleError.GetMsg(2).name, nullptr);
}

TEST(Messages, SurviveCataloguesOfTheHost) {
  const FRMessage rows[] = {{"HOST_BUSY", "The host is busy"}, {nullptr, nullptr}};
  {
    const FRMessageModule host("Host", rows);
    const FRMessageModule passingCopy = FRHoleError;
    EXPECT_STREQ(FRGetMessage(host.MessageCode(0)).text, "The host is busy");
    EXPECT_EQ(FRGetModule(host.MessageCode(0)), &host);
  }
  EXPECT_EQ(FRGetMessage(1900).name, nullptr);
  EXPECT_STREQ(FRGetMessage(1101).name, "FRHOLE_ERROR_termination");
}

TEST(Messages, SpreadTheirCodesForALargeCatalogue) {
  const auto spread = [] {
    std::vector<FRMessage> rows(150, FRMessage{"ROW", ""});
    rows.push_back({nullptr, nullptr});
    const FRMessageModule large("Large", rows.data());
    const int code = FRMessageCode(FRMsg::CFL_SUPPRESSION_CROSS_DELETE_FAILED);
    const bool right = code == 4002 && FRGetModule(code) == &FRCflError && FRCflError.MessageCode(2) == code &&
                       std::string(FRGetMessage(code).name) == "CFL_SUPPRESSION_CROSS_DELETE_FAILED";
    std::_Exit(right ? 0 : 1);
  };
  EXPECT_EXIT(spread(), testing::ExitedWithCode(0), "");  // elsewhere, as it lasts
}

TEST(Outcomes, TellWhatFailed) {
  const FROutcome fine;
  EXPECT_EQ(fine.ok(), 1);
  EXPECT_STREQ(fine.GetErrorMessage().name, "SUCCESS");
  EXPECT_EQ(fine.error_details(), nullptr);
  EXPECT_EQ(fine.GetModuleName(), nullptr);
  EXPECT_EQ(DebugText(fine), "Outcome: ok\n");

  const FROutcome failed = FRMsg::CFL_SUPPRESSION_CROSS_DELETE_FAILED;
  EXPECT_EQ(failed.IsOk(), 0);
  EXPECT_EQ(failed.GetErrorCode(), 402);
  EXPECT_STREQ(failed.error_details(), "Could not collapse a cross edge");
  EXPECT_STREQ(failed.GetModuleName(), "CFL");
  EXPECT_EQ(DebugText(failed), "Outcome: error number 402\n");
}

TEST(Outcomes, ShareWhatTheyPointTo) {
  FRErrorInfo info;
  int data = 0;
  FROutcome outcome(600, &info);
  outcome.SetErrorData(&data);
  const FROutcome copy = outcome;
  EXPECT_EQ(copy.GetErrorInfo(), &info);
  EXPECT_EQ(copy.GetErrorData(), &data);
}

TEST(CallBacks, NameTheirMessage) {
  const FRCallBack processed(301);
  EXPECT_EQ(processed.ok(), 0);
  EXPECT_STREQ(processed.GetCallBackMessage().name, "CFL_POST_FACE_PROCESSED");
  EXPECT_STREQ(processed.GetModuleName(), "CFL");
  EXPECT_EQ(DebugText(processed), "CallBack: error number 301\n");
  EXPECT_EQ(DebugText(FRCallBack()), "CallBack: ok\n");
}

}  // namespace
