import { useCallback, useEffect, useId, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SidebarActions } from '@/components/layout/sidebar-actions';
import { Button, EmptyState, ErrorState, SearchInput, Switch } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { GlyphButton } from '@/components/ui/glyph-button';
import { LoadingState } from '@/components/ui/loading-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useActorScope } from '@/hooks/use-actor-scope';
import { type ClientRosterView, useClients } from '@/hooks/use-clients';
import { useRowKeys } from '@/hooks/use-row-keys';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { useSettingsStore } from '@/stores/settings-store';
import { useScreenfulFirst } from '../../hooks/use-screenful-first';
import { isManagementRole } from '../../lib/client-panels';
import {
  isRosterPageSelected,
  shouldShowInviteFirstClientHero,
  toggleRosterPageSelection,
} from '../../lib/roster';
import { BulkActionsBar } from './bulk-actions-bar';
import { ClientPreparationDialog } from './client-preparation-dialog';
import { ClientRow } from './client-row';

const PAGE_SIZE = 50;

interface ClientListProps {
  currentId?: string | undefined;
}

/** Search, selection and dialogs end with the account that they belong to. */
export function ClientList(props: ClientListProps) {
  return <Roster key={useActorScope()} {...props} />;
}

function Roster({ currentId }: ClientListProps) {
  const { t } = useTranslation();
  const switchId = useId();
  const [search, setSearch] = useState('');
  const [isPreparing, setPreparing] = useState(false);
  const onlyMine = useSettingsStore((settings) => settings.clientListShowOnlyMine);
  const roster = useClients(search, { pageSize: PAGE_SIZE, onlyMine });
  const ids = roster.clients.map(({ id }) => id);
  const { tabStop, listProps } = useRowKeys(ids, currentId);

  const [selection, setSelection] = useState<ReadonlySet<string>>(new Set());
  const toggle = useCallback(
    (clientIds: readonly string[]) =>
      setSelection((before) => toggleRosterPageSelection(before, clientIds)),
    [],
  );
  const isPageSelected = isRosterPageSelected(selection, ids);

  const rowsRef = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page or search begins at its top
  useEffect(
    // After a change, since a list that has just appeared would be laid out once more for it.
    () => () => rowsRef.current?.scrollTo(0, 0),
    [roster.paging?.pageIndex, search, onlyMine],
  );

  const rows = useScreenfulFirst(roster.clients);
  const groups = [
    { key: 'mine', total: roster.myTotal, clients: rows.filter(({ isMine }) => isMine) },
    {
      key: 'others',
      total: roster.otherTotal,
      clients: rows.filter(({ isMine }) => !isMine),
    },
  ] as const;
  const covering = [...roster.absentTrainerNames.values()].join(', ');

  return (
    <div className="flex min-h-0 flex-1 flex-col">
      <div className="flex min-h-0 flex-1 flex-col" {...listProps}>
        <div className="mx-4 mt-3 flex items-center gap-1">
          <SearchInput
            value={search}
            onChange={setSearch}
            placeholder={t('common.search')}
            className="min-w-0 flex-1"
          />
          <SidebarActions>
            <GlyphButton
              icon="user-plus"
              label={t('clients.preparation.title')}
              onClick={() => setPreparing(true)}
            />
          </SidebarActions>
        </div>
        <div className="mx-4 flex h-10 shrink-0 items-center gap-2 whitespace-nowrap text-foreground-muted">
          <Checkbox
            aria-label={t('clients.list.selectPage')}
            label={t('clients.list.count', { count: roster.total })}
            checked={isPageSelected}
            indeterminate={!isPageSelected && ids.some((id) => selection.has(id))}
            disabled={ids.length === 0}
            onChange={() => toggle(ids)}
            className="figures mr-auto"
          />
          <label htmlFor={switchId}>{t('clients.list.onlyMine')}</label>
          <Switch
            id={switchId}
            checked={onlyMine}
            onCheckedChange={(clientListShowOnlyMine) =>
              useSettingsStore.getState().updateSettings({ clientListShowOnlyMine })
            }
          />
        </div>
        {covering && (
          <p className="mx-4 mb-1 text-2xs text-info-ink">
            {t('clients.list.youCover', { names: covering })}
          </p>
        )}
        <div ref={rowsRef} className="gutter min-h-0 flex-1 overflow-y-auto pb-2 pl-2">
          {ids.length === 0 && <NoRows roster={roster} search={search} />}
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
        <BulkActionsBar
          clientIds={[...selection]}
          onDeselect={(done) =>
            setSelection((before) => new Set([...before].filter((id) => !done.includes(id))))
          }
        />
      )}
      {isPreparing && <ClientPreparationDialog onClose={() => setPreparing(false)} />}
    </div>
  );
}

function NoRows({ roster, search }: { roster: ClientRosterView; search: string }) {
  const { t } = useTranslation();
  const { isLoading, error, role, companyTotal: clientCount } = roster;
  const canInvite = isManagementRole(role);
  if (
    shouldShowInviteFirstClientHero({ canInvite, isLoading, hasError: error !== null, clientCount })
  ) {
    const invite = () =>
      openTab(screenTab('admin-invitations', 'admin.sidebar.items.admin-invitations'));
    return (
      <EmptyState
        icon="user-plus"
        title={t('clients.list.heroTitle')}
        description={t('clients.list.heroHint')}
        action={<Button onClick={invite}>{t('clients.list.invite')}</Button>}
      />
    );
  }
  if (error)
    return (
      <ErrorState
        error={error}
        onRetry={() => void roster.refetch()}
        retryDisabled={roster.isFetching}
      />
    );
  if (isLoading)
    return <LoadingState className="transition-opacity delay-200 starting:opacity-0" />;
  return search ? (
    <EmptyState
      title={t('clients.list.notFound')}
      description={t('clients.list.notFoundHint', { search })}
    />
  ) : (
    <EmptyState title={t('clients.list.none')} description={t('clients.list.noneHint')} />
  );
}
