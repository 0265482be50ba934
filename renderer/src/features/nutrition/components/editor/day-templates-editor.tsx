import { finiteOrNull } from '@shared/core/numbers';
import {
  DAY_TEMPLATE_MAX_NAME_CODEPOINTS,
  type NutritionDayTemplate,
  readDayTemplate,
} from '@shared/nutrition/day-template';
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { formatNumber } from '@/lib/format';
import { RowAction } from '../row-action';
import { EditorSection } from './editor-section';

const MACROS = ['protein', 'carbs', 'fat'] as const;
const FIGURES = ['calories', ...MACROS] as const;

interface DayTemplatesEditorProps {
  templates: readonly NutritionDayTemplate[];
  onChange: (templates: readonly NutritionDayTemplate[]) => void;
}

export function DayTemplatesEditor({ templates, onChange }: DayTemplatesEditorProps) {
  const { t } = useTranslation();
  const [openId, setOpenId] = useState<string | null>(null);
  const without = (id: string) => templates.filter((template) => template.id !== id);

  const form = (template: Partial<NutritionDayTemplate>) => (
    <DayTemplateForm
      key={template.id}
      template={template}
      onCancel={() => setOpenId(null)}
      onSave={(saved) => {
        onChange([...without(saved.id), saved]);
        setOpenId(null);
      }}
    />
  );

  return (
    <EditorSection
      title={t('dayTemplates.title')}
      hint={t('dayTemplates.hint')}
      action={
        !openId && (
          <RowAction
            icon="plus"
            aria-label={t('dayTemplates.add')}
            onClick={() => setOpenId(crypto.randomUUID())}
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
              onClick={() => setOpenId(template.id)}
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
              <GlyphButton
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

interface DayTemplateFormProps {
  template: Partial<NutritionDayTemplate>;
  onSave: (template: NutritionDayTemplate) => void;
  onCancel: () => void;
}

function DayTemplateForm({ template, onSave, onCancel }: DayTemplateFormProps) {
  const { t } = useTranslation();
  const [isInvalid, setInvalid] = useState(false);

  function submit(event: FormEvent<HTMLFormElement>): void {
    event.preventDefault();
    const fields = new FormData(event.currentTarget);
    const figures = Object.fromEntries(FIGURES.map((key) => [key, finiteOrNull(fields.get(key))]));
    const saved = readDayTemplate({ ...template, ...figures, name: fields.get('name') });
    if (saved) onSave(saved);
    else setInvalid(true);
  }

  return (
    <form noValidate onSubmit={submit} className="grid grid-cols-2 gap-2 py-1">
      <div className="col-span-full">
        <Input
          autoFocus
          name="name"
          label={t('dayTemplates.name')}
          maxLength={DAY_TEMPLATE_MAX_NAME_CODEPOINTS}
          defaultValue={template.name}
        />
      </div>
      {FIGURES.map((key) => (
        <Input
          key={key}
          name={key}
          type="number"
          min={0}
          step={1}
          label={t(`dayTemplates.${key}`)}
          unit={key === 'calories' ? 'kcal' : 'g'}
          defaultValue={template[key]}
        />
      ))}
      {isInvalid && (
        <p role="alert" className="col-span-full text-2xs text-danger-ink">
          {t('dayTemplates.invalid')}
        </p>
      )}
      <div className="col-span-full flex justify-end gap-2">
        <Button type="button" variant="ghost" size="sm" onClick={onCancel}>
          {t('dayTemplates.cancel')}
        </Button>
        <Button type="submit" variant="secondary" size="sm">
          {t('dayTemplates.save')}
        </Button>
      </div>
    </form>
  );
}
