/*
 * Turns a task template into a personal task for the caller. The task is written first because the
 * assignment needs its id, then the template's use is counted, and the answer carries the rows of
 * all three tables.
 */
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** Creates a task from a template and gives it to the caller. */
export const routes: RouteFamily = ({ database, reach, syncRows }) => [
  route('POST /api/v2/staff/task-templates/:id/apply', ({ params, caller }) => {
    // The right to create tasks and access to the template are settled before anything is written.
    reach.assert(caller, 'create', 'tasks');
    const template = reach.row(caller, 'task_templates', params.id);
    const company_id = reach.company(caller);
    return database.together(() => {
      // An empty title falls back to the template's name; the other defaults replace only null or
      // undefined.
      const task = database.write('tasks', {
        company_id,
        creator_id: caller.userId,
        title: template.title_template || template.name,
        description: template.description ?? null,
        status: template.default_status ?? 'todo',
        priority: template.default_priority ?? 'medium',
        tags: template.tags ?? [],
        task_scope: 'personal',
      });
      const assignment = { company_id, task_id: task.id, assignee_id: caller.userId };
      // A template without a count starts at 0, so its first use stores 1.
      const used = { id: template.id, usage_count: Number(template.usage_count ?? 0) + 1 };
      const rows = syncRows.of({
        tasks: [task],
        task_assignments: [database.write('task_assignments', assignment)],
        task_templates: [database.write('task_templates', used)],
      });
      return json({ id: task.id, title: task.title, ...rows }, 201);
    });
  }),
];
