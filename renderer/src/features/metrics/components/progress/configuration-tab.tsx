/*
 * Renders the table in which a coach's settings for a client's metrics are changed, with two
 * independent write paths. A switch goes through `write`, which patches the metric's setting row
 * or creates it on first use. A focus rank goes through `useClientMetricFocus`, which is tied to
 * the client's contract and starts from the ranks found in the setting rows. Pending setting
 * writes disable the switches of the whole table, while a missing contract or a pending focus
 * change locks the ranks. A focus change that failed is explained above the table by
 * `FocusNotice`.
 */
import { derivedId } from '@shared/core/derived-id';
import { metricIsMeasured } from '@shared/metrics/catalogue';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState } from '@/components/ui';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useEntityCreate, useEntityUpdate } from '@/hooks/use-entity';
import { friendlyError } from '@/lib/friendly-error';
import { type FocusFailure, useClientMetricFocus } from '../../hooks/use-client-metric-focus';
import { useHealthConsent } from '../../hooks/use-health-consent';
import { useLoggableMetrics } from '../../hooks/use-loggable-metrics';
import type { ClientMetric } from '../../hooks/use-progress-metadata';
import { focusMapFromRows } from '../../lib/metric-focus';
import {
  type MetricSettingField,
  metricSettingPatch,
  newMetricSettingRow,
} from '../../lib/metric-settings';
import { MetricConfigRow, SWITCHES } from './metric-config-row';

interface ConfigurationTabProps {
  clientId: string;
  metrics: readonly ClientMetric[];
}

/** Which metrics are tracked for a client, what the client may do with them, and the two in focus. */
export function ConfigurationTab({ clientId, metrics }: ConfigurationTabProps) {
  const { t } = useTranslation();
  const { state: consent } = useHealthConsent(clientId);
  const { fromDevices } = useLoggableMetrics(clientId, metrics);
  const { contract } = useWorkspaceContract(clientId);
  // Only metrics that have a setting row contribute to the map; the others fall out through the
  // empty array and show no rank.
  const focus = useClientMetricFocus(
    contract?.id,
    focusMapFromRows(metrics.flatMap(({ setting }) => setting ?? [])),
  );
  const create = useEntityCreate('clientMetricSettings');
  const update = useEntityUpdate('clientMetricSettings');
  // This return has to stay below the hooks. React expects the same hooks in the same order on
  // every render, and the list may go from empty to filled while the tab is open.
  if (metrics.length === 0)
    return (
      <EmptyState
        icon="chart-line"
        title={t('clients.progress.noMetrics')}
        description={t('clients.progress.noMetricsHint')}
      />
    );

  async function write(
    { definition, setting }: ClientMetric,
    field: MetricSettingField,
    value: boolean,
  ) {
    // An existing row gets only the patch for the one field, and the return keeps the creation
    // below from running as well.
    if (setting)
      return update.mutate({ id: setting.id, updates: metricSettingPatch(field, value) });
    // Whoever else sets it for the first time makes the same row.
    const id = await derivedId(clientId, definition.id);
    const row = newMetricSettingRow(field, value);
    create.mutate({ id, client_id: clientId, metric_id: definition.id, ...row });
  }

  // The first reason that applies wins, so a missing contract is named even while a change is
  // pending. The string is also the last part of the translation key; with neither reason `lock`
  // is false and `lockedReason` becomes null, which unlocks the ranks.
  const lock = (!contract && 'noContract') || (focus.isPending && 'saving');
  const lockedReason = lock ? t(`clients.progress.focus.${lock}`) : null;

  return (
    <div className="max-w-rows">
      {focus.failure && <FocusNotice failure={focus.failure} metrics={metrics} />}
      <table className="w-full table-fixed">
        <thead>
          <tr className="h-8 border-hairline border-b text-2xs text-foreground-subtle uppercase *:font-medium">
            <th scope="col" className="text-left">
              {t('common.metric')}
            </th>
            <th scope="col" className="w-24">
              {t('clients.progress.focus.label')}
            </th>
            {SWITCHES.map(([field, caption]) => (
              <th
                key={field}
                scope="col"
                className="w-24"
                title={t(`clients.progress.hints.${caption}`)}
              >
                {t(`clients.progress.${caption}`)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {metrics.map((metric) => (
            <MetricConfigRow
              key={metric.definition.id}
              metric={metric}
              consent={consent}
              focus={{
                rank: focus.focusMap.get(metric.definition.id) ?? null,
                lockedReason,
                // A null rank clears the focus. The call's result is dropped here, since the
                // notice above the table reads `focus.failure` instead.
                onChange: (rank) => void focus.setFocus(metric.definition.id, rank),
              }}
              isMeasured={metricIsMeasured(metric.key) || fromDevices.includes(metric)}
              disabled={create.isPending || update.isPending}
              onSwitch={(field, value) => void write(metric, field, value)}
            />
          ))}
        </tbody>
      </table>
    </div>
  );
}

/**
 * Builds one message from two parts: why the change failed, and what state that left behind.
 */
function FocusNotice({
  failure,
  metrics,
}: {
  failure: FocusFailure;
  metrics: readonly ClientMetric[];
}) {
  const { t } = useTranslation();
  const { conflict, rollbackFailed } = failure;
  // Without a conflict the id compared against is undefined, so no metric is found. With one, a
  // holder from this list is named through `heldBy`; a holder that isn't in the list leaves
  // `holder` undefined and `heldByOther` is used, which has only the rank to go by.
  const holder = metrics.find(({ definition }) => definition.id === conflict?.heldByMetricId);
  const cause = conflict
    ? t(`clients.progress.focus.${holder ? 'heldBy' : 'heldByOther'}`, {
        rank: conflict.rank,
        metric: holder?.name,
      })
    : friendlyError(failure.error);
  const outcome = t(`clients.progress.focus.${rollbackFailed ? 'rollbackFailed' : 'unchanged'}`);
  return <ErrorState variant="compact" className="mb-2" message={`${cause} ${outcome}`} />;
}
