import { createContext, useContext } from 'react';

/** The client's: a photo is of the day on which they took it, as is the weight beside it. */
export const PhotoZone = createContext<string | undefined>(undefined);

export const usePhotoZone = () => useContext(PhotoZone);
