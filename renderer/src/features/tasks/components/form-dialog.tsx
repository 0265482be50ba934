import type { FormEvent, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Dialog } from '@/components/ui';

interface FormDialogProps {
  /** Title and submit button of a new item; an edit has none. */
  createLabel?: string | false;
  form: { isSaving: boolean; isDirty: boolean; onSubmit(event: FormEvent): void };
  onClose: () => void;
  size?: 'wide';
  children: ReactNode;
  /** Rendered under the form, and saves on its own. */
  below?: ReactNode;
}

/** Once something is typed, only Cancel discards it. */
export function FormDialog({ createLabel, form, onClose, size, children, below }: FormDialogProps) {
  const { t } = useTranslation();
  function dismiss() {
    // The fields below save on blur, which neither Escape nor the backdrop causes.
    if (below && document.activeElement instanceof HTMLElement) document.activeElement.blur();
    onClose();
  }
  return (
    <Dialog
      open
      title={createLabel || t('common.edit')}
      size={size}
      onClose={dismiss}
      dismissable={!form.isDirty}
      hideClose
    >
      <form noValidate onSubmit={form.onSubmit} className="flex flex-col gap-4 **:scroll-mb-20">
        <fieldset disabled={form.isSaving} className="flex min-w-0 flex-col gap-4">
          {children}
        </fieldset>
        {/* A sticky row stops at its container's padding, where it would cover the last field. */}
        <div className="sticky -bottom-4 -my-4 bg-surface-1 py-4">
          <FormButtons
            submitLabel={createLabel || undefined}
            isSaving={form.isSaving}
            onCancel={onClose}
          />
        </div>
      </form>
      <div className="mt-4 border-hairline border-t pt-4 empty:hidden">{below}</div>
    </Dialog>
  );
}
