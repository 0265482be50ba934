/*
 * Lays out the insights of one client: the pillars beside the fitness age, and below them a strip
 * of tabs over a single panel. The chosen tab is state of this component, the period comes from a
 * hook, and PackTab receives both along with the client. The two columns depend on the width of
 * the container, not of the window, so they appear once the panel itself has 860 px.
 */
import { useId, useState } from 'react';
import { TabStrip } from '@/components/ui/tabs';
import { TimeframeScoper } from '@/features/cockpit/components/timeframe-scoper';
import type { PanelProps } from '@/features/contribution';
import { FitnessAgeDomain } from '../components/fitness-age';
import { PackTab } from '../components/pack-tab';
import { InsightsPillarRow } from '../components/pillars/insights-pillar-row';
import { usePackTimeframe } from '../hooks/use-pack-timeframe';
import { useTranslate } from '../hooks/use-translate';
import { PACK_DOMAINS, type PackDomain, PERIOD_DOMAINS } from '../lib/pack-domains';

/** The coach's analysis of one client. It follows the person, not the contract. */
export function ClientInsightsPackPanel({ clientId }: PanelProps) {
  const t = useTranslate();
  // The strip and the panel element must carry the same id, since that is what links a tab to its
  // content.
  const panelId = useId();
  const [domain, setDomain] = useState<PackDomain>('training');
  const timeframe = usePackTimeframe(clientId);
  // The period tabs stand first in PACK_DOMAINS, so their number, 4, is also the index of
  // belastung, where the second group starts.
  const tabs = PACK_DOMAINS.map((id, index) => ({
    id,
    label: t(`tab.${id}`),
    startsGroup: index === PERIOD_DOMAINS.length,
  }));
  return (
    <div className="@container">
      <div className="grid gap-6 @min-[860px]:grid-cols-[minmax(0,1fr)_minmax(240px,27%)]">
        <InsightsPillarRow clientId={clientId} />
        <div className="border-hairline @min-[860px]:border-l @min-[860px]:pl-4">
          <FitnessAgeDomain clientId={clientId} />
        </div>
      </div>
      <div className="mt-3 flex flex-wrap-reverse items-start gap-x-6 gap-y-2 border-hairline border-b">
        <TabStrip
          tabs={tabs}
          value={domain}
          onChange={setDomain}
          panelId={panelId}
          aria-label={t('tabs')}
          className="flex-wrap gap-x-5 gap-y-2 border-b-0"
        />
        <TimeframeScoper
          {...timeframe}
          className="ml-auto flex-row-reverse items-center gap-3 pb-1"
        />
      </div>
      <div id={panelId} role="tabpanel" aria-label={t(`tab.${domain}`)} className="min-h-96 pt-4">
        <PackTab domain={domain} clientId={clientId} selection={timeframe.selection} />
      </div>
    </div>
  );
}
