/*
 * Creates four task generators and the traces of their past runs. `addTaskGenerators` passes only
 * the columns in which each one differs; `addGenerator` lays them over common defaults and writes
 * a task, an assignment and a log entry for each run. It returns the generator's id, which the
 * per-client exceptions need. The past runs of the weekly generators fall on the weekday of their
 * next run, so history and schedule agree.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { isoWeekday } from '@shared/days/civil-day';
import { localTimeToInstant } from '@shared/days/zoned-clock';
import type { DataContext } from './demo-data';

/**
 * Used for the stored schedule and for the next run, so that both name the same time.
 */
const TIME_OF_DAY = '08:00';

const weekly = (day: number) => ({
  frequency: 'weekly',
  time_of_day: TIME_OF_DAY,
  specific_days: [day],
});

/** The time of day is that of the generator's creator. */
const nextRun = (day: string): string =>
  new Date(localTimeToInstant(day, TIME_OF_DAY, 'Europe/Berlin') ?? Number.NaN).toISOString();

/** A generator of each kind, with its past runs and the tasks that these created. */
export function addTaskGenerators(context: DataContext): void {
  const { seed, add, people } = context;
  const trainerId = people.trainers[0]?.id;
  const toTrainers = { assignment_type: 'role', role_types: ['trainer'] };
  // The runs lie seven days apart and lead up to day 3: -11, -4, 3. Should the local time have no
  // instant, `nextRun` throws a RangeError, because an invalid date has no ISO string.
  addGenerator(context, 'Rückmeldung geben', [-25, -18, -11, -4], {
    name: 'Wöchentliche Rückmeldung',
    schedule_config: weekly(isoWeekday(seed.day(3))),
    assignment_rules: toTrainers,
    next_generation_at: nextRun(seed.day(3)),
  });
  // Replaces the default creator. The tasks take their creator from the merged generator, so they
  // follow suit.
  addGenerator(context, 'Woche planen', [-13, -6], {
    name: 'Eigene Wochenplanung',
    creator_id: trainerId,
    schedule_config: weekly(isoWeekday(seed.day(1))),
    assignment_rules: { assignment_type: 'specific_users', user_ids: [trainerId] },
    next_generation_at: nextRun(seed.day(1)),
  });
  // Stored by an earlier version of the application.
  addGenerator(context, 'Geräte prüfen', [], {
    name: 'Täglicher Rundgang',
    is_active: false,
    schedule_config: '{"frequency":"daily","time_of_day":"07:00"}',
    task_template: { title_template: 'Geräte prüfen', default_priority: 'urgent' },
    assignment_rules: '{}',
  });
  // Started by a condition and not by the calendar, hence the empty schedule. The cooldown of 4320
  // minutes is three days.
  const generator_id = addGenerator(context, 'Nach Trainingspause fragen', [-16, -9, -2], {
    name: 'Kein Training seit fünf Tagen',
    schedule_type: 'triggered',
    schedule_config: {},
    trigger_config: { trigger_type: 'no_workout', thresholds: { days: 5 }, cooldown_minutes: 4320 },
    assignment_rules: toTrainers,
  });
  // Matched by position with the clients picked below: the first is snoozed, the second disabled.
  // The slice must not take more clients than there are entries here.
  const exceptions = [
    {
      override_type: 'snoozed',
      snooze_until: new Date(seed.time(10, 8)).toISOString(),
      reason: 'Im Urlaub',
    },
    { override_type: 'disabled', reason: 'Trainiert im Verein' },
  ];
  const clients = people.clients.filter((client) => client.trainerId === trainerId).slice(-2);
  for (const [index, client] of clients.entries()) {
    add(
      'trigger_client_overrides',
      {
        id: seed.id('trigger-override', index),
        generator_id,
        client_id: client.id,
        created_by: people.manager.id,
        ...exceptions[index],
      },
      seed.instant(-3),
    );
  }
}

/** `runs` are the days, counted from today, on which it created a task. All but the last are done. */
function addGenerator(
  { seed, add, people }: DataContext,
  title: string,
  runs: readonly number[],
  columns: UnknownRecord,
): string {
  // Built from the title, as are the ids of tasks and logs, so no two generators may share a
  // title.
  const generator_id = seed.id('generator', title);
  // Undefined when there were no runs. The generator then has no last run, a total of 0 and no
  // tasks.
  const last = runs.at(-1);
  const generator = {
    id: generator_id,
    creator_id: people.manager.id,
    description: '',
    schedule_type: 'recurring',
    is_active: true,
    task_scope: 'personal',
    task_template: { title, description: '', priority: 'medium' },
    trigger_config: null,
    generate_per_client: false,
    total_tasks_generated: runs.length,
    last_generated_at: last === undefined ? null : seed.instant(last, 8),
    ...columns,
  };
  add('task_generators', generator, seed.instant(-120));
  for (const day of runs) {
    const at = seed.instant(day, 8);
    const id = seed.id('generated-task', title, day);
    // Earlier runs were finished at noon on the following day: the task of day -25 on day -24.
    const state =
      day === last
        ? { status: 'todo' }
        : { status: 'done', completed_at: seed.instant(day + 1, 12) };
    // Due a week after the run, so the open task of day -4 is due on day 3, when the next one
    // would be created.
    add(
      'tasks',
      {
        id,
        title,
        due_date: seed.day(day + 7),
        generator_id,
        priority: 'medium',
        task_scope: 'personal',
        tags: [],
        ...state,
        creator_id: generator.creator_id,
        is_automated: true,
      },
      at,
    );
    add(
      'task_assignments',
      {
        id: seed.id('generated-assignee', title, day),
        task_id: id,
        assignee_id: people.trainers[0]?.id,
        assigned_at: at,
      },
      at,
    );
    // One log entry for one task, in line with `total_tasks_generated`, which counts the runs.
    add(
      'task_generation_logs',
      {
        id: seed.id('generator-run', title, day),
        generator_id,
        company_id: people.companyId,
        generated_at: at,
        status: 'success',
        tasks_created: 1,
      },
      at,
    );
  }
  return generator_id;
}
