/*
 * Shows members and open invitations in one list, under a heading for each role. The chosen role
 * and the search text live in MembersPage, which passes them to useMemberList and hands the
 * entries it reads to MemberTree. The tree pages the entries, groups what is shown by role and
 * keeps the member whose role is being changed. A failed read of the invitations is reported above
 * the list and does not replace it.
 */
import { groupBy } from '@shared/core/group-by';
import { memo, useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import type { PageProps } from '@/features/contribution';
import { useListPage } from '@/hooks/use-list-page';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import { enumLabel } from '@/lib/enum-label';
import { AdminFilterChips, AdminPageShell, ListPager } from '../components/admin-kit';
import { InvitedRow, MemberRow } from '../components/member-row';
import { RoleChangeDialog } from '../components/role-change-dialog';
import { useCoaches } from '../hooks/use-coaches';
import { useMemberList } from '../hooks/use-member-list';
import type { Member, MemberEntry } from '../lib/member-list';

/**
 * Counts entries, not role sections, so members and invitations share the same allowance.
 */
const PAGE_SIZE = 30;

/** Who is in the company, who coaches whom, and who reports to whom. */
export function MembersPage({ params }: PageProps) {
  const { t } = useTranslation();
  // The role can be given by the page's params and is 'all' otherwise, while the search starts
  // empty whatever they hold.
  const [{ role, search }, change] = useStateFromParams(params, (given) => ({
    role: given.role ?? 'all',
    search: '',
  }));
  // The field shows a keystroke at once; the list follows.
  const listedSearch = useDeferredValue(search);
  // Takes the deferred text, not the typed one. With "an" in the field and "a" still deferred,
  // both the entries and the scope below answer to "a".
  const { read, chips, invitations } = useMemberList(role, listedSearch);
  return (
    <AdminPageShell
      title={t('team.members')}
      subtitle={t('admin.membersPage.subtitle')}
      icon="user-group-2"
      search={{
        value: search,
        onChange: (text) => change({ search: text }),
        placeholder: t('admin.membersPage.search'),
      }}
      filters={
        <AdminFilterChips
          label={t('admin.common.role')}
          value={role}
          onChange={(chosen) => change({ role: chosen })}
          options={chips.map((chip) => ({
            ...chip,
            label:
              chip.value === 'all'
                ? t('admin.common.all')
                : enumLabel(t, 'roleHolders', chip.value),
          }))}
        />
      }
    >
      {invitations.error && (
        <ErrorState
          variant="compact"
          message={t('admin.membersPage.invitationsFailed')}
          onRetry={() => void invitations.refetch()}
        />
      )}
      <ReadView read={read}>
        {(entries) => <MemberTree entries={entries} scope={`${role} ${listedSearch}`} />}
      </ReadView>
    </AdminPageShell>
  );
}

/**
 * While a keystroke is drawn, the deferred search is still the old one, so memo can skip this tree
 * as long as entries is the same array. Passing the typed text in scope would redraw it for each
 * key.
 */
const MemberTree = memo(function MemberTree({
  entries,
  scope,
}: {
  entries: readonly MemberEntry[];
  scope: string;
}) {
  const { t } = useTranslation();
  // Paging comes before grouping, so a section holds only those of its entries that are in shown.
  // The scope joins role and search and therefore changes with either filter.
  const { shown, paging } = useListPage(entries, PAGE_SIZE, scope);
  const coaches = useCoaches();
  // Undefined while no dialog is open. Keeping the member here lets one dialog serve all the rows.
  const [changing, setChanging] = useState<Member>();
  // An entry with a member becomes a MemberRow, an entry without one an InvitedRow. The row is
  // told the role it is listed under, because that comes from the entry and not from the member.
  return (
    <div className="@container">
      {entries.length === 0 && (
        <EmptyState
          icon="user-group-2"
          title={t('common.nothingFound')}
          description={t('admin.common.noMatchHint')}
          className="py-12"
        />
      )}
      {[...groupBy(shown, ({ role }) => role)].map(([role, lines]) => (
        <section key={role} className="pt-5 first:pt-1">
          <h2 className="border-hairline border-b pb-1 font-semibold">
            {enumLabel(t, 'roleHolders', role)}
          </h2>
          <ul>
            {lines.map(({ id, member, invitation }) =>
              member ? (
                <MemberRow
                  key={id}
                  member={member}
                  coaches={coaches}
                  listedAs={role}
                  onChangeRole={setChanging}
                />
              ) : (
                <InvitedRow key={id} invitation={invitation} />
              ),
            )}
          </ul>
        </section>
      ))}
      <ListPager paging={paging} />
      {changing && <RoleChangeDialog member={changing} onClose={() => setChanging(undefined)} />}
    </div>
  );
});
