/*
 * Compares the columns of a patch with stored bit patterns and adds up a signed vote for each. The
 * fields() methods check that the arrays fit together, and the loops of activity() and votes()
 * depend on this, as they do not test bounds. The two loose features share looseFields() and
 * votes() and differ in the function that gathers their eight bits.
 */
#include "vbf_CoverFeatures.h"

#include "ebs_Fields.h"
#include "vbf_Bits.h"

static const char* const misfit = "the arrays of the feature do not fit together";

void vbf_CoverFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    patchFields( f );
    f( "ptn arr =         ", ptnArr );
    f( "tfc arr =         ", tfcArr );
    f( "activity factor = ", activityFactor );
    // Two entries of tfcArr make one pattern, which takes patchWidthE words. The product is formed
    // in 64 bits so that sizes from a file cannot overflow it.
    f.check( ptnArr.size() == int64( tfcArr.size() / 2 ) * patchWidthE, misfit );
}

float vbf_CoverFeature::activity( const uint32* patchA ) const
{
    int32 sum = 0;
    const int32* pattern = ptnArr.data();
    for( int32 i = 0; i + 1 < tfcArr.size(); i += 2 )
    {
        int32 differences = 0;
        // All 32 rows of a word are compared, whatever the patch height is. The pattern pointer
        // runs on from one pattern to the next.
        for( int32 x = 0; x < patchWidthE; ++x )
            differences += vbf_bitCount( patchA[x] ^ uint32( *pattern++ ) );
        sum += differences > tfcArr[i] ? -tfcArr[i + 1] : tfcArr[i + 1];
    }
    return float( sum ) * activityFactor;
}

void vbf_FullFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    patchFields( f, true );
    f( "mp arr =       ", mpArr );
    f( "thr arr =      ", thrArr );
    f( "ffc arr =      ", ffcArr );
    f.check( thrArr.size() == ffcArr.size() && mpArr.size() == 2 * int64( ffcArr.size() ) * patchWidthE, misfit );
}

float vbf_FullFeature::activity( const uint32* patchA ) const
{
    float sum = 0;
    const int32* pattern = mpArr.data();
    for( int32 i = 0; i < ffcArr.size(); ++i )
    {
        int32 differences = 0;
        // The mask removes differences that do not count: patch 1011, pattern 0010 and mask 0011
        // give 1001 & 0011 = 0001, so one difference.
        for( int32 x = 0; x < patchWidthE; ++x, pattern += 2 )
            differences += vbf_bitCount( ( patchA[x] ^ uint32( pattern[1] ) ) & uint32( pattern[0] ) );
        sum += thrArr[i] >= int16( differences ) ? ffcArr[i] : -ffcArr[i];
    }
    return sum;
}

void vbf_LooseFeature::looseFields( ebs_Fields& f, int32 columnsA )
{
    patchFields( f );
    f( "data =            ", data );
    f( "activity factor = ", activityFactor );
    f.check( data.size() % 3 == 0, misfit );
    // columnsA is how many columns a pattern spans. A 2x4 pattern also reads the next column, so
    // it may start at patchWidthE - 2 at the latest.
    for( int32 i = 0; i < data.size(); i += 3 )
        f.check( ( data[i] & 255 ) + columnsA <= patchWidthE, "a pattern is outside the patch" );
}

template<class Strip>
float vbf_LooseFeature::votes( const Strip& stripA ) const
{
    int32 sum = 0;
    for( int32 i = 0; i < data.size(); i += 3 )
    {
        // The casts to uint16 stop a negative short from spreading its sign into the high byte. A
        // place of 4611 = 18 * 256 + 3 is column 3, row 18.
        const uint32 place = uint16( data[i] ), pattern = uint16( data[i + 1] ), row = place >> 8;
        // A row from 32 on would make the shift undefined, so its strip counts as empty.
        const uint32 strip = row < 32 ? stripA( place & 255, row ) : 0;
        const int32 differences = vbf_bitCount( ( strip ^ pattern ) & 255 );
        sum += differences > int32( pattern >> 8 ) ? -data[i + 2] : data[i + 2];
    }
    return float( sum ) * activityFactor;
}

void vbf_Loose1x8Feature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    looseFields( f, 1 );
}
float vbf_Loose1x8Feature::activity( const uint32* patchA ) const
{
    return votes( [=]( uint32 columnA, uint32 rowA ) { return patchA[columnA] >> rowA; } );
}

void vbf_Loose2x4Feature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    looseFields( f, 2 );
}
float vbf_Loose2x4Feature::activity( const uint32* patchA ) const
{
    // Bits 0 to 3 come from the first column and bits 4 to 7 from the one to its right.
    return votes( [=]( uint32 columnA, uint32 rowA )
                  { return ( patchA[columnA] >> rowA & 15 ) | ( patchA[columnA + 1] >> rowA & 15 ) << 4; } );
}
