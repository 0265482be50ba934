/** What a trainer has typed in the studio and the server doesn't have yet. */

import { asRecord } from '@shared/core/guards';
import { studioContentFingerprint } from '@shared/programs/studio-fingerprint';
import {
  type StudioInput,
  type StudioLocalDraft,
  type StudioLocalIdentity,
  type StudioLocalInstanceDraft,
  studioInstanceSchema,
  studioTemplateSchema,
} from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import { broadcast } from '../../broadcast';
import { sdkStorage } from '../../persistence/sdk-storage';
import { STUDIO_DRAFTS, STUDIO_INSTANCE_DRAFTS } from '../../persistence/store/queue-tables';
import { LocalTable } from '../../sdk/local-table';
import {
  assertBounded,
  contextChanged,
  idPath,
  instancesPath,
  type StudioIdentity,
  scopeIdentity,
} from './studio-scope';

type Keyed<Draft> = Draft & { readonly id: string };

export const templateDrafts = new LocalTable<Keyed<StudioLocalDraft>>(STUDIO_DRAFTS);
/** Without a base if an earlier version of the application has stored it. */
type StoredInstanceDraft = Omit<StudioLocalInstanceDraft, 'base'> &
  Partial<Pick<StudioLocalInstanceDraft, 'base'>>;

export const instanceDrafts = new LocalTable<Keyed<StoredInstanceDraft>>(STUDIO_INSTANCE_DRAFTS);

const keyOf = ({ user, company }: StudioIdentity, id: string) =>
  `${user}:${company ?? 'personal'}:${id}`;

/** The id that a program's routes name. */
export const programOfDraft = (id: string): string => id.split(':').at(-1) ?? id;

const now = () => new Date().toISOString();

const isSameContent = (a: object, b: object): boolean =>
  studioContentFingerprint(a) === studioContentFingerprint(b);

/** An editor may save its draft late, when somebody else has already signed in. */
function editorIdentity(
  scope: string,
  { actorId, companyId }: StudioLocalIdentity,
): StudioIdentity {
  const identity = scopeIdentity(scope);
  if (identity.user !== actorId || identity.company !== companyId) throw contextChanged();
  return identity;
}

export function listDrafts(scope: string): StudioLocalDraft[] {
  const prefix = keyOf(scopeIdentity(scope), '');
  return templateDrafts.all().filter(({ id }) => id.startsWith(prefix));
}

export function saveLocal(
  scope: string,
  { source, is_unsaved = true, ...begunOn }: StudioInput<'saveLocal'>,
  editor: StudioLocalIdentity,
): void {
  assertBounded(source);
  const id = keyOf(editorIdentity(scope, editor), idPath(source.id));
  const known = templateDrafts.get(id);
  // A replayed save may have moved the draft on since the editor was last updated.
  const isMoved = known && known.revision > begunOn.revision;
  const { revision, server_source = null } = isMoved ? known : begunOn;
  const server = { revision, server_source, server_record: known?.server_record ?? null };
  templateDrafts.put({ id, source, is_unsaved, ...server, updated_at: now() });
  broadcast('onProgramStudioChanged', 'drafts');
}

/** The server has moved on: the local text lives on as `backup`, a new template. */
export function resolveLocalDraft(
  scope: string,
  sourceId: string,
  backup: StudioSource,
  editor: StudioLocalIdentity,
): void {
  const id = keyOf(editorIdentity(scope, editor), idPath(sourceId));
  sdkStorage.atomicWrite(() => {
    templateDrafts.remove(id);
    saveLocal(scope, { source: backup, revision: 0 }, editor);
  });
}

export function localInstanceDraft(
  scope: string,
  contractId: string | null,
  instanceId: string,
): StudioLocalInstanceDraft | null {
  instancesPath(scope, contractId);
  const draft = instanceDrafts.get(keyOf(scopeIdentity(scope), idPath(instanceId)));
  if (draft?.contract_id !== contractId) return null;
  // All of it may then be an edit, so that nothing replaces a colleague's value unasked.
  const empty = { name: '', references: [], blocks: [], rules: [], exceptions: [] };
  const unknown = { source: { ...draft.draft.source, ...empty }, reference_values: {} };
  return { ...draft, base: draft.base ?? unknown };
}

export function saveLocalInstance(
  scope: string,
  contractId: string | null,
  { instance_id, is_unsaved = true, ...edit }: StudioInput<'saveLocalInstance'>,
  editor: StudioLocalIdentity,
): void {
  instancesPath(scope, contractId);
  assertBounded(edit.draft);
  const id = keyOf(editorIdentity(scope, editor), idPath(instance_id));
  instanceDrafts.put({ id, contract_id: contractId, ...edit, is_unsaved, updated_at: now() });
  broadcast('onProgramStudioChanged', 'drafts');
}

/**
 * A template's draft follows the server forward; an instance's ends once the server has it all, and what
 * was typed since a save goes on from that.
 */
export function followServer(identity: StudioIdentity, response: unknown, isSave: boolean): void {
  const { data: template } = studioTemplateSchema.safeParse(asRecord(response).template);
  const draft = template && templateDrafts.get(keyOf(identity, template.id));
  if (template && draft && template.revision >= draft.revision) {
    templateDrafts.put({
      ...draft,
      revision: template.revision,
      server_source: template.source,
      server_record: template,
      is_unsaved: !isSameContent(draft.source, template.source),
      updated_at: now(),
    });
  }

  const { data: instance } = studioInstanceSchema.safeParse(asRecord(response).instance);
  const local = instance && instanceDrafts.get(keyOf(identity, instance.id));
  if (!instance || !local) return;
  const { revision, source, reference_values } = instance;
  const base = { source, reference_values };
  if (isSameContent(base, local.draft)) instanceDrafts.remove(local.id);
  else if (isSave) instanceDrafts.put({ ...local, revision, base });
}

/** The programs that only this machine has in their latest form. */
export const unsavedPrograms = (): string[] =>
  [templateDrafts, instanceDrafts]
    .flatMap((table) => table.idsWhere('is_unsaved'))
    .map(programOfDraft);
