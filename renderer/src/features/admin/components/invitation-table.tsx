/*
 * Lists invitations in a sortable table and offers at most one action for each row: revoking it,
 * or opening the client who came from it. The columns are built from the translation function
 * alone, while the row actions also need the company and its profiles. Revoking takes two steps:
 * the action stores the invitation in `revoking`, which opens the dialog, and only its
 * confirmation calls the server.
 */
import type { Invitation } from '@shared/bridge/members/invitations';
import type { TFunction } from 'i18next';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { useCompanyId } from '@/hooks/use-company-id';
import { enumLabel, humanizeEnumValue } from '@/lib/enum-label';
import { formatDate } from '@/lib/format';
import { personNameOf } from '@/lib/person-name';
import { clientTab } from '@/lib/tabs/tab-requests';
import { trackUsage } from '@/lib/usage/reporting';
import { openTab } from '@/stores/layout-store';
import { useRevokeInvitation } from '../hooks/use-invitations';
import { useCompanyProfiles } from '../hooks/use-members';
import {
  acceptedClientOf,
  isRevocable,
  profilesByAddress,
  shownStatus,
} from '../lib/invitation-list';
import { type AdminAction, type AdminColumn, AdminDataTable, StatusChip } from './admin-kit';

/**
 * Stands outside the component so that `t` is all it depends on. The caller memoizes the result,
 * since a new array of columns makes the table sort all rows again.
 */
function invitationColumns(t: TFunction): AdminColumn<Invitation>[] {
  // An invitation without a role counts as one for a client. The label serves as cell and as sort
  // value, so rows sort by the word on screen.
  const roleOf = ({ invited_role }: Invitation) =>
    enumLabel(t, 'actorRole', invited_role || 'client');
  // The time is read on each call, not when the columns are built: those are kept for as long as
  // `t` stays the same, and would hold on to an old time.
  const statusOf = (row: Invitation) => shownStatus(row, new Date());
  // A status without a translation shows a readable form of the raw value instead of the key.
  const statusLabel = (status: string) =>
    t(`admin.invitations.status.${status}`, { defaultValue: humanizeEnumValue(status) });
  // The id is at once the column's id, the field of the row and the end of the translation key, so
  // all three must keep the same name.
  const dateColumn = (id: 'created_at' | 'expires_at'): AdminColumn<Invitation> => ({
    id,
    header: t(`admin.invitations.${id}`),
    cell: (row) => formatDate(row[id]),
    // Sorts by milliseconds, not by the formatted text. A missing date gives null, because parsing
    // it would give NaN, which has no place in an order.
    sortValue: (row) => (row[id] ? Date.parse(row[id]) : null),
    align: 'right',
  });
  return [
    {
      id: 'email',
      header: t('admin.invitations.email'),
      cell: ({ invited_email }) => <span title={invited_email ?? ''}>{invited_email}</span>,
      sortValue: (row) => row.invited_email,
      className: 'max-w-80 truncate',
    },
    { id: 'role', header: t('admin.common.role'), cell: roleOf, sortValue: roleOf },
    {
      id: 'status',
      header: t('common.status'),
      cell: (row) => <StatusChip status={statusOf(row)} label={statusLabel(statusOf(row))} />,
      sortValue: (row) => statusLabel(statusOf(row)),
    },
    dateColumn('created_at'),
    dateColumn('expires_at'),
    {
      id: 'code',
      header: t('admin.invitations.code'),
      cell: ({ numeric_code }) => <span className="select-all">{numeric_code || '—'}</span>,
      sortValue: (row) => row.numeric_code,
      align: 'right',
    },
  ];
}

interface InvitationTableProps {
  rows: readonly Invitation[];
  scope: string;
  /** The company has invitations, even if none is shown. */
  hasAny: boolean;
}

export function InvitationTable({ rows, scope, hasAny }: InvitationTableProps) {
  const { t } = useTranslation();
  const companyId = useCompanyId();
  const { data: profiles } = useCompanyProfiles();
  // Empty until the profiles have loaded; it is built again only when they change, not once for
  // each row.
  const byAddress = useMemo(() => profilesByAddress(profiles ?? []), [profiles]);
  const columns = useMemo(() => invitationColumns(t), [t]);
  // Keeps the whole invitation, as the dialog names its address. Undefined means that no dialog is
  // open.
  const [revoking, setRevoking] = useState<Invitation>();
  const revoke = useRevokeInvitation();

  // Revoking comes first: a row that can be revoked is never looked up as a client. If no client
  // is found, the row has no action.
  function actionsOf(invitation: Invitation): AdminAction[] {
    if (isRevocable(invitation, new Date())) {
      const onClick = () => setRevoking(invitation);
      return [
        {
          id: 'revoke',
          label: t('admin.invitations.revoke'),
          icon: 'close-circle',
          destructive: true,
          onClick,
        },
      ];
    }
    const client = acceptedClientOf(invitation, byAddress, companyId);
    if (!client) return [];
    const onClick = () => openTab(clientTab(client.id, personNameOf(client)));
    return [{ id: 'open', label: t('clients.onboarding.openClient'), icon: 'user', onClick }];
  }

  // The dialog closes and the usage is counted only on success. After a failure it stays open, so
  // the user can confirm again or cancel.
  const confirm = ({ id }: Invitation) =>
    revoke.mutate(id, {
      onSuccess() {
        trackUsage('invitation_revoked');
        setRevoking(undefined);
      },
    });

  return (
    <>
      <AdminDataTable
        columns={columns}
        rows={rows}
        rowKey={({ id }) => id}
        scope={scope}
        defaultSort={{ columnId: 'created_at', direction: 'desc' }}
        rowActions={actionsOf}
        empty={{
          icon: 'megaphone',
          title: t(hasAny ? 'common.nothingFound' : 'admin.invitations.empty'),
          description: t(hasAny ? 'admin.common.noMatchHint' : 'admin.invitations.emptyHint'),
        }}
      />
      {revoking && (
        <ConfirmDialog
          open
          variant="danger"
          title={t('admin.invitations.revokeTitle')}
          message={t('admin.invitations.revokeMessage', { email: revoking.invited_email })}
          confirmLabel={t('admin.invitations.revoke')}
          loading={revoke.isPending}
          onConfirm={() => confirm(revoking)}
          onCancel={() => setRevoking(undefined)}
        />
      )}
    </>
  );
}
