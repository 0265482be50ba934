/*
 * Shows whether the app is online and what still waits to be sent, starts a sync pass by hand, and
 * places the diagnosis card below. The counts come live from the sync store; the outcome of a pass
 * appears only as a toast.
 */
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Button } from '@/components/ui';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { useSyncStore } from '@/stores/sync-store';
import { diagnosisOwner, SyncDiagnosisCard } from './sync-diagnosis-card';

/**
 * Maps the outcome of a pass to the kind of toast. A pass that ends as 'failed' is still an
 * answer, so it is reported through `onSuccess`.
 */
const TOASTS = { complete: 'success', failed: 'error', skipped: 'info' } as const;

export function SyncSettings() {
  const { t } = useTranslation();
  const { isOnline, pendingCount, unsentCount } = useSyncStore();
  const pass = useIpcMutation(() => ipc.sync.now(), {
    invalidate: [queryKeys.sync.diagnosis(useAuthStore(diagnosisOwner))],
    onSuccess: (outcome) => void toast[TOASTS[outcome]](t(`settings.sync.${outcome}`)),
  });
  // The pending count includes the unsent ones: 5 pending with 2 unsent reads as 3 waiting and 2
  // unsent, not as 7. A part that is zero drops out.
  const waiting = pendingCount - unsentCount;
  const backlog = [
    waiting > 0 && t('common.pending', { count: waiting }),
    unsentCount > 0 && t('sync.unsent.count', { count: unsentCount }),
  ].filter(Boolean);
  return (
    <>
      <SettingsGroup title={t('settings.sync.state')}>
        <SettingsRow
          label={t(isOnline ? 'common.online' : 'common.offline')}
          description={backlog.join(' · ') || t('settings.sync.nothingWaiting')}
        >
          <Button loading={pass.isPending} onClick={() => pass.mutate()}>
            {t('settings.sync.now')}
          </Button>
        </SettingsRow>
      </SettingsGroup>
      <SyncDiagnosisCard />
    </>
  );
}
