#pragma once

#include "ebs_Names.h"

// The records of a data carrier. Those above epi_TEMPORARY_TYPES live in memory only: they are neither stored nor
// copied.
enum epi_DCRID : int32
{
    epi_UNUSED = 0xB000,
    epi_MAIN_BYTE_IMAGE, // eim_ByteImage: the grey image, or the luminance of a coloured one
    epi_MAIN_UV_IMAGE,   // eim_UVByteImage: its chrominance
    epi_MAIN_IMAGE_INFO, // eim_ImageInfo
    epi_MAIN_ROI_MAP,
    epi_MAIN_SPATIAL_GRAPH, // egp_SpatialGraph: the landmarks
    epi_MAIN_PLAIN_GRAPH,
    epi_MAIN_POI_CLUSTER,
    epi_USER_DATA,
    epi_USER1,
    epi_USER2,
    epi_USER3,
    epi_MAIN_CUE,
    epi_AUDIO_BUFFER,
    epi_IMAGE_TAG, // ebs_StringObj
    epi_MUG_SHOT,
    epi_MAIN_VISUAL_CUE,  // evc_Cue
    epi_IMAGE_ID,         // ebs_IntObj
    epi_CONFIDENCE,       // ebs_FloatObj
    epi_ACQUISITION_TIME, // ebs_DoubleObj
    epi_GRAPH_LIST,
    epi_FACE_POSE_INFO, // tilt, pan and roll in degrees
    epi_CLASS_INFO,
    epi_TRACK_ID, // ebs_IntObj
    epi_PRE_CUE,
    epi_CLASS_TYPE,
    epi_CLASS_VALUE,
    epi_AGE,
    epi_LIGHT_INFO,
    epi_LM_ID,
    epi_ATTRIBUTES,
    epi_SURFACE_GRAPH,

    epi_TEMPORARY_TYPES = 0xB200,
    epi_TEMP_IMAGE,
    epi_ALPHA_MASK,
    epi_SEGM_IMAGE,
    epi_TEMP_IMAGE_INFO,
    epi_IMAGE_TRAFO_OBJ_LIST,
    epi_IMAGE_TRAFO_DCR_OBJ_LIST,
    epi_SPATIAL_GRAPH_OBJ_LIST,
    epi_TEMP_SPATIAL_GRAPH,
    epi_AUX1_PLAIN_GRAPH,
    epi_AUX2_PLAIN_GRAPH,
    epi_AUX1_SPATIAL_GRAPH,
    epi_AUX2_SPATIAL_GRAPH,
    epi_MAIN_JET_ARR,
    epi_MAIN_COM_RESULT,
    epi_MODALITY_LIST,
    epi_MAIN_ROI,
    epi_TEMP_POI_CLUSTER,
    epi_MAIN_CONF_ARR,
    epi_TEMP_CONF_ARR,
    epi_MAIN_SIZE_ARR,
    epi_TEMP_SIZE_ARR,
    epi_MAIN_IMAGE_TRAFO_DCR,
    epi_TEMP_ALT,
    epi_SCALED_BYTE_IMAGE,
    epi_SCALED_SPATIAL_GRAPH,
    epi_SCALED_POI_CLUSTER,
    epi_SCALE_ALT,
    epi_MAIN_CUE_TRAFO,
    epi_MAIN_CUE_IMAGE,
    epi_TOOLKIT_IMAGE,
    epi_TOOLKIT_GRAPH,        // egp_SpatialGraph: the landmarks as callers from outside get them
    epi_TOOLKIT_BOUNDING_BOX, // ets_FloatRect: around them
    epi_GABOR_CUE_DATA,
    epi_MAIN_CUE_GRAPH,
    epi_PROPERTY_LIST,
    epi_DISP_COR_DATA
};
const ebs_Names& ebs_names( epi_DCRID );

inline bool epi_isTemporaryDcrId( uint32 idA )
{
    return ( idA & 0xFFF ) > 512;
}

// The numbers that records had in older data. Some no longer exist and have no id now.
enum epi_OldDCRID : int32;
const char* epi_name( epi_OldDCRID idA );
epi_DCRID epi_dcrId( epi_OldDCRID idA );

// What a module does with data.
enum epi_DataFlowType : int32
{
    epi_DATA_SOURCE = 1, // only gives a carrier out
    epi_DATA_SINK,       // only takes one in
    epi_DATA_PROCESS,
    epi_DATA_CONTAINER
};
const ebs_Names& ebs_names( epi_DataFlowType );

enum epi_ActionType : int32
{
    epi_WAIVE = 1,
    epi_ENFORCE,
    epi_FALLBACK
};
const ebs_Names& ebs_names( epi_ActionType );

// Which result of its modules a list gives out.
enum epi_ModuleListMode : int32
{
    epi_SEQUENTIAL_PROCESSING = 1, // the last one's; each works on what the one before it gave out
    epi_SELECT_HIGHEST_CONFIDENCE,
    epi_SELECT_FIRST_APPROVAL,
    epi_SELECT_HIGHEST_CONFIDENCE_MEMORY_EFFICIENT
};
const ebs_Names& ebs_names( epi_ModuleListMode );

enum epi_MotionCorMode : int32
{
    epi_STD_MOMENTUM = 1,
    epi_FLX_MOMENTUM
};
const ebs_Names& ebs_names( epi_MotionCorMode );

enum epi_PoseEstMode : int32
{
    epi_LINEAR_RANSAC = 1
};
const ebs_Names& ebs_names( epi_PoseEstMode );

enum epi_ImageSectionType : int32
{
    epi_SMOOTH_GRAPH_BOUNDING_BOX = 1,
    epi_GRAPH_BOUNDING_BOX,
    epi_BOUNDING_BOX,
    epi_WHOLE_IMAGE,
    epi_BOUNDING_POLYGON,
    epi_POI_BOUNDING_BOX
};
const ebs_Names& ebs_names( epi_ImageSectionType );
