/*
 * Shows how many clients are selected and opens one of three dialogs that act on all of them. The
 * bar itself keeps only which dialog is open; the selection belongs to the caller and changes
 * through onSelect. A dialog gets the clients as pairs of id and name and, on closing, hands back
 * those that are left.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GlyphButton } from '@/components/ui/glyph-button';
import { CloseContractsDialog } from '@/features/admin/components/close-contracts-dialog';
import { useCompanyCoaching } from '@/features/admin/hooks/use-company-coaching';
import type { ForManyProps } from '@/hooks/use-for-many';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { IconName } from '@/styles/icon-names';
import { TemplatePicker } from './template-picker';
import { TrainerPicker } from './trainer-picker';

interface BulkActionsBarProps {
  clientIds: readonly string[];
  onSelect: (clientIds: readonly string[]) => void;
}

/**
 * The dialogs share the same props, so the bar renders whichever is open without a case for each.
 * A key is also the last part of its button's translation key.
 */
const DIALOGS = {
  assignTemplate: TemplatePicker,
  changeTrainer: TrainerPicker,
  archiveContracts: ArchiveDialog,
};

/** After an action, the clients for whom it is still to be done stay selected. */
export function BulkActionsBar({ clientIds, onSelect }: BulkActionsBarProps) {
  const { t } = useTranslation();
  const nameOf = usePersonNameResolver();
  // The two permissions differ in kind: a change of trainer creates an assignment, while archiving
  // edits a contract that exists.
  const canAssign = useTablePermission('client_trainer_assignments').canCreate;
  const canArchive = useTablePermission('client_contracts').canEdit;
  const [open, setOpen] = useState<keyof typeof DIALOGS>();
  // Capitalised because JSX takes a lower-case tag for an HTML element.
  const OpenDialog = open && DIALOGS[open];
  const button = (action: keyof typeof DIALOGS, icon: IconName) => (
    <GlyphButton icon={icon} label={t(`clients.list.${action}`)} onClick={() => setOpen(action)} />
  );
  return (
    <div className="flex h-9 shrink-0 items-center gap-1 border-hairline border-t pr-3 pl-4">
      <span role="status" className="figures flex-1 truncate font-medium">
        {t('clients.list.selectedCount', { count: clientIds.length })}
      </span>
      {button('assignTemplate', 'file-plus')}
      {canAssign && button('changeTrainer', 'user-pen')}
      {canArchive && button('archiveContracts', 'archivebox')}
      <GlyphButton
        icon="close"
        label={t('clients.list.clearSelection')}
        onClick={() => onSelect([])}
      />
      {OpenDialog && (
        <OpenDialog
          items={clientIds.map((id) => ({ id, name: nameOf(id) }))}
          onClose={(left) => {
            setOpen(undefined);
            // If one of three clients is left, the selection shrinks to that one; if none is left,
            // it is cleared.
            onSelect(left.map(({ id }) => id));
          }}
        />
      )}
    </div>
  );
}

/** Of each client, all contracts, with those that a renewal has archived ahead of time. */
function ArchiveDialog({ items, onClose }: ForManyProps) {
  const { data } = useCompanyCoaching();
  // Undefined until the coaching data has arrived, and the dialog isn't mounted before that. A
  // contract drops out only when status and state are both archived, so one that is archived by
  // status but still active stays in.
  const contracts = data?.contracts
    .map(({ contract }) => contract)
    .filter(
      ({ client_id, status, state }) =>
        (status !== 'archived' || state !== 'archived') && items.some(({ id }) => id === client_id),
    );
  // The dialog reports contracts, the bar wants clients: a client is left over while at least one
  // of its contracts is.
  return (
    contracts && (
      <CloseContractsDialog
        contracts={contracts}
        onClose={(left) =>
          onClose(items.filter(({ id }) => left.some(({ client_id }) => client_id === id)))
        }
      />
    )
  );
}
