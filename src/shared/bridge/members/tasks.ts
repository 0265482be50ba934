import { request } from '../member';

/** Task lists and templates. */
export const taskMembers = {
  taskTemplateApply: request<[templateId: string], { readonly id: string; readonly title: string }>(
    'taskTemplates:apply',
  ),
  getTaskListModel: request<[query: unknown], unknown>('tasks:getListModel'),
};
