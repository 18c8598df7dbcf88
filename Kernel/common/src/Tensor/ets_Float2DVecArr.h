/*
 * Declares storable arrays of vectors and matrices. Each class joins two bases: ert_TmplArr holds
 * the elements, and ebs_Object gives identity, reading and freeing. The import() overloads replace
 * the contents with converted elements of another array type, and convert() offers the same
 * conversions for an object whose type is known only at run time.
 */
#pragma once

#include "ebs_Object.h"
#include "ert_TmplArr.h"
#include "ets_Float3DMat.h"

// The import() signatures refer to these two before they are defined.
class ets_Float3DVecArr;
class ets_Int2DVecArr;

// Lists of points, of index triples and of rotations.
class ets_Float2DVecArr : public ert_TmplArr<ets_Float2DVec>, public ebs_Object
{
    K_OBJECT( ets_Float2DVecArr )
    ets_Float2DVecArr() = default;
    // Explicit, because z is dropped.
    explicit ets_Float2DVecArr( const ets_Float3DVecArr& arrA ) { import( arrA ); }
    void fields( ebs_Fields& f ) override;
    // Ties the freeing of the object to the clearing of the elements.
    void free() override { clear(); }
    void import( const ets_Int2DVecArr& arrA );
    void import( const ets_Float3DVecArr& arrA ); // x and y
    using ebs_Object::operator==;
    // The using line above keeps the == of the base visible, which this overload would hide.
    bool operator==( const ets_Float2DVecArr& arrA ) const; // point by point

protected:
    bool convert( const ebs_Object& objectA );
};

class ets_Float3DVecArr : public ert_TmplArr<ets_Float3DVec>, public ebs_Object
{
    K_OBJECT( ets_Float3DVecArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};

class ets_Float3DMatArr : public ert_TmplArr<ets_Float3DMat>, public ebs_Object
{
    K_OBJECT( ets_Float3DMatArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};

class ets_Int2DVecArr : public ert_TmplArr<ets_Int2DVec>, public ebs_Object
{
    K_OBJECT( ets_Int2DVecArr )
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override; // old data have no identity
    void free() override { clear(); }
    // The way back through ets_Float2DVecArr::import() does not restore the fractions.
    void import( const ets_Float2DVecArr& arrA ); // toward zero
};

class ets_Int3DVecArr : public ert_TmplArr<ets_Int3DVec>, public ebs_Object
{
    K_OBJECT( ets_Int3DVecArr )
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override; // as above
    void free() override { clear(); }
};

using ets_Double2DVecArr = ert_TmplArr<ets_Double2DVec>;
