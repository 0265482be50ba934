import type { TaskListModel, TaskListQuery } from '../../tasks/task-list';
import { request } from '../member';

/** The task that a template has created. */
export interface AppliedTaskTemplate {
  readonly id: string;
  readonly title: string;
}

/** Task lists and templates. */
export const taskMembers = {
  taskTemplateApply: request<[templateId: string], AppliedTaskTemplate>('taskTemplates:apply'),
  getTaskListModel: request<[query?: TaskListQuery], TaskListModel>('tasks:getListModel'),
};
