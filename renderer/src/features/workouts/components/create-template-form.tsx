/*
 * Asks for the name and description of a new workout template and hands the checked data to the
 * caller. The draft hook holds the values, the dirty and saving flags and the submit handler,
 * while the schema decides both whether a draft is valid and what is passed on.
 */
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Textarea } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useDraftForm } from '@/hooks/use-draft-form';
import {
  type WorkoutTemplateFormData,
  workoutTemplateFormSchema,
} from '../hooks/use-workout-templates';

interface CreateTemplateFormProps {
  /**
   * The promise lets the draft hook wait for the save.
   */
  onSubmit: (data: WorkoutTemplateFormData) => Promise<unknown>;
  onCancel: () => void;
}

export function CreateTemplateForm({ onSubmit, onCancel }: CreateTemplateFormProps) {
  const { t } = useTranslation();
  const form = useDraftForm({
    initial: { name: '', description: '' },
    // A field's entry is false when it has no error and the message text when it has one.
    validate: (values) => ({
      name: !workoutTemplateFormSchema.safeParse(values).success && t('common.nameRequired'),
    }),
    // Parses again so that the caller gets the schema's output, not the raw field values. On
    // values that the schema rejects, parse throws and onSubmit is not called.
    save: (values) => onSubmit(workoutTemplateFormSchema.parse(values)),
    discard: onCancel,
  });
  // Escape closes the form only while nothing has been edited and no save is running, so a stray
  // key cannot drop a draft. The close button in the header is disabled during a save too.
  return (
    <form
      aria-label={t('workouts.templateList.newTemplateTitle')}
      onSubmit={form.onSubmit}
      onKeyDown={({ key }) => key === 'Escape' && !form.isDirty && !form.isSaving && onCancel()}
      className="flex max-w-160 flex-col gap-4"
    >
      <header className="flex items-center justify-between">
        <h2 className="font-semibold">{t('workouts.templateList.newTemplateTitle')}</h2>
        <GlyphButton
          icon="close"
          label={t('common.cancel')}
          disabled={form.isSaving}
          onClick={onCancel}
        />
      </header>
      <Input
        autoFocus
        label={t('workouts.templateList.name')}
        placeholder={t('workouts.templateList.namePlaceholder')}
        {...form.field('name')}
      />
      <Textarea
        rows={3}
        label={t('workouts.templateList.description')}
        placeholder={t('workouts.templateList.descriptionPlaceholder')}
        {...form.field('description')}
      />
      <FormButtons
        submitLabel={t('workouts.templateList.createTemplate')}
        isSaving={form.isSaving}
        onCancel={onCancel}
      />
    </form>
  );
}
