/*
 * Shows an inline form for a new nutrition template with a name, a category and an optional
 * description. The draft lives in `useDraftForm`, which supplies the field props, the submit
 * handler and the dirty and saving states. On saving, the schema turns the draft into form data,
 * which goes to `onSubmit`; leaving the form goes through `onClose`.
 */
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select, Textarea } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useDraftForm } from '@/hooks/use-draft-form';
import { enumLabel } from '@/lib/enum-label';
import {
  MAX_TEMPLATE_NAME_LENGTH,
  NUTRITION_CATEGORIES,
  type NutritionTemplateFormData,
  nutritionTemplateFormSchema,
} from '../lib/nutrition-records';

interface CreateTemplateFormProps {
  onSubmit: (form: NutritionTemplateFormData) => Promise<unknown>;
  onClose: () => void;
}

/**
 * Escape closes the form only while nothing has been changed and no save is running, so a stray
 * key press can't drop typed text. The close button ignores changes but is disabled during a save.
 */
export function CreateTemplateForm({ onSubmit, onClose }: CreateTemplateFormProps) {
  const { t } = useTranslation();
  const title = t('nutrition.templateList.newTemplateTitle');
  const form = useDraftForm({
    initial: { name: '', description: '', category: 'General' },
    // The schema judges all values together, and any failure appears as the message at the name
    // field. When the values pass, `name` is `false`, meaning there is no error.
    validate: (values) => ({
      name:
        !nutritionTemplateFormSchema.safeParse(values).success &&
        t('nutrition.templateList.nameInvalid', { max: MAX_TEMPLATE_NAME_LENGTH }),
    }),
    // `parse` hands on the schema's output instead of the raw draft. It throws on values that
    // `validate` would report.
    save: (values) => onSubmit(nutritionTemplateFormSchema.parse(values)),
    discard: onClose,
  });
  return (
    <form
      aria-label={title}
      onSubmit={form.onSubmit}
      onKeyDown={({ key }) => key === 'Escape' && !form.isDirty && !form.isSaving && onClose()}
      className="grid max-w-160 grid-cols-[2fr_1fr] gap-4"
    >
      <header className="col-span-full flex items-center justify-between">
        <h2 className="font-semibold">{title}</h2>
        <GlyphButton
          icon="close"
          label={t('common.cancel')}
          disabled={form.isSaving}
          onClick={onClose}
        />
      </header>
      <Input
        autoFocus
        label={t('nutrition.templateList.templateName')}
        placeholder={t('nutrition.templateList.namePlaceholder')}
        {...form.field('name')}
      />
      <Select
        label={t('nutrition.category')}
        options={NUTRITION_CATEGORIES.map((value) => ({
          value,
          label: enumLabel(t, 'nutritionCategory', value),
        }))}
        {...form.field('category')}
      />
      <div className="col-span-full">
        <Textarea
          rows={3}
          label={t('nutrition.templateList.descriptionOptional')}
          placeholder={t('nutrition.templateList.descriptionPlaceholder')}
          {...form.field('description')}
        />
      </div>
      <FormButtons submitLabel={t('common.create')} isSaving={form.isSaving} onCancel={onClose} />
    </form>
  );
}
