/*
 * Edits the list of rules in a program's source, each of which ties a test entry and its target
 * repetitions to a reference and an increment. The possible tests are gathered from all blocks,
 * weeks and sessions, and the references come from the same source. The component keeps no copy:
 * each edit builds a new source with a new rule list and hands it to `onChange`, so edits build on
 * the source last passed in.
 */
import type { StudioRule } from '@shared/programs/studio-source';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { AddRowButton, Select } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { standsOf, studioId, weeksOf } from '../lib/studio-structure';
import type { SourceEditorProps } from './reference-editor';

/** The rules that propose a higher reference once the client passes a test. */
export function DevelopmentEditor({ source, onChange }: SourceEditorProps) {
  const { t } = useTranslation();
  const { rules, references, blocks } = source;
  // Flattens the program into one option for each exercise entry, in program order. The label ends
  // with the week's name, or its position within the block counted from 1: an unnamed second week
  // of "Base" reads "Base 2", even if other blocks come before it. The memo depends on `blocks`
  // alone, so editing a rule doesn't rebuild the list while the blocks stay the same object.
  const tests = useMemo(
    () =>
      blocks.flatMap((block) =>
        block.weeks.flatMap((week, position) =>
          week.sessions.flatMap((session) =>
            // An activity has no repetitions, by which a test is passed.
            session.entries
              .filter(({ activity_type }) => !activity_type)
              .map(({ id, label }) => ({
                value: id,
                label: `${label} · ${session.name} · ${block.name} ${week.name || position + 1}`,
              })),
          ),
        ),
      ),
    [blocks],
  );
  // A new rule starts with the first reference and the first test, 5 repetitions and a step of
  // 2.5. The button is disabled while either list is empty, so a rule added here has both.
  const add = () =>
    onChange({
      ...source,
      rules: [
        ...rules,
        {
          id: studioId(),
          reference_key: references[0]?.key,
          test_entry_id: tests[0]?.value,
          target_reps: 5,
          increment: 2.5,
        },
      ],
    });

  return (
    <section className="flex flex-col gap-3">
      <div>
        <h3 className="font-semibold">{t('programStudio.rules')}</h3>
        <p className="text-foreground-muted">{t('programStudio.rulesHelp')}</p>
      </div>
      {rules.map((rule, index) => {
        // False when the entry was deleted, has become an activity or was never chosen. The rule
        // is kept and its field shows an error, so that another test can be picked.
        const isTest = tests.some(({ value }) => value === rule.test_entry_id);
        // The test's weeks in the program, listed in the hint below the field.
        const weeks = weeksOf(standsOf(blocks, ({ id }) => id === rule.test_entry_id));
        // Replaces the rule at this index in a copy of the list and leaves the others as they are.
        // A cleared number field reports null, which is stored as undefined.
        const change = (part: Partial<StudioRule>) =>
          onChange({ ...source, rules: rules.with(index, { ...rule, ...part }) });
        // Keyed by the rule's id and not its index, so that after a removal the remaining rows
        // keep their own field state.
        return (
          <div
            key={rule.id}
            className="grid grid-cols-[minmax(0,5fr)_2fr_minmax(0,3fr)_2fr_auto] items-start gap-2"
          >
            <SearchableSelect
              label={t('programStudio.testEntry')}
              placeholder={t('programStudio.chooseEntry')}
              value={rule.test_entry_id}
              error={isTest ? undefined : t('programStudio.testMissing')}
              hint={t('programStudio.testWeeks', { weeks: weeks.join(', ') })}
              options={tests}
              onChange={(test_entry_id) => change({ test_entry_id })}
            />
            <NumberInput
              label={t('programStudio.targetReps')}
              min={1}
              step={1}
              value={rule.target_reps}
              onChange={(reps) => change({ target_reps: reps ?? undefined })}
            />
            <Select
              label={t('programStudio.raises')}
              value={rule.reference_key ?? ''}
              options={references.map(({ key, label }) => ({ value: key, label }))}
              onChange={({ target }) => change({ reference_key: target.value })}
            />
            <NumberInput
              step="any"
              label={t('programStudio.increment')}
              value={rule.increment}
              onChange={(step) => change({ increment: step ?? undefined })}
            />
            <div className="mt-7">
              <RemoveButton
                icon="trash"
                label={t('programStudio.remove.rule')}
                onClick={() => onChange({ ...source, rules: rules.toSpliced(index, 1) })}
              />
            </div>
          </div>
        );
      })}
      <AddRowButton disabled={references.length === 0 || tests.length === 0} onClick={add}>
        {t('programStudio.addRule')}
      </AddRowButton>
    </section>
  );
}
