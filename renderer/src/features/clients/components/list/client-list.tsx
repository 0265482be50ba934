/*
 * Shows the roster of clients with a search, two groups of rows, page navigation and a bar for
 * bulk actions. One read supplies the rows, totals and paging, while the search text, the
 * selection and the open dialog are state held here. The selection is kept apart from the visible
 * page: it is a set of ids that may include clients whom the page or the search doesn't show, and
 * the rows and both bars work from it.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarActions } from '@/components/layout/sidebar-actions';
import { SearchInput } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useActorScope } from '@/hooks/use-actor-scope';
import { CLIENTS_PER_PAGE, useClients } from '@/hooks/use-clients';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { useRemaining } from '@/hooks/use-remaining';
import { useRowKeys } from '@/hooks/use-row-keys';
import { useSettingsStore } from '@/stores/settings-store';
import { usePointedClient } from '../../hooks/use-pointed-client';
import { useScreenfulFirst } from '../../hooks/use-screenful-first';
import { toggleRosterPageSelection } from '../../lib/roster';
import { BulkActionsBar } from './bulk-actions-bar';
import { ClientPreparationDialog } from './client-preparation-dialog';
import { ClientRow } from './client-row';
import { NoClients } from './no-clients';
import { RosterBar } from './roster-bar';

interface ClientListProps {
  /**
   * Marks the row of this client and feeds the choice of the tab stop. It may be undefined, in
   * which case no row is current.
   */
  currentId?: string | undefined;
}

/** Search, selection and dialogs end with the account that they belong to. */
export function ClientList(props: ClientListProps) {
  // A changed key makes React drop the old Roster with all its state, so nothing in it has to be
  // reset by hand.
  return <Roster key={useActorScope()} {...props} />;
}

function Roster({ currentId }: ClientListProps) {
  const { t } = useTranslation();
  const nameOf = useColleagueNameResolver();
  const [search, setSearch] = useState('');
  const [isPreparing, setPreparing] = useState(false);
  const onlyMine = useSettingsStore((settings) => settings.clientListShowOnlyMine);
  const roster = useClients(search, { pageSize: CLIENTS_PER_PAGE, onlyMine });
  // Taken from the clients of the read and not from the drawn `rows` below, so that keys, page
  // selection and the check for an empty list all work on the whole page.
  const ids = roster.clients.map(({ id }) => id);
  const { tabStop, listProps } = useRowKeys(ids, currentId);

  // The raw choice. What is displayed or acted on is `selection` below, so use that one when
  // adding an action.
  const [selected, setSelection] = useState<ReadonlySet<string>>(new Set());
  // A search or another page only hides them.
  const everybody = useClients('', { enabled: selected.size > 0 });
  // Compared with a read that has no search text, because the visible page would drop whoever it
  // hides. That read is enabled only while something is selected.
  const selection = useRemaining(selected, everybody.clients);
  // The updater form gets the latest set from React, so the callback needs no dependencies and
  // stays the same function from render to render.
  const toggle = useCallback(
    (clientIds: readonly string[]) =>
      setSelection((before) => toggleRosterPageSelection(before, clientIds)),
    [],
  );

  // Scrolls both groups together. The effect below works in its cleanup, which React runs when
  // page, search or filter changes and also on unmount, when the ref may already be empty; hence
  // the optional call.
  const rowsRef = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page or search begins at its top
  useEffect(
    // After a change, since a list that has just appeared would be laid out once more for it.
    () => () => rowsRef.current?.scrollTo(0, 0),
    [roster.paging?.pageIndex, search, onlyMine],
  );

  const rows = useScreenfulFirst(roster.clients);
  // Splits the rows by `isMine` and keeps their order within each group. The totals come from the
  // read and aren't a count of the rows here. A group without rows on this page is not drawn, not
  // even its heading.
  const groups = [
    { key: 'mine', total: roster.myTotal, clients: rows.filter(({ isMine }) => isMine) },
    {
      key: 'others',
      total: roster.otherTotal,
      clients: rows.filter(({ isMine }) => !isMine),
    },
  ] as const;
  // With nobody to cover for, the join gives an empty text, which is falsy and leaves the note
  // out.
  const covering = [...roster.absentTrainerNames.keys()].map(nameOf).join(', ');

  // The list's key handling sits on the inner element. Page navigation, bulk bar and dialog are
  // outside it, so keys pressed there don't move through the rows.
  return (
    <div className="flex min-h-0 flex-1 flex-col">
      <div className="flex min-h-0 flex-1 flex-col" {...listProps} {...usePointedClient()}>
        <div className="mx-4 mt-3 flex items-center gap-1">
          <SearchInput
            value={search}
            onChange={setSearch}
            placeholder={t('common.search')}
            className="min-w-0 flex-1"
          />
          <SidebarActions
            actions={[
              {
                icon: 'user-plus',
                label: t('clients.preparation.title'),
                onClick: () => setPreparing(true),
              },
            ]}
          />
        </div>
        <RosterBar
          total={roster.total}
          ids={ids}
          selection={selection}
          onToggle={toggle}
          onlyMine={onlyMine}
        />
        {covering && (
          <p className="mx-4 mb-1 text-2xs text-info-ink">
            {t('clients.list.youCover', { names: covering })}
          </p>
        )}
        <div ref={rowsRef} className="gutter min-h-0 flex-1 overflow-y-auto pb-2 pl-2">
          {ids.length === 0 && (
            <NoClients roster={roster} search={search} onPrepare={() => setPreparing(true)} />
          )}
          {groups
            .filter(({ clients }) => clients.length > 0)
            .map(({ key, total, clients }) => (
              <section key={key}>
                {!onlyMine && (
                  <h2 className="flex gap-2 px-2 py-1.5 text-2xs text-foreground-muted">
                    {t(`clients.list.${key}`)}
                    <span className="figures text-foreground-subtle">{total}</span>
                  </h2>
                )}
                <ul>
                  {clients.map((client) => (
                    <ClientRow
                      key={client.id}
                      t={t}
                      nameOf={nameOf}
                      client={client}
                      isCurrent={client.id === currentId}
                      isSelected={selection.has(client.id)}
                      isTabStop={client.id === tabStop}
                      onToggle={toggle}
                    />
                  ))}
                </ul>
              </section>
            ))}
        </div>
      </div>
      <footer className="border-hairline border-t px-4 py-1 empty:hidden">
        <PageNavigation paging={roster.paging} />
      </footer>
      {selection.size > 0 && (
        <BulkActionsBar clientIds={[...selection]} onSelect={(ids) => setSelection(new Set(ids))} />
      )}
      {isPreparing && <ClientPreparationDialog onClose={() => setPreparing(false)} />}
    </div>
  );
}
