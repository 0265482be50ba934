/*
 * Lists, saves and deletes the annotations of a video. Each route begins with `videoOf`, which
 * checks the actor and the file, and the two changing routes then ask `changeable` whether the
 * caller may touch the stored entry. Saving compares revisions before it writes, so an edit based
 * on an old state is refused.
 */
import { parseAnnotation } from '@shared/media/video-annotation';
import { Collection, type Entry } from '../company/collection';
import { badRequest, forbidden, notFound, Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { type Call, route } from '../http/routes';
import { type Caller, holdsOne } from '../people/caller';
import type { RouteFamily } from '../route-family';

const mayChange = (caller: Caller, { createdBy }: Entry) =>
  createdBy === caller.userId || holdsOne(caller.roles, ['owner', 'admin', 'manager']);

/** Feedback on a video. Each annotation has a revision, so that no edit overwrites another. */
export const routes: RouteFamily = ({ documents, files, reach }) => {
  const annotations = new Collection(documents, 'video-annotations');
  // `canDelete` depends on who is asking, so it is worked out for each answer.
  const shown = (caller: Caller, entry: Entry) => ({
    ...entry,
    canDelete: mayChange(caller, entry),
  });

  function videoOf({ request, params, caller }: Call): string {
    if (request.header('X-Annotation-Actor') !== caller.userId) throw forbidden('Another actor');
    const file = files.get(params.id);
    // An unknown file, one of another company and one that is no video all get the same answer.
    if (file?.companyId !== reach.company(caller) || !file.type.startsWith('video/')) {
      throw notFound('Video');
    }
    return file.id;
  }

  // Returns undefined for an unknown id instead of throwing: saving then creates the annotation,
  // and deleting has nothing to do.
  function changeable({ params, caller }: Call, video: string): Entry | undefined {
    const stored = annotations.find(video, params.annotationId);
    if (stored && !mayChange(caller, stored)) throw forbidden("Somebody else's annotation");
    return stored;
  }

  return [
    route('GET /api/v2/media/:id/annotations', (call) => {
      const all = annotations.all(videoOf(call)).map((entry) => shown(call.caller, entry));
      return json({ annotations: all });
    }),

    route('PUT /api/v2/media/:id/annotations/:annotationId', (call) => {
      const video = videoOf(call);
      const given = parseAnnotation(call.request.json());
      // The body repeats the ids of the path and must agree with them, or the entry would be
      // stored under another video or id.
      if (given?.mediaId !== video || given.id !== call.params.annotationId) {
        throw badRequest('Malformed annotation');
      }
      const stored = changeable(call, video);
      // A new annotation must come with revision 0 and is saved as 1. If two people edit revision
      // 1, the first save makes it 2 and the second is refused.
      if (given.revision !== (stored?.revision ?? 0)) {
        throw new Refusal(409, 'CONFLICT', 'annotation_changed');
      }
      // The first author stays the owner when a manager edits the annotation.
      const createdBy = stored?.createdBy ?? call.caller.userId;
      const saved = annotations.put(video, { ...given, createdBy, revision: given.revision + 1 });
      return json(shown(call.caller, saved));
    }),

    route('DELETE /api/v2/media/:id/annotations/:annotationId', (call) => {
      const video = videoOf(call);
      const stored = changeable(call, video);
      if (stored) annotations.remove(video, stored.id);
      return noContent;
    }),
  ];
};
