#include "vcr_ClustererCache.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "vcr_CueInfo.h"

#include <vector>

void vcr_ClustererCache::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "skip both clustered =     ", skip.bothClustered );
            f( "skip equal cluster id =   ", skip.equalClusterId );
            f( "skip unequal cluster id = ", skip.unequalClusterId );
            f( "rows =                    ", rowsE );
            f( "cached offset =           ", cachedOffsetE );
            f( "cached rows =             ", cachedRowsE );
            f( "cached values =           ", cachedValuesE );
            f( "merging =                 ", mergingE );
            f( "symmetric =               ", symmetricE );
            f( "data =                    ", dataE );
        } );
    if( !f.reading() )
        return;
    f.check( isSound(), "the rows do not fit together" );
    f.in().allows( int64( sizeof( ebs_ObjectRef ) ) * rowsE ); // which merging takes up
}

bool vcr_ClustererCache::isSound() const
{
    if( rowsE < 0 || cachedOffsetE < 0 || cachedRowsE < 0 || cachedRowsE > rowsE - cachedOffsetE )
        return false;
    if( dataE.size() != ( mergingE ? rowsE : cachedRowsE ) || ( mergingE && cachedOffsetE != 0 ) )
        return false;
    int32 held = 0;
    for( const ebs_ObjectRef& ref : dataE )
    {
        if( !ref )
            continue;
        const auto* const row = ref.as<vcr_IdxSimArr>();
        if( !row )
            return false;
        for( const vcr_IdxSim& pair : *row )
            if( pair.index < 0 || pair.index >= rowsE )
                return false;
        ++held;
    }
    return held == cachedRowsE && ( !symmetricE || isComplete() );
}

void vcr_ClustererCache::clear()
{
    const vcr_SkipRules rules = skip;
    free();
    skip = rules;
}

bool vcr_ClustererCache::isComplete() const
{
    return cachedOffsetE == 0 && cachedRowsE == rowsE && dataE.size() == rowsE &&
           std::all_of( dataE.begin(), dataE.end(), []( const ebs_ObjectRef& refA ) { return bool( refA ); } );
}

int64 vcr_ClustererCache::createRawCache( float thrA, const vcr_CueInfoBase& baseA, int32 rowOffsA, int32 rowsA )
{
    constexpr char function[] =
        "void vcr_ClustererCache::createRawCache( const vcr_CueInfoBase& baseA, int32 rowOffsA, int32 rowsA )";
    const int64 end = int64( rowOffsA ) + rowsA;
    if( rowOffsA < 0 || end > baseA.size() )
        ert_raiseError( "%s:\nrow range outside source data range\n", function );
    if( rowOffsA < cachedOffsetE || end - cachedOffsetE > cachedRowsE )
        ert_raiseError( "%s:\nrow range outside target data range\n", function );
    if( symmetricE )
        ert_raiseError( "%s:\nsymmetricE == true\n", function );

    int64 count = 0;
    vcr_IdxSimArr similar;
    for( int32 i = int32( end ) - 1; i >= rowOffsA; --i )
    {
        similar.size( 0 );
        skip.appendSimilar( baseA, i, 0, i, thrA, similar );
        dataE[i - cachedOffsetE] = similar;
        count += similar.size();
    }
    return count;
}

void vcr_ClustererCache::createPartialCache( float thrA, const vcr_CueInfoBase& baseA, int64 partIndexA, int64 partsA )
{
    if( partIndexA < 0 || partIndexA >= partsA )
        ert_raiseError( "%s:\npartIndexA (%lli) >= partsA (%lli)\n",
                        "void vcr_ClustererCache::createPartialCache( float thrA, const vcr_CueInfoBase& baseA, int64 "
                        "partIndexA, int64 partsA )",
                        partIndexA, partsA );
    // The rows grow toward the end: these bounds give each part as many pairs.
    const auto bound = [&]( int64 partA )
    { return ebs_toInt32( std::sqrt( double( partA ) / double( partsA ) ) * baseA.size() ); };
    clear();
    rowsE = baseA.size();
    cachedOffsetE = bound( partIndexA );
    cachedRowsE = bound( partIndexA + 1 ) - cachedOffsetE;
    dataE.size( cachedRowsE );
    createRawCache( thrA, baseA, cachedOffsetE, cachedRowsE );
}

// Makes room for all rows.
void vcr_ClustererCache::spread( int32 rowsA )
{
    if( cachedRowsE == 0 )
    {
        rowsE = rowsA;
        cachedOffsetE = 0;
    }
    ebs_ObjectArr data;
    data.size( rowsE );
    std::move( dataE.begin(), dataE.end(), data.begin() + cachedOffsetE );
    dataE.swap( data );
    cachedOffsetE = 0;
    mergingE = true;
}

void vcr_ClustererCache::mergeFrom( vcr_ClustererCache& partialCacheA )
{
    constexpr char function[] = "void vcr_ClustererCache::mergeFrom( vcr_ClustererCache& partialCacheA )";
    if( partialCacheA.rowsE == 0 )
        return;
    if( partialCacheA.symmetricE && !partialCacheA.isComplete() )
        ert_raiseError( "%s:\npartialCacheA is symmetric but not complete", function );
    if( !mergingE )
        spread( partialCacheA.rowsE );
    if( rowsE != partialCacheA.rowsE )
        ert_raiseError( "%s:\nRows size mismatch (rowsE = %i, partialCacheA.rows() = %i)\n", function, rowsE,
                        partialCacheA.rowsE );
    for( int32 i = 0; i < partialCacheA.dataE.size() && !symmetricE; ++i )
        if( partialCacheA.dataE[i] )
        {
            ebs_ObjectRef& row = dataE[i + partialCacheA.cachedOffsetE];
            cachedRowsE += !row;
            row = std::move( partialCacheA.dataE[i] );
        }
    if( partialCacheA.symmetricE )
    {
        symmetricE = true;
        cachedValuesE = partialCacheA.cachedValuesE;
    }
    partialCacheA.clear();
}

void vcr_ClustererCache::symmetrize()
{
    if( symmetricE )
        return;
    if( !isComplete() )
        ert_raiseError( "%s:\ncache is incomplete", "void vcr_ClustererCache::symmetrize()" );
    std::vector<vcr_IdxSimArr*> rows;
    for( ebs_ObjectRef& ref : dataE )
        rows.push_back( &ref.object<vcr_IdxSimArr>() );

    std::vector<int32> later( rows.size(), 0 );
    for( const vcr_IdxSimArr* const row : rows )
        for( const vcr_IdxSim& pair : *row )
            ++later[size_t( pair.index )];

    std::vector<int32> earlier, filled;
    cachedValuesE = 0;
    for( size_t i = 0; i < rows.size(); ++i )
    {
        earlier.push_back( rows[i]->size() );
        rows[i]->size( earlier[i] + later[i], true );
        cachedValuesE += rows[i]->size();
    }
    filled = earlier;
    for( size_t i = 0; i < rows.size(); ++i )
        for( int32 k = 0; k < earlier[i]; ++k )
        {
            const vcr_IdxSim& pair = ( *rows[i] )[k];
            const size_t other = size_t( pair.index );
            ( *rows[other] )[filled[other]++] = { int32( i ), pair.sim };
        }
    symmetricE = true;
}
