/*
 * Offers the studio programs of an owner over HTTP: listing, assigning, editing, previewing,
 * publishing and deciding. Each request gets its own `AssignedPrograms`, which holds the rules.
 * Writes run inside `once`, keyed by the operation id, and those that change an existing program
 * also pass through `revise`; a preview runs the same snapshot step as publishing but stores
 * nothing.
 */
import { isDeepStrictEqual } from 'node:util';
import type { ProgramSnapshot } from '@shared/programs/program-snapshot';
import {
  STUDIO_INPUTS,
  type StudioChangePreview,
  type StudioInstanceRecord,
} from '@shared/programs/studio-protocol';
import { parsedBody } from '../http/parsed-body';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { AssignedPrograms } from './assigned-programs';
import { OWNER_PATHS } from './program-owner';
import { once } from './program-state';

/**
 * A program that was never published has no snapshot and counts as having no workouts.
 */
const workoutsIn = (snapshot: ProgramSnapshot | undefined) =>
  (snapshot?.phases ?? []).flatMap((phase) => phase.plans).flatMap((plan) => plan.workouts);

/**
 * Compares by workout id. If A, B and C become A, an altered B and a new D, two are kept and one
 * of them is unchanged, which gives one added, one changed, one removed and one unchanged.
 */
function changesBetween(
  before: ProgramSnapshot | undefined,
  after: ProgramSnapshot,
): StudioChangePreview {
  const known = new Map(workoutsIn(before).map((workout) => [workout.id, workout]));
  const workouts = workoutsIn(after);
  const kept = workouts.filter(({ id }) => known.has(id));
  // The snapshots are separate objects, so the comparison has to go by content; an identity check
  // would report each kept workout as changed.
  const unchanged = kept.filter((workout) =>
    isDeepStrictEqual(known.get(workout.id), workout),
  ).length;
  const [added, removed] = [workouts.length - kept.length, known.size - kept.length];
  return { added, changed: kept.length - unchanged, removed, unchanged };
}

/** Programs assigned from the studio. */
export const routes: RouteFamily = (parts) => {
  const programsOf = (call: Call) => new AssignedPrograms(parts, call);

  /** Every change but an assignment makes a revision, and a repeated request makes none. */
  const revise = (
    call: Call,
    input: { readonly operation_id: string; readonly expected_revision?: number },
    change: (
      next: StudioInstanceRecord,
      programs: AssignedPrograms,
    ) => Partial<StudioInstanceRecord>,
  ) => {
    // Built outside `once`, so the access check also runs for a repeated request whose response is
    // already stored.
    const programs = programsOf(call);
    // Runs only for a new operation. If it throws, as on a revision conflict, no response is kept
    // and the same operation id can be sent again.
    const write = () => ({
      instance: programs.revise(input.expected_revision, (next) => change(next, programs)),
    });
    return json(once(parts.documents, call, input.operation_id, write));
  };

  return OWNER_PATHS.flatMap((ownerPath) => {
    const base = `${ownerPath}/program-instances` as const;
    return [
      route(`GET /${base}`, (call) => json({ instances: programsOf(call).all() })),

      route(`POST /${base}`, (call) => {
        const programs = programsOf(call);
        const input = parsedBody(call.request, STUDIO_INPUTS.assign);
        const assign = () => ({ instance: programs.assign(input) });
        return json(once(parts.documents, call, input.operation_id, assign));
      }),

      route(`PUT /${base}/:id`, (call) => {
        const input = parsedBody(call.request, STUDIO_INPUTS.updateInstance);
        const { source, reference_values } = input;
        // Only these two fields are passed on; returning the whole input would write the operation
        // id and expected revision into the record. The published revision stays as it was until
        // the next publish.
        return revise(call, input, () => ({ source, reference_values }));
      }),

      route(`POST /${base}/:id/preview`, (call) => {
        const programs = programsOf(call);
        const changes = parsedBody(call.request, STUDIO_INPUTS.previewInstance);
        // An unsaved copy with the edits on top. It keeps the program's id, so the current
        // publication is found for comparison; where there is none, each workout counts as added.
        const edited = { ...programs.named(), ...changes };
        return json(
          changesBetween(programs.publicationOf(edited)?.snapshot, programs.nextSnapshot(edited)),
        );
      }),

      route(`POST /${base}/:id/publish`, (call) =>
        revise(call, parsedBody(call.request, STUDIO_INPUTS.publishInstance), (next, programs) =>
          programs.publish(next),
        ),
      ),

      route(`GET /${base}/:id/decisions`, (call) =>
        json({ decisions: programsOf(call).decisions() }),
      ),

      route(`POST /${base}/:id/decisions/:decisionId`, (call) => {
        const input = parsedBody(call.request, STUDIO_INPUTS.reviewDecision);
        // The decision's id is read from the path inside `review`. A dismissal makes a new
        // revision too.
        return revise(call, input, (next, programs) => programs.review(next, input.verdict));
      }),
    ];
  });
};
