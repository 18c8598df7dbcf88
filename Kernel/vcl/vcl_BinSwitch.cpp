#include "vcl_BinSwitch.h"

#include "ebs_Fields.h"
#include "vcl_BinClassifier.h"

#include <cmath>

void vcl_BinSwitch::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "processor = ", processorE );
    f( "decision =  ", decisionE );
}

int32 vcl_BinSwitch::isDecided( int32 stateA ) const
{
    return double( stateA ) == std::nearbyint( double( decisionE ) );
}

void vcl_BinSwitch::refuse( const char* signatureA ) const
{
    if( !processorE )
        ert_raiseError( "%s:\nprocessor is missing", signatureA );
    ert_raiseError( "%s:\nunhandled processor '%s'", signatureA, processorE.get()->classId().name() );
}

int32 vcl_BinSwitch::process( const egp_SpatialGraph& graphA ) const
{
    if( const auto* const other = processorE.as<vcl_Switch>() )
        return isDecided( other->process( graphA ) );
    refuse( "int32 vcl_BinSwitch::process( const egp_SpatialGraph& graphA ) const" );
}

int32 vcl_BinSwitch::process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const
{
    if( const auto* const other = processorE.as<vcl_Switch>() )
        return isDecided( other->process( imageA, graphA ) );
    if( const auto* const classifier = processorE.as<vcl_BinClassifier>() )
        return classifier->process( imageA, graphA ) >= decisionE;
    refuse( "int32 vcl_BinSwitch::process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const" );
}
