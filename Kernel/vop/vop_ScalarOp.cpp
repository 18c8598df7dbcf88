#include "vop_ScalarOp.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ebs_Number.h"

void vop_LogitSclOp::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.optional( "factor =  ", factorE );
    f.optional( "offset =  ", offsetE );
    f.optional( "min out = ", minOutE );
    f.optional( "max out = ", maxOutE );
}

float vop_LogitSclOp::map( float valA ) const
{
    const float x = offsetE + valA * factorE;
    const double half = ( maxOutE - minOutE ) * 0.5;
    return float( half + ebs_tanhHalf( x ) * half + minOutE );
}

void vop_LinInterpSclOp::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    if( !f.text() )
    {
        f.value( keysE );
        f.value( valuesE );
    }
    else if( f.reading() )
        readPairs( f.in() );
    else
    {
        int32 size = keysE.size();
        f( "size = ", size );
        for( int32 i = 0; i < size; ++i )
        {
            f.value( keysE[i] );
            f.out().write( " --> " );
            f.value( valuesE[i] );
            f.out().write( "\n" );
        }
    }
    if( f.reading() )
        checkConsistency();
}

void vop_LinInterpSclOp::readPairs( esm_InStream& inA )
{
    const bool isBlock = inA.accept( "{" );
    int32 left = 0;
    if( !isBlock )
    {
        inA.expect( "size =" );
        left = inA.count( 1 );
    }
    keysE.size( 0 );
    valuesE.size( 0 );
    while( isBlock ? !inA.accept( "}" ) : left-- > 0 )
    {
        inA.read( keysE.append() );
        inA.expect( "-->" );
        inA.read( valuesE.append() );
    }
}

void vop_LinInterpSclOp::checkConsistency() const
{
    const char* const signature = "void vop_LinInterpSclOp::checkConsistency() const";
    if( keysE.size() != valuesE.size() )
        ert_raiseError( "%s:\nsize mismatch (%i vs. %i)", signature, keysE.size(), valuesE.size() );
    for( int32 i = 1; i < keysE.size(); ++i )
        if( !( keysE[i - 1] <= keysE[i] ) )
            ert_raiseError( "%s:\nkeys must be sorted in ascending manner", signature );
}

float vop_LinInterpSclOp::map( float valA ) const
{
    if( keysE.size() == 0 )
        return 0;
    // The last key that is not above the value.
    const auto next = std::partition_point( keysE.begin(), keysE.end(), [=]( float keyA ) { return keyA <= valA; } );
    const int32 i = std::max( int32( next - keysE.begin() ) - 1, 0 );
    if( i == keysE.size() - 1 || valA <= keysE[i] )
        return valuesE[i];
    const float share = ( valA - keysE[i] ) / ( keysE[i + 1] - keysE[i] );
    return float( double( share * valuesE[i + 1] ) + double( ( 1 - share ) * valuesE[i] ) );
}

void vop_RangeFlagOp::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    const bool isInside = f.text() && f.reading() && f.in().accept( "inside" );
    if( isInside || ( f.text() && f.reading() && f.in().accept( "outside" ) ) )
    {
        insideE = isInside;
        f.in().read( minE );
        f.in().expect( "-" );
        f.in().read( maxE );
        return;
    }
    f.block(
        [&]
        {
            f( "min =    ", minE );
            f( "max =    ", maxE );
            f( "inside = ", insideE );
        } );
}

void vop_ThrFlagOp::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    const bool isAbove = f.text() && f.reading() && f.in().accept( "above" );
    if( isAbove || ( f.text() && f.reading() && f.in().accept( "below" ) ) )
    {
        aboveE = isAbove;
        f.in().read( thrE );
        return;
    }
    f.block(
        [&]
        {
            f( "thr =   ", thrE );
            f( "above = ", aboveE );
        } );
}

void vop_LinSclMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "vec =  ", vecE );
            f( "offs = ", offsE );
        } );
}

float vop_LinSclMap::map( const ets_FloatVec& vecA ) const
{
    if( vecA.size() != vecE.size() )
        ert_raiseError( "%s:\ninput vector size (%i) deviates from expected size (%i)\n",
                        "float vop_LinSclMap::map( const ets_FloatVec& vecA ) const", vecA.size(), vecE.size() );
    return ebs_dotProduct( vecE.data(), vecA.data(), vecA.size() ) + offsE;
}

void vop_SclMapSclOpChnSclMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "scl map = ", sclMapE );
            f( "scl op =  ", sclOpE );
        } );
}

float vop_SclMapSclOpChnSclMap::map( const ets_FloatVec& vecA ) const
{
    const float score = sclMapE.object<ets_ScalarMap>().map( vecA );
    return sclOpE ? sclOpE.object<ets_ScalarOperator>().map( score ) : score;
}
