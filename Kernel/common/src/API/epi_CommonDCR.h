#pragma once

#include "ebs_DataCarrier.h"
#include "ebs_ObjectSet.h"
#include "ebs_String.h"
#include "epi_Names.h"

class eim_Image;
class eim_ImagePtr;
class eim_ImageInfo;
class ets_FloatRect;

// What processing modules hand to one another: an image with all that is found out about it, as records under the ids
// of epi_DCRID. A carrier is cheap to pass on. Made from or assigned from another carrier, it shares the other's
// records; clone(), copy() and the assignment from an ebs_Object copy them, without the temporary ones.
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
    ebs_ObjectSet& records() { return *recordsE; }
    const ebs_ObjectSet& records() const { return *recordsE; }
    void setApproved( bool approvedA ) { statusE.mask( approved, approvedA ); }

    // Records. object() and record() fail when there is none, record() also when it is of another class. What find()
    // returns is none instead.
    bool contains( uint32 idA ) const { return records().contains( int32( idA ) ); }
    const ebs_Object& object( uint32 idA ) const { return record<ebs_Object>( idA ); }
    ebs_Object& object( uint32 idA ) { return record<ebs_Object>( idA ); }
    template<class T>
    const T& record( uint32 idA ) const
    {
        return records().objectRef( int32( idA ) ).object<T>();
    }
    template<class T>
    T& record( uint32 idA )
    {
        return records().objectRef( int32( idA ) ).object<T>();
    }
    template<class T>
    const T* find( uint32 idA ) const
    {
        return contains( idA ) ? records().objectRef( int32( idA ) ).as<T>() : nullptr;
    }
    template<class T>
    T* find( uint32 idA )
    {
        return contains( idA ) ? records().objectRef( int32( idA ) ).as<T>() : nullptr;
    }
    // As record(), for a module that sets another record meanwhile: both ids may be the same.
    template<class T>
    ert_TmplPtr<T> hold( uint32 idA ) const
    {
        return const_cast<T*>( &record<T>( idA ) );
    }
    // The record, which is the old one only if it is of exactly that class.
    ebs_ObjectRef& set( uint32 idA );
    ebs_Object& set( uint32 idA, const ebs_ClassId& cidA );
    ebs_Object& set( uint32 idA, const ebs_Object& objectA ); // a copy of it
    template<class T>
    T& set( uint32 idA )
    {
        return *ebs_as<T>( &set( idA, T::record() ) );
    }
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
    void convertOldRecords( bool hasOldIdsA );

    ebs_ObjectSetPtr recordsE;
};

// Puts an image into a carrier and approves it. The first form shares the image, the second copies it.
epi_CommonDCR& operator>>( const eim_ImagePtr& imagePtrA, epi_CommonDCR& commonDCRA );
epi_CommonDCR& operator>>( const eim_Image& imageA, epi_CommonDCR& commonDCRA );

// The image of a carrier for detectors: the grey one, or with its chrominance if there is any. The pixels are shared.
eim_ImagePtr epi_carrierImage( const epi_CommonDCR& commonDCRA, bool allowColorA );

void epi_removeResultRecords( ebs_ObjectSet& recordsA ); // all that is known about one detected object
void epi_removeTemporaryRecords( ebs_ObjectSet& recordsA );
