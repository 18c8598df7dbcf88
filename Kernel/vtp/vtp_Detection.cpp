/*
 * Stores the measurements of a node as a flat run of floats, five to a measurement, in the order
 * x, y, a, b, c. init() sizes the runs to the ids and has to come before add(), through which
 * setFromGraph(), addCovariance() and merge() also pass, so the counting is done in one place.
 * transform() rewrites the runs where they are. The methods at the end read them by forEach() and
 * sum them into a least squares system.
 */
#include "vtp_Detection.h"

#include "ebs_Fields.h"
#include "ebs_ObjectSSet.h"
#include "egp_SpatialGraph.h"
#include "ets_Float2DAlt.h"

void vtp_Detection::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "id arr =     ", idsE );
            f( "det arr =    ", measurementsE );
            f( "detections = ", measurementCountE );
            f( "positions =  ", nodeCountE );
        } );
    if( !f.reading() )
        return;
    f.check( measurementsE.size() == idsE.size(), "a detection has measurements for each id" );
    int64 numbers = 0;
    int32 nodes = 0;
    for( const ets_FloatVec& records : measurementsE )
    {
        f.check( records.size() % 5 == 0, "a measurement has five numbers" );
        numbers += records.size();
        nodes += records.size() > 0;
    }
    // In 64 bits, since five times a large count need not fit into 32. One record of five numbers
    // with a count of 2 fails, as 10 > 5.
    f.check( 5 * int64( measurementCountE ) <= numbers && nodeCountE <= nodes, // fewer after resetCounts()
             "a detection counts more measurements than it has" );
}

void vtp_Detection::init( const ebs_IntArr& idsA )
{
    idsE = idsA;
    measurementsE.size( idsE.size() );
    clear();
}

int32 vtp_Detection::setFromGraph( const ebs_IntArr& idsA, const egp_SpatialGraph& graphA, float stdDevA )
{
    init( idsA );
    // Inverse variance: 0.5 gives 4. Without a positive deviation the measurement still counts but
    // has no pull in a fit.
    const float weight = stdDevA > 0 ? 1 / ( stdDevA * stdDevA ) : 0;
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        const egp_SpatialNode& node = graphA.node( i );
        const int32 index = idsE.index( node.id );
        if( index < idsE.size() )
            add( index, node.position.x, node.position.y, weight, 0, weight );
    }
    return graphA.nodeCount();
}

void vtp_Detection::clear()
{
    for( ets_FloatVec& records : measurementsE )
        records.size( 0 );
    resetCounts();
}

void vtp_Detection::resetCounts()
{
    measurementCountE = nodeCountE = 0;
}

void vtp_Detection::add( int32 indexA, float xA, float yA, float aA, float bA, float cA )
{
    ets_FloatVec& records = measurementsE[indexA];
    // Looked at before the numbers go in: only the first measurement of a node makes the node
    // count.
    nodeCountE += records.size() == 0;
    ++measurementCountE;
    for( const float number : { xA, yA, aA, bA, cA } )
        records.append( number );
}

void vtp_Detection::addCovariance( int32 indexA, float xA, float yA, float aA, float bA, float cA )
{
    // Inverts the covariance: (4, 1; 1, 2) has determinant 7 and becomes (2/7, -1/7; -1/7, 4/7).
    const float determinant = aA * cA - bA * bA;
    if( determinant == 0 )
        return;
    const float factor = 1 / determinant;
    add( indexA, xA, yA, cA * factor, -bA * factor, aA * factor );
}

void vtp_Detection::remove( int32 idA )
{
    const int32 index = idsE.index( idA );
    if( index == idsE.size() )
        return;
    ets_FloatVec& records = measurementsE[index];
    // Both counts are taken from the run, so this must come before it is emptied. An empty run, as
    // on a second removal, changes nothing.
    nodeCountE -= records.size() > 0;
    measurementCountE -= records.size() / 5;
    records.size( 0 );
}

void vtp_Detection::merge( const vtp_Detection& otherA )
{
    for( int32 i = 0; i < idsE.size(); ++i )
    {
        const int32 other = otherA.idsE.index( idsE[i] );
        if( other == otherA.idsE.size() )
            continue;
        // A copy, so that the loop keeps its bounds if otherA is this object and add() lengthens
        // the same run.
        const ets_FloatVec records = otherA.measurementsE[other];
        for( const float* m = records.begin(); m != records.end(); m += 5 )
            add( i, m[0], m[1], m[2], m[3], m[4] );
    }
}

void vtp_Detection::mapIds( const ebs_ObjectISet& mapA )
{
    for( int32& id : idsE )
        if( mapA.contains( id ) )
            id = mapA.toInt32( id );
}

void vtp_Detection::transform( const ets_Float2DAlt& altA )
{
    // Information goes over as transposed inverse * matrix * inverse, which keeps the cost of an
    // offset that is mapped along: at scale 2, a = 4 becomes 1.
    const ets_Float2DMat inverse = ets_Float2DMat( altA.mat ).invert();
    const ets_Float2DMat transposed( inverse.xx, inverse.yx, inverse.xy, inverse.yy );
    for( ets_FloatVec& records : measurementsE )
        for( float* m = records.begin(); m != records.end(); m += 5 )
        {
            const ets_Float2DVec position = altA.apply( { m[0], m[1] } );
            const ets_Float2DMat information =
                ets_float2DMatProduct( transposed, ets_float2DMatProduct( { m[2], m[3], m[3], m[4] }, inverse ) );
            const float record[] = { position.x, position.y, information.xx, information.xy, information.yy };
            std::copy_n( record, 5, m );
        }
}

void vtp_Detection::mirror( int32 widthA )
{
    // x becomes width - x, and b changes its sign while a and c stay.
    transform( { { float( widthA ), 0 }, { -1, 0, 0, 1 } } );
}

void vtp_Detection::addInformation( ets_FloatMat& matA ) const
{
    forEach(
        [&]( int32 i, const Measurement& m )
        {
            // The third row of a node is left alone, as a measurement bears on x and y only.
            matA[3 * i][3 * i] += m.a;
            matA[3 * i][3 * i + 1] += m.b;
            matA[3 * i + 1][3 * i] += m.b;
            matA[3 * i + 1][3 * i + 1] += m.c;
        } );
}

void vtp_Detection::addInformationVec( ets_FloatVec& vecA ) const
{
    forEach(
        [&]( int32 i, const Measurement& m )
        {
            // The matrix times the position, so that solving the system gives the mean of the
            // measurements weighted by certainty.
            vecA[3 * i] += m.a * m.x + m.b * m.y;
            vecA[3 * i + 1] += m.b * m.x + m.c * m.y;
        } );
}

void vtp_Detection::addIsotropicInformation( ets_FloatMat& matA ) const
{
    forEach( [&]( int32 i, const Measurement& m ) { matA[i][i] += m.weight(); } );
}

void vtp_Detection::isotropicInformationVecs( ets_FloatVec& vecXA, ets_FloatVec& vecYA ) const
{
    // Unlike addInformationVec(), this drops what the vectors held.
    for( ets_FloatVec* const vec : { &vecXA, &vecYA } )
    {
        vec->size( idsE.size() );
        vec->fill( 0 );
    }
    forEach(
        [&]( int32 i, const Measurement& m )
        {
            vecXA[i] += m.weight() * m.x;
            vecYA[i] += m.weight() * m.y;
        } );
}
