#pragma once

#include "ebs_Number.h"
#include "ebs_Object.h"
#include "ebs_String.h"

#include <algorithm>
#include <cmath>

// What the libraries of cascade features have in common. Each makes classes of its own of these parts, which are stored
// under its name.

class ebs_Fields;

// The pose and the tolerances for which a feature was trained, in degrees and pixels.
struct vde_PoseSpecs
{
    void poseFields( ebs_Fields& f );
    void rollBy( float angleA );
    void mirror( float angleA ); // 0: left and right, 90: top and bottom
    // How much of the feature's roll range lies in another one; below 0 when they are apart.
    float rollOverlap( float startA, float widthA ) const;
    bool covers( float tiltA, float panA, float rollA, float tolA ) const;

    float tilt = 0;
    float pan = 0;
    float roll = 0;
    float tiltDev = 0;
    float panDev = 0;
    float rollDev = 0;
    float transDev = 0;
    float scaleDev = 0;
};

// What cascades think of a patch so far. They add to it.
struct vde_Opinion
{
    void opinionFields( ebs_Fields& f );

    float activity = 0;
    uint32 stage = 0; // passed
    uint32 stages = 0;
    int32 status = 0; // what evaluate() returned
    float confidence = 0;
};

// A place in an image, with the tables of sums that belong to the image. It owns none of them.
struct vde_Patch
{
    void placeFields( ebs_Fields& f );
    bool moveBy( int32 dxA, int32 dyA, int32 sumsPerCornerA ); // false when that would leave the image
    void check( int32 widthA, int32 heightA ) const;           // fails unless a feature of that size can look at it

    int32 width = 0;
    int32 height = 0;
    int32 imgWidth = 0;
    int32 imgHeight = 0;
    int32 intWidth = 0; // from row to row of the tables
    int32 x = 0;
    int32 y = 0;
    const uint32* sums = nullptr; // at the patch
    const uint32* squares = nullptr;
};

// The sum over the whole patch, of the first channel.
template<class Patch>
float vde_patchSum( const Patch& patchA, const uint32* tableA )
{
    const int32 right = Patch::sumsPerCorner * patchA.width;
    const uint32* const bottom = tableA + patchA.height * patchA.intWidth;
    return float( tableA[0] - tableA[right] + bottom[right] - bottom[0] );
}

// 1 / the standard deviation of the patch, whose number of pixels invAreaA tells; 0 when it is flat, or its variance
// not above the least one.
template<class Patch>
float vde_invDev( const Patch& patchA, float invAreaA, float minVarianceA )
{
    const float mean = vde_patchSum( patchA, patchA.sums ) * invAreaA;
    const float variance = vde_patchSum( patchA, patchA.squares ) * invAreaA - mean * mean;
    return variance > std::max( minVarianceA, 0.0f ) ? float( 1 / std::sqrt( double( variance ) ) ) : 0;
}

bool vde_readPair( esm_InStream& inA, int32& firstA, int32& secondA ); // "(24,20)", if that comes next

// Judges patches stage by stage, so that most of them are rejected early. What a class does not offer fails with its
// name. Interface is the class that a library makes of it.
template<class Interface, class PatchT, class OpinionT, class SpecsT>
class vde_Feature : public ebs_Object
{
    K_OBJECT( vde_Feature )
    using Patch = PatchT;
    using Opinion = OpinionT;
    using Specs = SpecsT;
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<Interface>( &objectA ); }

    // By how many pixels a search may step.
    virtual int32 transStep() const { return ebs_toInt32( std::floor( 2.0 * specs().transDev ) ); }
    virtual int32 atoms() const { return refuse<int32>( "int32", "atoms() const" ); } // weak features
    virtual int32 stages() const { return refuse<int32>( "int32", "stages() const" ); }
    virtual int32 activeStages() const { return refuse<int32>( "int32", "activeStages() const" ); } // those in use
    virtual void activeStages( int32 ) { refuse<void>( "void", "activeStages( int32 stagesA )", "Function" ); }
    virtual void resetActiveStages() { refuse<void>( "void", "resetActiveStages()", "Function" ); } // all of them
    // The rate of false positives after so many stages.
    virtual float fpr( int32 ) const { return refuse<float>( "float", "fpr( int32 stagesA ) const" ); }
    virtual const Specs& specs() const
    {
        return refuse<const Specs&>( ebs_String( "const %s&", Specs::record().name() ).text(), "specs() const" );
    }
    virtual void specs( const Specs& )
    {
        ert_raiseError( "void %s::specs( const %s& specsA ) const:\ncannot set specs in %s", Interface::record().name(),
                        Specs::record().name(), classId().name() );
    }
    virtual int32 patchWidth() const { return refuse<int32>( "virtual int32", "patchWidth() const", "Function" ); }
    virtual int32 patchHeight() const { return refuse<int32>( "virtual int32", "patchHeight() const", "Function" ); }
    virtual void checkIntegrity() const { refuse<void>( "void", "checkIntegrity() const", "Function" ); }

    // On a patch that nobody has looked at: it is rejected if a feature adds nothing.
    static Opinion unjudged()
    {
        Opinion opinion;
        opinion.status = -1;
        return opinion;
    }
    virtual float activity( const Patch& patchA ) const = 0; // of all stages, without rejection
    // 0 when all stages are passed, 1 when the patch is accepted before, -1 when it is rejected. Some classes take over
    // 1 / the standard deviation of the patch, if it is known.
    virtual int32 evaluate( const Patch& patchA, Opinion& opinionA ) const = 0;
    virtual int32 evaluate( const Patch& patchA, float, Opinion& opinionA ) const
    {
        return evaluate( patchA, opinionA );
    }
    // Patches side by side, from this one on. The opinions begin afresh.
    virtual void evaluateRow( const Patch& patchA, int32 countA, Opinion* opinionsA ) const
    {
        Patch patch = patchA;
        for( int32 i = 0; i < countA; ++i )
        {
            patch.moveTo( patchA.x + i, patchA.y );
            opinionsA[i] = unjudged();
            evaluate( patch, opinionsA[i] );
        }
    }
    int32 evaluate( const Patch& patchA ) const
    {
        Opinion opinion = unjudged();
        return evaluate( patchA, opinion );
    }
    int32 evaluate( const Patch& patchA, float invDevA ) const
    {
        Opinion opinion = unjudged();
        return evaluate( patchA, invDevA, opinion );
    }

    virtual void roll( float angleA ) = 0;   // by quarter turns, up to 270 degrees either way
    virtual void mirror( float angleA ) = 0; // as that of the specs

private:
    template<class Result>
    [[noreturn]] Result refuse( const char* typeA, const char* functionA, const char* whatA = "function" ) const
    {
        ert_raiseError( "%s %s::%s:\n%s is not available in %s", typeA, Interface::record().name(), functionA, whatA,
                        classId().name() );
    }
};

template<class Interface, class PatchT, class OpinionT, class SpecsT>
const ebs_ClassId& vde_Feature<Interface, PatchT, OpinionT, SpecsT>::record()
{
    return Interface::record();
}
