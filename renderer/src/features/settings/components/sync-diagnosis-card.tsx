/*
 * Shows the sync diagnosis of the signed-in account and lets the user send a report of it. The
 * outer component reduces the account to a string and uses it as React key and query key; the
 * inner one polls the diagnosis and draws it. Sending writes its answer into the same cache entry
 * that polling fills, so both paths end in one place.
 */
import { NO_SYNC_DIAGNOSIS } from '@shared/mirror/sync-diagnosis';
import { useTranslation } from 'react-i18next';
import { SettingsGroup, SettingsRow } from '@/components/settings-group';
import { Button } from '@/components/ui';
import { formatDateTime, NO_VALUE } from '@/lib/format';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useMutation, useQuery } from '@/lib/query/view-query';
import { type AuthState, useAuthStore } from '@/stores/auth-store';

/** As often as the count of waiting changes beside it. */
const POLL_MS = 5000;

/**
 * A string, because a store selector that built a new array would return a different value on each
 * call. JSON keeps the two parts apart: "a" with "bc" and "ab" with "c" give different owners.
 */
export const diagnosisOwner = ({ userId, companyId }: AuthState): string =>
  JSON.stringify([userId, companyId]);

/**
 * The key remounts the card when the user or company changes, so a send still pending for one
 * account doesn't show as loading for the next.
 */
export function SyncDiagnosisCard() {
  const owner = useAuthStore(diagnosisOwner);
  return <Diagnosis key={owner} owner={owner} />;
}

function Diagnosis({ owner }: { owner: string }) {
  const { t } = useTranslation(undefined, { keyPrefix: 'syncDiagnosis' });
  const queryKey = queryKeys.sync.diagnosis(owner);
  // Until the first answer arrives the constant stands in, so the fields read below exist from the
  // first render.
  const { data = NO_SYNC_DIAGNOSIS } = useQuery({
    queryKey,
    queryFn: () => ipc.sync.getDiagnosis(),
    staleTime: 0,
    refetchInterval: POLL_MS,
    meta: { background: true },
  });
  const send = useMutation({
    mutationFn: () => ipc.sync.sendDiagnosis(),
    // The answer is the new diagnosis. Storing it shows a support code at once, not up to five
    // seconds later with the next poll.
    onSuccess: (diagnosis, _variables, _prepared, { client }) =>
      client.setQueryData(queryKey, diagnosis),
  });
  const { state, snapshot, reportState, report } = data;
  return (
    <SettingsGroup title={t('title')}>
      <p className="mb-2 text-foreground-muted">{t(`states.${state}`)}</p>
      {snapshot &&
        (['last_download_at', 'last_upload_at'] as const).map((name) => (
          <SettingsRow key={name} label={t(name)}>
            <span className="figures text-foreground-muted">
              {formatDateTime(snapshot[name], NO_VALUE)}
            </span>
          </SettingsRow>
        ))}
      <SettingsRow
        label={t('report')}
        description={
          <span role="status">
            {t(reportState === 'none' ? 'unknown' : `report_${reportState}`)}
          </span>
        }
      >
        <Button
          variant="secondary"
          disabled={state !== 'ready'}
          loading={send.isPending}
          onClick={() => send.mutate()}
        >
          {t('send')}
        </Button>
      </SettingsRow>
      {report && (
        <SettingsRow label={t('supportCode')} description={t('supportCodeHint')}>
          <span className="figures select-all font-medium">{report.support_code}</span>
        </SettingsRow>
      )}
    </SettingsGroup>
  );
}
