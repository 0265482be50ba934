/*
 * Holds the zod schemas of the task, comment, epic, template, smart list and custom field forms,
 * with the pieces they share. A schema trims text, fills in defaults and attaches a translated
 * message to a failed check; formProblems then turns the issues of a parse into one message per
 * field. A rule that spans two fields is a refinement with an explicit path, because formProblems
 * files messages by the first step of that path.
 */
import { isDayKey } from '@shared/days/civil-day';
import {
  EPIC_STATUSES,
  TASK_PRIORITIES,
  TASK_SCOPES,
  TASK_STATUSES,
} from '@shared/tasks/vocabulary';
import type { ParseKeys } from 'i18next';
import { z } from 'zod';
import { i18n } from '@/i18n';
import { FIELD_TYPES } from './custom-fields';

export const MAX_TITLE_LENGTH = 200;
export const MAX_COMMENT_LENGTH = 5000;

/** Translated when the check fails, so that the message follows the language. */
export const message = (key: ParseKeys, values?: object) => ({
  error: () => String(i18n.t(key, { ...values })),
});

/** The first message for each field, as `useDraftForm` wants them. */
export function formProblems(schema: z.ZodType, values: unknown): Record<string, string> {
  // A successful parse has no error, which gives an empty list and so no problems.
  const issues = schema.safeParse(values).error?.issues ?? [];
  // Object.fromEntries keeps the last entry for a key, so the list is reversed to let the first
  // issue win. A problem inside a list, such as at ['tags', 2], is filed under 'tags'.
  return Object.fromEntries(issues.toReversed().map((issue) => [issue.path[0], issue.message]));
}

/**
 * Trimming comes first, so a title of spaces is empty and fails, and the length is measured
 * without outer spaces.
 */
const title = z.string().trim().min(1, message('tasks.form.titleRequired')).max(MAX_TITLE_LENGTH);
export const nameField = z
  .string()
  .trim()
  .min(1, message('tasks.form.nameRequired'))
  .max(MAX_TITLE_LENGTH);
/**
 * The empty text counts as no day, just as undefined does.
 */
const day = z
  .string()
  .refine((text) => text === '' || isDayKey(text), message('tasks.form.invalidDay'))
  .optional();

/**
 * The priority has no default: a task may go without one, but an empty text is refused.
 */
export const taskFormSchema = z.object({
  title,
  description: z.string().default(''),
  status: z.enum(TASK_STATUSES).default('todo'),
  priority: z.enum(TASK_PRIORITIES).optional(),
  due_date: day,
  start_date: day,
  epic_id: z.string().optional(),
  task_scope: z.enum(TASK_SCOPES).default('personal'),
  estimated_time_minutes: z.number().min(0).optional(),
  tags: z.array(z.string()).default([]),
});
/**
 * The input type, in which fields with a default may be absent. The other form types here describe
 * the output, where defaults are filled in.
 */
export type TaskFormData = z.input<typeof taskFormSchema>;

export const commentFormSchema = z.object({
  content: z.string().trim().min(1).max(MAX_COMMENT_LENGTH),
});

/**
 * Day keys run from year to day, so comparing them as text compares the dates: '2024-03-04' is
 * before '2024-03-05' and fails as its end. A missing start becomes '', which sorts before every
 * day, and an end on the day of the start passes.
 */
export const epicFormSchema = z
  .object({
    title,
    description: z.string().default(''),
    status: z.enum(EPIC_STATUSES).default('active'),
    start_date: day,
    end_date: day,
  })
  .refine(({ start_date = '', end_date }) => !end_date || end_date >= start_date, {
    path: ['end_date'],
    ...message('common.endBeforeStart'),
  });
export type EpicFormData = z.output<typeof epicFormSchema>;

/**
 * The empty choice of a priority list is '', which the enum would refuse, so preprocessing turns
 * it and null into undefined.
 */
export const taskTemplateFormSchema = z.object({
  name: nameField,
  description: z.string().default(''),
  category: z.string().optional(),
  default_priority: z.preprocess((value) => value || undefined, z.enum(TASK_PRIORITIES).optional()),
  default_status: z.enum(TASK_STATUSES).default('todo'),
  tags: z.array(z.string()).default([]),
  is_public: z.boolean().default(false),
});
export type TaskTemplateFormData = z.output<typeof taskTemplateFormSchema>;

export const smartListFormSchema = z.object({
  name: nameField,
  description: z.string().default(''),
  is_shared: z.boolean(),
});
export type SmartListFormData = z.output<typeof smartListFormSchema>;

/**
 * Options are required for a 'select' field alone; other types may keep a list that they do not
 * use.
 */
export const customFieldFormSchema = z
  .object({
    name: nameField,
    key: z.string().min(1, message('tasks.customFields.invalidKey')),
    description: z.string(),
    field_type: z.enum(FIELD_TYPES),
    field_group: z.string().nullable(),
    /** The kinds, separated by commas. */
    applies_to: z.string().min(1, message('tasks.customFields.noTarget')),
    is_required: z.boolean(),
    is_visible: z.boolean(),
    options: z.array(z.string()),
    order_index: z.number(),
  })
  .refine(({ field_type, options }) => field_type !== 'select' || options.length > 0, {
    path: ['options'],
    ...message('tasks.customFields.noOptions'),
  });
export type CustomFieldFormData = z.output<typeof customFieldFormSchema>;
