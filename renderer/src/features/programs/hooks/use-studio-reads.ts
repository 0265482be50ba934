/*
 * Gives the studio's components their data as cached queries over IPC. The query keys are built
 * from the actor and company of the current identity, so an answer read for one isn't shown to
 * another. Server lists are polled. Drafts are not, and depend on the change listener and on
 * explicit refetches to stay current. A contract id runs through several hooks as a three-way
 * value: null in the personal scope, empty while none is confirmed, otherwise an id.
 */
import type { StudioLocalIdentity, StudioScope } from '@shared/programs/studio-protocol';
import { useEffect, useMemo, useState } from 'react';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { keepPreviousData, useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { studioShelf } from '../lib/studio-shelf';

const keys = queryKeys.programStudio;
/** The studio shows its failures in place. */
const IN_PLACE = { meta: { background: true } };
/** Nothing of the studio is mirrored, and the server sends no hints for it. */
const POLLED = { ...IN_PLACE, refetchInterval: 15_000 };

export function useStudioIdentity(scope: StudioScope): StudioLocalIdentity {
  const { userId = '', companyId = null } = useAuthStore();
  // The personal scope has a null company even for a user who belongs to one, which keeps its
  // cache entries apart from the company's.
  return { actorId: userId, companyId: scope === 'company' ? companyId : null };
}

/** Refreshes the studio after every write attempt, also another window's and a replayed one. */
export function useStudioRefresh(): void {
  const cache = useQueryClient();
  // React gets the return value of `onChanged` as the cleanup of the effect. A truthy `only`
  // narrows the refresh to the drafts.
  useEffect(
    () =>
      ipc.programStudio.onChanged(
        (only) => void refreshReads(cache, [only ? keys.drafts() : keys.all()]),
      ),
    [cache],
  );
}

export function useStudioShelf(scope: StudioScope) {
  const { actorId, companyId } = useStudioIdentity(scope);
  const templates = useIpcQuery(
    keys.library(actorId, companyId, 'templates'),
    () => ipc.programStudio.list(scope),
    POLLED,
  );
  // With a `gcTime` of 0 the drafts leave the cache once no component uses them, so a studio
  // opened again doesn't start from an old draft.
  const drafts = useIpcQuery(
    keys.drafts(actorId, companyId),
    () => ipc.programStudio.drafts(scope),
    { ...IN_PLACE, gcTime: 0 },
  );
  // Keeps the items' identity between renders. The template editor compares `base` by reference
  // while it renders, and a shelf rebuilt each time could keep setting its state.
  const items = useMemo(
    () => studioShelf(templates.data ?? [], drafts.data ?? []),
    [templates.data, drafts.data],
  );
  return { items, templates, drafts };
}

export function useStudioPending(scope: StudioScope) {
  const { actorId, companyId } = useStudioIdentity(scope);
  const { data } = useIpcQuery(keys.library(actorId, companyId, 'pending'), () =>
    ipc.programStudio.pending(scope),
  );
  return data ?? [];
}

export interface StudioRecipient {
  readonly clientId?: string | undefined;
  readonly contractId?: string | undefined;
}

/** Whose programs are meant. `contractId` is null in the personal scope, and empty until one is confirmed. */
export function useStudioRecipient(scope: StudioScope, initial: StudioRecipient = {}) {
  const { actorId, companyId } = useStudioIdentity(scope);
  // `initial` counts on the first render only. A later choice replaces the whole object, so
  // choosing a client without a contract drops the contract chosen before.
  const [{ clientId = '', contractId }, setChoice] = useState(initial);
  const read = useIpcQuery(
    keys.targets(actorId, companyId, clientId),
    () => ipc.programs.targets(clientId),
    {
      ...IN_PLACE,
      enabled: scope === 'company' && clientId !== '',
    },
  );
  const targets = (read.data ?? []).filter(
    (target) => target.client_id === clientId && target.company_id === companyId,
  );
  // A failed read withdraws the confirmation even if older targets are still cached. The contract
  // then becomes empty, which disables the instances query below.
  const confirmed = read.error ? undefined : targets.find(({ id }) => id === contractId);
  return {
    clientId,
    contractId: scope === 'personal' ? null : (confirmed?.id ?? ''),
    targets,
    read,
    choose: (next: StudioRecipient) => setChoice(next),
  };
}

export function useStudioInstances(scope: StudioScope, contractId: string | null) {
  const { actorId, companyId } = useStudioIdentity(scope);
  // Null is a valid contract here and lets the query run; only the empty string holds it back.
  return useIpcQuery(
    keys.instances(actorId, companyId, scope, contractId),
    () => ipc.programStudio.instances(scope, contractId),
    {
      ...POLLED,
      enabled: contractId !== '',
    },
  );
}

/** Read anew for each revision, while the editor stays open on the one before. */
export function useStudioLocalInstance(
  scope: StudioScope,
  contractId: string | null,
  id: string,
  revision: number,
) {
  const { actorId, companyId } = useStudioIdentity(scope);
  // `revision` is part of the key but isn't sent: going from 3 to 4 makes a new entry and so a new
  // read, while the placeholder still shows the data of 3.
  return useIpcQuery(
    keys.localInstance(actorId, companyId, scope, contractId, id, revision),
    () => ipc.programStudio.localInstanceDraft(scope, contractId, id),
    { ...IN_PLACE, gcTime: 0, placeholderData: keepPreviousData },
  );
}

export function useProgramCalendar(scope: StudioScope, contractId: string | null, id: string) {
  const { actorId, companyId } = useStudioIdentity(scope);
  return useIpcQuery(
    keys.calendar(actorId, companyId, id),
    () => ipc.programs.calendar(contractId, id),
    IN_PLACE,
  );
}

export function useStudioDecisions(scope: StudioScope, contractId: string | null, id: string) {
  const { actorId, companyId } = useStudioIdentity(scope);
  return useIpcQuery(
    keys.decisions(actorId, companyId, id),
    () => ipc.programStudio.decisions(scope, contractId, id),
    POLLED,
  );
}
