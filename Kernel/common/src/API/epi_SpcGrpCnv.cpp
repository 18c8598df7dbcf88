#include "epi_SpcGrpCnv.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_ImageInfo.h"

void epi_SpcGrpCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 201, ebs_NAMED );
    f( "in spatial graph id =   ", inSpatialGraphIdE );
    f( "out spatial graph id =  ", outSpatialGraphIdE );
    f( "out image info id =     ", outImageInfoIdE );
    if( version > 200 )
    {
        f( "input reference graph = ", inputReferenceGraphE );
        f( "output graph =          ", outputGraphE );
    }
    else
    {
        const auto readOld = [&f]( const char* tagA, ebs_ObjectFRef& graphA )
        {
            f.word( tagA );
            graphA = ebs_ObjectFRef();
            ebs_DataCarrier::readData( f.in(), graphA.pointer() );
        };
        readOld( "input reference graph", inputReferenceGraphE );
        readOld( "output graph", outputGraphE );
    }
    endFields( f, record() );
}

void epi_SpcGrpCnv::collectivate()
{
    inputReferenceGraphE.pointer().resolve();
    outputGraphE.pointer().resolve();
}

static const egp_SpatialGraph& graphOf( const ebs_ObjectFRef& refA, const char* nameA )
{
    const auto* const graph = ebs_as<egp_SpatialGraph>( refA.get() );
    if( !graph )
        ert_raiseError( "void epi_SpcGrpCnv::inProcess() const: no %s", nameA );
    return *graph;
}

void epi_SpcGrpCnv::inProcess() const
{
    const auto& in = dcr().record<egp_SpatialGraph>( inSpatialGraphIdE );
    const egp_SpatialGraph& reference = graphOf( inputReferenceGraphE, "input reference graph" );
    const egp_SpatialGraph& model = graphOf( outputGraphE, "output graph" );
    auto& out = dcr().create<egp_SpatialGraph>( outSpatialGraphIdE );
    out.alignGroups( model, reference, in, egp_ALL );
    out.principalMat = in.principalMat;
    if( !dcr().contains( outImageInfoIdE ) )
        return;
    auto& info = dcr().change<eim_ImageInfo>( outImageInfoIdE );
    info.boundingBox = out.boundingBox();
    info.boundingPolygon = out.convexHull();
}
