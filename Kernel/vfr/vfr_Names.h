#pragma once

#include "ebs_Names.h"

// What the similarities of many pairs come to.
enum vfr_SimNorm : int32
{
    vfr_SIM_NORM_MAX, // and at least 0
    vfr_SIM_NORM_AVG,
    vfr_SIM_NORM_RMS
};
const ebs_Names& ebs_names( vfr_SimNorm );

// The same for the members of a group: the mean, the root mean square and cube, the largest, the median.
enum vfr_GroupSimType : int32
{
    vfr_GS_AVG,
    vfr_GS_RMS,
    vfr_GS_RMC,
    vfr_GS_MAX,
    vfr_GS_MED
};
const ebs_Names& ebs_names( vfr_GroupSimType );

// What of complex values goes into a feature vector: magnitudes, phases, the ones behind the others, or in turns.
enum vfr_CmplVecDataType : int32
{
    vfr_ABS_ONLY,
    vfr_PHS_ONLY,
    vfr_ABS_PHS_CONCAT,
    vfr_ABS_PHS_INTERL
};
const ebs_Names& ebs_names( vfr_CmplVecDataType );
