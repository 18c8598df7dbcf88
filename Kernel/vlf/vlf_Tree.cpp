/*
 * Judges a patch by walking down a binary tree. Each branch adds the activity of its own feature
 * to the opinion that it was given, compares the sum with its threshold and hands the same opinion
 * to the side it chose, until a side holds no feature. The tree starts the walk at its root and
 * keeps its own specs, which it turns together with the root.
 */
#include "vlf_Tree.h"

#include "ebs_Fields.h"

static void checkFeature( ebs_Fields& f, const ebs_ObjectRef& refA )
{
    // A null reference passes, since a missing side only ends the walk.
    f.check( !refA || refA.as<vlf_Feature>(), "a tree holds features" );
}

void vlf_Branch::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "eval = ", evalE );
    f( "thr =  ", thrE );
    f( "pos =  ", posE );
    f( "neg =  ", negE );
    for( const ebs_ObjectRef* const ref : { &evalE, &posE, &negE } )
        checkFeature( f, *ref );
}

float vlf_Branch::activity( const vlf_Patch& patchA ) const
{
    vlf_Opinion opinion;
    evaluate( patchA, opinion );
    return opinion.activity;
}

int32 vlf_Branch::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const
{
    // With nothing to evaluate the branch has no say: the opinion and its status stay as they
    // came.
    if( !evalE )
        return opinionA.status;
    opinionA.activity += eval().activity( patchA );
    opinionA.confidence = opinionA.activity;
    // The sum decides, not the last summand. A sum of 3 at threshold 3 gives 0 and goes to posE,
    // at threshold 3.5 it gives -1 and goes to negE. If that side is empty, this status is the
    // result.
    opinionA.status = opinionA.activity < thrE ? -1 : 0;
    const auto* const next = ( opinionA.status ? negE : posE ).as<vlf_Feature>();
    return next ? next->evaluate( patchA, opinionA ) : opinionA.status;
}

void vlf_Branch::roll( float angleA )
{
    // Both sides turn along with the feature that chooses between them, so that the whole subtree
    // keeps looking for the same pattern.
    for( ebs_ObjectRef* const ref : { &evalE, &posE, &negE } )
        if( auto* const feature = ref->as<vlf_Feature>() )
            feature->roll( angleA );
}
void vlf_Branch::mirror( float angleA )
{
    for( ebs_ObjectRef* const ref : { &evalE, &posE, &negE } )
        if( auto* const feature = ref->as<vlf_Feature>() )
            feature->mirror( angleA );
}

void vlf_Tree::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "root =  ", rootE );
    f( "specs = ", specsE );
    checkFeature( f, rootE );
}

float vlf_Tree::activity( const vlf_Patch& patchA ) const
{
    vlf_Opinion opinion = unjudged();
    evaluate( patchA, opinion );
    return opinion.activity;
}
int32 vlf_Tree::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const
{
    const auto* const root = rootE.as<vlf_Feature>();
    return root ? root->evaluate( patchA, opinionA ) : 0;
}

void vlf_Tree::roll( float angleA )
{
    auto* const root = rootE.as<vlf_Feature>();
    // Without a root the specs stay as they are, too.
    if( !root )
        return;
    root->roll( angleA );
    specsE.rollBy( angleA );
}
void vlf_Tree::mirror( float angleA )
{
    auto* const root = rootE.as<vlf_Feature>();
    if( !root )
        return;
    root->mirror( angleA );
    specsE.mirror( angleA );
}
