/*
 * Holds the form for a new progression rule until it is saved. The numbers come in layers: those
 * of the chosen type or template, then the smaller step for a dial, then what was typed. Only the
 * typed part is stored as an edit, so the config is worked out afresh in each render and follows a
 * change of scope by itself.
 */
import { isKilogramDenominated } from '@shared/training/load-units';
import {
  defaultConfigForType,
  type ProgressionConfig,
  type ProgressionRuleType,
} from '@shared/training/progression-vocabulary';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { instantiateTemplate, type ProgressionTemplate } from '../lib/progression-rules';

export interface NewRule {
  readonly name: string;
  readonly type: ProgressionRuleType;
  readonly config: ProgressionConfig;
  /** False: for every entry. */
  readonly isForExercise: boolean;
}

/** What the numbers of a new rule begin with. */
interface RuleStart {
  /** None for a plain type. */
  readonly template?: ProgressionTemplate;
  readonly type: ProgressionRuleType;
  readonly config: ProgressionConfig;
}

const plain = (type: ProgressionRuleType): RuleStart => ({
  type,
  config: defaultConfigForType(type),
});

export function useNewRule(
  loadUnit: string | null | undefined,
  onSave: (rule: NewRule) => unknown,
  onClose: () => void,
) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  const [isForExercise, setForExercise] = useState(true);
  const [start, setStart] = useState(plain('linear'));
  const [typed, setTyped] = useState<ProgressionConfig>({});
  const [isSaving, setSaving] = useState(false);
  const { type } = start;
  // A rule for every entry has no single load unit, so it counts as kilograms.
  const isDial = isForExercise && !isKilogramDenominated(loadUnit);
  // The dial of a machine moves by one, where kilograms move by two and a half.
  const step = isDial && start.config.weightIncrementKg && { weightIncrementKg: 1 };
  // Later parts win. On a dial, a start of 2.5 becomes 1, and a typed 2 replaces that. If the
  // start has no weight increment, step adds nothing.
  const config = { ...start.config, ...step, ...typed };
  // A missing bound never reverses the range: 12 to 8 is reversed, but 12 with no maximum compares
  // with infinity, and a lone maximum with 0.
  const isRangeReversed = (config.minReps ?? 0) > (config.maxReps ?? Number.POSITIVE_INFINITY);
  const hasText = useTypedTextGuard([name, config.notes], onClose, isSaving);

  const typeLabel = (value: ProgressionRuleType) =>
    t(`workouts.progressionRules.ruleType.${value}`);
  const templateLabel = (template: ProgressionTemplate) =>
    template.source === 'saved' ? template.name : typeLabel(template.type);

  const ownName = start.template ? templateLabel(start.template) : typeLabel(type);

  // Numbers typed for the former start are dropped, as they may not fit the new type. The name and
  // the scope stay.
  function restart(next: RuleStart): void {
    setStart(next);
    setTyped({});
  }

  return {
    name,
    setName,
    /** What the rule is called unless a name is typed. */
    ownName,
    isForExercise,
    setForExercise,
    start,
    config,
    isDial,
    change: (part: ProgressionConfig) => setTyped({ ...typed, ...part }),
    isRangeReversed,
    isSaving,
    typeLabel,
    templateLabel,
    chooseType: (next: ProgressionRuleType) => restart(plain(next)),
    applyTemplate: (template: ProgressionTemplate) =>
      restart({ template, ...instantiateTemplate(template) }),
    hasText,
    async save(): Promise<void> {
      // A reversed range is refused without a message from here, so the form has to show
      // isRangeReversed.
      if (isRangeReversed || isSaving) return;
      // Stays true after a success, which keeps a second press from saving the rule twice while
      // the form closes.
      setSaving(true);
      try {
        await onSave({ name: name.trim() || ownName, type, config, isForExercise });
        onClose();
      } catch {
        // The failure is shown as a toast, and the form keeps what was typed.
        setSaving(false);
      }
    },
  };
}

export type NewRuleDraft = ReturnType<typeof useNewRule>;
