/*
 * Holds the checks for the template, plan and item forms and turns a failed one into messages by
 * field. Two of the form types are derived from their schemas, so a changed rule changes the type
 * as well. If a field has several issues, fieldErrors keeps the last.
 */
import { z } from 'zod';
import { i18n } from '@/i18n';
import { PLAN_STATUSES } from './supplement-records';

export const MAX_DESCRIPTION_LENGTH = 500;
export const MAX_NOTES_LENGTH = 1000;

/** Translated when it is raised, so that it follows a switch of language. */
const says = (
  key: 'nameRequired' | 'nameTooLong' | 'descriptionTooLong' | 'notesTooLong' | 'brandTooLong',
) => ({
  error: () => i18n.t(`supplements.validation.${key}`),
});

/**
 * Trimming comes first, so a name of blanks counts as missing and outer blanks don't count towards
 * the 100 characters. Templates and items share this rule.
 */
const name = z.string().trim().min(1, says('nameRequired')).max(100, says('nameTooLong'));

export const supplementTemplateFormSchema = z.object({
  name,
  description: z.string().trim().max(MAX_DESCRIPTION_LENGTH, says('descriptionTooLong')).optional(),
});

/**
 * zod's guid checks only the shape of the id, while its uuid would also check the version and
 * variant digits.
 */
export const supplementPlanFormSchema = z.object({
  sourceTemplateId: z.guid().optional(),
  status: z.enum(PLAN_STATUSES),
  startDate: z.string().optional(),
  endDate: z.string().optional(),
  notes: z.string().trim().max(MAX_NOTES_LENGTH, says('notesTooLong')).optional(),
});

/**
 * Expects the amount as a number, not as typed. An unreadable amount arrives as undefined and
 * passes here, so itemFormErrors reports it separately. Fields not named here are ignored, which
 * lets the whole form be passed in.
 */
export const supplementItemFormSchema = z.object({
  name,
  brand: z.string().max(100, says('brandTooLong')).optional(),
  amount: z.number().nonnegative().optional(),
});

export type SupplementTemplateFormData = z.output<typeof supplementTemplateFormSchema>;
export type SupplementPlanFormData = z.output<typeof supplementPlanFormSchema>;

/** The message of each field that has one. */
export const fieldErrors = (schema: z.ZodType, values: unknown): Partial<Record<string, string>> =>
  Object.fromEntries(
    schema.safeParse(values).error?.issues.map(({ path, message }) => [path[0], message]) ?? [],
  );
