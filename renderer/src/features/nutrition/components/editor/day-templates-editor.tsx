/*
 * Lists the day templates and lets a user add, edit or delete them, with at most one form open at
 * a time. `openId` decides which row turns into a form, and `isEdited` keeps the other rows from
 * being opened while there are unsaved changes. The list belongs to the parent: saving and
 * deleting both pass a complete new array to `onChange`.
 */
import type { NutritionDayTemplate } from '@shared/nutrition/day-template';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { RemoveButton } from '@/components/ui/remove-button';
import { formatNumber } from '@/lib/format';
import { RowAction } from '../row-action';
import { DayTemplateForm } from './day-template-form';
import { EditorSection } from './editor-section';

const MACROS = ['protein', 'carbs', 'fat'] as const;

interface DayTemplatesEditorProps {
  templates: readonly NutritionDayTemplate[];
  onChange: (templates: readonly NutritionDayTemplate[]) => void;
}

export function DayTemplatesEditor({ templates, onChange }: DayTemplatesEditorProps) {
  const { t } = useTranslation();
  // An id found in `templates` means editing that row. An id that isn't there belongs to a new
  // template, whose form appears below the list. `null` means no form is open.
  const [openId, setOpenId] = useState<string | null>(null);
  const [isEdited, setEdited] = useState(false);
  // Returns a new array and leaves the parent's list untouched. An unknown id removes nothing,
  // which lets saving use it for new templates too.
  const without = (id: string) => templates.filter((template) => template.id !== id);

  // Opening and closing both go through here, so the edited mark never carries over to the next
  // form. Without the reset the rows would stay disabled after a save or cancel.
  function open(id: string | null): void {
    setOpenId(id);
    setEdited(false);
  }

  // The key ties the form's state to one template, so switching ids mounts a fresh form instead of
  // keeping the former draft.
  const form = (template: Partial<NutritionDayTemplate>) => (
    <DayTemplateForm
      key={template.id}
      template={template}
      onEdit={() => setEdited(true)}
      onCancel={() => open(null)}
      onSave={(saved) => {
        // Replaces by id and appends, so an edited template moves to the end: saving `a` in `[a,
        // b, c]` gives `[b, c, a]`. A new one is simply added.
        onChange([...without(saved.id), saved]);
        open(null);
      }}
    />
  );

  // The add button is hidden while a form is open, so it can't replace a draft in progress. Its
  // fresh UUID is all a new template starts with, and the template enters the list only on saving.
  return (
    <EditorSection
      title={t('dayTemplates.title')}
      hint={t('dayTemplates.hint')}
      action={
        !openId && (
          <RowAction
            icon="plus"
            aria-label={t('dayTemplates.add')}
            onClick={() => open(crypto.randomUUID())}
          >
            {t('nutrition.foodDb.add')}
          </RowAction>
        )
      }
    >
      {templates.map((template) =>
        template.id === openId ? (
          form(template)
        ) : (
          <div
            key={template.id}
            className="relative rounded-card border border-hairline hover:border-edge"
          >
            <button
              type="button"
              // Opening another form would drop what is typed in this one.
              disabled={isEdited}
              onClick={() => open(template.id)}
              className="block w-full rounded-card px-3 py-2 text-left"
            >
              <span className="block truncate pr-6 font-medium">{template.name}</span>
              <span className="figures block text-2xs text-foreground-muted">
                {[
                  `${formatNumber(template.calories)} kcal`,
                  ...MACROS.map(
                    (key) => `${t(`dayTemplates.${key}`)} ${formatNumber(template[key])}g`,
                  ),
                ].join(' · ')}
              </span>
            </button>
            <span className="absolute top-1.5 right-1 flex">
              <RemoveButton
                icon="trash"
                label={t('dayTemplates.delete')}
                onClick={() => onChange(without(template.id))}
              />
            </span>
          </div>
        ),
      )}
      {openId && !templates.some(({ id }) => id === openId) && form({ id: openId })}
    </EditorSection>
  );
}
