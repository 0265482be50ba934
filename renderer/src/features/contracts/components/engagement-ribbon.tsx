/*
 * Draws a client's contract history as a bar of proportional segments, with a legend of the same
 * entries below. The entries come from the engagement chain query and are then corrected with end
 * dates and terms calculated from the client's contract list. The layout is made from the
 * corrected entries, and both the segments and the legend open the contract in a tab.
 */
import { isClosed } from '@shared/contracts/contract-changes';
import { contractEnds, contractTerms } from '@shared/contracts/contract-life';
import type { V2ContractEngagementChainEntry as Entry } from '@shared/contracts/contract-types';
import { Fragment } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, ErrorState, Spinner, UIcon } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { useClientContracts, useContractStates } from '@/hooks/use-client-contracts';
import { useLocalToday } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { formatCalendarDate } from '@/lib/format';
import { contractTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { useEngagementChain } from '../hooks/use-contracts';
import { ribbonLayout } from '../lib/ribbon-layout';

/**
 * States without an entry here get the neutral highlight fill.
 */
const FILLS: Readonly<Record<string, string>> = {
  active: 'bg-success text-on-accent',
  archived: 'bg-accent/25',
};

/** A client's contracts, and the pauses between them, on one line of time. */
export function EngagementRibbon({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const states = useContractStates(clientId);
  const today = useLocalToday();
  const { data: contracts = [] } = useClientContracts(clientId);
  const ends = contractEnds(contracts);
  const terms = contractTerms(contracts, today);
  // Only a term of exactly null removes an entry. An id that the contract list doesn't contain
  // gives undefined and stays, so the ribbon isn't emptied while that list is loading.
  const { data, isLoading, error, refetch } = useEngagementChain(clientId);
  // The server names the agreed end, also where the next contract has begun before it, and counts
  // what was called off before it began.
  const chain = data
    ?.filter(({ contract_id: id }) => terms.get(id) !== null)
    .map((entry) => {
      const { contract_id: id, end_date } = entry;
      // Checks `has` instead of using `??`, because a calculated end can be empty for a contract
      // that is still open; `??` would then bring back the server's date. Contracts unknown to the
      // list keep the server's end.
      return { ...entry, end_date: ends.has(id) ? ends.get(id) : end_date };
    });
  if (isLoading) return <Spinner size="sm" />;
  // A failed refetch leaves the ribbon standing as long as earlier data is there.
  if (error && !chain)
    return <ErrorState variant="compact" error={error} onRetry={() => void refetch()} />;
  // Covers both missing data and a chain whose entries were all filtered out, so the layout below
  // gets at least one entry.
  if (!chain?.length) return <EmptyNote>{t('contracts.engagement.none')}</EmptyNote>;

  const { segments, months } = ribbonLayout(chain, today);
  // Falls back to the status in the chain entry if no state has been calculated for that contract.
  const stateOf = (entry: Entry) => states.get(entry.contract_id) ?? entry.status;
  // Shared by the tooltip, the legend and the tab title. A missing end is called open-ended only
  // if the contract isn't closed.
  const factsOf = (entry: Entry) => ({
    title: entry.title || t('contracts.engagement.titleFallback'),
    start: formatCalendarDate(entry.start_date),
    end: formatCalendarDate(
      entry.end_date,
      isClosed({ state: stateOf(entry) }) ? undefined : t('contracts.engagement.open'),
    ),
    completed: entry.completed_goal_count,
    count: entry.goal_count,
  });
  const open = (entry: Entry) => openTab(contractTab(entry.contract_id, factsOf(entry).title));

  // Days serve as flex-grow factors on a zero basis, so contracts of 300 and 100 days share the
  // width about 3 to 1, apart from the minimum width that keeps short ones clickable. Pauses grow
  // by the same measure, and one before the first contract isn't drawn. The numbers come from
  // `chain_index`, so they can skip where an entry was filtered out.
  return (
    <div className="@container flex flex-col gap-2 pb-2">
      <p className="flex items-center gap-2 text-foreground-muted">
        <UIcon name="history" size={14} />
        {t('contracts.engagement.summary', { count: chain.length, months })}
      </p>
      <div className="flex h-6 gap-px">
        {segments.map(({ entry, days, gap }, index) => (
          <Fragment key={entry.contract_id}>
            {index > 0 && gap > 0 && (
              <span
                title={t('contracts.engagement.gap', { count: gap })}
                style={{ flexGrow: gap }}
                className="my-2.5 bg-hairline"
              />
            )}
            <button
              type="button"
              title={t('contracts.engagement.segmentTitle', factsOf(entry))}
              style={{ flexGrow: days }}
              onClick={() => open(entry)}
              className={cn(
                'figures min-w-6 basis-0 truncate rounded-inner font-medium text-2xs hover:opacity-80',
                FILLS[stateOf(entry) ?? ''] ?? 'bg-highlight',
              )}
            >
              #{entry.chain_index}
            </button>
          </Fragment>
        ))}
      </div>
      <div className="-mx-2 grid @4xl:grid-cols-3 grid-cols-2">
        {chain.map((entry) => (
          <button
            key={entry.contract_id}
            type="button"
            onClick={() => open(entry)}
            className="flex items-start gap-2 rounded-control px-2 py-1 text-left hover:bg-surface-2"
          >
            <Badge variant={stateOf(entry) === 'active' ? 'success' : 'default'}>
              #{entry.chain_index}
            </Badge>
            <span className="min-w-0">
              <span className="block truncate font-medium">{factsOf(entry).title}</span>
              <span className="figures block text-2xs text-foreground-muted">
                {t('contracts.engagement.legendMeta', factsOf(entry))}
              </span>
            </span>
          </button>
        ))}
      </div>
    </div>
  );
}
