/*
 * Lists the clients behind an alert as links that open them, a few at first and the rest on
 * request. The outer component ties the state to the current actor, and the inner one takes the
 * ids from `useAlertClients`, gives them labels, filters them by the search and draws a limited
 * number. Expanding is what tells the hook that the full list is wanted, so loading and errors are
 * shown next to the links already there.
 */
import { NAMED_IN_ALERT } from '@shared/analytics/fewer-clients';
import { containsText } from '@shared/text/contains-text';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { LinkButton } from '@/components/report/report-layout';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { SearchInput } from '@/components/ui/search-input';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useShownRows } from '@/hooks/use-shown-rows';
import { cn } from '@/lib/cn';
import { personNameOf } from '@/lib/person-name';
import { useLookupStore } from '@/stores/lookup-store';
import { type AlertedClients, useAlertClients } from '../hooks/use-alert-clients';
import { openClient } from '../lib/open-client';

/**
 * Strictly more than this: 20 clients get no search field, 21 do.
 */
const SEARCHABLE_ABOVE = 20;
/** A company may have thousands. */
const LINKS_AT_ONCE = 100;

interface AlertClientLinksProps {
  alert: AlertedClients;
  /** Whoever is missing gets the name that the window knows. */
  clientNames: ReadonlyMap<string, string>;
}

/**
 * A change of the actor scope changes the key, so React discards the old instance together with
 * its expanded state and search text.
 */
export function AlertClientLinks(props: AlertClientLinksProps) {
  return <ClientLinks key={useActorScope()} {...props} />;
}

function ClientLinks({ alert, clientNames }: AlertClientLinksProps) {
  const { t } = useTranslation();
  const listId = useId();
  const [isExpanded, setExpanded] = useState(false);
  const [search, setSearch] = useState('');
  const profiles = useLookupStore((state) => state.profiles);
  const { clientIds, total, isLoading, error, refetch } = useAlertClients(alert, isExpanded);
  // Counts from the total, not from the ids at hand: with five named, a total of 8 leaves 3 to
  // announce, and a total of 4 gives -1, which hides the toggle.
  const others = total - NAMED_IN_ALERT;
  // `||` rather than `??`, so that an empty name also falls through to the next source and finally
  // to the shortened id.
  const labelled = (id: string) => ({
    id,
    label:
      clientNames.get(id) ||
      personNameOf(profiles.get(id)) ||
      `${t('analytics.portfolio.clientTabTitle')} ${id.slice(0, 8)}`,
  });

  const isSearchable = isExpanded && clientIds.length > SEARCHABLE_ABOVE;
  // Without a visible search field the text is ignored, so links cannot be filtered by something
  // the user is unable to see or clear.
  const wanted = isSearchable ? search.trim() : '';
  // The collapsed list is cut before labelling, which spares looking up names for clients that are
  // not shown.
  const found = isExpanded
    ? clientIds.map(labelled).filter(({ label }) => containsText(wanted, label))
    : clientIds.slice(0, NAMED_IN_ALERT).map(labelled);
  const { shown, endRef } = useShownRows(found, LINKS_AT_ONCE);
  const toggle = () => {
    setExpanded(!isExpanded);
    setSearch('');
  };

  // Has to stay below the hooks, which must run in the same order on every render.
  if (clientIds.length === 0) return null;
  return (
    <div className="mt-1 text-2xs">
      {isSearchable && (
        <SearchInput
          value={search}
          onChange={setSearch}
          placeholder={t('clientPicker.search')}
          className="mb-1"
        />
      )}
      <p aria-live="polite" className="text-foreground-muted">
        {wanted && t('analytics.portfolio.clientCount', { count: found.length })}
      </p>
      <div
        id={listId}
        className={cn('flex flex-wrap gap-x-3', isSearchable && 'max-h-40 overflow-y-auto')}
      >
        {shown.map(({ id, label }) => (
          <button
            key={id}
            type="button"
            onClick={() => openClient(id, label)}
            className="wrap-anywhere py-1 text-left underline decoration-edge underline-offset-4 hover:decoration-current"
          >
            {label}
          </button>
        ))}
        {found.length > LINKS_AT_ONCE && <div ref={endRef} className="h-px w-full" />}
        {found.length === 0 && (
          <span className="text-foreground-muted">{t('clientPicker.noMatch')}</span>
        )}
      </div>
      {isLoading && <LoadingState />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {others > 0 && (
        <LinkButton aria-expanded={isExpanded} aria-controls={listId} onClick={toggle}>
          {isExpanded
            ? t('analytics.trainerDashboard.showLess')
            : t('analytics.portfolio.andMore', { count: others })}
        </LinkButton>
      )}
    </div>
  );
}
