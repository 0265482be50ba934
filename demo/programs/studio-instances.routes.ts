import { isDeepStrictEqual } from 'node:util';
import type { ProgramInstance, ProgramSnapshot } from '@shared/programs/program-snapshot';
import {
  STUDIO_INPUTS,
  type StudioChangePreview,
  type StudioDecision,
  type StudioInstanceRecord,
} from '@shared/programs/studio-protocol';
import { parsedBody } from '../http/parsed-body';
import { notFound, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { versionConflict } from '../training/conflict';
import { OWNER_PATHS, ownerKey, programOwner } from './program-owner';
import { once, Shelf } from './program-state';
import { proposedDecisions } from './studio-decisions';
import { studioLibrary } from './studio-library';
import { assertPublishable, studioSnapshot } from './studio-snapshot';
import { writeProgram } from './write-program';

type Instance = StudioInstanceRecord;

const snapshotOf = (instance: Instance) => studioSnapshot(instance.id, instance.source, instance);

const workoutsIn = (snapshot: ProgramSnapshot | undefined) =>
  (snapshot?.phases ?? []).flatMap((phase) => phase.plans).flatMap((plan) => plan.workouts);

function changesBetween(
  before: ProgramSnapshot | undefined,
  after: ProgramSnapshot,
): StudioChangePreview {
  const known = new Map(workoutsIn(before).map((workout) => [workout.id, workout]));
  const workouts = workoutsIn(after);
  const kept = workouts.filter(({ id }) => known.has(id));
  const unchanged = kept.filter((workout) =>
    isDeepStrictEqual(known.get(workout.id), workout),
  ).length;
  const [added, removed] = [workouts.length - kept.length, known.size - kept.length];
  return { added, changed: kept.length - unchanged, removed, unchanged };
}

/** Programs assigned from the studio. Publishing one writes the client's phases and plans. */
export const routes: RouteFamily = ({ database, documents, reach }) => {
  const shelvesOf = (call: Call) => {
    const owner = programOwner(reach, call);
    const key = ownerKey(owner);
    return {
      owner,
      instances: new Shelf<Instance>(documents, 'program-instances', key),
      published: new Shelf<ProgramInstance>(documents, 'program-publications', key),
      reviewed: new Shelf<StudioDecision>(
        documents,
        'program-decisions',
        `${key}/${call.params.id}`,
      ),
    };
  };

  const instanceOf = (call: Call): Instance => {
    const instance = shelvesOf(call).instances.get(call.params.id);
    if (!instance) throw notFound('Program');
    return instance;
  };

  const decisionsOf = (call: Call): StudioDecision[] => {
    const { reviewed } = shelvesOf(call);
    const open = proposedDecisions(database, instanceOf(call)).filter(
      ({ id }) => !reviewed.get(id),
    );
    return [...open, ...reviewed.all()];
  };

  const revise = (
    call: Call,
    input: { readonly operation_id: string; readonly expected_revision?: number },
    change: (next: Instance) => Partial<Instance>,
  ) => {
    const current = instanceOf(call);
    const write = () => {
      if (current.revision !== (input.expected_revision ?? current.revision)) {
        throw versionConflict('The program', { instance: current });
      }
      const next = {
        ...current,
        revision: current.revision + 1,
        updated_at: database.clock.stamp(),
      };
      return { instance: shelvesOf(call).instances.put({ ...next, ...change(next) }) };
    };
    return json(once(documents, call, input.operation_id, write));
  };

  return OWNER_PATHS.flatMap((ownerPath) => {
    const base = `${ownerPath}/program-instances` as const;
    return [
      route(`GET /${base}`, (call) => json({ instances: shelvesOf(call).instances.all() })),

      route(`POST /${base}`, (call) => {
        const { owner, instances } = shelvesOf(call);
        const { operation_id: id, ...input } = parsedBody(call.request, STUDIO_INPUTS.assign);
        const assign = () => {
          const library = studioLibrary(documents, owner.company_id ?? owner.user_id);
          const template = library.get(input.template_id);
          if (template?.status !== 'published' || !template.published_source) {
            throw new Refusal(
              422,
              'template_unpublished',
              'Only a published program can be assigned',
            );
          }
          const instance = instances.put({
            id,
            ...input,
            client_contract_id: owner.client_contract_id,
            revision: 1,
            status: 'draft',
            published_revision: null,
            source: template.published_source,
            updated_at: database.clock.stamp(),
          });
          return { instance };
        };
        return json(once(documents, call, id, assign));
      }),

      route(`PUT /${base}/:id`, (call) => {
        const { source, reference_values, ...input } = parsedBody(
          call.request,
          STUDIO_INPUTS.updateInstance,
        );
        return revise(call, input, () => ({ source, reference_values }));
      }),

      route(`POST /${base}/:id/preview`, (call) => {
        const edited = {
          ...instanceOf(call),
          ...parsedBody(call.request, STUDIO_INPUTS.previewInstance),
        };
        const earlier = shelvesOf(call).published.get(edited.id);
        return json(changesBetween(earlier?.snapshot, snapshotOf(edited)));
      }),

      route(`POST /${base}/:id/publish`, (call) =>
        revise(call, parsedBody(call.request, STUDIO_INPUTS.publishInstance), (instance) => {
          assertPublishable(instance.source);
          const { owner, published } = shelvesOf(call);
          const earlier = published.get(instance.id);
          const origin = { created_by: call.caller.userId, created_at: instance.updated_at };
          const program = {
            id: instance.id,
            ...owner,
            ...origin,
            ...earlier,
            snapshot: snapshotOf(instance),
          };
          writeProgram(database, published.put(program), earlier);
          return { status: 'published', published_revision: instance.revision };
        }),
      ),

      route(`GET /${base}/:id/decisions`, (call) => json({ decisions: decisionsOf(call) })),

      route(`POST /${base}/:id/decisions/:decisionId`, (call) => {
        const input = parsedBody(call.request, STUDIO_INPUTS.reviewDecision);
        return revise(call, input, ({ reference_values }) => {
          const decision = decisionsOf(call).find(({ id }) => id === call.params.decisionId);
          if (!decision) throw notFound('Decision');
          if (decision.status !== 'open') throw versionConflict('The decision', { decision });
          shelvesOf(call).reviewed.put({ ...decision, status: input.verdict });
          if (input.verdict === 'dismissed') return {};
          return {
            reference_values: { ...reference_values, [decision.reference_key]: decision.to },
          };
        });
      }),
    ];
  });
};
