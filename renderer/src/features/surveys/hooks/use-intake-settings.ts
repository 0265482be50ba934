import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { intakeKeys } from '../lib/intake-keys';

/** The data behind the public intake form. The mirror's company row doesn't carry it. */
export function useIntakeSettings() {
  const companyId = useAuthStore((state) => state.companyId);
  return useIpcQuery(intakeKeys.settings(companyId), () => ipc.intake.getSettings(), {
    enabled: Boolean(companyId),
    meta: { background: true },
  });
}

/** The caller shows a failure, since it may belong under a field. */
export function useUpdateIntakeSettings() {
  const companyId = useAuthStore((state) => state.companyId);
  return useIpcMutation(ipc.intake.updateSettings, {
    meta: { silent: true },
    onSuccess: (stored, _patch, _prepared, { client }) =>
      client.setQueryData(intakeKeys.settings(companyId), stored),
  });
}
