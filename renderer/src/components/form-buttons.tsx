import { useTranslation } from 'react-i18next';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { Button } from './ui/button';

interface FormButtonsProps {
  submitLabel?: string;
  isSaving: boolean;
  disabled?: boolean;
  onCancel: () => void;
}

/** The last row of a form that closes: what opened it has the focus again then. */
export function FormButtons({ submitLabel, isSaving, disabled, onCancel }: FormButtonsProps) {
  const { t } = useTranslation();
  useOpenerFocus();
  return (
    <div className="col-span-full flex justify-end gap-2">
      <Button type="button" variant="ghost" onClick={onCancel} disabled={isSaving}>
        {t('common.cancel')}
      </Button>
      <Button type="submit" loading={isSaving} disabled={disabled}>
        {submitLabel ?? t('common.save')}
      </Button>
    </div>
  );
}
