import { useEffect } from 'react';
import { toast } from 'sonner';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { studioClientContext, studioTab } from '../lib/studio-context';

/** Its client has nothing before the draft is published, and it was assigned perhaps hours ago. */
const NOTICE_MS = 20_000;

/** Leads to a program that was assigned without a connection, once the server has made it a draft. */
export function useAssignmentNotice(): void {
  useEffect(
    () =>
      ipc.programStudio.onAssigned(({ name, instanceId, ...recipient }) => {
        const { companyId } = useAuthStore.getState();
        const context = studioClientContext({ companyId, ...recipient });
        if (!context) return;
        const client = useLookupStore.getState().getDisplayName(context.clientId);
        toast.info(i18n.t('programStudio.assignedLater', { name, client }), {
          duration: NOTICE_MS,
          action: {
            label: i18n.t('programStudio.openDraft'),
            onClick: () => openTab(studioTab(context, instanceId)),
          },
        });
      }),
    [],
  );
}
