/*
 * Builds the task list of the signed-in user's company from the local mirror. Joining tasks with
 * assignees, comment counts and client names, and sorting them, is done in steps through a
 * ReadMemo keyed by the identity. Search, summaries and filters are worked out on every call,
 * since they depend on the query, the time and the user's time zone. The identity is checked
 * before and after the steps, so a change of account meanwhile makes the call throw instead of
 * returning the former account's tasks.
 */
import { AnalyticsReadSupersededError } from '@shared/analytics/analytics-read';
import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { slices } from '@shared/core/slices';
import { displayNameOf } from '@shared/people/display-name';
import type { TableRow } from '@shared/sdk/table-row';
import {
  isTaskFound,
  type TaskListItem,
  type TaskListModel,
  type TaskListQuery,
  taskSummary,
} from '@shared/tasks/task-list';
import { isTaskOpen, normalizeTaskStatus } from '@shared/tasks/vocabulary';
import { withClient } from '@shared/text/with-client';
import { z } from 'zod';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { type MemoStore, ReadMemo, type Steps } from '../persistence/reader/read-memo';
import type { ReaderStore } from '../persistence/reader/reader-store';
import { sdkStorage } from '../persistence/sdk-storage';
import { type SessionIdentity, sessionIdentity } from '../sdk/session-identity';

/**
 * With 1,200 tasks the load takes three steps, of 500, 500 and 200.
 */
const TASKS_PER_STEP = 500;
/**
 * The memo is told of these tables because loadTasks and joinTasks read them. A table added to the
 * join belongs here too.
 */
const TASK_TABLES = ['tasks', 'task_assignments', 'task_comments', 'profiles'] as const;

/**
 * Holds nothing that depends on the query or the clock, so one joined list can serve different
 * queries.
 */
interface JoinedTask {
  readonly row: TableRow<'tasks'>;
  readonly clientName: string | undefined;
  readonly assigneeIds: readonly string[];
  readonly commentCount: number;
}

const isFinished = ({ status }: TableRow<'tasks'>) => !isTaskOpen(normalizeTaskStatus(status));

/** What is open, the newest first; then what is finished, so that the last one is in view. */
function inOrder(a: TableRow<'tasks'>, b: TableRow<'tasks'>): number {
  const since = (row: TableRow<'tasks'>) => row.completed_at ?? row.created_at ?? '';
  // False counts as 0 and true as 1, so an open task from years ago still precedes one finished
  // today. Within each group the arguments are swapped to put the latest first; a task without
  // dates compares as an empty text.
  return Number(isFinished(a)) - Number(isFinished(b)) || compareText(since(b), since(a));
}

/** In steps, since the finished tasks of years are listed too. */
function* loadTasks(reader: MirrorReader, company_id: string): Steps<readonly JoinedTask[]> {
  const tasks: JoinedTask[] = [];
  // Only the ids are read up front. A task that is deleted between two steps is simply missing
  // from the rows of its slice.
  const ids = reader.columns('tasks', ['id'], { where: { company_id } });
  for (const some of slices(ids, TASKS_PER_STEP)) {
    yield;
    tasks.push(
      ...joinTasks(
        reader,
        some.map(({ id }) => String(id)),
      ),
    );
  }
  // Sorted once at the end, since the order has to hold across the slices.
  return tasks.sort((a, b) => inOrder(a.row, b.row));
}

/**
 * Reads each table once per slice rather than once per task, then puts the results together by id.
 */
function joinTasks(reader: MirrorReader, ids: readonly string[]): JoinedTask[] {
  const rows = reader.rows('tasks', { where: { id: { in: ids } } });
  const ofTasks = { task_id: { in: ids } };
  const assignments = groupBy(
    reader.rows('task_assignments', { where: ofTasks }),
    ({ task_id }) => task_id,
  );
  // Tasks without comments get no group here, which is why the count falls back to 0 below.
  const comments = reader.aggregate({
    from: { task_comments: ofTasks },
    sql: 'SELECT task_id, count(*) AS count FROM task_comments GROUP BY 1',
    row: z.object({ task_id: z.string(), count: z.number() }),
  });
  const clients = reader.fields('profiles', ['first_name', 'last_name', 'email'], {
    where: { id: { in: rows.flatMap(({ client_id }) => client_id ?? []) } },
  });
  const clientNames = new Map(clients.map((client) => [client.id, displayNameOf(client)]));
  const commentCounts = new Map(comments.map(({ task_id, count }) => [task_id, count]));
  // Goes by the rows found, not by the ids asked for. The set lists a person who is assigned twice
  // only once.
  return rows.map((row) => ({
    row,
    clientName: clientNames.get(row.client_id ?? ''),
    assigneeIds: [
      ...new Set(assignments.get(row.id)?.flatMap(({ assignee_id }) => assignee_id ?? [])),
    ],
    commentCount: commentCounts.get(row.id) ?? 0,
  }));
}

/** Compares the summary's values, so that `critical` also finds a task stored as `urgent`. */
const passes = (task: TaskListItem, { assigneeId, status, priority, epicId }: TaskListQuery) =>
  (!assigneeId || task.ownerIds.includes(assigneeId)) &&
  (!status || task.status === status) &&
  (!priority || task.priority === priority) &&
  (!epicId || task.epicId === epicId);

/** The company's tasks with their assignees and comment counts. */
export class TaskListService {
  readonly #memo: ReadMemo<readonly JoinedTask[]>;

  constructor(
    private readonly store: ReaderStore & MemoStore,
    private readonly identity: () => SessionIdentity,
    private readonly clock: () => number,
  ) {
    this.#memo = new ReadMemo(store, TASK_TABLES);
  }

  async getListModel(query: TaskListQuery = {}): Promise<TaskListModel> {
    const identity = this.identity();
    const { userId, companyId } = identity;
    const scope = JSON.stringify(identity);
    // The mirror's owner is compared as well as the session, since the stored rows must belong to
    // the user who asks.
    const isOurs = () =>
      this.store.getMirrorOwner() === userId && JSON.stringify(this.identity()) === scope;
    if (!userId || !companyId || !isOurs()) throw new AnalyticsReadSupersededError('identity');
    // Taken once, so that the memo and all summaries of a call go by the same moment.
    const now = this.clock();
    const reader = new MirrorReader(this.store);
    const joined = await this.#memo.readInSteps(scope, now, () => loadTasks(reader, companyId));
    // Other work can run between the steps, so the account may have changed since the first check.
    if (!isOurs()) throw new AnalyticsReadSupersededError('identity');
    const timezone = reader.get('profiles', userId)?.timezone;
    // The search comes before the summaries, so these are made only for tasks that it finds; the
    // other filters need the summary's values and come last.
    const tasks = joined
      .filter(({ row: { title, description }, clientName }) =>
        isTaskFound(query.search ?? '', withClient(title ?? '', clientName), description),
      )
      .map(({ row, assigneeIds, commentCount }) =>
        taskSummary(row, assigneeIds, commentCount, now, timezone),
      )
      .filter((task) => passes(task, query));
    // `total` counts what is left after the search and filters, not all tasks of the company.
    return { tasks, rows: tasks.map(({ id, title }) => ({ id, title })), total: tasks.length };
  }
}

export const taskListService = new TaskListService(sdkStorage, sessionIdentity, Date.now);
