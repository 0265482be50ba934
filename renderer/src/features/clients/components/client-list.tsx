/*
 * Shows a searchable, paged list of clients in which a click on a row opens the client's tab. The
 * filters from useClientFilters decide whose profiles are read, so the profile query waits for
 * them; its result then feeds the heading, the rows and the page navigation. The list owns search
 * text, selection and tab stop and hands each memoized row plain values.
 */
import { displayNameOf } from '@shared/people/display-name';
import { memo, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Avatar } from '@/components/ui/avatar';
import { EmptyState } from '@/components/ui/empty-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import { SearchInput } from '@/components/ui/search-input';
import { usePagedEntity } from '@/hooks/use-paged-entity';
import { useRowKeys } from '@/hooks/use-row-keys';
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import type { Profile } from '@/stores/lookup-store';
import { useClientFilters } from '../hooks/use-client-filters';
import { type GroupBadge, useGroupBadges } from '../hooks/use-group-badges';

/** Everybody whom the user coaches, or whom the company does. */
export function ClientList({ selectedId }: { selectedId?: string | undefined }) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  // As long as filters is undefined, the query below is disabled. The empty array passed meanwhile
  // only satisfies the parameter; enabling the query with it would ask for profiles without any
  // restriction.
  const { filters, isEveryone, contracts } = useClientFilters();
  const { paging, ...clients } = usePagedEntity(
    'profiles',
    { search, filters: filters ?? [], orderBy: 'last_name', orderDir: 'ASC' },
    { enabled: filters !== undefined },
  );
  // Without the contracts it stays unknown whose clients to read.
  const { error, refetch } = contracts;
  // A disabled query reports no failure of its own. Until there are filters, the error and refetch
  // of the contracts therefore replace those of the profiles, so that a retry repeats the read
  // which the list is waiting for.
  const read = filters ? clients : { ...clients, error, refetch };
  const rowsRef = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page or search begins at its top
  useEffect(() => {
    rowsRef.current?.scrollTo(0, 0);
  }, [paging.pageIndex, search]);
  const groups = useGroupBadges();
  // Holds the ids of the current page alone, in the order shown, and is empty until the first page
  // has arrived.
  const ids = clients.data?.items.map(({ id }) => id) ?? [];
  const { tabStop, listProps } = useRowKeys(ids, selectedId);

  // The listProps sit on the outermost element, so events that bubble up from the search field
  // reach them as well as those from the rows. The heading stays away while the total is 0, and
  // the footer hides its border when PageNavigation renders nothing.
  return (
    <div className="flex min-h-0 flex-1 flex-col" {...listProps}>
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('clients.searchPlaceholder')}
        className="mx-4 my-3"
      />
      {paging.total > 0 && (
        <h2 className="flex gap-2 px-4 pb-2 text-2xs text-foreground-muted">
          {t(isEveryone ? 'clients.all' : 'clients.mine')}
          <span className="figures text-foreground-subtle">{paging.total}</span>
        </h2>
      )}
      <div ref={rowsRef} className="gutter min-h-0 flex-1 overflow-y-auto pb-2 pl-2">
        <ReadView read={read}>
          {({ items }) =>
            items.length > 0 ? (
              <ul>
                {items.map((client) => (
                  <ClientRow
                    key={client.id}
                    client={client}
                    group={groups.get(client.id)}
                    current={client.id === selectedId}
                    isTabStop={client.id === tabStop}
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
    </div>
  );
}

/**
 * The memo compares these four shallowly: when the selection moves, rows whose client, group and
 * two flags stay the same are not rendered again.
 */
interface ClientRowProps {
  client: Profile;
  group: GroupBadge | undefined;
  current: boolean;
  isTabStop: boolean;
}

/**
 * The row passes undefined instead of false to aria-current, because React would write out "false"
 * and the aria-[current] styles match the mere presence of the attribute, which would highlight
 * every row. With a tabIndex of -1 on the rows other than the tab stop, Tab doesn't have to walk
 * through the whole page.
 */
const ClientRow = memo(function ClientRow({ client, group, current, isTabStop }: ClientRowProps) {
  const { t } = useTranslation();
  // One name serves the label, the tooltip, the avatar and the tab, so a client without a name is
  // called the same in all of them.
  const name = displayNameOf(client) ?? t('common.unknownPerson');
  return (
    <li>
      <button
        type="button"
        data-row={client.id}
        tabIndex={isTabStop ? 0 : -1}
        aria-current={current || undefined}
        onClick={() => openTab(clientTab(client.id, name))}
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
