/*
 * Declares two typed requests about tasks: one applies a template by its id, the other fetches a
 * list model, with an optional query.
 */
import type { TaskListModel, TaskListQuery } from '../../tasks/task-list';
import { request } from '../member';

export interface AppliedTaskTemplate {
  readonly id: string;
  readonly title: string;
}

export const taskMembers = {
  taskTemplateApply: request<[templateId: string], AppliedTaskTemplate>('taskTemplates:apply'),
  getTaskListModel: request<[query?: TaskListQuery], TaskListModel>('tasks:getListModel'),
};
