#include "vtp_Topology.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "vde_RefDistance.h"

void vtp_Topology::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "id arr =   ", ids );
            f( "pos vec =  ", positions );
            f( "prec vec = ", precisions );
        } );
    const int64 size = ids.size();
    f.check( positions.size() == 3 * size, "a topology has a position for each id" );
    f.check( precisions.size() == 3 * size * ( size - 1 ), "a topology has a precision for each pair of ids" );
}

static ets_Float3DVec point( const ets_FloatVec& pA, int32 indexA )
{
    const float* const p = &pA[3 * indexA];
    return { p[0], p[1], p[2] };
}

static ets_Float3DVec product( const float* precisionA, const ets_Float3DVec& vecA )
{
    const float* const p = precisionA;
    return { p[0] * vecA.x + p[1] * vecA.y + p[2] * vecA.z, p[1] * vecA.x + p[3] * vecA.y + p[4] * vecA.z,
             p[2] * vecA.x + p[4] * vecA.y + p[5] * vecA.z };
}

static float isotropic( const float* precisionA )
{
    return ( precisionA[0] + precisionA[3] + precisionA[5] ) * 0.33333334f;
}

// Takes the indexes of the two nodes and the precision of each pair.
template<class Function>
static void forEachPair( const vtp_Topology& topologyA, const Function& functionA )
{
    const float* precision = topologyA.precisions.begin();
    for( int32 i = 1; i < topologyA.ids.size(); ++i )
        for( int32 j = 0; j < i; ++j, precision += 6 )
            functionA( i, j, precision );
}

void vtp_Topology::transform( const ets_Float3DMat& matA )
{
    for( int32 i = 0; i < ids.size(); ++i )
    {
        const ets_Float3DVec moved = matA.apply( point( positions, i ) );
        std::copy_n( &moved.x, 3, &positions[3 * i] );
    }
    const ets_Float3DMat inverse = matA.inverse();
    const ets_Float3DVec x = inverse.column( 0 ), y = inverse.column( 1 ), z = inverse.column( 2 );
    for( float* p = precisions.begin(); p != precisions.end(); p += 6 )
    {
        const ets_Float3DVec px = product( p, x ), py = product( p, y ), pz = product( p, z );
        p[0] = ets_float3DVecDot( x, px );
        p[1] = ets_float3DVecDot( x, py );
        p[2] = ets_float3DVecDot( x, pz );
        p[3] = ets_float3DVecDot( y, py );
        p[4] = ets_float3DVecDot( y, pz );
        p[5] = ets_float3DVecDot( z, pz );
    }
}

void vtp_Topology::scale( const vde_RefDistance& refDistanceA )
{
    const char* const signature = "void vtp_Topology::scale( const vde_RefDistance& refDistanceA )";
    const float distance = refDistanceA.distance( createGraph() );
    if( distance < 0 )
        ert_raiseError( "%s:\nrefernce nodes (%i,%i) not found", signature, refDistanceA.id1, refDistanceA.id2 );
    if( distance == 0 )
        ert_raiseError( "%s:\nreference nodes (%i,%i) coincide", signature, refDistanceA.id1, refDistanceA.id2 );
    const float factor = refDistanceA.value / distance;
    transform( ets_Float3DMat::diagonal( factor, factor, factor ) );
}

void vtp_Topology::scale( const egp_SpatialGraph& graphA )
{
    const auto factor = float( egp_rigidAlt( createGraph(), graphA ).mat.row( 0 ).norm() );
    transform( ets_Float3DMat::diagonal( factor, factor, factor ) );
}

egp_SpatialGraph vtp_Topology::createGraph( const ets_FloatVec& pA ) const
{
    egp_SpatialGraph graph;
    for( int32 i = 0; i < ids.size(); ++i )
    {
        egp_SpatialNode& node = graph.addNode();
        node.id = ids[i];
        node.position = point( pA, i );
    }
    return graph;
}

void vtp_Topology::precisionMat( ets_FloatMat& matA ) const
{
    matA.size( positions.size(), positions.size() );
    matA.fill( 0 );
    forEachPair( *this,
                 [&]( int32 i, int32 j, const float* p )
                 {
                     const float precision[3][3] = { { p[0], p[1], p[2] }, { p[1], p[3], p[4] }, { p[2], p[4], p[5] } };
                     for( int32 row = 0; row < 3; ++row )
                     {
                         ets_FloatVec &rowI = matA[3 * i + row], &rowJ = matA[3 * j + row];
                         for( int32 column = 0; column < 3; ++column )
                         {
                             const float element = precision[row][column];
                             rowI[3 * i + column] += element;
                             rowI[3 * j + column] -= element;
                             rowJ[3 * i + column] -= element;
                             rowJ[3 * j + column] += element;
                         }
                     }
                 } );
}

void vtp_Topology::precisionVec( ets_FloatVec& vecA ) const
{
    vecA.size( positions.size() );
    vecA.fill( 0 );
    forEachPair( *this,
                 [&]( int32 i, int32 j, const float* precisionA )
                 {
                     const ets_Float3DVec offset = ets_float3DVecDiff( point( positions, i ), point( positions, j ) );
                     const ets_Float3DVec pull = product( precisionA, offset );
                     const float pulls[] = { pull.x, pull.y, pull.z };
                     for( int32 k = 0; k < 3; ++k )
                     {
                         vecA[3 * i + k] += pulls[k];
                         vecA[3 * j + k] -= pulls[k];
                     }
                 } );
}

void vtp_Topology::isotropicPrecisionMat( ets_FloatMat& matA ) const
{
    matA.size( ids.size(), ids.size() );
    matA.fill( 0 );
    forEachPair( *this,
                 [&]( int32 i, int32 j, const float* precisionA )
                 {
                     const float weight = isotropic( precisionA );
                     matA[i][j] = matA[j][i] = -weight;
                     matA[i][i] += weight;
                     matA[j][j] += weight;
                 } );
}

void vtp_Topology::isotropicPrecisionVecs( ets_FloatVec& vecXA, ets_FloatVec& vecYA, ets_FloatVec& vecZA ) const
{
    ets_FloatVec* const vecs[] = { &vecXA, &vecYA, &vecZA };
    for( ets_FloatVec* const vec : vecs )
    {
        vec->size( ids.size() );
        vec->fill( 0 );
    }
    forEachPair( *this,
                 [&]( int32 i, int32 j, const float* precisionA )
                 {
                     const float weight = isotropic( precisionA );
                     for( int32 k = 0; k < 3; ++k )
                     {
                         const float pull = weight * ( positions[3 * i + k] - positions[3 * j + k] );
                         ( *vecs[k] )[i] += pull;
                         ( *vecs[k] )[j] -= pull;
                     }
                 } );
}

float vtp_Topology::error( const ets_FloatVec& pA ) const
{
    if( pA.size() != positions.size() )
        ert_raiseError( "%s:\npA has incorrect size", "float vtp_Topology::error( const ets_FloatVec& pA ) const" );
    const ets_FloatVec moves = ets_floatVecDiff( pA, positions );
    double sum = 0;
    forEachPair( *this,
                 [&]( int32 i, int32 j, const float* p )
                 {
                     const ets_Float3DVec u = ets_float3DVecDiff( point( moves, i ), point( moves, j ) );
                     const float straight = u.x * u.x * p[0] + u.y * u.y * p[3] + u.z * u.z * p[5];
                     const float mixed = ( u.y * p[1] + u.z * p[2] ) * u.x + u.y * u.z * p[4];
                     sum += straight + 2 * mixed;
                 } );
    return float( sum );
}
