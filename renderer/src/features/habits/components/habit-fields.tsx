/*
 * Renders the form fields for a habit in three sections: identity, schedule and measurement. The
 * form is controlled: the fields read the habit from the props and report partial changes, and no
 * state is kept here. Changes and commits are separate. Typing reports a change and commits when
 * the field is left, while a choice in a list or a checkbox reports its change and commits at
 * once. A single problem is passed in, and it appears at the field that names it among its keys.
 */
import { HABIT_KINDS, HABIT_SCHEDULE_KINDS } from '@shared/habits/vocabulary';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { MetricValueInput } from '@/components/metric-value-input';
import { NumberInput } from '@/components/number-input';
import { Input, Select } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { MetricKeyCombobox } from '@/components/ui/metric-key-combobox';
import { RRuleEditor, ScheduleSection } from '@/components/ui/rrule';
import { WeekdayChips } from '@/components/ui/rrule/weekday-chips';
import { toggled } from '@/lib/toggled';
import {
  type HabitEditability,
  type HabitProblem,
  withMetric,
  withMetricTarget,
  withScheduleKind,
} from '../lib/habit-form';
import { habitScheduleSummary } from '../lib/habit-labels';
import { HABIT_METRIC_DIRECTIONS, type HabitShape } from '../lib/habit-records';
import { ScheduledTimesField } from './scheduled-times-field';

/**
 * The whole set of props is handed on to the schedule fields and to the field tools, so an
 * addition here reaches them too.
 */
interface HabitFieldsProps {
  form: HabitShape;
  problem: HabitProblem;
  /**
   * Receives just the changed part, which the owner has to merge into the form.
   */
  onChange: (part: Partial<HabitShape>) => void;
  /** A field was left, or a choice was made. */
  onCommit?: () => void;
  /**
   * Without it nothing is locked.
   */
  editability?: HabitEditability;
  /** Folds the schedule into its summary line. */
  compact?: boolean;
  /** The day that a client's habit starts and its rule counts from. */
  firstDay?: string;
  /**
   * Goes into the schedule's summary and into the rule editor, together with the first day.
   */
  lastDay?: string | null;
}

/**
 * A native fieldset does two jobs here. Its disabled state covers the native controls inside it,
 * and since React's blur events bubble, one handler hears when any field in the section is left.
 * Moving between two fields of a section therefore calls it too, even if nothing was changed.
 */
export const HabitSection = ({
  title,
  children,
  ...fieldset
}: {
  title: string;
  disabled?: boolean;
  onBlur?: () => void;
  children: ReactNode;
}) => (
  <fieldset {...fieldset} className="min-w-0">
    <legend className="mb-3 font-semibold">{title}</legend>
    <div className="grid grid-cols-2 items-start gap-4">{children}</div>
  </fieldset>
);

/**
 * Gives the habit fields and the schedule fields the same way of showing a problem and of
 * reporting a choice.
 */
function useFieldTools({ problem, onChange, onCommit }: HabitFieldsProps) {
  const { t } = useTranslation();
  return {
    t,
    // A field lists the problems it is responsible for and gets the text only if the current one
    // is among them. A problem that no field lists stays unseen, so a new one needs a place here.
    errorOf: (...keys: HabitProblem[]) =>
      problem && keys.includes(problem) ? t(problem) : undefined,
    // The change goes out before the commit, so the owner hears of the new value first. Leaving
    // the field later commits once more through the section, so a repeated commit must do no harm.
    choose(part: Partial<HabitShape>): void {
      onChange(part);
      onCommit?.();
    },
  };
}

/** The fields that a template and a client's habit have in common. */
export function HabitFields(props: HabitFieldsProps) {
  const { form, onChange, onCommit, editability, compact } = props;
  const { t, errorOf, choose } = useFieldTools(props);
  // Compares with false, so that a missing editability leaves the section open. The schedule
  // section has no such lock.
  const isNameLocked = editability?.identity === false;
  const isMetricLocked = editability?.measurement === false;
  // Makes label, value and change handler from one field name, which must also exist as a key
  // under "habits.editor". A missing text is shown as an empty one, and a cleared field reports an
  // empty string.
  const text = (name: 'name' | 'description' | 'identityStatement' | 'cueText') => ({
    label: t(`habits.editor.${name}`),
    value: form[name] ?? '',
    onChange: ({ target }: { target: { value: string } }) => onChange({ [name]: target.value }),
  });
  return (
    <>
      <HabitSection title={t('habits.editor.identity')} disabled={isNameLocked} onBlur={onCommit}>
        <Input
          {...text('name')}
          maxLength={200}
          error={errorOf('clients.habits.nameRequired', 'habits.editor.nameTaken')}
        />
        <Select
          label={t('common.type')}
          disabled={isNameLocked}
          value={form.kind}
          options={HABIT_KINDS.map((value) => ({ value, label: t(`habits.kindOption.${value}`) }))}
          onChange={({ target }) => choose({ kind: target.value })}
        />
        <div className="col-span-full">
          <Input {...text('description')} />
        </div>
        <Input {...text('identityStatement')} />
        <Input {...text('cueText')} />
      </HabitSection>
      <HabitSection title={t('habits.editor.schedule')} onBlur={onCommit}>
        {compact ? (
          <ScheduleSection
            className="col-span-full"
            summary={habitScheduleSummary(form, t, props.firstDay, props.lastDay)}
            times={form.scheduledTimes}
          >
            <ScheduleFields {...props} />
          </ScheduleSection>
        ) : (
          <ScheduleFields {...props} />
        )}
      </HabitSection>
      <HabitSection
        title={t('habits.editor.measurement')}
        disabled={isMetricLocked}
        onBlur={onCommit}
      >
        <Checkbox
          className="col-span-full"
          label={t('habits.editor.measurable')}
          checked={form.measurable}
          onChange={({ target }) => choose({ measurable: target.checked })}
        />
        {form.measurable && (
          <div className="col-span-full grid grid-cols-3 gap-4">
            <MetricKeyCombobox
              label={t('common.metric')}
              error={errorOf('clients.habits.chooseMetric')}
              disabled={isMetricLocked}
              value={form.metricKey}
              onChange={(metricKey) => choose(withMetric(form, metricKey))}
            />
            <Select
              label={t('habits.editor.direction')}
              disabled={isMetricLocked}
              value={form.metricTargetDirection ?? ''}
              options={HABIT_METRIC_DIRECTIONS.map((value) => ({
                value,
                label: t(`habits.direction.${value}`),
              }))}
              onChange={({ target }) => choose({ metricTargetDirection: target.value })}
            />
            <MetricValueInput
              label={t('habits.editor.targetValue')}
              metricKey={form.metricKey ?? ''}
              value={form.metricTargetValue}
              onChange={(target) => onChange(withMetricTarget(form, target))}
            />
          </div>
        )}
      </HabitSection>
    </>
  );
}

/**
 * Shows the inputs that fit the kind of schedule; freezes and times of day are there for each
 * kind. Problems with the weekdays or the rule appear at the kind's select, since the chips and
 * the rule editor are given no error here. An emptied freezes field becomes NaN and not 0, because
 * 0 is a valid number of freezes.
 */
function ScheduleFields(props: HabitFieldsProps) {
  const { form, onChange, onCommit, firstDay, lastDay } = props;
  const { t, errorOf, choose } = useFieldTools(props);
  // The form counts weekdays from 1 and the chips from 0, so the step of one is taken off for
  // display and added again for a pick. Weekdays 1 and 3 light up chips 0 and 2, and a tap on chip
  // 4 toggles weekday 5.
  const { scheduleKind, weekdays } = form;
  return (
    <div className="col-span-full grid grid-cols-2 items-start gap-4">
      <Select
        label={t('habits.editor.scheduleKind')}
        value={scheduleKind}
        error={errorOf('clients.habits.pickWeekday', 'clients.habits.setRrule')}
        options={HABIT_SCHEDULE_KINDS.map((value) => ({
          value,
          label: t(`habits.scheduleKindOption.${value}`),
        }))}
        onChange={({ target }) => choose(withScheduleKind(form, target.value))}
      />
      <NumberInput
        label={t('habits.editor.freezes')}
        min={0}
        max={7}
        step={1}
        value={form.streakFreezesPerWeek}
        error={errorOf('clients.habits.freezesRange')}
        onChange={(count) => onChange({ streakFreezesPerWeek: count ?? Number.NaN })}
      />
      {scheduleKind === 'weekly_target' && (
        <NumberInput
          label={t('habits.editor.weeklyTarget')}
          min={1}
          max={7}
          step={1}
          value={form.weeklyTargetCount}
          error={errorOf('clients.habits.setWeeklyTarget')}
          onChange={(weeklyTargetCount) => onChange({ weeklyTargetCount })}
        />
      )}
      <div className="col-span-full flex flex-col gap-4">
        {scheduleKind === 'weekdays' && (
          <WeekdayChips
            selected={weekdays.map((day) => day - 1)}
            onPick={(index) => choose({ weekdays: toggled(weekdays, index + 1) })}
          />
        )}
        {scheduleKind === 'rrule' && (
          <RRuleEditor
            collapsible={false}
            dtstart={firstDay}
            lastDay={lastDay}
            value={form.rruleString ?? ''}
            onChange={(rruleString) => choose({ rruleString })}
          />
        )}
        <ScheduledTimesField
          value={form.scheduledTimes}
          // Of so many times a week, none belongs to a time of day.
          caption={scheduleKind === 'weekly_target' ? undefined : t('habits.editor.tickOffAt')}
          onChange={(scheduledTimes) => onChange({ scheduledTimes })}
          onCommit={onCommit}
        />
      </div>
    </div>
  );
}
