/*
 * Rates an attribute of a face whose place is given by a graph. process() first cuts the patch out
 * of the image, then lets one feature or a pair of them judge it, and last sends the confidence
 * through an optional operator. The patch is kept in patchE, so cut() has to run before
 * confidence(). The fields() methods also take older data, whose loose numbers they turn into the
 * objects used now.
 */
#include "vlf_BinClassifier.h"

#include "ebs_Fields.h"
#include "ebs_ObjectArr.h"
#include "ets_ScalarMap.h"
#include "vcl_Switch.h"
#include "vlf_PatchImageTrafo.h"
#include "vop_ScalarOp.h"

// Data of version 1.00 tell the settings of a vlf_PatchImageTrafo instead.
static void trafoField( ebs_Fields& f, int32 versionA, const char* tagA, ebs_ObjectRef& trafoA )
{
    if( versionA > 100 )
        return f( tagA, trafoA );
    // The old fields have to be read in this order. What they do not tell gets the fixed values
    // below.
    ebs_ObjectRef refGraph;
    float refDistance = 0;
    f( "ref graph =", refGraph );
    f( "ref distance =", refDistance );
    trafoA = vlf_PatchImageTrafo( refGraph, false, -1, -1, { 0, 1, refDistance }, {} );
}
// The same for a vop_LogitSclOp.
static void operatorField( ebs_Fields& f, int32 versionA, const char* tagA, float offsetShiftA,
                           ebs_ObjectRef& operatorA )
{
    if( versionA > 100 )
        return f( tagA, operatorA );
    // The shift joins the stored offset for good, so data written again need none. An offset of
    // -10 with a shift of -1 gives -11, and a confidence of 11 then comes to 0, which the operator
    // maps to 0.5.
    float factor = 1, offset = 0;
    f( "conf factor =", factor );
    f( "conf offset =", offset );
    operatorA = vop_LogitSclOp( factor, offset + offsetShiftA, 0, 1 );
}

// Without an operator the confidence goes out as it is.
static float mapped( const ebs_ObjectRef& operatorA, float confidenceA )
{
    return operatorA ? operatorA.object<ets_ScalarOperator>().map( confidenceA ) : confidenceA;
}

// The order of the calls is the order of the stored data. A new field needs a higher version and a
// condition, as the switch has.
void vlf_BinClassifier::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    f( "tag =            ", tagE );
    f( "patch size =     ", patchE.size );
    f( "border =         ", patchE.border );
    // Data before 1.02 have no place for a switch.
    f.optional( "feature switch = ", featureSwitchE, version > 101 );
    trafoField( f, version, "patch trafo =    ", patchE.trafo );
    f( "feature =        ", featureE );
    f( "stage base =     ", patchE.stageBase );
    operatorField( f, version, "conf operator =  ", -1, confOperatorE );
    // Comes last, when all fields of the patch are known.
    patchE.check( f );
}

// Shared by process() and feature(), so that messages of both name the public method.
static constexpr const char* PROCESS =
    "float vlf_BinClassifier::process( eim_Image& imageA, const egp_SpatialGraph& graphA ) const";

// Finds the feature that judges this image. Without a switch it is featureE itself, with one it is
// the member of the collection at the index the switch gives. The result still belongs to
// featureE.
const vlf_Feature& vlf_BinClassifier::feature( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const
{
    if( !featureE )
        ert_raiseError( "%s:\nfeature missing", PROCESS );
    const ebs_Object* object = featureE.get();
    if( featureSwitchE )
    {
        const auto* const featureSwitch = featureSwitchE.as<vcl_Switch>();
        if( !featureSwitch )
            ert_raiseError( "%s:\ninvalid switch %s", PROCESS, featureSwitchE.get()->classId().name() );
        // With a switch even a single feature has to be in a collection.
        const auto* const features = ebs_as<ebs_ObjectCollection>( object );
        if( !features )
            ert_raiseError( "%s:\ninvalid feature (ebs_ObjectCollection required when switchE is defined)", PROCESS );
        // The switch sees the whole image and the graph, not the patch. With 3 features it may
        // answer 0 to 2, and a negative answer ends in an error too.
        const int32 index = featureSwitch->process( imageA, graphA );
        if( index < 0 || index >= features->size() )
            ert_raiseError( "%s:\nindex %i out of range", PROCESS, index );
        object = features->at( index );
    }
    // Checked here once for both ways, since a collection may hold objects of other classes.
    const auto* const feature = ebs_as<vlf_Feature>( object );
    if( !feature )
        ert_raiseError( "%s:\ninvalid feature", PROCESS );
    return *feature;
}

float vlf_BinClassifier::process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const
{
    // Runs before the feature is looked up, so a classifier that lacks both reports the missing
    // trafo.
    patchE.cut( imageA, graphA, PROCESS );
    return mapped( confOperatorE, patchE.confidence( feature( imageA, graphA ) ) );
}

void vlf_BinSymClassifier::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "tag = ", tagE );
    f( "patch size =    ", patchE.size );
    f( "border =        ", patchE.border );
    trafoField( f, version, "patch trafo =   ", patchE.trafo );
    f( "pos feature =   ", posFeatureE );
    f( "neg feature =   ", negFeatureE );
    f( "stage base =    ", patchE.stageBase );
    // No shift here: a constant that is part of both confidences cancels out in the difference
    // process() takes.
    operatorField( f, version, "conf operator = ", 0, confOperatorE );
    patchE.check( f );
}

float vlf_BinSymClassifier::process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const
{
    const char* const signature =
        "float vlf_BinSymClassifier::process( eim_Image& imageA, const egp_SpatialGraph& graphA ) const";
    patchE.cut( imageA, graphA, signature );
    // Pairs each reference with its name for the messages. Two loops run over it, so a missing
    // feature is reported before an invalid one, even if the invalid one is the positive.
    const struct
    {
        const ebs_ObjectRef& ref;
        const char* name;
    } features[] = { { posFeatureE, "positive" }, { negFeatureE, "negative" } };
    for( const auto& feature : features )
        if( !feature.ref )
            ert_raiseError( "%s:\n%s feature missing", signature, feature.name );
    for( const auto& feature : features )
        if( !feature.ref.as<vlf_Feature>() )
            ert_raiseError( "%s:\ninvalid %s feature", signature, feature.name );
    const auto &positive = posFeatureE.object<vlf_Feature>(), &negative = negFeatureE.object<vlf_Feature>();
    // With different numbers of stages the two sums would not be comparable, and their difference
    // would say little about the attribute.
    if( positive.activeStages() != negative.activeStages() )
        ert_raiseError( "%s:\nactive stages mismatch", signature );
    return mapped( confOperatorE, patchE.confidence( positive ) - patchE.confidence( negative ) );
}
