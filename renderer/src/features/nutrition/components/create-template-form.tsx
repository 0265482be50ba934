import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select, Textarea } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { enumLabel } from '@/lib/enum-label';
import {
  MAX_TEMPLATE_NAME_LENGTH,
  NUTRITION_CATEGORIES,
  type NutritionTemplateFormData,
  nutritionTemplateFormSchema,
} from '../lib/nutrition-records';

interface CreateTemplateFormProps {
  isSubmitting: boolean;
  onSubmit: (form: NutritionTemplateFormData) => void;
  onClose: () => void;
}

export function CreateTemplateForm({ isSubmitting, onSubmit, onClose }: CreateTemplateFormProps) {
  const { t } = useTranslation();
  const [values, setValues] = useState({ name: '', description: '', category: 'General' });
  const [wasSubmitted, setSubmitted] = useState(false);
  const form = nutritionTemplateFormSchema.safeParse(values);
  const title = t('nutrition.templateList.newTemplateTitle');
  const hasText = useTypedTextGuard([values.name, values.description], onClose, isSubmitting);

  const field = (name: keyof typeof values) => ({
    value: values[name],
    onChange: ({ target }: { target: { value: string } }) =>
      setValues({ ...values, [name]: target.value }),
  });

  function submit(event: FormEvent): void {
    event.preventDefault();
    setSubmitted(true);
    if (form.success) onSubmit(form.data);
  }

  return (
    <form
      aria-label={title}
      onSubmit={submit}
      onKeyDown={({ key }) => key === 'Escape' && !hasText && !isSubmitting && onClose()}
      className="grid max-w-160 grid-cols-[2fr_1fr] gap-4"
    >
      <header className="col-span-full flex items-center justify-between">
        <h2 className="font-semibold">{title}</h2>
        <GlyphButton
          icon="close"
          label={t('common.cancel')}
          disabled={isSubmitting}
          onClick={onClose}
        />
      </header>
      <Input
        autoFocus
        label={t('nutrition.templateList.templateName')}
        placeholder={t('nutrition.templateList.namePlaceholder')}
        error={
          wasSubmitted && !form.success
            ? t('nutrition.templateList.nameInvalid', { max: MAX_TEMPLATE_NAME_LENGTH })
            : undefined
        }
        {...field('name')}
      />
      <Select
        label={t('nutrition.category')}
        options={NUTRITION_CATEGORIES.map((value) => ({
          value,
          label: enumLabel(t, 'nutritionCategory', value),
        }))}
        {...field('category')}
      />
      <div className="col-span-full">
        <Textarea
          rows={3}
          label={t('nutrition.templateList.descriptionOptional')}
          placeholder={t('nutrition.templateList.descriptionPlaceholder')}
          {...field('description')}
        />
      </div>
      <FormButtons submitLabel={t('common.create')} isSaving={isSubmitting} onCancel={onClose} />
    </form>
  );
}
