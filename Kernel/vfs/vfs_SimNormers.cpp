#include "vfs_SimNormers.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "evc_Relator.h"

#include <cmath>
#include <numeric>

static void scale( ebs_FloatArr& simArrA, double factorA )
{
    for( float& sim : simArrA )
        sim *= float( factorA );
}

// The values come to lie around 0.5 as they lay around the center, at half the distance.
static void center( ebs_FloatArr& simArrA, double centerA )
{
    for( float& sim : simArrA )
        sim = float( ( 1 - centerA + sim ) * 0.5 );
}

void vfs_DummySimNormer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void vfs_AvgSimNormer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void vfs_AvgSimNormer::normalize( ebs_FloatArr& simArrA ) const
{
    center( simArrA, simArrA.mean() );
}

void vfs_MaxQSimNormer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void vfs_MaxQSimNormer::normalize( ebs_FloatArr& simArrA ) const
{
    const int32 count = simArrA.size() / 4;
    if( count == 0 )
        return;
    ebs_FloatArr sorted;
    sorted.sort( simArrA, 1 );
    center( simArrA, std::accumulate( sorted.begin(), sorted.begin() + count, 0.0 ) / count );
}

void vfs_L1SimNormer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "factor = ", factorE );
}

void vfs_L1SimNormer::normalize( ebs_FloatArr& simArrA ) const
{
    double sum = 0;
    for( const float sim : simArrA )
        sum += std::abs( sim );
    if( sum > 0 )
        scale( simArrA, simArrA.size() * factorE / sum );
}

void vfs_L2SimNormer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "factor = ", factorE );
}

// The sum of the squared distances to a value.
static double squares( const ebs_FloatArr& simArrA, double valueA )
{
    double sum = 0;
    for( const float sim : simArrA )
        sum += ( sim - valueA ) * ( sim - valueA );
    return sum;
}

void vfs_L2SimNormer::normalize( ebs_FloatArr& simArrA ) const
{
    const double sum = squares( simArrA, 0 );
    if( sum > 0 )
        scale( simArrA, std::sqrt( simArrA.size() / sum ) * factorE );
}

void vfs_StdDevSimNormer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "factor = ", factorE );
}

void vfs_StdDevSimNormer::normalize( ebs_FloatArr& simArrA ) const
{
    const double mean = std::accumulate( simArrA.begin(), simArrA.end(), 0.0 ) / simArrA.size();
    const double deviation = std::sqrt( squares( simArrA, mean ) / simArrA.size() );
    if( deviation > 0 )
        scale( simArrA, factorE / deviation );
}

void vfs_SimNormerArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "arr = ", arrE );
}

void vfs_SimNormerArr::normalize( ebs_FloatArr& simArrA ) const
{
    for( const ebs_ObjectRef& normer : arrE )
        normer.object<vfs_SimNormer>().normalize( simArrA );
}

void vfs_WindowSimNormer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "min sim = ", minSimE );
    f( "max sim = ", maxSimE );
    f( "sim normer = ", simNormerE );
}

void vfs_WindowSimNormer::normalize( ebs_FloatArr& simArrA ) const
{
    if( !simNormerE )
        return;
    const float width = maxSimE - minSimE;
    const auto isInside = [this]( float simA ) { return minSimE <= simA && simA < maxSimE; };
    ebs_FloatArr inside;
    for( const float sim : simArrA )
        if( isInside( sim ) )
            inside.append( ( sim - minSimE ) / width );
    simNormerE.object<vfs_SimNormer>().normalize( inside );

    int32 next = 0;
    for( float& sim : simArrA )
        if( isInside( sim ) )
            sim = minSimE + width * inside[next++];
}

void vfs_RelatorSimNormerArrRelator::fields( ebs_Fields& f )
{
    evc_ArrRelator::fields( f );
    f.version( record(), 100 );
    f( "relator =    ", relatorE );
    f( "sim normer = ", simNormerE );
}

void vfs_RelatorSimNormerArrRelator::sim( const evc_Cue& cueA, const ebs_ObjectCollection& cueArrA,
                                          ebs_FloatArr& simArrA ) const
{
    if( relatorE )
    {
        const auto& relator = relatorE.object<evc_Relator>();
        simArrA.size( cueArrA.size() );
        for( int32 i = 0; i < simArrA.size(); ++i )
            simArrA[i] = relator.sim( cueA, evc_cueAt( cueArrA, i ) );
    }
    else
        evc_ArrRelator::sim( cueA, cueArrA, simArrA );
    if( simNormerE )
        simNormerE.object<vfs_SimNormer>().normalize( simArrA );
}
