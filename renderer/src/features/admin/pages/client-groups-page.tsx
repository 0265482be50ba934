/*
 * Shows the client groups as cards and lets a user with the right permissions create, edit or
 * delete them. Two pieces of state steer the page: which form is open, and which group is waiting
 * for its deletion to be confirmed. The buttons only set that state; the form and the dialog are
 * drawn from it and clear it when they are done.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { ConfirmDialog, EmptyState } from '@/components/ui';
import { useOpened } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import { type AdminAction, AdminPageShell } from '../components/admin-kit';
import { GroupCard } from '../components/group-card';
import { GroupForm } from '../components/group-form';
import { useClientGroups, useDeleteClientGroup } from '../hooks/use-client-groups';
import { type ClientGroup, clientGroupOf } from '../lib/client-groups';

export function ClientGroupsPage() {
  const { t } = useTranslation();
  const groups = useClientGroups();
  const { canCreate, canEdit, canDelete } = useTablePermission('client_groups');
  // Undefined means closed, an empty object a new group, and an object with a group the editing of
  // that one. Test the object itself, not its group, or the form for a new group would count as
  // closed.
  const [form, setForm] = useState<{ readonly group?: ClientGroup }>();
  // Hooks must run on every render, so this one also runs without a group, both while the form is
  // closed and while a new group is being entered.
  const edited = useOpened('clientGroups', form?.group, clientGroupOf);
  const [deleting, setDeleting] = useState<ClientGroup>();
  const remove = useDeleteClientGroup();

  // The permissions are checked one by one, so the result holds edit, delete, both in that order,
  // or nothing at all.
  function actionsOf(group: ClientGroup): AdminAction[] {
    const actions: AdminAction[] = [];
    // Either would cost the open form its draft.
    const disabled = form !== undefined;
    if (canEdit)
      actions.push({
        id: 'edit',
        label: t('common.edit'),
        icon: 'pencil',
        disabled,
        onClick: () => setForm({ group }),
      });
    if (canDelete) {
      actions.push({
        id: 'delete',
        label: t('common.delete'),
        icon: 'trash',
        disabled,
        tone: 'danger',
        destructive: true,
        // Deletes nothing yet: the dialog's confirm button does. The state is cleared in
        // onSuccess, so a failed deletion leaves the dialog open for another try.
        onClick: () => setDeleting(group),
      });
    }
    return actions;
  }

  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-client-groups')}
      subtitle={t('admin.clientGroups.subtitle')}
      icon="user-group-3"
      primaryAction={
        canCreate
          ? {
              label: t('admin.clientGroups.new'),
              icon: 'plus',
              disabled: form !== undefined,
              // The empty object is truthy, which is enough to open the form.
              onClick: () => setForm({}),
            }
          : undefined
      }
    >
      {form && <GroupForm group={edited} onClose={() => setForm(undefined)} />}
      <ReadView read={groups}>
        {(rows) =>
          rows.length > 0 ? (
            <div className="grid grid-cols-[repeat(auto-fill,minmax(316px,1fr))] items-start gap-3 pt-6">
              {rows.map((group) => (
                <GroupCard key={group.id} group={group} actions={actionsOf(group)} />
              ))}
            </div>
          ) : (
            <EmptyState
              icon="user-group-3"
              title={t('admin.clientGroups.empty')}
              description={t('admin.clientGroups.emptyHint')}
              className="py-12"
            />
          )
        }
      </ReadView>
      {deleting && (
        <ConfirmDialog
          open
          variant="danger"
          title={t('common.deleteNamed', { name: deleting.name })}
          message={t('admin.clientGroups.deleteMessage')}
          confirmLabel={t('common.delete')}
          loading={remove.isPending}
          onConfirm={() => remove.mutate(deleting.id, { onSuccess: () => setDeleting(undefined) })}
          onCancel={() => setDeleting(undefined)}
        />
      )}
    </AdminPageShell>
  );
}
