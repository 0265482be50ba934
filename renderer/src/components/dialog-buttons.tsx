import { useTranslation } from 'react-i18next';
import { Button } from './ui/button';

interface DialogButtonsProps {
  label: string;
  /** "Cancel" by default, which seems to take back what the dialog holds. */
  closeLabel?: string | undefined;
  isBusy?: boolean | undefined;
  disabled?: boolean | undefined;
  /** Why it failed. */
  error?: string | null | undefined;
  onCancel: () => void;
  onConfirm: () => void;
}

/** The footer of a dialog that is no form: its one action, and the way out. */
export function DialogButtons({
  label,
  closeLabel,
  isBusy = false,
  disabled,
  error,
  onCancel,
  onConfirm,
}: DialogButtonsProps) {
  const { t } = useTranslation();
  return (
    <>
      {error && (
        <p role="alert" className="flex-1 self-center text-danger-ink">
          {error}
        </p>
      )}
      <Button type="button" variant="ghost" disabled={isBusy} onClick={onCancel}>
        {closeLabel ?? t('common.cancel')}
      </Button>
      <Button type="button" loading={isBusy} disabled={disabled} onClick={onConfirm}>
        {label}
      </Button>
    </>
  );
}
