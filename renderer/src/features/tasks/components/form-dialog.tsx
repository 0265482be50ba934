import type { FormEvent, ReactNode } from 'react';
import { FormButtons } from '@/components/form-buttons';
import { Dialog } from '@/components/ui';

interface FormDialogProps {
  title: string;
  form: { isSaving: boolean; isDirty: boolean; onSubmit(event: FormEvent): void };
  onClose: () => void;
  children: ReactNode;
}

/** Once something is typed, only Cancel discards it. */
export const FormDialog = ({ title, form, onClose, children }: FormDialogProps) => (
  <Dialog open title={title} onClose={onClose} dismissable={!form.isDirty} hideClose>
    <form onSubmit={form.onSubmit} className="flex flex-col gap-4">
      <fieldset disabled={form.isSaving} className="flex min-w-0 flex-col gap-4">
        {children}
      </fieldset>
      <FormButtons isSaving={form.isSaving} onCancel={onClose} />
    </form>
  </Dialog>
);
