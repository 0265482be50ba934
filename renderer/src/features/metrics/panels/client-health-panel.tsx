/*
 * Shows a client's device readings, with last night and the sources in one column and a section
 * per consent category in the other. The outer component reads the model, offers a retry if part
 * of it couldn't be loaded, and holds the key of the metric whose details are open. The inner one
 * joins the model with the client's consent and time zone to decide what to show. Readings are
 * shown whatever the consent says; statements that something is missing need both a complete,
 * final model and consent.
 */
import { localClock } from '@shared/days/zoned-clock';
import { localDayKey } from '@shared/metrics/day-keys';
import type { HealthPanelModel } from '@shared/metrics/health-panel';
import { healthSourceDisplayName } from '@shared/metrics/source-names';
import { HEALTH_CONSENT_CATEGORIES, type SharingCategory } from '@shared/sdk/health-consent';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { ErrorState } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { useClientDay } from '@/hooks/use-client-day';
import { formatDayMonth } from '@/lib/format';
import { CategorySection, SectionEmpty } from '../components/health/category-section';
import { ClientHealthSources } from '../components/health/client-health-sources';
import { ClientNightTile } from '../components/health/client-night-tile';
import { MetricDetailDialog } from '../components/metric-detail-dialog';
import { useHealthConsent } from '../hooks/use-health-consent';
import { useHealthPanel } from '../hooks/use-health-panel';
import { useMetricFormat } from '../hooks/use-metric-format';
import { consentVerdict, consentVerdictForAll } from '../lib/health-consent-state';

/** As the client's own app lists them for sharing. */
const SECTION_ORDER: readonly SharingCategory[] = [
  'activity',
  'sleep',
  'vitals',
  'body',
  'nutrition',
  'wellness',
  'blood_markers',
  'reproductive',
];

/** What a client's devices and health apps delivered, by consent category. */
export function ClientHealthPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  // Both the night tile and the category sections set this key, and null stands for no open
  // metric. It lives out here because the dialog sits beside the read view, not inside it.
  const [openKey, setOpenKey] = useState<string | null>(null);
  // An incomplete model still carries data, so the error banner appears above the values that did
  // arrive instead of replacing them.
  const model = useHealthPanel(clientId);
  return (
    <div className="@container">
      {model.data?.incomplete && (
        <ErrorState
          variant="compact"
          className="mb-3"
          message={t('health.incomplete')}
          onRetry={() => void model.refetch()}
          retryDisabled={model.isFetching}
        />
      )}
      <ReadView read={model}>
        {(data) => (
          <HealthData
            clientId={clientId}
            model={data}
            mayClaimEmpty={!data.incomplete && !model.isPreliminary}
            onOpen={setOpenKey}
          />
        )}
      </ReadView>
      <MetricDetailDialog
        clientId={clientId}
        metricKey={openKey}
        onClose={() => setOpenKey(null)}
      />
    </div>
  );
}

interface HealthDataProps {
  clientId: string;
  model: HealthPanelModel;
  /** Without the server's part, nothing that is missing may be called unrecorded. */
  mayClaimEmpty: boolean;
  onOpen: (metricKey: string) => void;
}

function HealthData({ clientId, model, mayClaimEmpty, onOpen }: HealthDataProps) {
  const { t } = useTranslation();
  const format = useMetricFormat();
  const { today, timezone } = useClientDay(clientId);
  const { state: consent } = useHealthConsent(clientId);
  // A category with readings stays whatever its verdict, which the section receives to label it.
  // An empty one appears only if it is shared and emptiness may be claimed: a shared body without
  // readings is left out while the model is preliminary and appears with the final one.
  const sections = SECTION_ORDER.map((category) => ({
    category,
    series: model.series.filter((series) => series.category === category),
    verdict: consentVerdict(consent, category),
  })).filter(({ series, verdict }) => series.length > 0 || (verdict === 'shared' && mayClaimEmpty));

  // True also while the consent is still unknown, because it asks only whether no category is
  // known to be shared. With sleep alone shared it is false, and the notice below stays away.
  const sharesNothing = HEALTH_CONSENT_CATEGORIES.every(
    (category) => consentVerdict(consent, category) !== 'shared',
  );

  // 'shared' only if every category is. An empty source list may be stated as a fact just in that
  // case, since a category that isn't shared could be what keeps a source from showing.
  const sharing = consentVerdictForAll(consent, HEALTH_CONSENT_CATEGORIES);

  const latest = model.nightLatest;
  // Stays null when there is no latest night reading. Day and time are both taken in the client's
  // zone, so they belong together even if the reader is elsewhere: 22:30 UTC is 00:30 on the
  // following day for a client in Berlin in summer. A clock time that can't be formed is left
  // blank, and a source without a known name gets the generic one.
  const measuredAt = latest && {
    time: `${formatDayMonth(localDayKey(latest.measuredAt, timezone))} ${localClock(Date.parse(latest.measuredAt), timezone) ?? ''}`,
    source: healthSourceDisplayName(latest.sourceId) ?? t('health.sources.unnamed'),
  };
  return (
    <div className="flex flex-col gap-6 @min-[860px]:flex-row">
      <div className="flex shrink-0 flex-col gap-6 empty:hidden @min-[860px]:w-85">
        <ClientNightTile
          daily={model.nightDaily}
          anchor={today}
          mayClaimEmpty={mayClaimEmpty && consentVerdict(consent, 'sleep') === 'shared'}
          measuredAt={measuredAt}
          onOpen={onOpen}
        />
        {((mayClaimEmpty && sharing === 'shared') || model.sources.length > 0) && (
          <ClientHealthSources sources={model.sources} timeZone={timezone} labelFor={format.name} />
        )}
      </div>
      <div className="flex min-w-0 max-w-rows flex-1 flex-col gap-4">
        {sections.map((section) => (
          <CategorySection key={section.category} {...section} onOpen={onOpen} />
        ))}
        {sections.length === 0 && sharesNothing && <SectionEmpty verdict={sharing} />}
      </div>
    </div>
  );
}
