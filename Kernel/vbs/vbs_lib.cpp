#include "vbs_lib.h"

#include "ebs_lib.h"
#include "ert_Error.h"

#define K_LIBRARY vbs
#define K_TYPE 1024
#include "vbs_ClassList.h"
K_START( vbs_initLib, ebs_initLibrary )

// The reserved records keep the numbers of the libraries behind them.
static ebs_LibId visionLibs[] = { { 1024, "v_Basic", "bs" },
                                  { 1025, "v_FaceRec", "fr" },
                                  { 1026, "v_Reserved2", "xa" },
                                  { 1027, "v_Reserved3", "xb" },
                                  { 1028, "v_Reserved4", "xc" },
                                  { 1029, "v_Reserved5", "xd" },
                                  { 1030, "v_Reserved6", "xe" },
                                  { 1031, "v_Reserved7", "xf" },
                                  { 1032, "v_Reserved8", "xg" },
                                  { 1033, "v_Reserved9", "xh" },
                                  { 1034, "v_Reserved10", "xi" },
                                  { 1035, "v_Reserved11", "xj" },
                                  { 1036, "v_Reserved12", "xk" },
                                  { 1037, "v_Reserved13", "xl" },
                                  { 1038, "v_Reserved14", "xm" },
                                  { 1039, "v_Reserved15", "xn" },
                                  { 1040, "v_Reserved16", "xo" },
                                  { 1041, "v_Reserved17", "xp" },
                                  { 1042, "v_Reserved18", "xq" },
                                  { 1043, "v_FeatureSpace", "fs" },
                                  { 1044, "v_Reserved20", "xr" },
                                  { 1045, "v_BitHistogram", "fh" },
                                  { 1046, "v_BitFeature", "bf" },
                                  { 1047, "v_Reserved23", "xs" },
                                  { 1048, "v_Reserved24", "xt" },
                                  { 1049, "v_Reserved25", "xu" },
                                  { 1050, "v_Reserved26", "xv" },
                                  { 1051, "v_Reserved27", "xw" },
                                  { 1052, "v_PatchFeature", "pf" },
                                  { 1053, "v_Reserved29", "xx" },
                                  { 1054, "v_Reserved30", "xy" },
                                  { 1055, "v_Detector", "de" },
                                  { 1056, "v_Reserved32", "xz" },
                                  { 1057, "v_Reserved33", "ya" },
                                  { 1058, "v_Reserved34", "yb" },
                                  { 1059, "v_QuantumCue", "qc" },
                                  { 1060, "v_GenderClassifier", "gc" },
                                  { 1061, "v_PolyFeature", "lf" },
                                  { 1062, "v_CueSearcher", "cs" },
                                  { 1063, "v_ChromeFeature", "cf" },
                                  { 1064, "v_FeatureVectorCreator", "fv" },
                                  { 1065, "v_Tracker", "tr" },
                                  { 1066, "v_Classifier", "cl" },
                                  { 1067, "v_PreCue", "pt" },
                                  { 1068, "v_Operator", "op" },
                                  { 1069, "v_PreImage", "pi" },
                                  { 1070, "v_Converter", "cv" },
                                  { 1071, "v_Topology", "tp" },
                                  { 1072, "v_ModelManager", "mm" },
                                  { 1073, "v_Clusterer", "cr" },
                                  { 1074, "v_ImageNeuralNet", "in" } };

void vbs_registerLib( ebs_LibType libTypeA, ebs_ClassId* classIdArrA, int32 sizeA, ebs_CreateFPtr createFPtrA )
{
    const ebs_BranchId& branch = ebs_branchId( 1 );
    const uint32 count = std::size( visionLibs );
    if( branch.size() == 0 )
        ebs_registerBranch( 1, visionLibs, count );
    const uint32 index = libTypeA & 0x3FF;
    if( index >= count )
        ert_raiseError( "void vbs_registerLib( ebs_LibType libTypeA, ebs_ClassId* classIdArrA, int32 sizeA, "
                        "ebs_CreateFPtr createFPtrA ): lib index number '%u' is out of range [0, %u]",
                        index, count - 1 );
    visionLibs[index].init( sizeA, classIdArrA, createFPtrA, &branch );
}
