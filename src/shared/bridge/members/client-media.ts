/*
 * Types the two calls behind a client's progress photos: one lists the records, and the other
 * loads a single picture in a chosen size.
 */
import { request } from '../member';

export type ClientPhotoSize = 'thumbnail' | 'preview';

export interface ClientPhoto {
  readonly id: string;
  /**
   * `clientMediaLoadPhoto` takes this id and not `id`; both are strings, so the compiler accepts
   * either.
   */
  readonly media_id: string;
  readonly pose: string;
  readonly caption: string | null;
  readonly captured_at: string;
  readonly weight_kg_snapshot: number | null;
  readonly body_fat_pct_snapshot: number | null;
}

/** Progress photos of a client. */
export const clientMediaMembers = {
  clientMediaListPhotos: request<[clientId: string], readonly ClientPhoto[]>(
    'clientMedia:listPhotos',
  ),
  clientMediaLoadPhoto: request<[mediaId: string, size: ClientPhotoSize], string>(
    'clientMedia:loadPhoto',
  ),
};
