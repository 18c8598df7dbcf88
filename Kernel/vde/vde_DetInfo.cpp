/*
 * Describes detections and thins out those that overlap. A detection has a corner and a scale in
 * uls, from which Box gets its extent for a given patch size. suppress() holds the one algorithm
 * for lists of vde_DetInfo and for parallel arrays; Detections and ParallelArrays adapt them to
 * it, and cut() then drops what it moved to the end. mergeOverlaps() groups in a similar way, but
 * leaves the detections as they are and returns an order and group sizes.
 */
#include "vde_DetInfo.h"

#include "ebs_Fields.h"

void vde_DetInfo::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "uls =  ", uls );
    f( "tilt = ", tilt );
    f( "pan =  ", pan );
    f( "roll = ", roll );
    f( "act =  ", act );
    f( "gdx =  ", gdx );
    f( "hit =  ", hit );
}

ets_Float3DVec vde_DetInfo::ulsToRect( const ets_Float3DVec& ulsA, int32 widthA, int32 heightA )
{
    // Half the patch is taken in whole pixels: a width of 25 counts as 12, so x = 10 at scale 2
    // gives 34. rectToUls() must round the same way, or going there and back would shift the
    // place.
    return { ulsA.x + ulsA.z * float( widthA >> 1 ), ulsA.y + ulsA.z * float( heightA >> 1 ), ulsA.z };
}
ets_Float3DVec vde_DetInfo::rectToUls( const ets_Float3DVec& centerA, int32 widthA, int32 heightA )
{
    return { centerA.x - centerA.z * float( widthA >> 1 ), centerA.y - centerA.z * float( heightA >> 1 ), centerA.z };
}

// What a detection covers.
struct Box
{
    Box( const ets_Float3DVec& ulsA, int32 widthA, int32 heightA )
        : xMin( ulsA.x ), yMin( ulsA.y ), xMax( ulsA.x + ulsA.z * float( widthA ) ),
          yMax( ulsA.y + ulsA.z * float( heightA ) )
    {
    }
    float area() const { return ( xMax - xMin ) * ( yMax - yMin ); }
    bool overlaps( const Box& boxA, float thrA ) const
    {
        // Without the limit at 0, two boxes apart in both directions would have two negative
        // extents, and their product would look like an overlap.
        const float width = std::max( std::min( xMax, boxA.xMax ) - std::max( xMin, boxA.xMin ), 0.0f );
        const float height = std::max( std::min( yMax, boxA.yMax ) - std::max( yMin, boxA.yMin ), 0.0f );
        // The smaller box is the measure, so a small one wholly within a large one overlaps fully,
        // however much their sizes differ.
        return width * height > thrA * std::min( area(), boxA.area() );
    }

    float xMin, yMin, xMax, yMax;
};

// Brings the strongest items to the front, each in place of those that it absorbs. Returns how many are left. Items
// have uls( i ), act( i ), swap( i, j ) and absorb( i, j ), which is false when i must leave j alone.
template<class Items>
static int32 suppress( Items itemsA, int32 sizeA, float thrA, int32 widthA, int32 heightA )
{
    int32 size = sizeA;
    // The common area cannot exceed the smaller box, so no pair would pass such a threshold.
    if( thrA >= 1 )
        return size;
    for( int32 i = 0; i < size - 1; ++i )
    {
        int32 strongest = i;
        for( int32 j = i + 1; j < size; ++j )
            if( itemsA.act( j ) > itemsA.act( strongest ) )
                strongest = j;
        itemsA.swap( i, strongest );

        const Box box( itemsA.uls( i ), widthA, heightA );
        // Going backwards, the item that swap() brings to j from the end has been compared with i
        // already. Going forwards, it would be skipped.
        for( int32 j = size - 1; j > i; --j )
            if( box.overlaps( Box( itemsA.uls( j ), widthA, heightA ), thrA ) && itemsA.absorb( i, j ) )
                itemsA.swap( j, --size );
    }
    return size;
}

// Keeps the block: detections come and go with every image.
template<class Arr>
static void cut( Arr& arrA, int32 sizeA )
{
    arrA.exactSize( false );
    arrA.size( sizeA );
}

struct Detections
{
    const ets_Float3DVec& uls( int32 indexA ) const { return arr[indexA].uls; }
    float act( int32 indexA ) const { return arr[indexA].act; }
    void swap( int32 index1A, int32 index2A ) const
    {
        // The indices are equal when the strongest is in front already, or the absorbed item is
        // the last one.
        if( index1A != index2A )
            std::swap( arr[index1A], arr[index2A] );
    }
    bool absorb( int32 indexA, int32 weakerA ) const
    {
        vde_DetInfo& info = arr[indexA];
        const vde_DetInfo& weaker = arr[weakerA];
        if( samePose && ( info.tilt != weaker.tilt || info.pan != weaker.pan ) )
            return false;
        // Hits add up just for equal gdx and roll: 3 and 2 become 5. With another gdx or roll the
        // weaker one is still dropped, but its hits are lost.
        if( info.gdx == weaker.gdx && info.roll == weaker.roll )
            info.hit += weaker.hit;
        return true;
    }

    // A reference, so that suppress(), which takes its items by value, still changes the caller's
    // list.
    vde_DetInfoArr& arr;
    bool samePose;
};

// Moves the entries of two or three arrays together, so that an index means the same detection in
// each. actArr and extraArr, if there is one, must be as long as ulsArr, whose size is used for
// all.
struct ParallelArrays
{
    const ets_Float3DVec& uls( int32 indexA ) const { return ulsArr[indexA]; }
    float act( int32 indexA ) const { return actArr[indexA]; }
    void swap( int32 index1A, int32 index2A ) const
    {
        std::swap( ulsArr[index1A], ulsArr[index2A] );
        std::swap( actArr[index1A], actArr[index2A] );
        if( extraArr )
            std::swap( ( *extraArr )[index1A], ( *extraArr )[index2A] );
    }
    bool absorb( int32, int32 ) const { return true; }

    ets_Float3DVecArr& ulsArr;
    ebs_FloatArr& actArr;
    ebs_FloatArr* extraArr;
};

void vde_DetInfoArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.list( *this );
}

ebs_IntArr vde_DetInfoArr::sortIndex( int32 modeA ) const
{
    ebs_FloatArr acts;
    acts.size( size() );
    std::transform( begin(), end(), acts.begin(), []( const vde_DetInfo& infoA ) { return infoA.act; } );
    return acts.sortIndex( acts, modeA );
}

int32 vde_DetInfoArr::pruneByHits( int32 minHitsA )
{
    // A detection with exactly minHitsA hits stays, and the order of the rest is kept. As
    // suppression adds hits, pruning before it counts fewer than pruning after it.
    const auto isWeak = [=]( const vde_DetInfo& infoA ) { return infoA.hit < minHitsA; };
    cut( *this, int32( std::remove_if( begin(), end(), isWeak ) - begin() ) );
    return size();
}

int32 vde_DetInfoArr::suppressOverlaps( float thrA, int32 widthA, int32 heightA )
{
    cut( *this, suppress( Detections{ *this, false }, size(), thrA, widthA, heightA ) );
    return size();
}
int32 vde_DetInfoArr::suppressOverlapsSamePose( float thrA, int32 widthA, int32 heightA )
{
    cut( *this, suppress( Detections{ *this, true }, size(), thrA, widthA, heightA ) );
    return size();
}

// Puts the groups one after another in orderA, each led by its strongest detection. Sizes 3, 1
// mean that the first three indices form a group and the fourth stands alone.
int32 vde_DetInfoArr::mergeOverlaps( float thrA, int32 widthA, int32 heightA, ebs_IntArr& orderA,
                                     ebs_IntArr& groupSizeA ) const
{
    orderA.size( size() );
    orderA.fillIndex();
    groupSizeA.size( size() );
    int32 groups = 0;
    // i moves on within the body, by at least the leader, so the loop ends; an empty list gives 0
    // groups.
    for( int32 i = 0; i < size(); ++groups )
    {
        const int32 first = i;
        int32 strongest = i;
        for( int32 k = i + 1; k < size(); ++k )
            if( ( *this )[orderA[k]].act > ( *this )[orderA[strongest]].act )
                strongest = k;
        std::swap( orderA[i++], orderA[strongest] );

        const Box box( ( *this )[orderA[first]].uls, widthA, heightA );
        // The front of the rest, from i on, takes the members; what goes back to k has failed the
        // test already. Members are compared with the leader alone, so two of them need not
        // overlap each other.
        for( int32 k = i; k < size(); ++k )
            if( box.overlaps( Box( ( *this )[orderA[k]].uls, widthA, heightA ), thrA ) )
                std::swap( orderA[k], orderA[i++] );
        groupSizeA[groups] = i - first;
    }
    // There cannot be more groups than detections, so the array was sized for that many and is
    // shortened now.
    cut( groupSizeA, groups );
    return groups;
}

static int32 suppressOverlaps( const ParallelArrays& arraysA, float thrA, int32 widthA, int32 heightA )
{
    const int32 size = suppress( arraysA, arraysA.ulsArr.size(), thrA, widthA, heightA );
    cut( arraysA.ulsArr, size );
    cut( arraysA.actArr, size );
    if( arraysA.extraArr )
        cut( *arraysA.extraArr, size );
    return size;
}
int32 vde_suppressOverlaps( float thrA, int32 widthA, int32 heightA, ets_Float3DVecArr& ulsArrA, ebs_FloatArr& actArrA )
{
    return suppressOverlaps( { ulsArrA, actArrA, nullptr }, thrA, widthA, heightA );
}
int32 vde_suppressOverlaps( float thrA, int32 widthA, int32 heightA, ets_Float3DVecArr& ulsArrA, ebs_FloatArr& actArrA,
                            ebs_FloatArr& extraArrA )
{
    return suppressOverlaps( { ulsArrA, actArrA, &extraArrA }, thrA, widthA, heightA );
}
