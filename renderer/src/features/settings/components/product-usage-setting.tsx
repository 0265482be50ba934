/*
 * Lets the user turn the collection of product usage on or off. The setting is read over IPC,
 * written by the switch and then read again, so the switch shows what was read back and not what
 * was clicked.
 */
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Switch } from '@/components/ui';
import { request } from '@/lib/ipc/bridge-calls';
import { queryKeys } from '@/lib/query/keys';
import { useMutation, useQuery } from '@/lib/query/view-query';

const readSetting = request('productUsageGetSetting', { available: false, enabled: false });
const writeSetting = request('productUsageSetSetting', { enabled: false });

/** Shows nothing in a build that collects no usage. */
export function ProductUsageSetting() {
  const { t } = useTranslation(undefined, { keyPrefix: 'productUsage' });
  const { data: setting, refetch } = useQuery({
    queryKey: queryKeys.ownSettings.productUsage(),
    // Wrapped so that the query's context object is not passed on as an argument.
    queryFn: () => readSetting(),
    staleTime: 0,
    meta: { background: true },
  });
  // `onSettled` returns the promise of the new read, so the change stays pending and the switch
  // disabled until that read is done.
  const change = useMutation({
    mutationFn: (enabled: boolean) => writeSetting(enabled),
    meta: { silent: true },
    onError: () => toast.error(t('error')),
    // Also after a failure: an opt-out takes effect even if it could not be stored.
    onSettled: () => refetch(),
  });
  // Also holds while the first read is running, so the group appears only once it is known to be
  // available.
  if (!setting?.available) return null;
  return (
    <SettingsGroup title={t('title')}>
      <SettingsRow label={t('label')} description={t('description')}>
        <Switch
          aria-label={t('label')}
          checked={setting.enabled}
          disabled={change.isPending}
          onCheckedChange={(enabled) => change.mutate(enabled)}
        />
      </SettingsRow>
    </SettingsGroup>
  );
}
