import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';

const REFRESH = { invalidate: [queryKeys.invitations.root()] };

const KEPT_MS = 60 * 60_000;

/**
 * Comes from the server, which refuses it to trainers. Its screens show a failure in place, and the
 * last known list while a newer one is on its way.
 */
export const useInvitations = (companyId: Id, { enabled = true } = {}) =>
  useIpcQuery(queryKeys.invitations.all(companyId), () => ipc.invitations.list(), {
    enabled,
    gcTime: KEPT_MS,
    meta: { background: true },
  });

export const useCreateInvitation = () => useIpcMutation(ipc.invitations.create, REFRESH);

export const useRevokeInvitation = () => useIpcMutation(ipc.invitations.revoke, REFRESH);

export const useCheckEmailExists = () =>
  useIpcMutation(ipc.invitations.emailExists, { meta: { silent: true } });
