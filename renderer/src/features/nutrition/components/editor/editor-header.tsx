/*
 * Shows the head of the nutrition editor: the context of the plan or template, its name, its
 * category and its description. All values come from the draft, and each edit leaves as a partial
 * change through `onChange`, so the component holds no copy of its own. The client's plans are
 * read only to give the context the matching plan.
 */
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { PlanEditorContext } from '@/features/plans/components/plan-editor-context';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import type { Id } from '@/lib/query/keys/key';
import type { NutritionDraftEditor } from '../../hooks/use-nutrition-draft';
import { useClientNutritionPlansToday } from '../../hooks/use-nutrition-plans';
import type { NutritionDraft } from '../../lib/editor-draft';
import { MAX_TEMPLATE_NAME_LENGTH, NUTRITION_CATEGORIES } from '../../lib/nutrition-records';

interface EditorHeaderProps {
  editor: NutritionDraftEditor;
  draft: NutritionDraft;
  clientId: Id;
  /**
   * Locks the inputs and the category select, but still shows their values.
   */
  readOnly: boolean;
  /**
   * Receives only the field that changed, so the caller has to merge it into the draft.
   */
  onChange: (fields: Partial<NutritionDraft>) => void;
}

export function EditorHeader({ editor, draft, clientId, readOnly, onChange }: EditorHeaderProps) {
  const { t } = useTranslation();
  // Only all plans of the client tell whether another has replaced this one.
  const { plans } = useClientNutritionPlansToday(clientId);
  const { mode, name, description, category } = draft;
  // A name of spaces alone counts as missing. Trimming serves this check only; the text reaches
  // the draft as typed, so a space between words isn't lost while typing.
  const isNameless = name.trim() === '';
  // The column is free text, so it may hold a category that isn't offered.
  const categories = [...new Set([...NUTRITION_CATEGORIES, category])].filter(Boolean);
  // The context gets the saved name, not the one being typed, and an empty text when there is
  // none. Its plan is looked up by id and stays `undefined` until the list holds a match. The
  // category is offered for templates only. The set above keeps a stored category selectable
  // without listing a known one twice, and the filter drops an empty one, leaving the placeholder
  // to stand for it.
  return (
    <header className="flex flex-wrap items-center gap-x-3 gap-y-1 py-3">
      <PlanEditorContext
        mode={mode}
        name={editor.savedName ?? ''}
        clientId={clientId}
        plan={plans?.find(({ id }) => id === editor.plan?.id)}
      />
      <Input
        aria-label={t('common.name')}
        title={isNameless ? t('common.nameRequired') : undefined}
        maxLength={MAX_TEMPLATE_NAME_LENGTH}
        readOnly={readOnly}
        value={name}
        onChange={({ target }) => onChange({ name: target.value })}
        className={cn(
          'field-sizing-content w-auto min-w-60 max-w-1/2 font-semibold',
          isNameless && 'border-danger-ink',
        )}
      />
      {isNameless && (
        <p role="alert" className="shrink-0 text-2xs text-danger-ink">
          {t('nutrition.templateEditor.nameToSave')}
        </p>
      )}
      {mode === 'template' && (
        <Select
          aria-label={t('nutrition.category')}
          placeholder={t('nutrition.category')}
          disabled={readOnly}
          value={category}
          options={categories.map((value) => ({
            value,
            label: enumLabel(t, 'nutritionCategory', value),
          }))}
          onChange={({ target }) => onChange({ category: target.value })}
          className="w-44 shrink-0"
        />
      )}
      <Input
        aria-label={t('nutrition.plan.description')}
        placeholder={t('nutrition.plan.description')}
        readOnly={readOnly}
        value={description}
        onChange={({ target }) => onChange({ description: target.value })}
        className="min-w-40 flex-1"
      />
    </header>
  );
}
