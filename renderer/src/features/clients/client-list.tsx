/*
 * Shows the searchable, paged list of clients beside the workspace. The search text lives here,
 * but the selected client belongs to the parent, which gets each click through onSelect. Search
 * and filters go into the paged query, so they apply to all clients and not just to the page on
 * screen. Group badges are read separately and matched to the rows by client id.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Avatar } from '@/components/ui/avatar';
import { EmptyState } from '@/components/ui/empty-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import { SearchInput } from '@/components/ui/search-input';
import { usePagedEntity } from '@/hooks/use-paged-entity';
import { displayNameOf, type Profile } from '@/stores/lookup-store';
import { useClientFilters } from './use-client-filters';
import { type GroupBadge, useGroupBadges } from './use-group-badges';

interface ClientListProps {
  /**
   * Undefined while no client is chosen; then no row is marked as current.
   */
  selectedId: string | undefined;
  onSelect: (clientId: string) => void;
}

export function ClientList({ selectedId, onSelect }: ClientListProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // Undefined means that the filters aren't known yet, which differs from an empty list.
  const filters = useClientFilters();
  // The query waits for the filters. The empty array only fills the gap until then; without the
  // enabled check it would ask for clients with no filter at all. Paging is split off for the
  // header and the footer, and the rest goes to ReadView as the read. A total of 0 is shown as
  // nothing.
  const { paging, ...clients } = usePagedEntity(
    'profiles',
    { search, filters: filters ?? [], orderBy: 'last_name', orderDir: 'ASC' },
    { enabled: filters !== undefined },
  );
  // A client without an entry gets undefined, and the row leaves out the badge.
  const groups = useGroupBadges();

  return (
    <aside className="flex w-65 shrink-0 flex-col border-hairline border-r">
      <header className="flex h-9 shrink-0 items-center gap-2 border-hairline border-b px-4">
        <h1 className="font-semibold">{t('nav.clients')}</h1>
        <span className="figures text-2xs text-foreground-subtle">{paging.total || ''}</span>
      </header>
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('clients.searchPlaceholder')}
        className="mx-4 my-3"
      />
      <div className="min-h-0 flex-1 overflow-y-auto px-2 pb-2">
        <ReadView read={clients}>
          {({ items }) =>
            items.length > 0 ? (
              <ul>
                {items.map((client) => (
                  <ClientRow
                    key={client.id}
                    client={client}
                    group={groups.get(client.id)}
                    current={client.id === selectedId}
                    onSelect={onSelect}
                  />
                ))}
              </ul>
            ) : (
              <EmptyState
                title={t(search ? 'clients.notFound' : 'clients.none')}
                description={search ? t('clients.notFoundHint', { search }) : t('clients.noneHint')}
              />
            )
          }
        </ReadView>
      </div>
      <footer className="border-hairline border-t px-4 py-1 empty:hidden">
        <PageNavigation paging={paging} />
      </footer>
    </aside>
  );
}

interface ClientRowProps {
  client: Profile;
  group: GroupBadge | undefined;
  current: boolean;
  onSelect: (clientId: string) => void;
}

/**
 * The memo spares unchanged rows when the list renders again, as on each key typed in the search.
 * It compares props by identity, so it helps only if the parent passes a stable onSelect. A new
 * selection then renders just the two rows whose current flag changes.
 */
const ClientRow = memo(function ClientRow({ client, group, current, onSelect }: ClientRowProps) {
  const { t } = useTranslation();
  // A profile without a usable name still gets a label, so the row never looks empty.
  const name = displayNameOf(client) ?? t('common.unknownPerson');
  return (
    <li>
      <button
        type="button"
        aria-current={current || undefined}
        onClick={() => onSelect(client.id)}
        className="flex h-9 w-full items-center gap-2 rounded-control px-2 text-left -outline-offset-2 hover:bg-surface-2 aria-[current]:bg-surface-2 aria-[current]:font-medium"
      >
        <Avatar src={client.avatar_url} name={name} size="xs" />
        <span className="min-w-0 flex-1 truncate" title={name}>
          {name}
        </span>
        {group && (
          <span
            title={group.name}
            className="flex items-center gap-1.5 text-2xs text-foreground-subtle"
          >
            <span className="size-1.5 rounded-[1px]" style={{ background: group.color }} />
            {group.abbreviation}
          </span>
        )}
      </button>
    </li>
  );
});
