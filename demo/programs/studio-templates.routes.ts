/*
 * Serves the template library under two prefixes, one for the company's staff and one for each
 * user's own templates. Saving, publishing and archiving all pass through `revise`, which loads
 * the template, compares revisions, applies a `Change` and stores the result. Simulating stores
 * nothing and returns the snapshot of the source it was sent.
 */
import { STUDIO_INPUTS } from '@shared/programs/studio-protocol';
import { parsedBody } from '../http/parsed-body';
import { badRequest, notFound } from '../http/refusal';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { versionConflict } from '../training/conflict';
import { once } from './program-state';
import { type StoredTemplate, studioLibrary } from './studio-library';
import { assertPublishable, studioSnapshot } from './studio-snapshot';

/**
 * Replies, including the one for a conflict, leave out `published_source`.
 */
const recordOf = ({ published_source: _, ...record }: StoredTemplate) => record;

type Change = (template: StoredTemplate) => Partial<StoredTemplate>;

/**
 * Receives the template with its revision already raised: publishing at revision 4 stores 5 as
 * both `revision` and `published_revision`. An invalid source throws here, before anything is put
 * into the library.
 */
const publish: Change = ({ source, revision }) => {
  assertPublishable(source);
  return { status: 'published', published_source: source, published_revision: revision };
};

/** The studio's templates: the company's, and each user's own. */
export const routes: RouteFamily = ({ database, documents, reach }) =>
  (['staff', 'personal'] as const).flatMap((silo) => {
    const base = `api/v2/${silo}/program-templates` as const;

    const libraryOf = ({ caller }: Call, right: 'view' | 'edit') => {
      // A personal library is keyed by the caller's own id, so no right is asserted for it.
      if (silo === 'personal') return studioLibrary(documents, caller.userId);
      reach.assert(caller, right, 'workout_templates');
      return studioLibrary(documents, reach.company(caller));
    };

    /** Every write makes a revision. `first` is the template when the write may create it. */
    const revise = (
      call: Call,
      input: { readonly operation_id: string; readonly expected_revision: number },
      change: Change,
      first?: StoredTemplate,
    ) => {
      const library = libraryOf(call, 'edit');
      const write = () => {
        const current = library.get(call.params.id) ?? first;
        if (!current) throw notFound('Program');
        // A template about to be created has revision 0, so its first save must expect 0 and is
        // stored as revision 1. On a mismatch the conflict carries the current record.
        if (current.revision !== input.expected_revision) {
          throw versionConflict('The program', { template: recordOf(current) });
        }
        const next = {
          ...current,
          revision: current.revision + 1,
          updated_at: database.clock.stamp(),
        };
        // `change` is spread last, so its fields win over those copied from the current template.
        return { template: recordOf(library.put({ ...next, ...change(next) })) };
      };
      return json(once(documents, call, input.operation_id, write));
    };

    return [
      route(`GET /${base}`, (call) =>
        json({ templates: libraryOf(call, 'view').all().map(recordOf) }),
      ),

      route(`PUT /${base}/:id`, (call) => {
        const input = parsedBody(call.request, STUDIO_INPUTS.save);
        const { source } = input;
        // `revise` looks the template up by the id in the path, but a new one takes its id from
        // the source, so the two must agree.
        if (source.id !== call.params.id) throw badRequest('The source has another id');
        const unpublished = { published_revision: null, published_source: null, updated_at: '' };
        const first = {
          id: source.id,
          revision: 0,
          status: 'draft',
          source,
          ...unpublished,
        } as const;
        // Only the source changes, so a published template keeps its status and its
        // `published_source` until it is published again.
        return revise(call, input, () => ({ source }), first);
      }),

      route(`POST /${base}/:id/publish`, (call) =>
        revise(call, parsedBody(call.request, STUDIO_INPUTS.templateAction), publish),
      ),

      route(`POST /${base}/:id/archive`, (call) =>
        revise(call, parsedBody(call.request, STUDIO_INPUTS.templateAction), () => ({
          status: 'archived',
        })),
      ),

      route(`POST /${base}/simulate`, (call) => {
        // Called only for its check of the right to view; the library itself isn't needed.
        libraryOf(call, 'view');
        const { source, ...options } = parsedBody(call.request, STUDIO_INPUTS.simulate);
        return json({ snapshot: studioSnapshot(source.id, source, options) });
      }),
    ];
  });
