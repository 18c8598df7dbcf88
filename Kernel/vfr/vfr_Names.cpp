#include "vfr_Names.h"

const ebs_Names& ebs_names( vfr_SimNorm )
{
    static const ebs_Names names( "const char* vfr_name( vfr_SimNorm simNormA ): unhandled type value '%i'",
                                  "vfr_SimNorm vfr_simNorm( const char* nameA ): could not parse '%s'",
                                  { { vfr_SIM_NORM_MAX, "vfr_SIM_NORM_MAX" },
                                    { vfr_SIM_NORM_AVG, "vfr_SIM_NORM_AVG" },
                                    { vfr_SIM_NORM_RMS, "vfr_SIM_NORM_RMS" } } );
    return names;
}

const ebs_Names& ebs_names( vfr_GroupSimType )
{
    static const ebs_Names names( "const char* vfr_name( vfr_GroupSimType typeA ): unhandled type value '%i'",
                                  "vfr_GroupSimType vfr_groupSimType( const char* nameA ): could not parse '%s'",
                                  { { vfr_GS_AVG, "vfr_GS_AVG" },
                                    { vfr_GS_RMS, "vfr_GS_RMS" },
                                    { vfr_GS_RMC, "vfr_GS_RMC" },
                                    { vfr_GS_MAX, "vfr_GS_MAX" },
                                    { vfr_GS_MED, "vfr_GS_MED" } } );
    return names;
}

const ebs_Names& ebs_names( vfr_CmplVecDataType )
{
    static const ebs_Names names(
        "const char* vfr_name( vfr_CmplVecDataType cmplVecDataTypeA ): unhandled type value '%i'",
        "vfr_CmplVecDataType vfr_cmplVecDataType( const char* nameA ): could not parse '%s'",
        { { vfr_ABS_ONLY, "vfr_ABS_ONLY" },
          { vfr_PHS_ONLY, "vfr_PHS_ONLY" },
          { vfr_ABS_PHS_CONCAT, "vfr_ABS_PHS_CONCAT" },
          { vfr_ABS_PHS_INTERL, "vfr_ABS_PHS_INTERL" } } );
    return names;
}
