#pragma once

#include "ebs_DataCarrier.h"
#include "ebs_ObjectSet.h"
#include "ebs_String.h"
#include "epi_Names.h"

class eim_ByteImage;
class eim_Image;
class eim_ImagePtr;
class eim_ImageInfo;
class ets_FloatRect;

// What processing modules hand to one another: an image with all that is found out about it, as records under the ids
// of epi_DCRID. A carrier is cheap to pass on. Made from or assigned from another carrier, it shares the other's
// records, and what one sets the other has too; clone(), copy() and the assignment from an ebs_Object copy them,
// without the temporary ones.
//
// An object may stand in several record sets. So it is read as a constant, and what a carrier gives out to be written
// to stands in its own set alone: nobody else's picture changes. epi_Module.h shows how modules use this.
class epi_CommonDCR : public ebs_DataCarrier
{
    K_IDENTITY( epi_CommonDCR, ebs_DataCarrier )
    epi_CommonDCR();
    epi_CommonDCR( const epi_CommonDCR& otherA );
    epi_CommonDCR& operator=( const epi_CommonDCR& otherA );
    ebs_DataCarrier& operator=( const ebs_DataCarrier& dataCarrierA ) override;
    ebs_Object& operator=( const ebs_Object& objectA ) override;
    ebs_Object& copy( const ebs_Object& objectA ) override;
    void share( const epi_CommonDCR& otherA );
    void fields( ebs_Fields& f ) override;
    void free() override; // the others keep the records

    void newRecordSet();
    void separate();              // goes on with the same objects in a record set of its own
    epi_CommonDCR branch() const; // such a carrier, approved: for a module within a module
    ebs_ObjectSet& records() { return *recordsE; }
    const ebs_ObjectSet& records() const { return *recordsE; }
    void setApproved( bool approvedA ) { statusE.mask( approved, approvedA ); }
    void markCurrentNumbering(); // the ids of the records are those of epi_DCRID

    // Reading. object() and record() fail when there is none, record() also when it is of another class; find() gives
    // none instead. hold() keeps the object when another one takes its place.
    bool contains( uint32 idA ) const { return records().contains( int32( idA ) ); }
    const ebs_Object& object( uint32 idA ) const { return record<ebs_Object>( idA ); }
    template<class T>
    const T& record( uint32 idA ) const
    {
        return records().objectRef( int32( idA ) ).object<T>();
    }
    template<class T>
    const T* find( uint32 idA ) const
    {
        return contains( idA ) ? records().objectRef( int32( idA ) ).as<T>() : nullptr;
    }
    template<class T>
    ert_TmplPtr<const T> hold( uint32 idA ) const
    {
        return &record<T>( idA );
    }

    // Writing. create() begins a new object; with a new epi_MAIN_BYTE_IMAGE, epi_MAIN_UV_IMAGE goes, which belonged to
    // the old one. change() goes on with the object that is there, and fails as record() does. set() goes on with it if
    // it is of exactly that class, and begins a new one otherwise. Where others hold it, both go on with a copy.
    template<class T>
    T& create( uint32 idA )
    {
        return *ebs_as<T>( &create( idA, T::record() ) );
    }
    ebs_Object& create( uint32 idA, const ebs_ClassId& cidA );
    template<class T>
    T& change( uint32 idA )
    {
        record<T>( idA ); // must be there
        return *ebs_as<T>( &own( idA ) );
    }
    template<class T>
    T& set( uint32 idA )
    {
        return *ebs_as<T>( &set( idA, T::record() ) );
    }
    ebs_Object& set( uint32 idA, const ebs_ClassId& cidA );
    ebs_Object& set( uint32 idA, const ebs_Object& objectA ); // as create(), a copy of it
    ebs_ObjectRef& set( uint32 idA );                         // the place of the record, to share an object
    void remove( uint32 idA ) { records().remove( int32( idA ) ); }

    // Single values. They fail when nothing tells them; some stand in the image information too.
    int32 trackID() const;
    int32 imageID() const;
    int32 imageNr() const;
    const ebs_String& imageTag() const;
    const ets_FloatRect& boundingBox() const;
    float confidence() const;
    double acquisitionTime() const;
    void imageID( int32 idA );
    void imageTag( const ebs_String& tagA );
    void confidence( float confidenceA );
    void acquisitionTime( double timeA );

private:
    ebs_ObjectRef& renew( uint32 idA );
    ebs_Object& own( uint32 idA );
    void readOldLayout( ebs_Fields& f );

    ebs_ObjectSetPtr recordsE;
};

// Puts an image into a carrier and approves it. The first form shares the image, the second copies it.
epi_CommonDCR& operator>>( const eim_ImagePtr& imagePtrA, epi_CommonDCR& commonDCRA );
epi_CommonDCR& operator>>( const eim_Image& imageA, epi_CommonDCR& commonDCRA );

// The image of a carrier for detectors: the grey one, or with its chrominance if there is any. The pixels are shared.
ert_TmplPtr<const eim_Image> epi_carrierImage( const epi_CommonDCR& commonDCRA, bool allowColorA );

// The place for a result that shows the same as the image under inIdA, in other shades. Where it takes the place of
// that image, the colours stay.
eim_ByteImage& epi_shadedImage( epi_CommonDCR& commonDCRA, uint32 inIdA, uint32 outIdA );

void epi_removeResultRecords( ebs_ObjectSet& recordsA ); // all that is known about one detected object
void epi_removeTemporaryRecords( ebs_ObjectSet& recordsA );
