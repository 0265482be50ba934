import { containsText } from '@shared/text/contains-text';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SearchInput } from '@/components/ui/search-input';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useShownRows } from '@/hooks/use-shown-rows';
import { cn } from '@/lib/cn';
import { personNameOf } from '@/lib/person-name';
import { useLookupStore } from '@/stores/lookup-store';
import { openClient } from '../lib/open-client';
import { LinkButton } from './report-layout';

const COLLAPSED = 5;
const SEARCHABLE_ABOVE = 20;
/** A company may have thousands. */
const LINKS_AT_ONCE = 100;

interface AlertClientLinksProps {
  clientIds: readonly string[];
  /** Whoever is missing gets the name that the window knows. */
  clientNames: ReadonlyMap<string, string>;
}

export function AlertClientLinks(props: AlertClientLinksProps) {
  return <ClientLinks key={useActorScope()} {...props} />;
}

function ClientLinks({ clientIds, clientNames }: AlertClientLinksProps) {
  const { t } = useTranslation();
  const listId = useId();
  const [isExpanded, setExpanded] = useState(false);
  const [search, setSearch] = useState('');
  const profiles = useLookupStore((state) => state.profiles);
  const all = [...new Set(clientIds)].filter(Boolean);
  const labelled = (id: string) => ({
    id,
    label:
      clientNames.get(id) ||
      personNameOf(profiles.get(id)) ||
      `${t('analytics.portfolio.clientTabTitle')} ${id.slice(0, 8)}`,
  });

  const isSearchable = isExpanded && all.length > SEARCHABLE_ABOVE;
  const wanted = isSearchable ? search.trim() : '';
  const found = isExpanded
    ? all.map(labelled).filter(({ label }) => containsText(wanted, label))
    : all.slice(0, COLLAPSED).map(labelled);
  const { shown, endRef } = useShownRows(found, LINKS_AT_ONCE);
  const toggle = () => {
    setExpanded(!isExpanded);
    setSearch('');
  };

  if (all.length === 0) return null;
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
        className={cn('flex flex-wrap gap-x-3 gap-y-1', isSearchable && 'max-h-40 overflow-y-auto')}
      >
        {shown.map(({ id, label }) => (
          <button
            key={id}
            type="button"
            onClick={() => openClient(id, label)}
            className="wrap-anywhere text-left underline decoration-edge underline-offset-4 hover:decoration-current"
          >
            {label}
          </button>
        ))}
        {found.length > LINKS_AT_ONCE && <div ref={endRef} className="h-px w-full" />}
        {found.length === 0 && (
          <span className="text-foreground-muted">{t('clientPicker.noMatch')}</span>
        )}
      </div>
      {all.length > COLLAPSED && (
        <LinkButton aria-expanded={isExpanded} aria-controls={listId} onClick={toggle}>
          {isExpanded
            ? t('analytics.trainerDashboard.showLess')
            : t('analytics.portfolio.andMore', { count: all.length - COLLAPSED })}
        </LinkButton>
      )}
    </div>
  );
}
