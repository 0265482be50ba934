import { request } from '../member';

export type ClientPhotoSize = 'thumbnail' | 'preview';

/** Progress photos of a client. */
export const clientMediaMembers = {
  clientMediaListPhotos: request<[clientId: string], readonly unknown[]>('clientMedia:listPhotos'),
  clientMediaLoadPhoto: request<[mediaId: string, size: ClientPhotoSize], string>(
    'clientMedia:loadPhoto',
  ),
};
