/*
 * Holds the rules for studio programs of one owner: assigning, revising, publishing and deciding
 * on proposals. An instance is created by `assign` and afterwards changed through `revise`, which
 * raises the revision and merges in what a change such as `publish` or `review` returns.
 * Publications and reviewed decisions lie on shelves of their own, and proposals are worked out
 * anew from the training rows at each reading.
 */
import type { ProgramInstance, ProgramSnapshot } from '@shared/programs/program-snapshot';
import type {
  STUDIO_INPUTS,
  StudioDecision,
  StudioInstanceRecord,
} from '@shared/programs/studio-protocol';
import type { z } from 'zod';
import { notFound, Refusal } from '../http/refusal';
import type { Call } from '../http/routes';
import type { ServerParts } from '../route-family';
import { versionConflict } from '../training/conflict';
import { ownerKey, type ProgramOwner, programOwner } from './program-owner';
import { Shelf } from './program-state';
import { proposedDecisions } from './studio-decisions';
import { studioLibrary } from './studio-library';
import { assertPublishable, keepingPast, studioSnapshot } from './studio-snapshot';
import { writeProgram } from './write-program';

type Instance = StudioInstanceRecord;
type Parts = Pick<ServerParts, 'database' | 'documents' | 'reach'>;

/** The studio's programs of one client, as the caller of one request sees and changes them. */
export class AssignedPrograms {
  readonly #owner: ProgramOwner;
  readonly #instances: Shelf<Instance>;
  readonly #published: Shelf<ProgramInstance>;
  readonly #reviewed: Shelf<StudioDecision>;

  constructor(
    private readonly parts: Parts,
    private readonly call: Call,
  ) {
    const { documents, reach } = parts;
    // For a client's contract this also asserts the caller's reach, so building the object is the
    // access check and has to come before the shelves are used.
    this.#owner = programOwner(reach, call);
    const key = ownerKey(this.#owner);
    this.#instances = new Shelf(documents, 'program-instances', key);
    this.#published = new Shelf(documents, 'program-publications', key);
    // Verdicts are kept per program, hence the program id in the key. Routes without an id list or
    // assign, and neither touches this shelf.
    this.#reviewed = new Shelf(documents, 'program-decisions', `${key}/${call.params.id}`);
  }

  all(): Instance[] {
    return this.#instances.all();
  }

  /** The program that the request names. */
  named(): Instance {
    const instance = this.#instances.get(this.call.params.id);
    if (!instance) throw notFound('Program');
    return instance;
  }

  publicationOf({ id }: Instance): ProgramInstance | undefined {
    return this.#published.get(id);
  }

  /** What publishing gives the client. */
  nextSnapshot(instance: Instance): ProgramSnapshot {
    const next = studioSnapshot(instance.id, instance.source, instance);
    const earlier = this.publicationOf(instance)?.snapshot;
    // The first ten characters of the instant are the calendar day. It matters only once something
    // is published; a first publication takes the new snapshot as it is.
    const today = this.parts.database.clock.instant().slice(0, 10);
    return earlier ? keepingPast(earlier, next, today) : next;
  }

  assign({ operation_id: id, ...input }: z.output<typeof STUDIO_INPUTS.assign>): Instance {
    const { database, documents } = this.parts;
    const { company_id, user_id, client_contract_id } = this.#owner;
    // The library is the company's, or the user's own where the owner has no company.
    const template = studioLibrary(documents, company_id ?? user_id).get(input.template_id);
    if (template?.status !== 'published' || !template.published_source) {
      throw new Refusal(422, 'template_unpublished', 'Only a published program can be assigned');
    }
    // The operation id becomes the program's id. The source is the template's published one, not
    // its working `source`, and the draft has no table rows until `publish` writes them.
    return this.#instances.put({
      id,
      ...input,
      client_contract_id,
      revision: 1,
      status: 'draft',
      published_revision: null,
      source: template.published_source,
      updated_at: database.clock.stamp(),
    });
  }

  /** Makes the next revision, unless the caller has seen an older one than the current. */
  revise(expected: number | undefined, change: (next: Instance) => Partial<Instance>): Instance {
    const current = this.named();
    // A caller who sends no expected revision skips this check and builds on whatever is current.
    // The conflict carries the current instance.
    if (expected !== undefined && expected !== current.revision) {
      throw versionConflict('The program', { instance: current });
    }
    const next = {
      ...current,
      revision: current.revision + 1,
      updated_at: this.parts.database.clock.stamp(),
    };
    // `change` receives the record with its revision already raised, and its result is spread
    // last, so it wins. Publishing at revision 3 thus stores revision 4 with published revision 4.
    // If `change` throws, the instance stays as it was.
    return this.#instances.put({ ...next, ...change(next) });
  }

  /** Writes the client's phases and plans. */
  publish(instance: Instance): Partial<Instance> {
    assertPublishable(instance.source);
    // Read this before the `put` below, which stores under the same id; afterwards the shelf would
    // return the new publication and `writeProgram` would have nothing older to compare with.
    const earlier = this.publicationOf(instance);
    // The order of the spreads matters: `earlier` overrides the creator and creation time, so
    // those of the first publication survive, while the snapshot comes after it and is replaced.
    const program = this.#published.put({
      id: instance.id,
      ...this.#owner,
      created_by: this.call.caller.userId,
      created_at: instance.updated_at,
      ...earlier,
      snapshot: this.nextSnapshot(instance),
    });
    writeProgram(this.parts.database, program, earlier);
    return { status: 'published', published_revision: instance.revision };
  }

  decisions(): StudioDecision[] {
    const proposed = proposedDecisions(this.parts.database, this.named());
    // A reviewed decision hides the proposal with the same id and stays listed even when the
    // training rows no longer yield it.
    return [...proposed.filter(({ id }) => !this.#reviewed.get(id)), ...this.#reviewed.all()];
  }

  review(
    { reference_values, revision, published_revision }: Instance,
    verdict: z.output<typeof STUDIO_INPUTS.reviewDecision>['verdict'],
  ): Partial<Instance> {
    // The search includes reviewed decisions, so judging one a second time is a conflict rather
    // than not found.
    const decision = this.decisions().find(({ id }) => id === this.call.params.decisionId);
    if (!decision) throw notFound('Decision');
    if (decision.status !== 'open') throw versionConflict('The decision', { decision });
    // `revision` is already the raised one. With 3 published and 3 current, a dismissal arrives as
    // revision 4, 3 equals 4 - 1, and 4 counts as published. With 2 published and 3 current,
    // unpublished edits exist, so the published revision stays 2.
    this.#reviewed.put({ ...decision, status: verdict });
    // Nothing has changed, so the client still has it as it is.
    if (verdict === 'dismissed')
      return published_revision === revision - 1 ? { published_revision: revision } : {};
    // The published revision is left behind on purpose of this return: the new value reaches the
    // client's plans only with the next `publish`.
    return { reference_values: { ...reference_values, [decision.reference_key]: decision.to } };
  }
}
