/*
 * Shows an alert dialog with a cancel and a confirm button, and leaves opening and closing to its
 * parent through `open` and the two callbacks. Closing the dialog by other means counts as
 * cancelling. While the action runs, cancelling is disabled and the dialog cannot be dismissed.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from './button';
import { Dialog } from './dialog';

export interface ConfirmDialogProps {
  open: boolean;
  title: ReactNode;
  message?: ReactNode;
  /** Older name of `message`. */
  description?: ReactNode;
  confirmLabel?: string;
  cancelLabel?: string;
  variant?: 'danger' | 'primary';
  loading?: boolean;
  /** Older name of `loading`. */
  isLoading?: boolean;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Asks before an action; a stray Enter cancels it. */
export function ConfirmDialog({
  open,
  title,
  message,
  description,
  confirmLabel,
  cancelLabel,
  variant = 'danger',
  loading,
  isLoading,
  onConfirm,
  onCancel,
}: ConfirmDialogProps) {
  const { t } = useTranslation();
  const cancelRef = useRef<HTMLButtonElement>(null);
  const busy = Boolean(loading || isLoading);
  // `||` lets an empty `message` fall through to `description`; with neither, no paragraph is
  // rendered.
  const text = message || description;

  // Focus on the cancel button is what makes Enter cancel. It moves in a later task, and the
  // cleanup drops it if the dialog closes first.
  useEffect(() => {
    if (!open) return;
    const timer = setTimeout(() => cancelRef.current?.focus(), 0);
    return () => clearTimeout(timer);
  }, [open]);

  return (
    <Dialog
      open={open}
      onClose={onCancel}
      title={title}
      role="alertdialog"
      hideClose
      dismissable={!busy}
      footer={
        <>
          <Button
            ref={cancelRef}
            type="button"
            variant="ghost"
            size="sm"
            disabled={busy}
            onClick={onCancel}
          >
            {cancelLabel ?? t('common.cancel')}
          </Button>
          <Button type="button" variant={variant} size="sm" loading={busy} onClick={onConfirm}>
            {confirmLabel ?? t('common.confirm')}
          </Button>
        </>
      }
    >
      {text && <p className="wrap-anywhere text-foreground-muted">{text}</p>}
    </Dialog>
  );
}
