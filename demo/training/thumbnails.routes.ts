/*
 * Lets staff set the picture of an exercise that belongs to their company, and tells them that the
 * shared catalogue's media cannot be edited. The picture must already be among `files`; the
 * request only names its id, and `withThumbnail` works it into the exercise's list of media.
 */
import { isRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { badRequest, forbidden, notFound } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** A leading video takes the picture as its poster; otherwise the picture leads the list. */
function withThumbnail(stored: unknown, media_id: string) {
  const refs = jsonList(stored).filter(isRecord);
  const [first, ...rest] = refs;
  // Given a video and an image, the list stays at two and the video gets the poster. Given one
  // image, it grows to two, with the new picture in front.
  const next =
    first?.type === 'video'
      ? [{ ...first, thumbnail_url: media_id }, ...rest]
      : [{ type: 'image', media_id }, ...refs];
  // Roles and positions are set anew for the whole list, so exactly one entry is primary, whatever
  // was stored.
  return next.map((ref, sort_order) => ({
    ...ref,
    role: sort_order === 0 ? 'primary' : 'gallery',
    sort_order,
  }));
}

export const routes: RouteFamily = ({ database, reach, files, syncRows }) => [
  // The catalogue is shared by all companies.
  route('GET /api/v2/staff/exercises/capabilities', ({ caller }) => {
    reach.assert(caller, 'view', 'exercises');
    return json({ catalog_media_editable: false });
  }),

  route('PUT /api/v2/staff/exercises/:id/thumbnail', ({ request, params, caller }) => {
    const company = reach.company(caller);
    const { id, company_id, user_id, j_media_refs } = reach.row(caller, 'exercises', params.id);
    if (user_id || company_id !== company) throw forbidden('Not an exercise of the company');
    const file = files.get(nonEmptyText(request.json(), 'media_id'));
    // A file of another company gets the same answer as one that does not exist.
    if (!file || file.companyId !== company) throw notFound('Medium');
    if (!file.type.startsWith('image/')) throw badRequest('The thumbnail must be an image');
    const row = database.write('exercises', {
      id,
      j_media_refs: withThumbnail(j_media_refs, file.id),
    });
    return json(syncRows.of({ exercises: [row] }));
  }),
];
