#pragma once

#include "ebs_ObjectList.h"
#include "ebs_String.h"

// An object that the modules of a list find under its name.
class epi_SharedItem : public ebs_Object
{
    K_OBJECT( epi_SharedItem )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<epi_SharedItem>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void collectivate() override { sharedRefE.collectivate(); }
    void free() override { *this = epi_SharedItem(); }

    const ebs_String& name() const { return nameE; }
    const ebs_ObjectPtr& sharedObject() const { return sharedRefE.pointer(); }

private:
    ebs_String nameE;
    ebs_String maintenanceNameE;
    ebs_ObjectRef sharedRefE;
};

class epi_SharedItemManager : public ebs_Object
{
    K_OBJECT( epi_SharedItemManager )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<epi_SharedItemManager>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void collectivate() override { sharedItemListE.collectivate(); }
    void free() override { sharedItemListE.free(); }

    int32 index( const ebs_String& nameA ) const; // of the first item of that name; -1 when there is none
    const epi_SharedItem& item( int32 indexA ) const { return sharedItemListE[indexA].object<epi_SharedItem>(); }

private:
    ebs_ObjectList sharedItemListE;
};
