// Turns the class list of a module into its table of class ids, the records of the classes and the create function.
// The module's x_lib.cpp says
//
//     #define K_LIBRARY est
//     #define K_TYPE 12
//     #include "ebs_ClassList.h"
//     K_START( est_initLibrary, ets_initLibrary )      // the start function, and those of the libraries it needs
//
// (or vbs_ClassList.h, in the vision branch)
//
// and est_classes.def holds the headers of the classes and a row for each, the number being its place in the table.
// Models are stored with K_TYPE, the numbers and the names, so these never change: new classes come last.
//
//     K_CLASS( 17, est_GaussianKernel, ets_ScalarRelation )    created by id; its base as registered
//     K_ABSTRACT( 8, est_Kalman, ebs_Object )                  a class that data cannot create
//     K_NAME( 4, "est_PCAResult", "est_NoClass" )              a name only: values, and classes that are not built
//     K_UNREADY( 2, vmm_LogSizeSimMap, vmm_ModelSimMap )       created, but not to be stored before it is filled
//     K_TERSE( est_Kalman )                                    refuses strangers without a blank before the colon
//
// Headers include no file twice, so the list can be read once for each purpose.

#include "ebs_ClassId.h"
#include "ebs_Object.h"
#include "esm_InStream.h"

#include <type_traits>

template<class C>
constexpr bool k_isTerse = false;
#define K_TERSE( C )                                                                                                   \
    class C;                                                                                                           \
    template<>                                                                                                         \
    constexpr bool k_isTerse<C> = true;
#include "ebs_ClassHeaders.h"
#define K_CREATE K_JOIN( K_LIBRARY, _create )

// The class that declares a member function, also when another one inherits it.
template<class C>
C* k_owner( void ( C::* )( ebs_Fields& ) );
template<class C>
C* k_owner( esm_InStream& (C::*)(esm_InStream&));
template<class C>
using k_FieldsOwner = std::remove_pointer_t<decltype( k_owner( &C::fields ) )>;
template<class C>
using k_ReadOwner = std::remove_pointer_t<decltype( k_owner( &C::read ) )>;

template<class C>
constexpr bool k_hasFields = std::is_same_v<k_FieldsOwner<C>, C>;
template<class C>
constexpr bool k_readsByHand =
    !std::is_same_v<k_ReadOwner<C>, ebs_Object> && std::is_same_v<k_FieldsOwner<k_ReadOwner<C>>, ebs_Object>;

template<class C, class RegisteredBase>
constexpr void k_checkClass()
{
    static_assert( std::is_same_v<typename C::Self, C>, "the class needs a K_OBJECT of its own" );
    static_assert( std::is_base_of_v<RegisteredBase, C>, "the class does not derive from its registered base" );
    static_assert( !k_hasFields<C> || !k_readsByHand<C>, "the base reads by hand and would miss these fields()" );
}

template<class C>
constexpr void k_checkStoredForm()
{
    static_assert( k_hasFields<C> || k_readsByHand<C> || std::is_same_v<k_ReadOwner<C>, C>,
                   "the class needs its own fields() or read()" );
}

#define K_CLASS( index, C, B ) { K_TYPE << 12 | index, #C, #B, k_isTerse<C> },
#define K_ABSTRACT K_CLASS
#define K_NAME( index, name, baseName ) { K_TYPE << 12 | index, name, baseName },
#define K_UNREADY K_CLASS
static ebs_ClassId classTable[] = {
#include K_CLASSES
};
#undef K_CLASS
#undef K_NAME

#define K_CLASS( index, C, B )                                                                                         \
    const ebs_ClassId& C::record()                                                                                     \
    {                                                                                                                  \
        k_checkClass<C, B>();                                                                                          \
        return classTable[index];                                                                                      \
    }
#define K_NAME( index, name, baseName )
#include K_CLASSES
#undef K_CLASS
#undef K_ABSTRACT

ebs_Object* K_CREATE( uint32 classIdA )
{
    switch( classIdA )
    {
#define K_CLASS( index, C, B )                                                                                         \
    case K_TYPE << 12 | index:                                                                                         \
        k_checkStoredForm<C>();                                                                                        \
        return new C;
#define K_ABSTRACT( index, C, B )
#include K_CLASSES
    }
    ebs_refuseCreation( K_STRING( K_CREATE ), classTable, std::size( classTable ), classIdA );
}
#undef K_CLASS
#undef K_UNREADY
#undef K_ABSTRACT
#undef K_NAME

#ifndef K_REGISTER
#define K_REGISTER ebs_registerLib
#endif

#define K_START( function, ... )                                                                                       \
    void function()                                                                                                    \
    {                                                                                                                  \
        static bool isStarted = false;                                                                                 \
        if( isStarted )                                                                                                \
            return;                                                                                                    \
        isStarted = true;                                                                                              \
        for( const auto startNeeded : { __VA_ARGS__ } )                                                                \
            startNeeded();                                                                                             \
        K_REGISTER( K_TYPE, classTable, std::size( classTable ), K_CREATE );                                           \
    }
