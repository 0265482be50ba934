/*
 * Puts a confirmation between the click and the deletion: the button only opens a dialog, and
 * `onDelete` runs when that dialog is confirmed.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { useAction } from '@/hooks/use-action';

/**
 * A text that is left out falls back to a translation; an empty string counts as given, because
 * the fallback is `??`.
 */
export interface DeleteTexts {
  label?: string;
  title?: string;
  message?: string;
}

interface DeleteButtonProps extends DeleteTexts {
  name: string;
  onDelete: () => Promise<unknown>;
}

/** Asks first. After a failure the question stays open. */
export function DeleteButton({ name, label, title, message, onDelete }: DeleteButtonProps) {
  const { t } = useTranslation();
  // Set back by Cancel or in the `then` of `onDelete`. A rejection skips that `then`, which leaves
  // the dialog up for another try.
  const [isAsking, setAsking] = useState(false);
  const { run, isBusy } = useAction();
  return (
    <>
      <RemoveButton
        icon="trash"
        label={label ?? t('common.delete')}
        onClick={() => setAsking(true)}
      />
      <ConfirmDialog
        open={isAsking}
        variant="danger"
        title={title ?? t('common.delete')}
        message={message ?? t('tasks.form.deleteMessage', { name })}
        confirmLabel={t('common.delete')}
        loading={isBusy}
        onCancel={() => setAsking(false)}
        onConfirm={() => run(() => onDelete().then(() => setAsking(false)))}
      />
    </>
  );
}
