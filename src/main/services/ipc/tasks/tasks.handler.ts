/*
 * Answers two task requests from pages: the filtered list, and applying a template for the
 * signed-in account. Arguments are checked first, and each request turns errors into its own kind
 * of failure answer.
 */
import { z } from 'zod';
import { applyTaskTemplate } from '../../tasks/apply-task-template';
import { taskListService } from '../../tasks/task-list-service';
import { readFailure } from '../analytics/read-failure';
import { BaseIpcHandler } from '../base-ipc-handler';
import { labelled } from '../failure';
import type { RequestTable } from '../request-table';
import { namingAccountChange } from '../server-failure';

const filter = z.string().optional();

/**
 * A filter may be left out, but only epicId may also be null; a null status fails the check.
 */
const listQuery = z.object({
  search: filter,
  status: filter,
  priority: filter,
  assigneeId: filter,
  epicId: filter.nullable(),
});

export class TasksIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getTaskListModel: {
      label: 'Failed to load tasks',
      args: z.tuple([listQuery.optional()]),
      run: ([query]) => taskListService.getListModel(query),
      failure: readFailure('[IPC] tasks:getListModel failed:'),
    },
    taskTemplateApply: {
      label: 'Apply task template',
      args: z.tuple([z.guid('Invalid template id')]),
      // The account goes along with the id, and a failure caused by an account change is named as
      // such.
      run: ([templateId], { account }) => applyTaskTemplate(account, templateId),
      failure: namingAccountChange(labelled('[TaskTemplateIPC] Apply failed:')),
    },
  };
}
