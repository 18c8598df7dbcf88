#pragma once

#include "ert_TmplPtr.h"

// An image within an image. It can be shared with others, but copying the image around it copies its pixels.
template<class Image>
class eim_Plane
{
public:
    eim_Plane() { free(); }
    eim_Plane( const eim_Plane& planeA ) : eim_Plane() { *this = planeA; }
    eim_Plane& operator=( const eim_Plane& planeA )
    {
        *imageE = *planeA.imageE;
        return *this;
    }
    void share( const ert_TmplPtr<Image>& imageA ) { imageE = imageA; }
    void free() { imageE.adopt( new Image ); }

    Image& operator*() const { return *imageE; }
    Image* operator->() const { return imageE; }
    const ert_TmplPtr<Image>& ptr() const { return imageE; }

private:
    ert_TmplPtr<Image> imageE;
};
