import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ConfirmDialog, Dialog, Select } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useTablePermission } from '@/hooks/use-table-permission';
import { type BulkPickerProps, useBulkAction } from '../../hooks/use-bulk-action';
import { useCoachOptions } from '../../hooks/use-coach-options';
import { addTrainer, archiveContracts, changeTrainer } from '../../lib/bulk-actions';
import { TemplatePicker } from './template-picker';

interface BulkActionsBarProps {
  clientIds: readonly string[];
  onDeselect: (clientIds: readonly string[]) => void;
}

/** After an action, the clients for whom it failed stay selected. */
export function BulkActionsBar({ clientIds, onDeselect }: BulkActionsBarProps) {
  const { t } = useTranslation();
  const canAssign = useTablePermission('client_trainer_assignments').canCreate;
  const canArchive = useTablePermission('client_contracts').canEdit;
  const [open, setOpen] = useState<'template' | 'trainer' | 'archive'>();
  const { run, isPending, failure, reset } = useBulkAction(clientIds, (succeededIds) => {
    close();
    onDeselect(succeededIds);
  });
  function close(): void {
    setOpen(undefined);
    reset();
  }
  const count = clientIds.length;
  const picker = { count, isBusy: isPending, failure, onRun: run, onCancel: close };
  return (
    <div className="flex h-9 shrink-0 items-center gap-1 border-hairline border-t pr-3 pl-4">
      <span role="status" className="figures flex-1 truncate font-medium">
        {t('clients.list.selectedCount', { count })}
      </span>
      <GlyphButton
        icon="file-plus"
        label={t('clients.list.assignTemplate')}
        disabled={isPending}
        onClick={() => setOpen('template')}
      />
      {canAssign && (
        <GlyphButton
          icon="user-pen"
          label={t('clients.list.changeTrainer')}
          disabled={isPending}
          onClick={() => setOpen('trainer')}
        />
      )}
      {canArchive && (
        <GlyphButton
          icon="archivebox"
          label={t('clients.list.archiveContracts')}
          disabled={isPending}
          onClick={() => setOpen('archive')}
        />
      )}
      <GlyphButton
        icon="close"
        label={t('clients.list.clearSelection')}
        onClick={() => onDeselect(clientIds)}
      />
      {open === 'template' && <TemplatePicker {...picker} onEdit={reset} />}
      {open === 'trainer' && <TrainerPicker {...picker} />}
      <ConfirmDialog
        open={open === 'archive'}
        title={t('clients.list.archiveQuestion', { count })}
        message={failure || t('clients.list.archiveHint')}
        confirmLabel={t('clients.list.archiveContracts')}
        loading={isPending}
        onCancel={close}
        onConfirm={() =>
          run({
            action: archiveContracts,
            writes: 'clientContracts',
            toastKey: 'contractsArchived',
          })
        }
      />
    </div>
  );
}

function TrainerPicker({ count, isBusy, failure, onRun, onCancel }: BulkPickerProps) {
  const { t } = useTranslation();
  const [trainerId, setTrainerId] = useState('');
  const writes = 'clientTrainerAssignments';
  const disabled = !trainerId || isBusy;
  return (
    <Dialog
      open
      onClose={onCancel}
      dismissable={!isBusy}
      title={t('clients.list.trainerAssignment')}
      description={t('clients.list.selectedCount', { count })}
      footer={
        <>
          <Button variant="ghost" disabled={isBusy} onClick={onCancel}>
            {t('common.cancel')}
          </Button>
          <Button
            variant="secondary"
            disabled={disabled}
            onClick={() =>
              onRun({ action: addTrainer(trainerId), writes, toastKey: 'trainerAdded' })
            }
          >
            {t('clients.list.addTrainer')}
          </Button>
          <Button
            disabled={disabled}
            loading={isBusy}
            onClick={() =>
              onRun({ action: changeTrainer(trainerId), writes, toastKey: 'trainerChanged' })
            }
          >
            {t('clients.list.change')}
          </Button>
        </>
      }
    >
      <Select
        aria-label={t('clients.list.selectTrainer')}
        placeholder={t('clients.list.selectTrainer')}
        hint={t('clients.list.trainerAssignmentHint')}
        error={failure}
        options={useCoachOptions()}
        value={trainerId}
        onChange={({ target }) => setTrainerId(target.value)}
      />
    </Dialog>
  );
}
