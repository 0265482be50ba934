/*
 * Lists a company's invitations with a search by e-mail address and a filter by status, and opens
 * the form for a new one. Each render starts from the loaded invitations, narrows them by the
 * search and then by status; the chips and the table both draw on that result. The form's state is
 * tied to the account, company and role in use, not to the page alone.
 */
import { isOneOf } from '@shared/core/guards';
import { containsText } from '@shared/text/contains-text';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { ErrorState } from '@/components/ui/error-state';
import type { PageProps } from '@/features/contribution';
import { useStateFromParams } from '@/hooks/use-state-from-params';
import type { TabParams } from '@/lib/tabs/tab';
import { useAuthStore } from '@/stores/auth-store';
import { AdminFilterChips, AdminPageShell } from '../components/admin-kit';
import { InvitationForm } from '../components/invitation-form';
import { InvitationTable } from '../components/invitation-table';
import { useInvitations } from '../hooks/use-invitations';
import {
  fitsFilter,
  invitableRoles,
  STATUS_FILTERS,
  type StatusFilter,
} from '../lib/invitation-list';

/**
 * The status comes from outside, so it is checked against the known filters: “pending” is kept, an
 * unknown word becomes “all”. The search starts empty.
 */
const viewOf = ({ status }: TabParams): { status: StatusFilter; search: string } => ({
  status: isOneOf(STATUS_FILTERS, status) ? status : 'all',
  search: '',
});

/** Who is still waiting, and until when. */
export function InvitationsPage({ params }: PageProps) {
  const { t } = useTranslation();
  const { userId, companyId, role } = useAuthStore();
  const [{ status, search }, change] = useStateFromParams(params, viewOf);
  // Data and an error can be there together, as after a failed refresh. The rows then stay, with a
  // compact notice and a retry above them.
  const invitations = useInvitations(companyId);
  // With no role to give, or no company, the invite button is left out.
  const roles = invitableRoles(role);

  // The form belongs to whoever opened it: another account, company or role finds it closed.
  const actor = [userId, companyId, role].join(':');
  // Stores who opened the form, not just that it is open. Opened as u1:c1:admin, it no longer
  // matches once the company changes and the actor is u1:c2:admin, so it closes without an effect
  // to reset it.
  const [openedBy, setOpenedBy] = useState<string>();
  const isInviting = openedBy === actor;
  /** An invitation that is still being sent must not close the form of whoever came after. */
  const closeOwn = () => setOpenedBy((now) => (now === actor ? undefined : now));

  // One moment for the whole render, so that the counts and the rows are judged by the same clock.
  const now = new Date();
  // The search comes before the status filter, so the chips count only the invitations that match
  // the search.
  const matching = invitations.data?.filter(({ invited_email }) =>
    containsText(search, invited_email),
  );
  // Stays undefined until the invitations have loaded, so the chips show no count rather than a
  // false 0.
  const under = (filter: StatusFilter) => matching?.filter((row) => fitsFilter(row, filter, now));
  // “Pending” has a label of its own, admin.invitations.open; the other statuses are looked up by
  // name.
  const chipLabel = (filter: StatusFilter) => {
    if (filter === 'all') return t('admin.common.all');
    return t(
      filter === 'pending' ? 'admin.invitations.open' : `admin.invitations.status.${filter}`,
    );
  };

  // hasAny looks at all invitations, not at the filtered rows, so the table can tell an empty list
  // from a search without matches.
  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-invitations')}
      subtitle={t('admin.invitations.subtitle')}
      icon="megaphone"
      primaryAction={
        companyId && roles.length > 0
          ? {
              label: t('admin.invitations.invite'),
              icon: 'plus',
              disabled: isInviting,
              onClick: () => setOpenedBy(actor),
            }
          : undefined
      }
      search={{
        value: search,
        onChange: (text) => change({ search: text }),
        placeholder: t('admin.invitations.search'),
      }}
      filters={
        <AdminFilterChips
          label={t('common.status')}
          value={status}
          onChange={(chosen) => change({ status: chosen })}
          options={STATUS_FILTERS.map((value) => ({
            value,
            label: chipLabel(value),
            count: under(value)?.length,
          }))}
        />
      }
    >
      {isInviting && (
        <InvitationForm roles={roles} invitations={invitations.data ?? []} onClose={closeOwn} />
      )}
      {invitations.data && invitations.error && (
        <ErrorState
          variant="compact"
          error={invitations.error}
          onRetry={() => void invitations.refetch()}
        />
      )}
      <ReadView read={invitations}>
        {(all) => (
          <InvitationTable
            rows={under(status) ?? []}
            scope={`${status} ${search}`}
            hasAny={all.length > 0}
          />
        )}
      </ReadView>
    </AdminPageShell>
  );
}
