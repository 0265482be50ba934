/*
 * Loads the legal status of a scope and carries out the user's decisions on it. Accepting and
 * withdrawing run through a single mutation, so they share one busy flag and one error. Once a
 * decision has settled, well or badly, the legal queries are refreshed, because the server may
 * have stored a decision whose answer never arrived. Request ids outlive a failed attempt for the
 * same reason.
 */
import type { IpcResponse } from '@shared/core/ipc-response';
import type { LegalDocumentVersion, LegalStatus } from '@shared/legal/legal';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { hasStatus, IpcError, ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useMutation } from '@/lib/query/view-query';
import {
  confirmsAcceptance,
  isWithdrawing,
  type LegalScope,
  type Signature,
} from '../lib/legal-rules';

/** The server announces neither the end of an erasure nor that it can be reached again. */
const WITHDRAWAL_POLL_MS = 30_000;

/**
 * Leaves out the name on purpose: merging this clears the ticks but keeps a name already typed.
 */
const UNSIGNED = { isDeclared: false, hasAuthority: false };

/** Every legal request returns data, so a success without any is a failure. */
export function dataOf<Data>(response: IpcResponse<Data>): Data {
  const data = unwrap(response);
  if (!data) throw new IpcError('Legal request failed');
  return data;
}

export type LegalDecisions = ReturnType<typeof useLegalDecisions>;

/** The status of one scope, the open document, and accepting and withdrawing. Key it by the scope. */
export function useLegalDecisions({ userId, companyId, locale }: LegalScope) {
  const cache = useQueryClient();
  const statusKey = queryKeys.legal.status(userId, companyId, locale);
  const status = useIpcQuery(
    statusKey,
    () =>
      ipc.legal.status(
        companyId
          ? { audience: 'b2b', locale, company_id: companyId }
          : { audience: 'b2c', locale },
        userId,
      ),
    {
      staleTime: 0,
      // Polls while a withdrawal is under way and stops by itself once a fresh status no longer
      // shows one.
      refetchInterval: ({ state }) =>
        state.data && isWithdrawing(state.data) ? WITHDRAWAL_POLL_MS : false,
      meta: { background: true },
    },
  );
  const [openId, setOpenId] = useState<string>();
  const [signature, setSignature] = useState<Signature>({ ...UNSIGNED, name: '' });
  // A retry sends the same id, so that the server recognises an acceptance it has stored already.
  const [requestIds] = useState(() => new Map<string, string>());

  const sign = (part: Partial<Signature>) => setSignature((now) => ({ ...now, ...part }));
  // Opening, switching and closing all clear the ticks, so a declaration made for one text cannot
  // carry over to another.
  function show(documentId: string | undefined): void {
    setOpenId(documentId);
    sign(UNSIGNED);
  }

  async function accept(document: LegalDocumentVersion): Promise<void> {
    // The id is stored before the request goes out. If the answer is lost, the next attempt for
    // the same document finds it in the map.
    const id = requestIds.get(document.id) ?? crypto.randomUUID();
    requestIds.set(document.id, id);
    const { company_id } = document;
    // The hash ties the acceptance to the exact text shown. The company fields are added for a
    // company document alone; the constant true relies on the form, which keeps its button
    // disabled until the signature is complete.
    const acceptance = {
      expected_actor_id: userId,
      id,
      document_id: document.id,
      document_hash: document.sha256,
      ...(company_id && {
        company_id,
        actor_name: signature.name.trim(),
        authority_confirmed: true,
      }),
    };
    const receipt = dataOf(await ipc.legal.accept(acceptance, userId));
    // A receipt for another request, person or text counts as a failure. The throw skips the two
    // steps below, so the id is kept and the document stays open for a retry.
    if (!confirmsAcceptance(receipt, { id, userId, document }))
      throw new Error('Acceptance mismatch');
    requestIds.delete(document.id);
    show(undefined);
  }

  async function withdraw(acceptanceId: string, scope: string): Promise<void> {
    // The answer to this very acceptance may have been lost. Consenting again is a new decision.
    for (const [documentId, id] of requestIds) {
      // Removing an entry from a Map while looping over it is allowed. The ticks are cleared as
      // well, so that a new consent needs a new declaration.
      if (id !== acceptanceId) continue;
      requestIds.delete(documentId);
      sign(UNSIGNED);
    }
    const response = await ipc.legal.withdraw(acceptanceId, crypto.randomUUID(), userId);
    // A pending withdrawal is not an error and goes on below. Any other failure, and a success
    // without data, throws in dataOf.
    if (response.success || !response.details?.is_pending) return void dataOf(response);
    // Notes the scope in the cached status, so the row shows the waiting withdrawal even if the
    // refresh cannot reach the server. Without a cached status nothing is written.
    cache.setQueryData<LegalStatus>(
      statusKey,
      (now) => now && { ...now, local_withdrawals: [...now.local_withdrawals, scope] },
    );
  }

  const decision = useMutation({
    mutationFn: (decide: () => Promise<unknown>) => decide(),
    meta: { silent: true },
    // Status 409 means that the document was replaced, so the outdated text is closed and its
    // ticks are cleared. Other failures leave it open.
    onError: (error) => void (hasStatus(error, 409) && show(undefined)),
    onSettled: (_result, _error, _decide, _prepared, { client }) =>
      refreshReads(client, [queryKeys.legal.all()]),
  });

  return {
    status,
    openId,
    show,
    signature,
    sign,
    isBusy: decision.isPending,
    hasFailed: decision.isError,
    hasConflict: hasStatus(decision.error, 409),
    // The mutation takes the decision as a function, which is how two different requests share its
    // state. The signature sent is the one from the render in which the button was pressed.
    accept: (document: LegalDocumentVersion) => decision.mutate(() => accept(document)),
    withdraw: (acceptanceId: string, scope: string) =>
      decision.mutate(() => withdraw(acceptanceId, scope)),
  };
}
