/*
 * Compares up to four clients side by side, one column per client and one row per figure. The
 * parent owns the list of compared ids; adding or removing a client reports a new list through
 * `onCompare`, and the table follows once that list comes back as a prop. The figures are defined
 * as a table of readers, which are applied to every chosen client. A small hook keeps the keyboard
 * focus inside the tab when such a change takes the focused control away.
 */
import type { ClientSummary, PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import type { TFunction } from 'i18next';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui/empty-state';
import { RemoveButton } from '@/components/ui/remove-button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { useClientTimezones } from '@/hooks/use-client-day';
import { formatPercent, NO_VALUE } from '@/lib/format';
import { formatDate } from '@/lib/format/dates';
import { useLastActive } from '../hooks/use-last-active';
import { openClient } from '../lib/open-client';
import { clientLabel, clientsOf, contractText, scoreText } from '../lib/portfolio';

const PREFIX = 'analytics.portfolio.compare';
const MAX_COMPARED = 4;

/**
 * Pairs the last part of a label's translation key with the function that reads the cell, so a new
 * row needs an entry here and a text under `rows`. A reader that returns null hands the cell over
 * to `lastActive(client)`, which the workout row does when no date is known. The zone is used by
 * that row alone; the others ignore the third argument.
 */
const ROWS = [
  ['engagement', scoreText],
  ['adherence', (client) => formatPercent(client.metrics.workoutAdherence)],
  ['workouts', (client) => client.quickStats.workouts30d],
  ['records', (client) => client.quickStats.prs30d],
  ['goalsProgress', (client) => formatPercent(client.metrics.goalsProgress)],
  ['goalsCompleted', (client) => client.quickStats.goalsCompleted],
  ['lastActive', ({ lastActive }, _, zone) => lastActive && formatDate(lastActive, NO_VALUE, zone)],
  ['lastContact', (client) => formatDate(client.metrics.lastContact, NO_VALUE)],
  ['contract', contractText],
] as const satisfies readonly (readonly [
  string,
  (client: ClientSummary, t: TFunction, zone?: string) => string | number | null,
])[];

/** A removed client takes the focused button along, and the last one to be added disables the list. */
function useKeyboardPlace(ids: readonly string[]) {
  const rootRef = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the clients moves it
  useLayoutEffect(() => {
    // Browsers move the focus to the body when the focused element is removed. The layout effect
    // runs after the DOM has changed but before painting, so the new place is set without a
    // visible gap. Focus that still sits on an enabled element elsewhere is left alone.
    const active = document.activeElement;
    if (active === document.body || active?.matches(':disabled'))
      rootRef.current?.querySelector<HTMLElement>('button:enabled')?.focus();
  }, [ids]);
  return rootRef;
}

interface CompareTabProps {
  portfolio: PortfolioMetrics;
  /**
   * Should keep its identity while the clients stay the same: the focus effect depends on the
   * array itself, so a fresh copy on each render would run it each time.
   */
  comparedIds: readonly string[];
  onCompare: (clientIds: readonly string[]) => void;
}

export function CompareTab({ portfolio, comparedIds: ids, onCompare }: CompareTabProps) {
  const { t } = useTranslation();
  const rootRef = useKeyboardPlace(ids);
  // Last activity is formatted in the client's own time zone, because the same moment can fall on
  // different days.
  const zones = useClientTimezones(ids);
  const lastActive = useLastActive();
  const clients = clientsOf(portfolio);
  // Walks the ids, not the clients, so the columns keep the order in which clients were added. An
  // id without a client in the portfolio yields `[]` and disappears: 'a', 'x', 'b' with 'x'
  // unknown gives two columns. It still remains in the list sent to `onCompare`.
  const chosen = ids.flatMap((id) => clients.find((client) => client.id === id) ?? []);
  // `filter` and `map` create new arrays, so sorting in place does not disturb the portfolio's own
  // order.
  const options = clients
    .filter(({ id }) => !ids.includes(id))
    .map((client) => ({ value: client.id, label: clientLabel(client) }))
    .sort((a, b) => a.label.localeCompare(b.label));

  // The select always has the value null because a choice becomes a column instead of staying
  // selected. It is disabled at four columns, not at four ids.
  return (
    <div ref={rootRef} className="py-4">
      <div className="mb-4 max-w-80">
        <SearchableSelect
          options={options}
          value={null}
          onChange={(id) => onCompare([...ids, id])}
          disabled={chosen.length >= MAX_COMPARED}
          placeholder={t(`${PREFIX}.add`)}
          aria-label={t(`${PREFIX}.add`)}
        />
      </div>
      {chosen.length === 0 ? (
        <EmptyState
          icon="swap"
          title={t(`${PREFIX}.emptyTitle`)}
          description={t(`${PREFIX}.emptyDesc`, { max: MAX_COMPARED })}
        />
      ) : (
        <table className="w-full max-w-240 table-fixed">
          <thead>
            <tr className="h-8 border-hairline border-b">
              <td />
              {chosen.map((client) => (
                <th key={client.id} scope="col" className="font-medium">
                  <span className="flex items-center justify-center gap-1">
                    <button
                      type="button"
                      className="truncate hover:underline"
                      onClick={() => openClient(client.id, clientLabel(client))}
                    >
                      {clientLabel(client)}
                    </button>
                    <RemoveButton
                      icon="close"
                      label={t(`${PREFIX}.remove`, { name: clientLabel(client) })}
                      onClick={() => onCompare(ids.filter((id) => id !== client.id))}
                    />
                  </span>
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {ROWS.map(([name, read]) => (
              <CompareRow
                key={name}
                label={t(`${PREFIX}.rows.${name}`)}
                values={chosen.map((client) => [
                  client.id,
                  // Only the last workout may be missing.
                  read(client, t, zones.get(client.id)) ?? lastActive(client),
                ])}
              />
            ))}
          </tbody>
        </table>
      )}
    </div>
  );
}

/**
 * The values arrive in column order, and the client id is carried along as the React key, so
 * removing a client drops its own cell instead of shifting the contents of the others.
 */
function CompareRow({
  label,
  values,
}: {
  label: string;
  values: readonly (readonly [clientId: string, value: ReactNode])[];
}) {
  return (
    <tr className="h-8 border-hairline border-b">
      <th scope="row" className="text-left font-normal text-foreground-muted">
        {label}
      </th>
      {values.map(([clientId, value]) => (
        <td key={clientId} className="figures text-center">
          {value}
        </td>
      ))}
    </tr>
  );
}
