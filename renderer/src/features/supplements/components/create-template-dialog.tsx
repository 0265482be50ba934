/*
 * Asks for the name and description of a new supplement template and hands them to the caller. The
 * draft form holds the values, checks them against the schema and saves through onSubmit.
 */
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Dialog, Input, Textarea } from '@/components/ui';
import { useDraftForm } from '@/hooks/use-draft-form';
import {
  fieldErrors,
  MAX_DESCRIPTION_LENGTH,
  type SupplementTemplateFormData,
  supplementTemplateFormSchema,
} from '../lib/supplement-forms';

interface CreateTemplateDialogProps {
  onClose: () => void;
  onSubmit: (data: SupplementTemplateFormData) => Promise<void>;
}

export function CreateTemplateDialog({ onClose, onSubmit }: CreateTemplateDialogProps) {
  const { t } = useTranslation();
  const form = useDraftForm({
    initial: { name: '', description: '' },
    // Validation and saving use the same schema, so the messages at the fields and the data sent
    // follow the same rules.
    validate: (values) => fieldErrors(supplementTemplateFormSchema, values),
    // Passes on what the schema returns, not the raw input. parse throws on invalid values, so it
    // relies on the check above having passed.
    save: (values) => onSubmit(supplementTemplateFormSchema.parse(values)),
    discard: onClose,
  });
  // Typed text or a running save makes the dialog non-dismissable, so a stray click can't discard
  // the draft. The cancel button still closes it.
  return (
    <Dialog
      open
      title={t('supplements.templateList.createDialogTitle')}
      dismissable={!form.isDirty && !form.isSaving}
      onClose={onClose}
    >
      <form onSubmit={form.onSubmit} className="flex flex-col gap-4">
        <Input
          {...form.field('name')}
          autoFocus
          disabled={form.isSaving}
          label={t('supplements.templateList.name')}
          placeholder={t('supplements.templateList.namePlaceholder')}
        />
        <Textarea
          {...form.field('description')}
          rows={3}
          maxLength={MAX_DESCRIPTION_LENGTH}
          disabled={form.isSaving}
          label={t('supplements.templateList.descriptionOptional')}
          placeholder={t('supplements.templateList.descriptionPlaceholder')}
        />
        <FormButtons
          submitLabel={t('supplements.templateList.create')}
          isSaving={form.isSaving}
          onCancel={onClose}
        />
      </form>
    </Dialog>
  );
}
