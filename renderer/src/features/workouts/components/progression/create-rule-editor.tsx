import { APPLY_MODES, PROGRESSION_RULE_TYPES } from '@shared/training/progression-vocabulary';
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { Segments } from '@/components/ui/segments';
import { useLayerEscape } from '@/components/ui/use-layer-escape';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { useProgressionTemplates } from '../../hooks/use-progression';
import {
  configKeysFor,
  defaultConfigForType,
  instantiateTemplate,
  type ProgressionConfig,
  type ProgressionNumberKey,
  type ProgressionRuleType,
  type ProgressionTemplate,
} from '../../lib/progression-rules';

export interface NewRule {
  readonly name: string;
  readonly type: ProgressionRuleType;
  readonly config: ProgressionConfig;
  /** False: for every entry. */
  readonly isForExercise: boolean;
}

interface CreateRuleEditorProps {
  hasExercise: boolean;
  onSave: (rule: NewRule) => Promise<unknown> | undefined;
  onClose: () => void;
}

const DECIMAL_KEYS: readonly ProgressionNumberKey[] = [
  'weightIncrementKg',
  'percentStep',
  'deloadPercent',
  'rpeTarget',
  'roundingKg',
  'maxIncreasePerStepKg',
];
const WRAPPING = 'h-auto flex-wrap self-start *:h-7';

export function CreateRuleEditor({ hasExercise, onSave, onClose }: CreateRuleEditorProps) {
  const { t } = useTranslation();
  const { templates } = useProgressionTemplates();
  const [name, setName] = useState('');
  const [isForExercise, setForExercise] = useState(hasExercise);
  const [start, setStart] = useState({
    templateId: '',
    type: 'linear' as ProgressionRuleType,
    config: defaultConfigForType('linear'),
  });
  const [config, setConfig] = useState(start.config);
  const [isSaving, setSaving] = useState(false);
  const { type } = start;
  const isRangeReversed = (config.minReps ?? 0) > (config.maxReps ?? Number.POSITIVE_INFINITY);
  useLayerEscape(true, onClose);
  useTypedTextGuard([name, config.notes], onClose);

  const typeLabel = (value: ProgressionRuleType) =>
    t(`workouts.progressionRules.ruleType.${value}`);
  const labelOf = (template: ProgressionTemplate) =>
    template.source === 'saved' ? template.name : typeLabel(template.type);

  function restart(next: typeof start): void {
    setStart(next);
    setConfig(next.config);
  }

  function applyTemplate(templateId: string): void {
    const template = templates.find(({ id }) => id === templateId);
    if (!template) return;
    restart({ templateId, ...instantiateTemplate(template) });
    if (!name.trim()) setName(labelOf(template));
  }

  async function save(event: FormEvent): Promise<void> {
    event.preventDefault();
    if (isRangeReversed || isSaving) return;
    setSaving(true);
    try {
      await onSave({ name: name.trim() || typeLabel(type), type, config, isForExercise });
      onClose();
    } catch {
      // The failure is shown as a toast, and the form keeps what was typed.
      setSaving(false);
    }
  }

  return (
    <form
      aria-label={t('workouts.progressionRules.addRule')}
      onSubmit={save}
      className="flex flex-col gap-3 pb-2"
    >
      <div className="grid grid-cols-[auto_1fr] items-center gap-x-3 gap-y-2 [&>span]:text-foreground-muted">
        <span>{t('workouts.progressionRules.template')}</span>
        <Segments
          aria-label={t('workouts.progressionRules.template')}
          value={start.templateId}
          onChange={applyTemplate}
          options={templates.map((each) => ({ value: each.id, label: labelOf(each) }))}
          className={`${WRAPPING} justify-self-start`}
        />
        <span>{t('workouts.progressionRules.type')}</span>
        <Segments
          aria-label={t('workouts.progressionRules.type')}
          value={type}
          onChange={(next) =>
            restart({ templateId: '', type: next, config: defaultConfigForType(next) })
          }
          options={PROGRESSION_RULE_TYPES.map((value) => ({ value, label: typeLabel(value) }))}
          className={`${WRAPPING} justify-self-start`}
        />
        <span>{t('workouts.progressionRules.applyMode')}</span>
        <Segments
          aria-label={t('workouts.progressionRules.applyMode')}
          value={config.applyMode ?? 'review'}
          onChange={(applyMode) => setConfig({ ...config, applyMode })}
          options={APPLY_MODES.map((value) => ({
            value,
            label: t(`workouts.progressionRules.${value}`),
          }))}
          className="justify-self-start"
        />
      </div>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(150px,1fr))] gap-3">
        <Input
          autoFocus
          label={t('workouts.templateList.name')}
          placeholder={typeLabel(type)}
          value={name}
          onChange={({ target }) => setName(target.value)}
        />
        {configKeysFor(type, start.config).map((key) => (
          <Input
            key={`${start.templateId}${type}${key}`}
            type="number"
            min={0}
            step={DECIMAL_KEYS.includes(key) ? 0.05 : 1}
            label={t(`workouts.progressionRules.config.${key}`)}
            error={
              key === 'maxReps' && isRangeReversed
                ? t('workouts.progressionRules.rangeReversed')
                : undefined
            }
            defaultValue={start.config[key]}
            onChange={({ target }) =>
              setConfig({ ...config, [key]: target.value ? target.valueAsNumber : undefined })
            }
          />
        ))}
      </div>
      <Input
        label={t('workouts.progressionRules.notes')}
        value={config.notes ?? ''}
        onChange={({ target }) => setConfig({ ...config, notes: target.value || undefined })}
      />
      <footer className="flex items-center justify-end gap-2">
        {hasExercise && (
          <Checkbox
            label={t('workouts.progressionRules.allExercises')}
            checked={!isForExercise}
            onChange={({ target }) => setForExercise(!target.checked)}
          />
        )}
        <Button type="button" variant="ghost" size="sm" className="ml-auto" onClick={onClose}>
          {t('common.cancel')}
        </Button>
        <Button type="submit" size="sm" loading={isSaving}>
          {t('workouts.progressionRules.saveRule')}
        </Button>
      </footer>
    </form>
  );
}
