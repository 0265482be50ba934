/*
 * Loads the alert rules and shows a card for each, which only management roles can edit. The query
 * decides between loading, failure and the list, and data that is already there outlasts a later
 * error.
 */
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useAuthStore } from '@/stores/auth-store';
import { AlertRuleCard } from '../components/alert-rule-card';
import { settingsIcon } from '../lib/settings-destinations';

/** The company's rules by which the server flags a client for attention. */
export function AlertRulesPage() {
  const { t } = useTranslation();
  // The selector subscribes to the outcome, so the cards change when the role does.
  const canEdit = useAuthStore(({ role }) => isManagementRole(role));
  const { data, error, isFetching, refetch } = useIpcQuery(
    queryKeys.alertRules.all(),
    () => ipc.contracts.listAlertRules(),
    { staleTime: 60_000 },
  );
  // Shared by both error displays; a retry is blocked while a request is running.
  const failure = { error, onRetry: refetch, retryDisabled: isFetching };

  if (!data && !error) return <LoadingState />;
  // Only a failure without any data takes over the page. If a refetch fails, the old rules stay
  // and a compact error appears above them.
  if (!data) {
    return (
      <ErrorState {...failure} title={t('settings.alertRules.loadFailed')} className="pt-24" />
    );
  }
  return (
    <PageFrame
      icon={settingsIcon('alert-rules')}
      title={t('settings.sidebar.alert-rules')}
      subtitle={t('settings.alertRules.subtitle')}
      className="max-w-172 gap-3"
    >
      {error && <ErrorState {...failure} variant="compact" />}
      {data.rules.map((rule) => (
        <AlertRuleCard key={rule.rule_kind} rule={rule} canEdit={canEdit} />
      ))}
    </PageFrame>
  );
}
