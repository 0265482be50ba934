/*
 * Serves the requests to list, save and delete the annotations on one media item. Each entry pairs
 * a schema for its arguments with a `run` that calls the server's annotation route. `actingAs`
 * stands before every call: it compares the actor that the page named with the current account,
 * and supplies the path parameters and the actor header. Saving and deleting also go through
 * `withConflictReason`, while listing doesn't.
 */
import { asRecord, isUuid } from '@shared/core/guards';
import {
  annotationToJson,
  parseAnnotation,
  type VideoAnnotation,
} from '@shared/media/video-annotation';
import { z } from 'zod';
import { callEndpoint, fetchRecord, recordsOf } from '../../sdk/call-endpoint';
import { withConflictReason } from '../../sdk/conflict-reason';
import { accountContextChanged } from '../../sdk/contracts-api-error';
import { actorMatches } from '../actor';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

const ANNOTATIONS = '/api/v2/media/:mediaId/annotations';

const annotation = z
  .unknown()
  .transform((given) => {
    // A null result passes through `&&` unchanged, so that the `z.custom` step after this can
    // reject it with its own message. What leaves the schema is the JSON form of the parsed
    // annotation, not the object that the page sent.
    const parsed = parseAnnotation(given);
    return parsed && annotationToJson(parsed);
  })
  .pipe(z.custom<VideoAnnotation>((parsed) => parsed !== null, 'Invalid video feedback'))
  .refine(({ id, mediaId }) => isUuid(id) && isUuid(mediaId));

/** The pages keep an outbox for each account, whose entries must never go out under another. */
function actingAs(actor: string, params: Readonly<Record<string, string>>) {
  if (!actorMatches(actor)) throw accountContextChanged();
  return { params, headers: { 'X-Annotation-Actor': actor } };
}

/** A trainer's comments, voice-overs and cues on a client's video. */
export class VideoAnnotationsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    videoAnnotationsList: {
      label: 'Load video feedback',
      args: z.tuple([z.guid(), z.guid()]),
      run: async ([actor, mediaId]) => {
        const response = await callEndpoint(`GET ${ANNOTATIONS}`, actingAs(actor, { mediaId }));
        return { annotations: recordsOf<VideoAnnotation>(asRecord(response).annotations) };
      },
    },
    videoAnnotationsPut: {
      label: 'Save video feedback',
      args: z.tuple([z.guid(), annotation]),
      run: ([actor, body]) => {
        // Both path ids come from the body itself, so the route and the saved annotation can't
        // name different items.
        const request = { ...actingAs(actor, { mediaId: body.mediaId, id: body.id }), body };
        return withConflictReason(fetchRecord(`PUT ${ANNOTATIONS}/:id`, request));
      },
    },
    videoAnnotationsDelete: {
      label: 'Delete video feedback',
      args: z.tuple([z.guid(), z.guid(), z.guid()]),
      run: async ([actor, mediaId, id]) => {
        const request = actingAs(actor, { mediaId, id });
        await withConflictReason(callEndpoint(`DELETE ${ANNOTATIONS}/:id`, request));
      },
    },
  };
}
