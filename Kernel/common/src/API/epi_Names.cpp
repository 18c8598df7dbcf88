/*
 * Ties the numbers of the enums to the texts that stand for them, and turns the record numbers of
 * older data into present ids. Each present enum has its own overload of ebs_names(), which hands
 * out one table of numbers and texts that all callers share. Old record numbers go another way:
 * epi_name() and epi_dcrId() both search oldIds through row(), which raises an error for a number
 * that has no entry. Nothing checks the tables against the enums at compile time, so a new
 * enumerator needs its rows added here by hand.
 */
#include "epi_Names.h"

#include "ert_Error.h"

// The parameter has no name because only its type counts: it picks this overload, and its value is
// not read. epi_PoseEst::resultGraph() uses it in this way, passing outGraphIdE once to get the
// table and once more to look up its text.
const ebs_Names& ebs_names( epi_DCRID )
{
    // Being a local static, the table is built at the first call only, and C++ makes other threads
    // wait until it is complete. The two leading texts are formats for failures, the first for a
    // number without a name, the second for a text without a number. Rows may share a number:
    // epi_MAIN_BYTE_IMAGE, 0xB001, has three spellings, and epi_FACE_POSE_INFO also goes by
    // epi_POSE_INFO. Others, such as epi_IMAGE_TAG, have the prefixed spelling alone. The boundary
    // epi_TEMPORARY_TYPES, 0xB200, has a row too, although epi_isTemporaryDcrId() returns false
    // for it.
    static const ebs_Names names( "const char* epi_name( epi_DCRID dcrIdA ): unhandled type value '%i'",
                                  "epi_DCRID epi_dcrId( const char* nameA ): could not parse '%s'",
                                  { { epi_UNUSED, "epi_UNUSED" },
                                    { epi_UNUSED, "Unused" },
                                    { epi_MAIN_BYTE_IMAGE, "epi_MAIN_BYTE_IMAGE" },
                                    { epi_MAIN_BYTE_IMAGE, "MainImage" },
                                    { epi_MAIN_BYTE_IMAGE, "MainByteImage" },
                                    { epi_MAIN_UV_IMAGE, "epi_MAIN_UV_IMAGE" },
                                    { epi_MAIN_IMAGE_INFO, "epi_MAIN_IMAGE_INFO" },
                                    { epi_MAIN_IMAGE_INFO, "MainImageInfo" },
                                    { epi_MAIN_ROI_MAP, "epi_MAIN_ROI_MAP" },
                                    { epi_MAIN_ROI_MAP, "MainROIMap" },
                                    { epi_MAIN_SPATIAL_GRAPH, "epi_MAIN_SPATIAL_GRAPH" },
                                    { epi_MAIN_SPATIAL_GRAPH, "MainSpatialGraph" },
                                    { epi_MAIN_PLAIN_GRAPH, "epi_MAIN_PLAIN_GRAPH" },
                                    { epi_MAIN_PLAIN_GRAPH, "MainPlainGraph" },
                                    { epi_MAIN_POI_CLUSTER, "epi_MAIN_POI_CLUSTER" },
                                    { epi_MAIN_POI_CLUSTER, "MainPoiCluster" },
                                    { epi_USER_DATA, "epi_USER_DATA" },
                                    { epi_USER_DATA, "UserData" },
                                    { epi_USER1, "epi_USER1" },
                                    { epi_USER1, "User1" },
                                    { epi_USER2, "epi_USER2" },
                                    { epi_USER2, "User2" },
                                    { epi_USER3, "epi_USER3" },
                                    { epi_USER3, "User3" },
                                    { epi_MAIN_CUE, "epi_MAIN_CUE" },
                                    { epi_MAIN_CUE, "MainCue" },
                                    { epi_AUDIO_BUFFER, "epi_AUDIO_BUFFER" },
                                    { epi_AUDIO_BUFFER, "AudioBuffer" },
                                    { epi_IMAGE_TAG, "epi_IMAGE_TAG" },
                                    { epi_MUG_SHOT, "epi_MUG_SHOT" },
                                    { epi_MAIN_VISUAL_CUE, "epi_MAIN_VISUAL_CUE" },
                                    { epi_IMAGE_ID, "epi_IMAGE_ID" },
                                    { epi_CONFIDENCE, "epi_CONFIDENCE" },
                                    { epi_ACQUISITION_TIME, "epi_ACQUISITION_TIME" },
                                    { epi_GRAPH_LIST, "epi_GRAPH_LIST" },
                                    { epi_FACE_POSE_INFO, "epi_POSE_INFO" },
                                    { epi_FACE_POSE_INFO, "epi_FACE_POSE_INFO" },
                                    { epi_CLASS_INFO, "epi_CLASS_INFO" },
                                    { epi_TRACK_ID, "epi_TRACK_ID" },
                                    { epi_PRE_CUE, "epi_PRE_CUE" },
                                    { epi_CLASS_TYPE, "epi_CLASS_TYPE" },
                                    { epi_CLASS_VALUE, "epi_CLASS_VALUE" },
                                    { epi_AGE, "epi_AGE" },
                                    { epi_LIGHT_INFO, "epi_LIGHT_INFO" },
                                    { epi_LM_ID, "epi_LM_ID" },
                                    { epi_ATTRIBUTES, "epi_ATTRIBUTES" },
                                    { epi_SURFACE_GRAPH, "epi_SURFACE_GRAPH" },
                                    { epi_TEMPORARY_TYPES, "epi_TEMPORARY_TYPES" },
                                    { epi_TEMP_IMAGE, "epi_TEMP_IMAGE" },
                                    { epi_TEMP_IMAGE, "TempImage" },
                                    { epi_ALPHA_MASK, "epi_ALPHA_MASK" },
                                    { epi_ALPHA_MASK, "AlphaMask" },
                                    { epi_SEGM_IMAGE, "epi_SEGM_IMAGE" },
                                    { epi_SEGM_IMAGE, "SegmImage" },
                                    { epi_TEMP_IMAGE_INFO, "epi_TEMP_IMAGE_INFO" },
                                    { epi_TEMP_IMAGE_INFO, "TempImageInfo" },
                                    { epi_IMAGE_TRAFO_OBJ_LIST, "epi_IMAGE_TRAFO_OBJ_LIST" },
                                    { epi_IMAGE_TRAFO_OBJ_LIST, "ImageTrafoObjList" },
                                    { epi_IMAGE_TRAFO_DCR_OBJ_LIST, "epi_IMAGE_TRAFO_DCR_OBJ_LIST" },
                                    { epi_IMAGE_TRAFO_DCR_OBJ_LIST, "ImageTrafoDCRObjList" },
                                    { epi_SPATIAL_GRAPH_OBJ_LIST, "epi_SPATIAL_GRAPH_OBJ_LIST" },
                                    { epi_SPATIAL_GRAPH_OBJ_LIST, "SpatialGraphObjList" },
                                    { epi_TEMP_SPATIAL_GRAPH, "epi_TEMP_SPATIAL_GRAPH" },
                                    { epi_TEMP_SPATIAL_GRAPH, "TempSpatialGraph" },
                                    { epi_AUX1_PLAIN_GRAPH, "epi_AUX1_PLAIN_GRAPH" },
                                    { epi_AUX1_PLAIN_GRAPH, "Aux1PlainGraph" },
                                    { epi_AUX2_PLAIN_GRAPH, "epi_AUX2_PLAIN_GRAPH" },
                                    { epi_AUX2_PLAIN_GRAPH, "Aux2PlainGraph" },
                                    { epi_AUX1_SPATIAL_GRAPH, "epi_AUX1_SPATIAL_GRAPH" },
                                    { epi_AUX1_SPATIAL_GRAPH, "Aux1SpatialGraph" },
                                    { epi_AUX2_SPATIAL_GRAPH, "epi_AUX2_SPATIAL_GRAPH" },
                                    { epi_AUX2_SPATIAL_GRAPH, "Aux2SpatialGraph" },
                                    { epi_MAIN_JET_ARR, "epi_MAIN_JET_ARR" },
                                    { epi_MAIN_JET_ARR, "MainJetArr" },
                                    { epi_MAIN_COM_RESULT, "epi_MAIN_COM_RESULT" },
                                    { epi_MAIN_COM_RESULT, "MainComResult" },
                                    { epi_MODALITY_LIST, "epi_MODALITY_LIST" },
                                    { epi_MODALITY_LIST, "ModalityList" },
                                    { epi_MAIN_ROI, "epi_MAIN_ROI" },
                                    { epi_MAIN_ROI, "MainRoi" },
                                    { epi_TEMP_POI_CLUSTER, "epi_TEMP_POI_CLUSTER" },
                                    { epi_TEMP_POI_CLUSTER, "TempPoiCluster" },
                                    { epi_MAIN_CONF_ARR, "epi_MAIN_CONF_ARR" },
                                    { epi_MAIN_CONF_ARR, "MainConfArr" },
                                    { epi_TEMP_CONF_ARR, "epi_TEMP_CONF_ARR" },
                                    { epi_TEMP_CONF_ARR, "TempConfArr" },
                                    { epi_MAIN_SIZE_ARR, "epi_MAIN_SIZE_ARR" },
                                    { epi_MAIN_SIZE_ARR, "MainSizeArr" },
                                    { epi_TEMP_SIZE_ARR, "epi_TEMP_SIZE_ARR" },
                                    { epi_TEMP_SIZE_ARR, "TempSizeArr" },
                                    { epi_MAIN_IMAGE_TRAFO_DCR, "epi_MAIN_IMAGE_TRAFO_DCR" },
                                    { epi_MAIN_IMAGE_TRAFO_DCR, "MainImageTrafoDcr" },
                                    { epi_TEMP_ALT, "epi_TEMP_ALT" },
                                    { epi_TEMP_ALT, "TempAlt" },
                                    { epi_SCALED_BYTE_IMAGE, "epi_SCALED_BYTE_IMAGE" },
                                    { epi_SCALED_SPATIAL_GRAPH, "epi_SCALED_SPATIAL_GRAPH" },
                                    { epi_SCALED_POI_CLUSTER, "epi_SCALED_POI_CLUSTER" },
                                    { epi_SCALE_ALT, "epi_SCALE_ALT" },
                                    { epi_MAIN_CUE_TRAFO, "epi_MAIN_CUE_TRAFO" },
                                    { epi_MAIN_CUE_IMAGE, "epi_MAIN_CUE_IMAGE" },
                                    { epi_TOOLKIT_IMAGE, "epi_TOOLKIT_IMAGE" },
                                    { epi_TOOLKIT_GRAPH, "epi_TOOLKIT_GRAPH" },
                                    { epi_TOOLKIT_BOUNDING_BOX, "epi_TOOLKIT_BOUNDING_BOX" },
                                    { epi_GABOR_CUE_DATA, "epi_GABOR_CUE_DATA" },
                                    { epi_MAIN_CUE_GRAPH, "epi_MAIN_CUE_GRAPH" },
                                    { epi_PROPERTY_LIST, "epi_PROPERTY_LIST" },
                                    { epi_DISP_COR_DATA, "epi_DISP_COR_DATA" } } );
    // Returning a reference is sound because the static table lives until the program ends; only
    // code that runs while static objects are being destroyed could find it gone.
    return names;
}

// The numbers that records had before, and those that they have now; 0 for what no longer exists.
static const struct OldId
{
    // The number as older data holds it. row() stops at the first match, so each number may stand
    // in one row only; a second row with the same number would never be reached.
    int32 value;
    // These texts start with epi_OLD_, which no text in the epi_DCRID table does, so a message
    // shows at once which numbering is meant. They are string literals, so a pointer to one stays
    // valid and nobody has to free it.
    const char* name;
    // An int32 and not an epi_DCRID, since it must also hold 0, which is no enumerator. The 0 is
    // free as a mark because ids begin at epi_UNUSED, 0xB000; the old number 0 therefore has a
    // real id and becomes 0xB000. Two old numbers may lead to one id: 0x100 and 0x101 both become
    // epi_MAIN_BYTE_IMAGE, so an id does not tell which old number it came from.
    int32 current;
} oldIds[] = {
    { 0x0, "epi_OLD_UNUSED", epi_UNUSED },
    { 0x100, "epi_OLD_MAIN_IMAGE", epi_MAIN_BYTE_IMAGE },
    { 0x101, "epi_OLD_MAIN_BYTE_IMAGE", epi_MAIN_BYTE_IMAGE },
    { 0x102, "epi_OLD_BEGIN_REGULAR_IO_DATA", 0 },
    { 0x105, "epi_OLD_MAIN_ROI_MAP", epi_MAIN_ROI_MAP },
    { 0x106, "epi_OLD_AUDIO_BUFFER", epi_AUDIO_BUFFER },
    { 0x400, "epi_OLD_MAIN_SPATIAL_GRAPH", epi_MAIN_SPATIAL_GRAPH },
    { 0x402, "epi_OLD_MAIN_PLAIN_GRAPH", epi_MAIN_PLAIN_GRAPH },
    { 0xB00, "epi_OLD_MAIN_IMAGE_INFO", epi_MAIN_IMAGE_INFO },
    { 0x1A02, "epi_OLD_MAIN_POI_CLUSTER", epi_MAIN_POI_CLUSTER },
    { 0x1A0A, "epi_OLD_USER_DATA", epi_USER_DATA },
    { 0x1A0B, "epi_OLD_USER1", epi_USER1 },
    { 0x1A0C, "epi_OLD_USER2", epi_USER2 },
    { 0x1A0D, "epi_OLD_USER3", epi_USER3 },
    { 0x1A0E, "epi_OLD_MAIN_CUE", epi_MAIN_CUE },
    { 0x1A0F, "epi_OLD_END_REGULAR_IO_DATA", 0 },
    { 0x1A10, "epi_OLD_MAIN_LEFT_BYTE_IMAGE", 0 },
    { 0x1A11, "epi_OLD_MAIN_RIGHT_BYTE_IMAGE", 0 },
    { 0x1A12, "epi_OLD_TEMP_IMAGE", epi_TEMP_IMAGE },
    { 0x1A13, "epi_OLD_ALPHA_MASK", epi_ALPHA_MASK },
    { 0x1A14, "epi_OLD_SEGM_IMAGE", epi_SEGM_IMAGE },
    { 0x1A15, "epi_OLD_TEMP_IMAGE_INFO", epi_TEMP_IMAGE_INFO },
    { 0x1A16, "epi_OLD_IMAGE_TRAFO_OBJ_LIST", epi_IMAGE_TRAFO_OBJ_LIST },
    { 0x1A17, "epi_OLD_IMAGE_TRAFO_DCR_OBJ_LIST", epi_IMAGE_TRAFO_DCR_OBJ_LIST },
    { 0x1A18, "epi_OLD_SPATIAL_GRAPH_OBJ_LIST", epi_SPATIAL_GRAPH_OBJ_LIST },
    { 0x1A19, "epi_OLD_TEMP_SPATIAL_GRAPH", epi_TEMP_SPATIAL_GRAPH },
    { 0x1A1A, "epi_OLD_AUX1_PLAIN_GRAPH", epi_AUX1_PLAIN_GRAPH },
    { 0x1A1B, "epi_OLD_AUX2_PLAIN_GRAPH", epi_AUX2_PLAIN_GRAPH },
    { 0x1A1C, "epi_OLD_AUX1_SPATIAL_GRAPH", epi_AUX1_SPATIAL_GRAPH },
    { 0x1A1D, "epi_OLD_AUX2_SPATIAL_GRAPH", epi_AUX2_SPATIAL_GRAPH },
    { 0x1A1E, "epi_OLD_MAIN_JET_ARR", epi_MAIN_JET_ARR },
    { 0x1A1F, "epi_OLD_MAIN_COM_RESULT", epi_MAIN_COM_RESULT },
    { 0x1A20, "epi_OLD_MODALITY_LIST", epi_MODALITY_LIST },
    { 0x1A21, "epi_OLD_MAIN_ROI", epi_MAIN_ROI },
    { 0x1A22, "epi_OLD_TEMP_POI_CLUSTER", epi_TEMP_POI_CLUSTER },
    { 0x1A23, "epi_OLD_MAIN_CONF_ARR", epi_MAIN_CONF_ARR },
    { 0x1A24, "epi_OLD_TEMP_CONF_ARR", epi_TEMP_CONF_ARR },
    { 0x1A25, "epi_OLD_MAIN_SIZE_ARR", epi_MAIN_SIZE_ARR },
    { 0x1A26, "epi_OLD_TEMP_SIZE_ARR", epi_TEMP_SIZE_ARR },
    { 0x1A27, "epi_OLD_MAIN_IMAGE_TRAFO_DCR", epi_MAIN_IMAGE_TRAFO_DCR },
    { 0x1A28, "epi_OLD_TEMP_ALT", epi_TEMP_ALT },
};

// Finds the entry of an old number for epi_name() and epi_dcrId(). It compares from top to bottom,
// so the entries need no particular order, and what it returns refers into the static oldIds and
// stays valid after the call.
static const OldId& row( epi_OldDCRID idA )
{
    // Within the loop, row means the entry and hides the function of the same name. It has to be a
    // reference: a copy would be gone by the time the caller reads the result.
    for( const OldId& row : oldIds )
        if( row.value == idA )
            return row;
    // Reached for a number without an entry, such as 0x103, which lies in the gap between 0x102
    // and 0x105. The code relies on ert_raiseError() not coming back, as there is no entry left to
    // return.
    ert_raiseError( "const char* epi_name( epi_OldDCRID oldDcrIdA ): unhandled type value '%i'", idA );
}

// Works for every listed number, also for those that have no id now: 0x1A10 gives
// epi_OLD_MAIN_LEFT_BYTE_IMAGE. The header declares epi_OldDCRID without enumerators, so a stored
// number has to be cast to it, and the search in row() is what tells whether it is known.
const char* epi_name( epi_OldDCRID idA )
{
    return row( idA ).name;
}

// Converts by table because old and new numbers do not lie a fixed distance apart: 0x1A0A becomes
// epi_USER_DATA, 0xB008, while 0x1A12, only eight further on, becomes epi_TEMP_IMAGE, 0xB201.
epi_DCRID epi_dcrId( epi_OldDCRID idA )
{
    const int32 current = row( idA ).current;
    // The number is known, but its record has no successor, as with 0x1A10, which the message
    // prints in decimal as 6672. epi_name() cannot raise an error of its own here, since row() has
    // just found the same number.
    if( !current )
        ert_raiseError( "epi_DCRID epi_dcrId( epi_OldDCRID idA ): cannot convert old dcr id value '%i' '%s'", idA,
                        epi_name( idA ) );
    // The cast meets real enumerators only, because current holds either one of them or the 0 that
    // was turned away above.
    return epi_DCRID( current );
}

// The numbers run from 1 to 3, so a variable left at 0 has no row here and is not mistaken for
// epi_WAIVE.
const ebs_Names& ebs_names( epi_ActionType )
{
    // Each number is listed with its enumerator first and a short form second, so epi_ENFORCE and
    // Enforce both stand for 2. Keep both rows when a number is added, or one of the two spellings
    // will be missing for it.
    static const ebs_Names names( "const char* epi_name( epi_ActionType actionTypeA ): unhandled type value '%i'",
                                  "epi_ActionType epi_actionType( const char* nameA ): could not parse '%s'",
                                  { { epi_WAIVE, "epi_WAIVE" },
                                    { epi_WAIVE, "Waive" },
                                    { epi_ENFORCE, "epi_ENFORCE" },
                                    { epi_ENFORCE, "Enforce" },
                                    { epi_FALLBACK, "epi_FALLBACK" },
                                    { epi_FALLBACK, "Fallback" } } );
    return names;
}

// Picks the table for the way in which a module list chooses its result; as with the other
// overloads, the argument serves for its type alone.
const ebs_Names& ebs_names( epi_ModuleListMode )
{
    // SelectHighestConfidence is also the beginning of SelectHighestConfidenceMemoryEfficient, and
    // the two stand for different numbers, 2 and 4. A lookup therefore has to compare whole texts;
    // by its beginning alone the longer one could be taken for the shorter.
    static const ebs_Names names(
        "const char* epi_name( epi_ModuleListMode moduleListModeA ): unhandled type value '%i'",
        "epi_ModuleListMode epi_moduleListMode( const char* nameA ): could not parse '%s'",
        { { epi_SEQUENTIAL_PROCESSING, "epi_SEQUENTIAL_PROCESSING" },
          { epi_SEQUENTIAL_PROCESSING, "SequentialProcessing" },
          { epi_SELECT_HIGHEST_CONFIDENCE, "epi_SELECT_HIGHEST_CONFIDENCE" },
          { epi_SELECT_HIGHEST_CONFIDENCE, "SelectHighestConfidence" },
          { epi_SELECT_FIRST_APPROVAL, "epi_SELECT_FIRST_APPROVAL" },
          { epi_SELECT_FIRST_APPROVAL, "SelectFirstApproval" },
          { epi_SELECT_HIGHEST_CONFIDENCE_MEMORY_EFFICIENT, "epi_SELECT_HIGHEST_CONFIDENCE_MEMORY_EFFICIENT" },
          { epi_SELECT_HIGHEST_CONFIDENCE_MEMORY_EFFICIENT, "SelectHighestConfidenceMemoryEfficient" } } );
    return names;
}

const ebs_Names& ebs_names( epi_MotionCorMode )
{
    // The short form drops the prefix and the underscores and changes the case, so
    // epi_STD_MOMENTUM becomes StdMomentum. Both are written out by hand, and renaming the
    // enumerator changes neither text; data that holds the old text can still be matched as long
    // as its row stays.
    static const ebs_Names names( "const char* epi_name( epi_MotionCorMode motionCorModeA ): unhandled type value '%i'",
                                  "epi_MotionCorMode epi_motionCorMode( const char* nameA ): could not parse '%s'",
                                  { { epi_STD_MOMENTUM, "epi_STD_MOMENTUM" },
                                    { epi_STD_MOMENTUM, "StdMomentum" },
                                    { epi_FLX_MOMENTUM, "epi_FLX_MOMENTUM" },
                                    { epi_FLX_MOMENTUM, "FlxMomentum" } } );
    return names;
}

const ebs_Names& ebs_names( epi_PoseEstMode )
{
    // One number, 1, with its two spellings. The failure texts name the enum as well, so a copy of
    // this table for another enum needs those two changed along with the rows.
    static const ebs_Names names(
        "const char* epi_name( epi_PoseEstMode poseEstModeA ): unhandled type value '%i'",
        "epi_PoseEstMode epi_poseEstMode( const char* nameA ): could not parse '%s'",
        { { epi_LINEAR_RANSAC, "epi_LINEAR_RANSAC" }, { epi_LINEAR_RANSAC, "LinearRansac" } } );
    return names;
}

const ebs_Names& ebs_names( epi_ImageSectionType )
{
    // BoundingBox is also the ending of SmoothGraphBoundingBox, GraphBoundingBox and
    // PoiBoundingBox, which stand for 1, 2 and 6 while it stands for 3 itself. Searching for the
    // word inside a text would thus not tell these kinds apart.
    static const ebs_Names names(
        "const char* epi_name( epi_ImageSectionType imageSectionTypeA ): unhandled type value '%i'",
        "epi_ImageSectionType epi_imageSectionType( const char* nameA ): could not parse '%s'",
        { { epi_SMOOTH_GRAPH_BOUNDING_BOX, "epi_SMOOTH_GRAPH_BOUNDING_BOX" },
          { epi_SMOOTH_GRAPH_BOUNDING_BOX, "SmoothGraphBoundingBox" },
          { epi_GRAPH_BOUNDING_BOX, "epi_GRAPH_BOUNDING_BOX" },
          { epi_GRAPH_BOUNDING_BOX, "GraphBoundingBox" },
          { epi_BOUNDING_BOX, "epi_BOUNDING_BOX" },
          { epi_BOUNDING_BOX, "BoundingBox" },
          { epi_WHOLE_IMAGE, "epi_WHOLE_IMAGE" },
          { epi_WHOLE_IMAGE, "WholeImage" },
          { epi_BOUNDING_POLYGON, "epi_BOUNDING_POLYGON" },
          { epi_BOUNDING_POLYGON, "BoundingPolygon" },
          { epi_POI_BOUNDING_BOX, "epi_POI_BOUNDING_BOX" },
          { epi_POI_BOUNDING_BOX, "PoiBoundingBox" } } );
    return names;
}

const ebs_Names& ebs_names( epi_DataFlowType )
{
    // Only the prefixed spellings are listed here, unlike in the tables for the modes above:
    // epi_DATA_SOURCE stands for 1, but DataSource has no row.
    static const ebs_Names names( "const char* epi_name( epi_DataFlowType dataFlowTypeA ): unhandled type value '%i'",
                                  "epi_DataFlowType epi_dataFlowType( const char* nameA ): could not parse '%s'",
                                  { { epi_DATA_SOURCE, "epi_DATA_SOURCE" },
                                    { epi_DATA_SINK, "epi_DATA_SINK" },
                                    { epi_DATA_PROCESS, "epi_DATA_PROCESS" },
                                    { epi_DATA_CONTAINER, "epi_DATA_CONTAINER" } } );
    return names;
}
