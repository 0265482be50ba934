/** Check-ins, habits, and the facts that nobody plans. */

import { daysOffFrom, exceptionsByDay } from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull } from '@shared/core/numbers';
import { dateOnly, eachDay } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import { coversDay } from '@shared/days/day-term';
import { dosesDueOn, isMet, onClientCalendar, withPasts } from '@shared/habits/habit-days';
import { hasMeasuredTime } from '@shared/metrics/active-sources';
import { askedSurveys } from '@shared/surveys/client-surveys';
import { surveyCompletionRate, surveyOutcome } from '@shared/surveys/schedule';
import { habitDisplayName } from '@/features/habits/lib/habit-labels';
import { toHabitCardVM } from '@/features/habits/lib/habit-records';
import { enumLabel } from '@/lib/enum-label';
import type { CalendarEvent } from './calendar-event';
import {
  adjustsSets,
  type Composition,
  detailLines,
  hhmm,
  outcomeOf,
  overrideText,
  planStatus,
} from './composition';

/**
 * Joins answers with the day they were asked for. The rows and the later lookup both pass through
 * here, so the same survey and day give the same text on either side.
 */
const slotKey = (id: string | null | undefined, day: string | null | undefined) =>
  `${id} ${dateOnly(day)}`;

/**
 * Gives one chip per survey and day, however many slots the day has. A later entry of a `Map`
 * replaces an earlier one with the same key, so the client's own survey row wins over the bare id
 * and name taken from an answer.
 */
export function surveyEvents(input: Composition): CalendarEvent[] {
  // Answers without an outcome are dropped at the start, so they neither make a chip nor count as
  // done.
  const answers = input.surveyAnswers.filter(({ status }) => surveyOutcome(status));
  const answered = groupBy(answers, (row) => slotKey(row.survey_id, row.scheduled_date));
  // An answer stays a fact when its survey was deleted.
  const surveys = new Map<string, Composition['surveys'][number]>([
    ...answers.flatMap(({ survey_id: id, surveyName: name }) =>
      id ? [[id, { id, name }] as const] : [],
    ),
    ...input.surveys.map((survey) => [survey.id, survey] as const),
  ]);
  const exceptions = exceptionsByDay(input.overrides, 'survey');
  const asked = askedSurveys(input.surveys, input, input.timeZone, input.overrides, answers);
  return [...surveys.values()].flatMap((survey) => {
    const slots = groupBy(asked.get(survey.id) ?? [], ({ day }) => day);
    return eachDay(input.from, input.to).flatMap((day): CalendarEvent | [] => {
      const own = answered.get(slotKey(survey.id, day));
      const due = slots.get(day) ?? [];
      // A chip needs an answer or a slot that was due; other days stay empty.
      if (!own && due.length === 0) return [];
      const override = exceptions.get(day);
      // Only a completed answer supplies the time and the `responseId`. A day whose answers all
      // have another outcome shows as `skipped`.
      const done = own?.find(({ status }) => surveyOutcome(status) === 'completed');
      // The rate is asked for this day alone, hence `day` as both ends. When there is none,
      // `actual` is 0.
      const { actual = 0 } =
        surveyCompletionRate(survey, own ?? [], new Set(), day, day, input.timeZone, due) ?? {};
      // One answer for two slots gives 1 < 2, so `partial`, and the outcomes are built from one
      // met and one unmet slot. With nothing due the chip is `completed` and its outcomes are
      // empty.
      const doneStatus = actual < due.length ? 'partial' : 'completed';
      return {
        id: `survey-${survey.id}-${day}`,
        category: 'survey',
        source: own ? 'actual' : 'plan',
        dayKey: day,
        title: survey.name || input.t('clients.calendar.category.survey'),
        // One that was answered later tells no time of this day.
        time:
          localDay(done?.completed_at, input.clockZone) === day
            ? hhmm(done?.completed_at, input.clockZone)
            : undefined,
        status: done ? doneStatus : own ? 'skipped' : planStatus(override),
        entityId: survey.id,
        responseId: done?.response_id,
        outcomes: due.map((_, slot) => outcomeOf(input, day, slot < actual, override)),
        lines: () => detailLines(input, [['override', overrideText(input, override)]]),
      };
    });
  });
}

export function habitEvents(input: Composition): CalendarEvent[] {
  const doses = input.habitCompletions.map((row) => ({
    habitId: row.habit_id,
    scheduledDate: dateOnly(row.scheduled_date) ?? '',
    status: row.status ?? '',
  }));
  // A completion that `isMet` turns down is left out here, so below it is the same as no
  // completion at all.
  const metDoses = groupBy(doses.filter(isMet), ({ habitId }) => habitId);
  const daysOff = daysOffFrom(input.overrides);
  // The client's phone asks for habits on a day off, too, though none is missed then.
  const isOff = (day: string) => day < input.today && daysOff.has(day);
  const calendar = { isOff, timeZone: input.timeZone };
  return withPasts(input.habits.map((row) => toHabitCardVM(row, null))).flatMap((each) => {
    const met = metDoses.get(each.id) ?? [];
    // The met doses go in too, because they bear on what was due: a habit made at 11:00 with doses
    // at 07:00 and 20:00, both done that day, shows `2/2`.
    const habit = onClientCalendar(each, calendar, met);
    return eachDay(input.from, input.to).flatMap((day): CalendarEvent | [] => {
      // The title comes from the past form whose term holds this day, so a renamed habit keeps its
      // old name on old days. The id stays that of the habit.
      const form = habit.past.find(({ term }) => coversDay(term, day)) ?? habit;
      const metOnDay = met.filter(({ scheduledDate }) => scheduledDate === day);
      const done = metOnDay.length;
      const due = dosesDueOn(habit, day);
      if (done + due === 0) return [];
      // The first met dose lends its status, so a day bridged by a freeze reads `frozen`. One of
      // two due doses is `partial`.
      const doneStatus = done >= due ? (metOnDay[0]?.status ?? 'completed') : 'partial';
      // A day off gets no outcomes, even today while the chip still shows, so the habit can't
      // colour the day. Doses beyond `due` add none either.
      const graded = daysOff.has(day) ? 0 : due;
      return {
        id: `habit-${habit.id}-${day}`,
        category: 'habit',
        source: done > 0 ? 'actual' : 'plan',
        dayKey: day,
        title: habitDisplayName(input.t, form),
        subtitle: due > 1 ? `${done}/${due}` : undefined,
        status: done > 0 ? doneStatus : 'planned',
        entityId: habit.id,
        outcomes: Array.from({ length: graded }, (_, dose) => outcomeOf(input, day, dose < done)),
      };
    });
  });
}

/**
 * None of these events sets `outcomes`, so they appear on a day without taking part in its
 * judgement.
 */
export function plainEvents(input: Composition): CalendarEvent[] {
  const { t } = input;
  // The common part of every event below. A phase overrides the `id` after spreading this, since
  // its start and its end come from the same row and would otherwise share one.
  const fact = (category: CalendarEvent['category'], entityId: string, day: string | null) =>
    ({
      id: `${category}-${entityId}`,
      category,
      source: 'actual',
      entityId,
      dayKey: day ?? '',
    }) as const;
  return [
    ...input.metrics.map((row) => {
      const { name, format } = input.metricOf(row.metric_key ?? '');
      // Formatted only when `lines` is called. A boolean is told first, so `false` reads as a no
      // and doesn't pass for a missing number.
      const value = () =>
        typeof row.value_boolean === 'boolean'
          ? t(row.value_boolean ? 'clients.progress.form.yes' : 'clients.progress.form.no')
          : format(finiteOrNull(row.value_number), 1, row.value_text);
      return {
        ...fact('metric', row.id, localDay(row.measured_at, input.viewerZone)),
        title: name,
        time: hasMeasuredTime(row.source_type)
          ? hhmm(row.measured_at, input.viewerZone)
          : undefined,
        lines: () => detailLines(input, [['value', value()]]),
      };
    }),
    ...input.notes.map((row) => ({
      ...fact('note', row.id, localDay(row.created_at, input.viewerZone)),
      title: row.content?.trim().split('\n', 1)[0] || t('clients.calendar.category.note'),
      time: hhmm(row.created_at, input.viewerZone),
      lines: () => detailLines(input, [['note', row.content]]),
    })),
    ...input.overrides.map((row) => ({
      ...fact('override', row.id, dateOnly(row.override_date)),
      title:
        overrideText(input, row) ||
        t(`clients.calendar.${adjustsSets(input, row) ? 'detail.adjusted' : 'category.note'}`),
      subtitle: enumLabel(t, 'calendarCategory', row.feature),
      feature: row.feature,
    })),
    ...input.phases
      .filter(({ is_template }) => !is_template)
      .flatMap((row) =>
        (['start', 'end'] as const).map((edge) => ({
          ...fact('phase', row.id, dateOnly(row[`${edge}_date`])),
          id: `phase-${edge}-${row.id}`,
          title: row.name || t('clients.calendar.category.phase'),
          subtitle: t(`clients.calendar.phase.${edge}`),
        })),
      ),
  ];
}
