import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Textarea } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import {
  type WorkoutTemplateFormData,
  workoutTemplateFormSchema,
} from '../hooks/use-workout-templates';

interface CreateTemplateFormProps {
  isSubmitting: boolean;
  onSubmit: (data: WorkoutTemplateFormData) => void;
  onCancel: () => void;
}

export function CreateTemplateForm({ isSubmitting, onSubmit, onCancel }: CreateTemplateFormProps) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  const [description, setDescription] = useState('');
  const [wasSubmitted, setSubmitted] = useState(false);
  const form = workoutTemplateFormSchema.safeParse({ name, description });
  const hasText = useTypedTextGuard([name, description], onCancel, isSubmitting);

  function submit(event: FormEvent): void {
    event.preventDefault();
    setSubmitted(true);
    if (form.success && !isSubmitting) onSubmit(form.data);
  }

  return (
    <form
      aria-label={t('workouts.templateList.newTemplateTitle')}
      onSubmit={submit}
      onKeyDown={({ key }) => key === 'Escape' && !hasText && !isSubmitting && onCancel()}
      className="flex max-w-160 flex-col gap-4"
    >
      <header className="flex items-center justify-between">
        <h2 className="font-semibold">{t('workouts.templateList.newTemplateTitle')}</h2>
        <GlyphButton
          icon="close"
          label={t('common.cancel')}
          disabled={isSubmitting}
          onClick={onCancel}
        />
      </header>
      <Input
        autoFocus
        label={t('workouts.templateList.name')}
        placeholder={t('workouts.templateList.namePlaceholder')}
        error={wasSubmitted && !form.success ? t('workouts.plans.nameRequired') : undefined}
        value={name}
        onChange={({ target }) => setName(target.value)}
      />
      <Textarea
        rows={3}
        label={t('workouts.templateList.description')}
        placeholder={t('workouts.templateList.descriptionPlaceholder')}
        value={description}
        onChange={({ target }) => setDescription(target.value)}
      />
      <FormButtons
        submitLabel={t('workouts.templateList.createTemplate')}
        isSaving={isSubmitting}
        onCancel={onCancel}
      />
    </form>
  );
}
