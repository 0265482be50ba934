/*
 * Shows the progression rules for an entry's exercise, with their number as a badge. The editor
 * scope decides the source: with a plan the rules are read by plan id, otherwise they are the
 * template's own rules, edited through the scope's operations. Both sources are brought to one
 * view shape for counting, then each has its own panel.
 */
import { forExercise } from '@shared/training/progression-suggestion';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { useProgressionRules } from '../../hooks/use-progression';
import { toProgressionRuleView } from '../../lib/progression-rules';
import { EntrySection } from '../entry-action';
import { ProgressionRulesPanel } from '../progression/progression-rules-panel';
import { TemplateProgressionRulesPanel } from '../progression/template-progression-rules-panel';
import { useEditorScope } from './editor-scope';

interface EntryProgressionProps {
  entryId: string;
  sets: readonly SetPrescription[];
  loadUnit: string | null | undefined;
  exerciseId: string;
  exerciseName: string;
}

/**
 * The rest object `exercise` holds `exerciseId` and `exerciseName` and is spread into both panels,
 * so a prop added to the interface ends up there too unless it is taken out here.
 */
export function EntryProgression({ entryId, sets, loadUnit, ...exercise }: EntryProgressionProps) {
  const { t } = useTranslation();
  const { plan, templateRules, operations } = useEditorScope();
  const [open, setOpen] = useState(false);
  // Called for templates as well, since a hook can't be conditional. The id is then undefined and
  // the result goes unused.
  const planRules = useProgressionRules(plan?.id).rules;
  // Rules are matched by exercise, not by entry, so two entries with the same exercise show the
  // same number.
  const { length } = forExercise(
    plan ? planRules : templateRules.map(toProgressionRuleView),
    exercise.exerciseId,
  );
  return (
    <EntrySection
      title={t('workouts.progressionRules.title')}
      badge={length > 0 && <Badge>{length}</Badge>}
      open={open}
      onToggle={setOpen}
    >
      {plan ? (
        <ProgressionRulesPanel
          planId={plan.id}
          workoutExerciseId={entryId}
          sets={sets}
          loadUnit={loadUnit}
          {...exercise}
        />
      ) : (
        <TemplateProgressionRulesPanel
          rules={templateRules}
          {...exercise}
          onAdd={operations.addProgressionRule}
          onToggle={operations.toggleProgressionRule}
          onDelete={operations.deleteProgressionRule}
        />
      )}
    </EntrySection>
  );
}
