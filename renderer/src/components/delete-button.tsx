/*
 * Combines a trash button with a confirmation dialog. Both ways to delete go through the same
 * function, run by useAction, whose busy state the dialog shows.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAction } from '@/hooks/use-action';
import { ConfirmDialog } from './ui/confirm-dialog';
import { RemoveButton } from './ui/remove-button';

export interface DeleteTexts {
  label?: string;
  'aria-label'?: string;
  title?: string;
  message?: ReactNode;
  confirmLabel?: string;
}

interface DeleteButtonProps extends DeleteTexts {
  /** For the usual question. */
  name?: string;
  /** Nothing is lost with it, so it goes without a question. */
  isEmpty?: boolean;
  onDelete: () => unknown;
}

/** Asks first. After a failure the question stays open. */
export function DeleteButton({ name, isEmpty = false, onDelete, ...texts }: DeleteButtonProps) {
  const { t } = useTranslation();
  // The order matters: the title falls back on the label, which must have its own default by then.
  const { label = t('common.delete'), title = label, confirmLabel = t('common.delete') } = texts;
  const [isAsking, setAsking] = useState(false);
  const { run, isBusy } = useAction();
  async function remove(): Promise<void> {
    // Closing comes after the wait, so an error from onDelete skips it and the dialog stays open.
    // Without a question there is nothing to close, and the second step has no effect.
    await onDelete();
    setAsking(false);
  }
  return (
    <>
      <RemoveButton
        icon="trash"
        label={label}
        aria-label={texts['aria-label']}
        onClick={() => (isEmpty ? run(remove) : setAsking(true))}
      />
      <ConfirmDialog
        open={isAsking}
        variant="danger"
        title={title}
        message={texts.message ?? t('common.deleteNamed', { name })}
        confirmLabel={confirmLabel}
        loading={isBusy}
        onCancel={() => setAsking(false)}
        onConfirm={() => run(remove)}
      />
    </>
  );
}
