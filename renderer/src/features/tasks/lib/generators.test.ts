/*
 * Checks the path of a task generator from form to stored row and back, and what is then shown of
 * it. The edit cases hand editGenerator a row as it is stored now, either built by
 * buildGeneratorWritePayload from a parsed form or written by hand in an older shape, and compare
 * the changed columns or the null of a refusal. The later cases read rows through
 * toTaskGeneratorListItem, which fills in what a row leaves out, and ask about ownership, the
 * source key and the next run. Today and the time zone are arguments, so no result depends on the
 * clock.
 */
import { describe, expect, it } from 'vitest';
import { type TaskGeneratorFormData, taskGeneratorFormSchema } from './generator-form';
import { type GeneratorRow, toTaskGeneratorListItem } from './generator-model';
import { buildGeneratorWritePayload, editGenerator } from './generator-payload';
import { nextRunDay } from './next-run';
import { isOwnPersonalRecurringTask, recurringTaskSourceKey } from './personal-recurring';
import { formProblems } from './task-forms';
import { clampThreshold, TRIGGER_TYPES } from './trigger-registry';

type Stored = Partial<GeneratorRow>;
type Changes = Partial<TaskGeneratorFormData>;

describe('an edit', () => {
  it('leaves what a colleague changed meanwhile, and renames the tasks that have its name', () => {
    // Parsing fills in the defaults. No title_template is set, so the row's task title falls back
    // to the name 'Call'.
    const created = buildGeneratorWritePayload(taskGeneratorFormSchema.parse({ name: 'Call' }));
    const paused = { ...created, is_active: false };
    // An exact match proves that is_active is not written, so the pause survives. The title
    // follows from 'Call' to 'Visit' because it was the generator's name and not a title of its
    // own.
    expect(editGenerator(paused, { name: 'Visit' })).toEqual({
      name: 'Visit',
      task_template: { title: 'Visit', description: '', priority: 'medium' },
    });
    // Without a third argument editGenerator skips its checks for mixed and reworded edits, so
    // this null comes from the form schema, which refuses day 15 for the default frequency.
    expect(editGenerator(paused, { schedule_days: [15] })).toBeNull();
  });

  // An edit is refused when the leading field of a group, such as schedule_frequency, differs
  // between the two authors and both have changed something in that group. Days [1, 3] chosen for
  // weeks would become days of a month once a colleague stores 'monthly'. The time belongs to no
  // group, so it merges.
  it.each<[string, theirs: Changes, own: Changes, isRefused: boolean]>([
    ['days', { schedule_frequency: 'monthly' }, { schedule_days: [1, 3] }, true],
    ['frequency', { schedule_days: [1, 3] }, { schedule_frequency: 'monthly' }, true],
    ['time', { schedule_frequency: 'monthly' }, { schedule_time: '09:00' }, false],
    ['client', { target_mode: 'all_clients' }, { client_id: 'eve' }, true],
    ['assignee', { assignment_type: 'unassigned' }, { assignee_user_ids: ['ben'] }, true],
  ])(
    'gives no choice another meaning, nor loses it: %s chosen while a colleague stores %j',
    (_, theirs, own, isRefused) => {
      // Sets a client, an assignee and a day, so that the other author's choice has something to
      // give another meaning.
      const before = taskGeneratorFormSchema.parse({
        name: 'Call',
        schedule_days: [1],
        target_mode: 'single_client',
        client_id: 'ann',
        assignment_type: 'specific_users',
        assignee_user_ids: ['ann'],
      });
      // Differs from `before` in the colleague's choice alone.
      const stored = buildGeneratorWritePayload({ ...before, ...theirs });
      expect(editGenerator(stored, own, before) === null).toBe(isRefused);
    },
  );

  it("gives a task to those whom a colleague has added, beside the editor's own", () => {
    // Three states of one form: the common start, the colleague's and the editor's. All have the
    // same assignment_type, so isMixed lets them through although the three lists differ.
    const [before, theirs, own] = [['ann'], ['ann', 'ben'], ['ann', 'eve']].map((ids) =>
      taskGeneratorFormSchema.parse({
        name: 'Call',
        assignment_type: 'specific_users',
        assignee_user_ids: ids,
      }),
    );
    const edit = theirs && own && editGenerator(buildGeneratorWritePayload(theirs), own, before);
    // Both additions to ['ann'] survive the merge, 'ben' from the stored row and 'eve' from the
    // edit.
    expect(edit?.assignment_rules).toMatchObject({ user_ids: ['ann', 'ben', 'eve'] });
  });

  it('rewrites an older shape, drops a cleared setting and keeps unknown keys', () => {
    // Two columns hold JSON as text, the template uses the form's key names, and the rules list
    // both users and roles without an assignment_type.
    const stored = {
      name: 'Calls',
      schedule_type: 'daily',
      schedule_config: '{"interval":2,"anchor_date":"2024-03-04","future":1}',
      task_template: { title_template: 'Call', default_priority: 'urgent' },
      assignment_rules: '{"user_ids":["a",1,null],"role_types":["trainer"]}',
    };
    // A key that is present but undefined clears the setting, whereas a key left out would keep
    // the stored interval of 2.
    const row = editGenerator(stored, { schedule_interval: undefined });
    expect(row).toMatchObject({
      schedule_type: 'recurring',
      task_template: { title: 'Call', priority: 'critical' },
    });
    // The rules are replaced and not laid over the stored ones, so role_types goes, as do the
    // entries 1 and null, which are not text.
    expect(row?.assignment_rules).toEqual({ assignment_type: 'specific_users', user_ids: ['a'] });
    // The schedule is laid over the stored one, which keeps `future`. The interval is overwritten
    // with undefined, which toEqual treats as absent.
    expect(row?.schedule_config).toEqual({
      frequency: 'daily',
      time_of_day: '00:00',
      specific_days: [],
      anchor_date: '2024-03-04',
      future: 1,
    });
  });

  // With the same trigger, 999 days become 90 and the stored `other` stays. With another trigger
  // overlayTrigger returns the new thresholds alone, so neither `days` nor `other` is carried
  // over.
  it.each<[string, Record<string, number>, object]>([
    ['no_workout', { days: 999 }, { days: 90, other: 1 }],
    ['chat_no_response', { hours: 999 }, { hours: 168 }],
  ])(
    'clamps the threshold of %s and keeps others only for the same trigger',
    (trigger_type, trigger_thresholds, thresholds) => {
      const stored = {
        name: 'Calls',
        schedule_type: 'triggered',
        trigger_config: { trigger_type: 'no_workout', thresholds: { days: 3, other: 1 } },
      };
      // Has no effect on a triggered generator: generate_per_client also requires a recurring
      // schedule, hence the false below.
      const target_mode = 'all_clients';
      const row = editGenerator(stored, { trigger_type, trigger_thresholds, target_mode });
      expect(row?.trigger_config).toEqual({ trigger_type, thresholds, cooldown_minutes: 0 });
      expect(row?.generate_per_client).toBe(false);
    },
  );
});

// A day is judged by its frequency: 31 fits a month, 8 fits no week. A triggered generator is
// asked for its trigger and not for its unused frequency.
it.each<[Changes, string[]]>([
  [{ schedule_frequency: 'monthly', schedule_days: [31] }, []],
  [{ schedule_days: [1, 8] }, ['schedule_days']],
  [{ schedule_days: [] }, ['schedule_days']],
  [{ schedule_frequency: 'custom' }, ['schedule_frequency']],
  [{ schedule_type: 'triggered', schedule_frequency: 'custom' }, ['trigger_type']],
  [{ schedule_interval: 53 }, ['schedule_interval']],
  [{ schedule_anchor_date: '2024-02-30' }, ['schedule_anchor_date']],
  [{ target_mode: 'single_client' }, ['client_id']],
  [{ assignment_type: 'role' }, ['assignment_type']],
])('the form %j has problems with %j', (form, fields) => {
  // The name is given so that it adds no problem of its own.
  expect(Object.keys(formProblems(taskGeneratorFormSchema, { name: 'A', ...form }))).toEqual(
    fields,
  );
});

describe('a personal recurring task', () => {
  const own = {
    creator_id: 'me',
    company_id: 'ours',
    schedule_config: { frequency: 'weekly', time_of_day: '08:00' },
    assignment_rules: { user_ids: ['me'] },
  };
  // A change replaces a whole column, so a case with its own schedule_config loses the weekly
  // frequency and the time.
  const item = (changes: Stored) => toTaskGeneratorListItem({ ...own, ...changes });

  // The empty change is true only because a row without schedule_type, task_scope and
  // assignment_type reads as recurring, personal and meant for specific users.
  it.each<[Stored, boolean]>([
    [{}, true],
    [{ creator_id: 'other' }, false],
    [{ assignment_rules: { user_ids: ['me', 'other'] } }, false],
    [{ task_scope: 'team' }, false],
    [{ schedule_type: 'triggered' }, false],
    [{ generate_per_client: true }, false],
    [{ generate_per_client: true, schedule_config: { client_scope: 'assigned' } }, true],
  ])("with %j is the trainer's own: %s", (changes, isOwn) => {
    expect(isOwnPersonalRecurringTask(item(changes), 'me', 'ours')).toBe(isOwn);
  });

  // True means that the key differs from that of the unchanged row. Counters of past runs and the
  // order of JSON keys leave it alone, while an unknown key such as `future` changes it. The last
  // case shows that a row without is_active reads as paused.
  it.each<[Stored, boolean]>([
    [{ total_tasks_generated: 3, last_generated_at: '2024-03-04T08:00:00Z' }, false],
    [{ schedule_config: { time_of_day: '08:00', frequency: 'weekly' } }, false],
    [{ schedule_config: { ...own.schedule_config, future: 1 } }, true],
    [{ is_active: true }, true],
  ])('after %j blocks a draft: %s', (changes, blocks) => {
    expect(recurringTaskSourceKey(item(changes)) !== recurringTaskSourceKey(item({}))).toBe(blocks);
  });
});

// Each change breaks or meets one condition of nextRunDay. 31 January 2027 is a Sunday, so days
// [1, 4] do not match it. Counted from 24 January it lies in week 1, and 1 % 4 is not 0. February
// 2027 ends on the 28th, which therefore stands in for day 31.
it.each<[string, Stored, string | null]>([
  ['tells the day on the clocks of its creator', {}, '2027-01-31'],
  ['is silent about a run that is over', { next_generation_at: '2027-01-28T07:00:00Z' }, null],
  ['is silent while it is paused', { is_active: false }, null],
  [
    "is silent until the server has followed the author's new days",
    { schedule_config: { frequency: 'weekly', specific_days: [1, 4] } },
    null,
  ],
  [
    'is silent about a day before the first one',
    { schedule_config: { frequency: 'daily', anchor_date: '2027-03-01' } },
    null,
  ],
  [
    'is silent about a week that is skipped',
    { schedule_config: { frequency: 'weekly', interval: 4, anchor_date: '2027-01-24' } },
    null,
  ],
  [
    'takes the last day of a month for one that the month lacks',
    { next_generation_at: '2027-02-28T07:00:00Z' },
    '2027-02-28',
  ],
])('the next run %s', (_, changes, day) => {
  // 23:30 UTC on the 30th is 00:30 on the 31st in Berlin, so the unchanged row gives a day that
  // fits only when read in that zone.
  const generator = toTaskGeneratorListItem({
    is_active: true,
    schedule_config: { frequency: 'monthly', specific_days: [31] },
    next_generation_at: '2027-01-30T23:30:00Z',
    ...changes,
  });
  expect(nextRunDay(generator, '2027-01-30', 'Europe/Berlin')).toBe(day);
});

// A field without a default would reach clampThreshold as NaN and have its result compared with
// undefined.
it('has a default within its range for every threshold', () => {
  for (const { thresholdFields, defaultThreshold } of TRIGGER_TYPES)
    for (const field of thresholdFields)
      expect(clampThreshold(field, defaultThreshold[field.name] ?? Number.NaN)).toBe(
        defaultThreshold[field.name],
      );
});
