#include "vcl_ScorerModule.h"

#include "ebs_Fields.h"
#include "ebs_StringObj.h"
#include "ets_ScalarMap.h"
#include "vcl_ModuleParts.h"
#include "vop_ScriptSclOp.h"

void vcl_ScorerModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "attr selection = ", attrSelectionE );
            f( "scalar map =     ", scalarMapE );
            f( "score tag = ", scoreTagE );
        } );
}

static void refuseOldModels( const ebs_ObjectSSet& attributesA, const char* signatureA )
{
    for( const char* const tag : { "<joy>", "<surprise>", "<sorrow>" } )
        if( attributesA.contains( tag ) )
            ert_raiseError( "%s:\nThe old tag '%s' was found. It comes from an outdated classifier of expressions: "
                            "joy.cfg, anger.cfg, surprise.cfg or sorrow.cfg.\nThese files were updated to pass their "
                            "information correctly to the quality classifier and its successors. Please get the most "
                            "recent copy.",
                            signatureA, tag );
}

void vcl_ScorerModule::inProcess() const
{
    const char* const signature = "void vcl_ScorerModule::inProcess() const";
    const auto* const selection = attrSelectionE.as<ebs_ObjectCollection>();
    if( !selection )
        ert_raiseError( "%s:\nmissing or invalid attrSelectionE", signature );
    const auto* const scalarMap = scalarMapE.as<ets_ScalarMap>();
    if( !scalarMap )
        ert_raiseError( "%s:\nmissing or invalid scalarMapE", signature );
    const ebs_ObjectSSet attributes = vcl_getAllAttributes( dcr(), 0 );
    refuseOldModels( attributes, signature );
    vcl_setResult( dcr(), scalarMap->map( vcl_attrVec( attributes, *selection ) ), scoreTagE.text() );
}

static void addGraph( ebs_ObjectSSet& attributesA, const egp_SpatialGraph& graphA, vde_EulerConvention conventionA )
{
    const ets_Float3DVec pose = vde_poseVec( graphA.principalMat, conventionA );
    vcl_setFloatAttribute( attributesA, "tilt", pose.x );
    vcl_setFloatAttribute( attributesA, "pan", pose.y );
    vcl_setFloatAttribute( attributesA, "roll", pose.z );
    const int32 leftEye = graphA.nodeIndex( 0 ), rightEye = graphA.nodeIndex( 1 );
    if( leftEye < 0 || rightEye < 0 )
        return;
    ets_Float3DVec eyeToEye = graphA.node( rightEye ).position;
    eyeToEye -= graphA.node( leftEye ).position;
    vcl_setFloatAttribute( attributesA, "eye-dist", float( eyeToEye.norm() ) );
}

static void addLight( ebs_ObjectSSet& attributesA, const ets_FloatVec& lightA )
{
    const char* const names[] = { "light-x", "light-y", "light-z", "light-a" };
    if( lightA.size() < int32( std::size( names ) ) )
        ert_raiseError( "void vcl_getAllAttributes( const epi_CommonDCR& dcrA, ebs_ObjectSSet& outSetA, "
                        "vde_EulerConvention conventionA ):\ninvalid light vector" );
    for( int32 i = 0; i < int32( std::size( names ) ); ++i )
        vcl_setFloatAttribute( attributesA, names[i], lightA[i] );
}

ebs_ObjectSSet vcl_getAllAttributes( const epi_CommonDCR& dcrA, vde_EulerConvention conventionA )
{
    ebs_ObjectSSet attributes;
    if( dcrA.contains( epi_MAIN_SPATIAL_GRAPH ) )
        addGraph( attributes, dcrA.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ), conventionA );
    if( dcrA.contains( epi_LIGHT_INFO ) )
        addLight( attributes, ets_FloatVec( dcrA.object( epi_LIGHT_INFO ) ) );
    if( dcrA.contains( epi_AGE ) )
        attributes.set( "age", dcrA.object( epi_AGE ) );
    if( dcrA.contains( epi_ATTRIBUTES ) )
        attributes.assign( dcrA.record<ebs_ObjectSSet>( epi_ATTRIBUTES ) );
    return attributes;
}

static const char* const attrVecSignature =
    "ets_FloatVec vcl_attrVec( const ebs_ObjectSSet& attrSetA, const ebs_ObjectCollection& selectionA )";

static float mapped( float valueA, const ebs_ObjectSSet& entryA, int32 indexA )
{
    if( !entryA.contains( "map" ) )
        return valueA;
    const ebs_ObjectRef& map = entryA.objectRef( "map" );
    if( const auto* const scalarOperator = map.as<ets_ScalarOperator>() )
        return scalarOperator->map( valueA );
    if( const auto* const script = map.as<ebs_StringObj>() )
        return vop_ScriptSclOp( script->value() ).map( valueA );
    ert_raiseError( "%s:\nSelection '%i' (%s): 'map' contains invalid operator (%s)", attrVecSignature, indexA,
                    entryA.toString( "type" ).text(), map.get()->classId().name() );
}

ets_FloatVec vcl_attrVec( const ebs_ObjectSSet& attrSetA, const ebs_ObjectCollection& selectionA )
{
    ets_FloatVec result;
    for( int32 i = 0; i < selectionA.size(); ++i )
    {
        const auto* const entry = ebs_as<ebs_ObjectSSet>( selectionA.at( i ) );
        if( !entry )
            ert_raiseError( "%s:\nselection '%i' must be ebs_ObjectSSet", attrVecSignature, i );
        const ebs_String& name = entry->toString( "type" );
        if( attrSetA.contains( name ) )
            result.append( mapped( attrSetA.toFloat( name ), *entry, i ) );
        else if( entry->contains( "default" ) )
            result.append( entry->toFloat( "default" ) );
        else
            ert_raiseError(
                "%s:\nSelection '%i': Required attribute '%s' not found.\nThere is pobably a missing module "
                "in the preceding pipeline.\n",
                attrVecSignature, i, name.text() );
    }
    return result;
}
