/*
 * Lists the nutrition templates with a category filter, and creates, deletes and opens them.
 * Creation can start from the list's own button or from a create request raised elsewhere; both
 * merely open the form, and submitting it leads straight into the editor of the new template. The
 * list itself comes from the shared library component, which gets the filters, badges and actions
 * as props.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openTemplateEditor } from '@/components/library/plain-library';
import { PlainLibraryList } from '@/components/library/plain-library-list';
import { Badge, Select } from '@/components/ui';
import { useCreateRequest } from '@/hooks/use-create-request';
import { useLibraryMetadata } from '@/hooks/use-library-metadata';
import { enumLabel } from '@/lib/enum-label';
import { formatNumber } from '@/lib/format';
import { notePlanEditorSource } from '@/lib/usage/plan-editor-usage';
import { CreateTemplateForm } from '../components/create-template-form';
import {
  categoryFilters,
  useCreateNutritionTemplate,
  useDeleteNutritionTemplate,
} from '../hooks/use-nutrition-templates';
import { MACRO_LETTERS } from '../lib/nutrients';
import { NUTRITION_LIBRARY } from '../lib/nutrition-library';
import type {
  NutritionTemplateFormData,
  NutritionTemplateListItem,
} from '../lib/nutrition-records';

export function NutritionTemplateListPage() {
  const { t } = useTranslation();
  // The empty string is the value of the "all categories" option.
  const [category, setCategory] = useState('');
  const [isCreating, setCreating] = useState(false);
  // Until the metadata has loaded, the filter offers "all categories" alone.
  const categories = useLibraryMetadata('nutrition').data?.categories ?? [];
  const { createTemplate } = useCreateNutritionTemplate();
  const { deleteTemplate } = useDeleteNutritionTemplate();
  useCreateRequest('nutrition-template', () => setCreating(true));

  // The form closes only after the row is stored; if that fails, the rejection goes back to the
  // form, which stays open with its input. The source is noted under the new row's id before the
  // editor opens.
  async function create(form: NutritionTemplateFormData): Promise<void> {
    const row = await createTemplate(form);
    setCreating(false);
    notePlanEditorSource(row.id, 'blank');
    openTemplateEditor(NUTRITION_LIBRARY, row);
  }

  // While the form is open, onCreate is undefined, so the list has no second way to open it.
  return (
    <PlainLibraryList
      library={NUTRITION_LIBRARY}
      onCreate={isCreating ? undefined : () => setCreating(true)}
      onDelete={deleteTemplate}
      badges={(template) => <TemplateFacts template={template} />}
      dateOf={({ createdAt }) => createdAt}
      filters={categoryFilters(category)}
      filterControls={
        <Select
          aria-label={t('nutrition.category')}
          value={category}
          options={[
            { value: '', label: t('nutrition.templateList.allCategories') },
            ...categories.map((value) => ({
              value,
              label: enumLabel(t, 'nutritionCategory', value),
            })),
          ]}
          onChange={({ target }) => setCategory(target.value)}
          className="w-48"
        />
      }
    >
      {isCreating && <CreateTemplateForm onSubmit={create} onClose={() => setCreating(false)} />}
    </PlainLibraryList>
  );
}

/**
 * Shows the calories and macros of a template in one line, followed by its category.
 */
function TemplateFacts({ template }: { template: NutritionTemplateListItem }) {
  const { t } = useTranslation();
  const { category, calories } = template;
  // Only null counts as not set, so a template with 0 calories and no macros shows "0 kcal". An
  // empty array disappears in the spread and in flatMap, which leaves no stray separators.
  const figures = [
    ...(calories === null ? [] : [`${formatNumber(calories)} kcal`]),
    ...MACRO_LETTERS.flatMap(([key, letter]) =>
      template[key] === null ? [] : `${letter} ${formatNumber(template[key])}g`,
    ),
  ];
  return (
    <>
      {figures.length > 0 && <span className="figures basis-full">{figures.join(' · ')}</span>}
      {category && <Badge>{enumLabel(t, 'nutritionCategory', category)}</Badge>}
    </>
  );
}
