/*
 * Lists the rules for one exercise and opens an editor to add another. It serves plans and
 * templates alike: it holds no rules itself, takes them as views and reports each change through a
 * callback. Exercise name and load unit reach a row only if its rule is bound to an exercise, so a
 * rule for all exercises is read in weight units even beside a machine with levels.
 */
import { forExercise } from '@shared/training/progression-suggestion';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyNote } from '@/components/ui/empty-note';
import { type ProgressionRuleView, parseProgressionConfig } from '../../lib/progression-rules';
import type { StructureOperations } from '../../lib/structure-operations';
import { EntryAction } from '../entry-action';
import { CreateRuleEditor } from './create-rule-editor';
import { RuleRow } from './rule-row';

interface RuleListProps {
  rules: readonly ProgressionRuleView[];
  exerciseId?: string | undefined;
  exerciseName?: string | undefined;
  loadUnit?: string | null | undefined;
  help: string;
  /**
   * The result is `unknown` so that a caller may return a promise, as the plan panel does, or
   * nothing.
   */
  onAdd: (...rule: Parameters<StructureOperations['addProgressionRule']>) => unknown;
  onToggle: (rule: ProgressionRuleView) => void;
  onDelete: (ruleId: string) => void;
}

/** The rules that apply to one entry, wherever they are kept. */
export function RuleList({
  rules,
  exerciseId,
  exerciseName,
  loadUnit,
  help,
  onAdd,
  onToggle,
  onDelete,
}: RuleListProps) {
  const { t } = useTranslation();
  const [isCreating, setCreating] = useState(false);
  // Callers can pass all the rules they have. For the exercise `press`, a rule bound to `press`
  // and one bound to no exercise both stay.
  const shown = forExercise(rules, exerciseId);
  return (
    <>
      <p className="flex items-center justify-between gap-2 text-2xs text-foreground-subtle">
        {help}
        <EntryAction icon="plus" disabled={isCreating} onClick={() => setCreating(true)}>
          {t('workouts.progressionRules.addRule')}
        </EntryAction>
      </p>
      {isCreating && (
        <CreateRuleEditor
          loadUnit={loadUnit}
          onSave={({ name, type, config, isForExercise }) => {
            // For a rule for all exercises the empty array leaves both parts undefined, and the
            // defaults make them null. They also turn an undefined `exerciseId` or name into null,
            // so `onAdd` does not get undefined for either.
            const [id = null, label = null] = isForExercise ? [exerciseId, exerciseName] : [];
            // Returned rather than just called, so the editor receives what the caller's `onAdd`
            // gives back.
            return onAdd(name, type, parseProgressionConfig(config), id, label);
          }}
          onClose={() => setCreating(false)}
        />
      )}
      {shown.length === 0 && !isCreating && (
        <EmptyNote className="italic">{t('workouts.progressionRules.noneConfigured')}</EmptyNote>
      )}
      <ul className="flex flex-col gap-1 empty:hidden">
        {shown.map((rule) => (
          <RuleRow
            key={rule.id}
            rule={rule}
            // The stored name is in the language of whoever wrote the rule.
            exerciseName={rule.exerciseId && exerciseName}
            loadUnit={rule.exerciseId && loadUnit}
            onToggle={() => onToggle(rule)}
            onDelete={() => onDelete(rule.id)}
          />
        ))}
      </ul>
    </>
  );
}
