/*
 * Renders the form for one client's habit: its general fields, its dates, phase and active flag,
 * and a deletion that asks first. The values live in the draft of `useHabitInstanceDraft`; the
 * inputs send it partial changes, and every render validates the current values again so that a
 * message stands at the field it concerns. Submitting goes to the draft's `onSubmit`, while
 * deletion is a separate action. While one of the two runs, the button of the other is disabled.
 */
import { earliestStart } from '@shared/habits/habit-days';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Button, ConfirmDialog, Input } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { PhasePicker } from '@/features/phases/components/phase-picker';
import { useClientDay } from '@/hooks/use-client-day';
import { useEditorFocus } from '@/hooks/use-editor-focus';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { formatCalendarDate } from '@/lib/format';
import { type HabitInstanceEnds, useHabitInstanceDraft } from '../hooks/use-habit-instance-draft';
import { validateHabitInstanceForm } from '../lib/habit-form';
import { habitDisplayName } from '../lib/habit-labels';
import type { HabitCardVM } from '../lib/habit-records';
import { HabitFields, HabitSection } from './habit-fields';

interface HabitInstanceEditorProps extends HabitInstanceEnds {
  habit: HabitCardVM;
}

/** The client's app schedules by this habit today, so nothing is written until it is saved. */
export function HabitInstanceEditor({
  habit,
  onClose,
  onSaved,
  onDeleted,
}: HabitInstanceEditorProps) {
  const { t } = useTranslation();
  const { editability, draft, deletion } = useHabitInstanceDraft(habit, {
    onClose,
    onSaved,
    onDeleted,
  });
  // `field` wires the start date by its name. The end date goes through `change` instead, as it
  // may be null and an input needs a string. Emptying it puts '' into the draft, not null.
  const { values, change, field, onSubmit, isSaving } = draft;
  // Only for display: the save runs the same check again on the values it gets. The result is a
  // translation key or falsy, and the two date keys are picked out below for their own inputs.
  const problem = validateHabitInstanceForm(values);
  const { timezone } = useClientDay(habit.userId);
  // Feeds a hint and refuses nothing. The comparison below is one of text, which works because
  // days written year first sort by time: '2026-05-31' < '2026-06-01'. `isWholeDay` is asked
  // first, since an empty start date would sort before every day and bring up the hint.
  const earliest = earliestStart(habit.startDate, habit.createdAt, timezone);
  const [isAsking, setAsking] = useState(false);
  const editor = useRef<HTMLFormElement>(null);
  useEditorFocus(editor);

  return (
    <form
      ref={editor}
      noValidate
      onSubmit={onSubmit}
      className="flex flex-col gap-6 border-hairline border-t pt-4"
    >
      {habit.isSystem && <p className="text-foreground-muted">{t('habits.editor.systemLocked')}</p>}
      <HabitFields
        compact
        firstDay={values.startDate}
        lastDay={values.endDate}
        form={values}
        problem={problem}
        editability={editability}
        onChange={change}
      />
      <HabitSection title={t('habits.editor.lifecycle')}>
        <Input
          type="date"
          label={t('common.start')}
          {...field('startDate')}
          hint={
            isWholeDay(values.startDate) &&
            values.startDate < earliest &&
            t('clients.habits.earliestStart', { date: formatCalendarDate(earliest) })
          }
          error={problem === 'clients.habits.startDateRequired' ? t(problem) : undefined}
        />
        <Input
          type="date"
          label={t('common.end')}
          value={values.endDate ?? ''}
          error={problem === 'clients.habits.endBeforeStart' ? t(problem) : undefined}
          onChange={({ target }) => change({ endDate: target.value })}
        />
        <PhasePicker
          ownerProfileId={habit.userId}
          value={values.phaseId}
          onChange={(phaseId) => change({ phaseId })}
        />
        <Checkbox
          className="h-8 self-end"
          label={t('common.active')}
          checked={values.isActive}
          onChange={({ target }) => change({ isActive: target.checked })}
        />
      </HabitSection>
      <div className="flex flex-row-reverse justify-between">
        <FormButtons isSaving={isSaving} disabled={deletion.isBusy} onCancel={onClose} />
        {editability.deletable && (
          <Button
            type="button"
            variant="ghost"
            loading={deletion.isBusy}
            disabled={isSaving}
            onClick={() => setAsking(true)}
          >
            {t('habits.editor.delete')}
          </Button>
        )}
      </div>
      <ConfirmDialog
        open={isAsking}
        title={t('habits.editor.delete')}
        message={t('habits.editor.deleteMessage', { name: habitDisplayName(t, habit) })}
        confirmLabel={t('common.delete')}
        onCancel={() => setAsking(false)}
        onConfirm={() => {
          // The dialog closes before the deletion starts, so its progress shows on the delete
          // button. If the deletion fails, the form stays open, as `onClose` is called only after
          // a completed one.
          setAsking(false);
          deletion.run();
        }}
      />
    </form>
  );
}
