import { TASK_PRIORITIES, TASK_SCOPES, TASK_STATUSES } from '@shared/tasks/vocabulary';
import { z } from 'zod';

export const MAX_TITLE_LENGTH = 200;
export const MAX_COMMENT_LENGTH = 5000;

export const taskFormSchema = z.object({
  title: z.string().trim().min(1).max(MAX_TITLE_LENGTH),
  description: z.string().default(''),
  status: z.enum(TASK_STATUSES).default('todo'),
  priority: z.enum(TASK_PRIORITIES).optional(),
  due_date: z.string().optional(),
  start_date: z.string().optional(),
  epic_id: z.string().optional(),
  task_scope: z.enum(TASK_SCOPES).default('personal'),
  estimated_time_minutes: z.number().min(0).optional(),
  tags: z.array(z.string()).default([]),
});
export type TaskFormData = z.input<typeof taskFormSchema>;

export const commentFormSchema = z.object({
  content: z.string().trim().min(1).max(MAX_COMMENT_LENGTH),
});
