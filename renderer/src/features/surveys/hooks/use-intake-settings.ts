import { useCompanyId } from '@/hooks/use-company-id';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { intakeKeys } from '@/lib/query/keys/intake-keys';

/** The data behind the public intake form. The mirror's company row doesn't carry it. */
export function useIntakeSettings() {
  const companyId = useCompanyId();
  return useIpcQuery(intakeKeys.settings(companyId), () => ipc.intake.getSettings(), {
    enabled: Boolean(companyId),
    meta: { background: true },
  });
}

/** The caller shows a failure, since it may belong under a field. */
export function useUpdateIntakeSettings() {
  const companyId = useCompanyId();
  return useIpcMutation(ipc.intake.updateSettings, {
    meta: { silent: true },
    onSuccess: (stored, _patch, _prepared, { client }) =>
      client.setQueryData(intakeKeys.settings(companyId), stored),
  });
}
