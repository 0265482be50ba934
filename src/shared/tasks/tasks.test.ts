/*
 * Pins how stored due dates turn into calendar days for a given zone, and how a task row becomes a
 * list item. The due-day cases pass the reference day or instant in, so their outcome doesn't hang
 * on the clock. The list items read the real clock through `toTaskListItem`, which is why their
 * due dates lie in 2020.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { TableRow } from '../sdk/table-row';
import {
  formatTaskDueDay,
  isTaskDateOverdue,
  parseTaskDate,
  taskDayBucket,
  taskDueDate,
} from './due-day';
import { toTaskListItem } from './task-list';

afterEach(() => vi.unstubAllEnvs());

describe('a due day', () => {
  // Midnight UTC counts as a bare day: in Los Angeles that instant is still 14 March, yet the
  // bucket is today. 23:30 UTC is a real instant, already 00:30 on 16 March in Berlin.
  it.each([
    ['2024-03-15', 'America/Los_Angeles', 'today'],
    ['2024-03-15T00:00:00Z', 'America/Los_Angeles', 'today'],
    ['2024-03-15T00:00:00.000Z', 'America/Los_Angeles', 'today'],
    ['2024-03-15T23:30:00Z', 'Europe/Berlin', 'upcoming'],
    ['2024-03-15T23:30:00Z', 'UTC', 'today'],
    ['2024-03-14', 'Pacific/Auckland', 'overdue'],
    ['2024-02-30', 'UTC', 'unknown'],
    ['soon', 'UTC', 'unknown'],
    [null, 'UTC', 'undated'],
  ])('%s in %s is in the bucket %s on 15 March', (due, zone, bucket) =>
    expect(taskDayBucket(due, '2024-03-15', zone)).toBe(bucket),
  );

  // The day ends at local midnight: 07:00 UTC in Los Angeles (UTC-7), 11:00 UTC in Auckland
  // (UTC+13).
  it.each([
    ['America/Los_Angeles', '2024-03-16T06:59:00Z', false],
    ['America/Los_Angeles', '2024-03-16T07:00:00Z', true],
    ['Pacific/Auckland', '2024-03-15T11:00:00Z', true],
  ])('on a machine in %s at %s, 15 March is overdue: %s', (zone, now, overdue) => {
    vi.stubEnv('TZ', zone);
    const due = '2024-03-15T00:00:00Z';
    // Without a zone argument the machine's zone decides, hence the stubbed `TZ`.
    expect(isTaskDateOverdue(due, now)).toBe(overdue);
    expect(parseTaskDate(due)).toEqual(new Date(due));
    expect(formatTaskDueDay(due, 'en-US', zone)).toBe('Mar 15');
  });

  it('is written only when the calendar has it', () => {
    expect([taskDueDate(''), taskDueDate('2024-03-05')]).toEqual([undefined, '2024-03-05']);
    for (const day of ['2024-3-5', '2024-02-30', '2024-03-05T00:00:00Z']) {
      expect(() => taskDueDate(day)).toThrow('INVALID_TASK_DATE');
    }
  });
});

describe('a list item', () => {
  // The last row has no status and so counts as open; only its impossible date keeps it from being
  // overdue.
  it.each<[Partial<TableRow<'tasks'>>, object]>([
    [
      { priority: 'urgent', status: null },
      { priority: 'critical', status: 'todo' },
    ],
    [
      { priority: 'asap', tags: '{}' },
      { priority: null, tags: [] },
    ],
    [{ due_date: '2020-01-01', status: 'blocked' }, { isOverdue: true }],
    [{ due_date: '2020-01-01', status: 'cancelled' }, { isOverdue: false }],
    [{ due_date: '2020-02-30' }, { isOverdue: false }],
  ])('reads %j', (row, item) => expect(toTaskListItem({ id: 't', ...row })).toMatchObject(item));

  it('takes only its own assignees', () => {
    const assignments = [
      { id: '1', task_id: 't', assignee_id: 'eva' },
      { id: '2', task_id: 'other', assignee_id: 'max' },
    ];
    expect(toTaskListItem({ id: 't' }, assignments).assigneeIds).toEqual(['eva']);
  });
});
