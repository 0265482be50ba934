/*
 * Edits a single day template, new or existing, with a name and four figures. The draft holds
 * texts, as inputs deliver them, and `readTemplate` turns them into a template for both validation
 * and saving. A valid result goes to `onSave`; the surrounding editor does the storing. Each
 * change also calls `onEdit`, so the parent knows that there is something to lose.
 */
import { finiteOrNull } from '@shared/core/numbers';
import {
  DAY_TEMPLATE_MAX_NAME_CODEPOINTS,
  type NutritionDayTemplate,
  readDayTemplate,
} from '@shared/nutrition/day-template';
import { useTranslation } from 'react-i18next';
import { Button, Input } from '@/components/ui';
import { useDraftForm } from '@/hooks/use-draft-form';

/**
 * Drives the draft's type, the parsing and the rendered inputs. A new figure also needs an entry
 * in `initial`.
 */
const FIGURES = ['calories', 'protein', 'carbs', 'fat'] as const;
type Draft = Record<'name' | (typeof FIGURES)[number], string>;

interface DayTemplateFormProps {
  /** Only an id for a new one. */
  template: Partial<NutritionDayTemplate>;
  onEdit: () => void;
  onSave: (template: NutritionDayTemplate) => void;
  onCancel: () => void;
}

export function DayTemplateForm({ template, onEdit, onSave, onCancel }: DayTemplateFormProps) {
  const { t } = useTranslation();
  // The given template comes first in the spread, so its id and other fields survive while the
  // typed figures and name replace the old ones. The result is falsy when the values don't form a
  // valid template.
  const readTemplate = ({ name, ...texts }: Draft) => {
    const figures = Object.fromEntries(FIGURES.map((key) => [key, finiteOrNull(texts[key])]));
    return readDayTemplate({ ...template, ...figures, name });
  };
  // Only a missing figure becomes an empty text; a stored 0 stays `0`.
  const textOf = (key: (typeof FIGURES)[number]) => template[key]?.toString() ?? '';
  const form = useDraftForm<Draft>({
    initial: {
      name: template.name ?? '',
      calories: textOf('calories'),
      protein: textOf('protein'),
      carbs: textOf('carbs'),
      fat: textOf('fat'),
    },
    // The values are checked as a whole, so a bad figure is also reported under `name`.
    validate: (values) => ({ name: !readTemplate(values) && t('dayTemplates.invalid') }),
    async save(values) {
      // Reads the values again because validation keeps only its verdict, not the template.
      const saved = readTemplate(values);
      if (saved) onSave(saved);
    },
    discard: onCancel,
  });
  // Shown below all fields, not at the name input, since the message may concern any of them.
  const problem = form.errorOf('name');

  // The computed key makes each input change its own entry in the draft. The form's `onChange`
  // fires as well, because React lets change events bubble.
  const field = (key: keyof Draft) => ({
    label: t(`dayTemplates.${key}`),
    value: form.values[key],
    onChange: ({ target }: { target: { value: string } }) => form.change({ [key]: target.value }),
  });

  return (
    <form
      noValidate
      onSubmit={form.onSubmit}
      onChange={onEdit}
      className="grid grid-cols-2 gap-2 py-1"
    >
      <div className="col-span-full">
        <Input autoFocus maxLength={DAY_TEMPLATE_MAX_NAME_CODEPOINTS} {...field('name')} />
      </div>
      {FIGURES.map((key) => (
        <Input
          key={key}
          type="number"
          min={0}
          step={1}
          unit={key === 'calories' ? 'kcal' : 'g'}
          {...field(key)}
        />
      ))}
      {problem && (
        <p role="alert" className="col-span-full text-2xs text-danger-ink">
          {problem}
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
